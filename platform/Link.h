#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

// Exchanges messages with a server. There is only one connection at a time. The frame loop calls the events, on the
// game's thread, and never for a connection that was closed or replaced. If a message changes the scene, the messages
// after it are delivered when the new scene runs.
//
// A frame consists of a header and the bytes of the message. The header is: length and command in Mode::Login; the
// number 0x5A17, length and command in Mode::Game. All numbers have 32 bits, only 0x5A17 has 16, and are in network
// byte order. The length counts the bytes after the header. If a frame is longer than kLargestFrame or lacks the number
// 0x5A17 in Mode::Game, the connection is closed and the reason is logged.
class Link {
public:
    enum class Mode {
        Login = 1,
        Game = 2
    };
    static constexpr size_t kLargestFrame = 8 << 20;

    struct Events {
        std::function<void()> onConnected, onFailed, onLost;
        std::function<void(int command, std::string_view bytes)> onMessage;
    };

    virtual ~Link() = default;
    virtual void connect(const std::string& host, int port, Mode mode) = 0;
    virtual void send(int command, std::string_view bytes) = 0;
    virtual void close() = 0;  // no event is called afterwards
    virtual bool isConnected() const = 0;

    void setEvents(Events events) { m_events = std::move(events); }

    static std::unique_ptr<Link> open();

protected:
    Events m_events;
};
