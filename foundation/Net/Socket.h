#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "EventDispatcher.h"
#include "platform/Link.h"

class NetWaitView;

inline constexpr Event<bool> connect_login_server{"connect_login_server"};  // whether it succeeded
inline constexpr Event<bool> connect_game_server{"connect_game_server"};
inline constexpr Event<> connect_lost{"connect_lost"};

// The client's only road to the servers. Requests are the generated messages; their command number is in
// their name. Replies and pushes go out on the bus under theirs.
//
//   msg::msgc10402 request;
//   request.set_uid(uid);
//   Socket::instance().sendAndLock(request);
class Socket : public Listener, public Singleton<Socket> {
public:
    // A command number, or the name of a connection attempt.
    using Key = std::variant<int, std::string>;

    Socket();
    ~Socket();

    void connectLoginServer(const std::string& ip, int port);
    void connectGameServer(const std::string& ip, int port);
    void close();
    bool isConnected() const;
    void giveUp();  // on a server that does not answer: as if it had hung up

    void send(const google::protobuf::Message& request);
    // No touch reaches the game until the reply is there. Without a connection nothing is locked and the
    // player is told.
    void sendAndLock(const google::protobuf::Message& request);

    void lockNetMask(Key key);
    void unlockNetMask(const Key& key);
    void unlockNetMask();
    bool isMasked() const { return m_maskKey.has_value(); }

    // --- called by the native-event bridge
    void handleCmd(int command, std::string_view bytes);
    void connectServerSecceed();
    void connectFailed();
    void connectLost();

    // Tests put their own in.
    void setLink(std::unique_ptr<Link> link);
    Link& link() { return *m_link; }

private:
    std::unique_ptr<Link> m_link;
    void reportConnection(bool succeeded);
    void showWaiting(bool waits);

    std::optional<Key> m_maskKey;  // of the touch lock, if it is held
    std::optional<Link::Mode> m_mode;
    std::weak_ptr<NetWaitView> m_waitView;
};
