#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "EventDispatcher.h"
#include "platform/Link.h"

class NetWaitView;

inline constexpr Event<bool> connect_login_server{"connect_login_server"};  // true if the connection succeeded
inline constexpr Event<bool> connect_game_server{"connect_game_server"};
inline constexpr Event<> connect_lost{"connect_lost"};

// The connection to the servers. A request is a generated message class, whose name contains the number of the message.
// Replies and pushes are delivered by the EventDispatcher.
//
//   Socket::instance().sendAndLock<msg::msgc10402>([&](auto& request) { request.set_id(uid); });   // after a tap
//   Socket::instance().send(msg::msgc10202());                                                    // without a tap
class Socket : public Listener, public Singleton<Socket> {
public:
    Socket();
    ~Socket();

    void connectLoginServer(const std::string& ip, int port);
    void connectGameServer(const std::string& ip, int port);
    void close();
    bool isConnected() const;
    // Closes the connection to a server that doesn't reply, and reports it as lost.
    void giveUp();

    void send(const google::protobuf::Message& request);
    // Blocks touches until the server has replied to all requests that were sent in this way. If there is no
    // connection, the player sees a tip and nothing is sent.
    void sendAndLock(const google::protobuf::Message& request);
    template <class M, class F>
    void send(const F& fill) {
        M request;
        fill(request);
        send(request);
    }
    template <class M, class F>
    void sendAndLock(const F& fill) {
        M request;
        fill(request);
        sendAndLock(request);
    }

    // Touches are blocked until each call of lockNetMask() has been followed by unlockNetMask() with the same key.
    // Every message of the server calls unlockNetMask() with its number.
    void lockNetMask(EventKey key);
    void unlockNetMask(EventKey key);
    void unlockNetMask();  // ends all locks
    bool isMasked() const { return !m_waiting.empty(); }
    // Returns the requests and connection attempts that block touches, the oldest first.
    const std::vector<EventKey>& getWaiting() const { return m_waiting; }

    // --- called by the connection and by NativeCall
    void handleCmd(int command, std::string_view bytes);
    void connectServerSecceed();
    void connectFailed();
    void connectLost();

    // Replaces the connection, for example in tests.
    void setLink(std::unique_ptr<Link> link);
    Link& link() { return *m_link; }

private:
    void connect(const std::string& ip, int port, Link::Mode mode);
    void reportConnection(bool succeeded);
    void showWaiting(bool waits);

    std::unique_ptr<Link> m_link;
    std::vector<EventKey> m_waiting;
    std::optional<Link::Mode> m_mode;
    std::weak_ptr<NetWaitView> m_waitView;
};
