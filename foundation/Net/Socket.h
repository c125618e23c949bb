#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "EventDispatcher.h"
#include "platform/Link.h"

class NetWaitView;

inline constexpr Event<bool> connect_login_server{"connect_login_server"};  // whether it succeeded
inline constexpr Event<bool> connect_game_server{"connect_game_server"};
inline constexpr Event<> connect_lost{"connect_lost"};

// The client's only road to the servers. Requests are the generated messages; their command number is in
// their name. Replies and pushes go out on the bus under theirs.
//
//   Socket::instance().sendAndLock<msg::msgc10402>([&](auto& request) { request.set_id(uid); });   // a tap
//   Socket::instance().send(msg::msgc10202());                                    // what the client asks by itself
class Socket : public Listener, public Singleton<Socket> {
public:
    Socket();
    ~Socket();

    void connectLoginServer(const std::string& ip, int port);
    void connectGameServer(const std::string& ip, int port);
    void close();
    bool isConnected() const;
    void giveUp();  // on a server that does not answer: as if it had hung up

    void send(const google::protobuf::Message& request);
    // No touch reaches the game until the replies to all locked requests are there. Without a connection nothing is
    // locked and the player is told.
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

    // Locks are counted: each ends with one message of its number.
    void lockNetMask(EventKey key);
    void unlockNetMask(EventKey key);
    void unlockNetMask();  // all
    bool isMasked() const { return !m_waiting.empty(); }

    // --- called by the native-event bridge
    void handleCmd(int command, std::string_view bytes);
    void connectServerSecceed();
    void connectFailed();
    void connectLost();

    // Tests put their own in.
    void setLink(std::unique_ptr<Link> link);
    Link& link() { return *m_link; }

private:
    void connect(const std::string& ip, int port, Link::Mode mode);
    void reportConnection(bool succeeded);
    void showWaiting(bool waits);

    std::unique_ptr<Link> m_link;
    std::vector<EventKey> m_waiting;  // what holds the touch: a request under way each, or a connection attempt
    std::optional<Link::Mode> m_mode;
    std::weak_ptr<NetWaitView> m_waitView;
};
