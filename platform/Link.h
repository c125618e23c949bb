#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

// The framed connection to a server. One connection at a time; its events come between frames, on the game's
// one thread, and never from a connection that was closed or replaced. What follows a message that changes the scene
// waits for the new scene.
//
// A frame is a header and the message's bytes. Mode Login: length, command. Mode Game: the mark 0x5A17, length,
// command. Numbers are 32 bits (the mark 16) in network order; the length counts the bytes after the header. A
// frame that is longer than kLargestFrame or lacks its mark closes the connection with a logged reason.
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
    virtual void close() = 0;  // no event follows
    virtual bool isConnected() const = 0;

    void setEvents(Events events) { m_events = std::move(events); }

    static std::unique_ptr<Link> open();

protected:
    Events m_events;
};
