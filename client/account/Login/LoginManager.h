#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Login/LoginServer.h"
#include "proto/Login.names.h"

inline constexpr Event<> login_login_server{"login_login_server"};  // the account is signed in
inline constexpr Event<> enter_game_server{"enter_game_server"};    // twice: at the role login, and in the game
inline constexpr Event<> create_role{"create_role"};
inline constexpr Event<> activity_trailer_state_changed{"activity_trailer_state_changed"};  // red dots hear it

struct LoginObserver {
    virtual void onConnectLoginServer(bool /*succeeded*/) {}  // told only of failures
    virtual void onLoginLoginServer(int /*errorCode*/) {}
    virtual void onRegisterAccount(int /*errorCode*/) {}
    virtual void onConnectLost() {}
    // A name for a new role was refused; the words that may not stand in it.
    virtual void onRoleRefused(const std::vector<std::string>& /*words*/) {}

protected:
    ~LoginObserver() = default;
};

// What a sign-in gives the login server: from the publisher's plug-in or the login dialog.
struct LoginInfo {
    std::string sdkuid, gameId, loginChannel, password, token;
    std::string mac, agent, serial, imei, imei2, idfa, idfv, systemId, systemInfo, screen, ip, ver;
    std::string city, province, udid, useName, jpushId;
    int type = 0;  // 0 desktop, 1 and 2 the two kinds of phones
    int pfId = 0;
};

// From a signed-in account to a role on a game server; afterwards it holds the server list, and opens the
// relogin dialog when the connection is lost or the account signs in elsewhere.
class LoginManager : public BaseModel<LoginObserver>, public Singleton<LoginManager> {
public:
    struct Account {
        std::string username, password, channel, loginChannel;
        int serverId = 0;  // where the last role login succeeded
    };

    LoginManager();
    ~LoginManager() override;

    void onLoginLoginServerRequest(const LoginInfo& info);
    void onRegisterAccountRequest(const std::string& username, const std::string& password);
    // The announcement; without a connection to the login server the last one is shown again.
    void onSystemAnnouncementRequest();
    void onLoginGameServerRequest(int serverId);
    void onRegisterRoleRequest(const std::string& roleName, int icon, std::optional<int> serverId = {});
    void onReloginServerRequest();
    // `loggedOut`: the publisher's plug-in has signed the account out already. Restarts the client.
    void switchAccount(bool loggedOut = false);

    LoginState getState() const { return m_state; }
    bool isHasLoginLoginServer() const { return m_state > LoginState::kLoginingLoginServer; }
    Account getUserAccount() const;

    // Servers are replaced as a whole by each sign-in; holders keep the ones they have.
    using ServerPtr = std::shared_ptr<LoginServer>;
    ServerPtr getServer(int serverId) const;
    ServerPtr getLoginServer() const { return m_loginServer; }  // null before the first list
    const std::vector<ServerPtr>& getServerListWithSort() const { return m_serverList; }
    std::string getServerAreaName(int serverId, bool haveServerName) const;
    std::string getServerTag(int serverId) const;  // the letter of its group

private:
    void onConnectLoginServerRequest(std::function<void()> handler);
    void onConnectGameServerRequest(int serverId);
    void onConnectLoginServerReply(bool succeeded);
    void onConnectGameServerReply(bool succeeded);
    void onConnectLostNotify();
    void onLoginLoginServerReply(const msg::msgs10000& reply);
    void onLoginGameServerReply(const msg::msgs10001& reply);
    void onRegisterRoleReply(const msg::msgs10002& reply);
    void onAccountConflictNotify(const msg::msgs10004& push);
    void onRegisterAccountReply(const msg::msgs10006& reply);
    void onSystemAnnouncementReply(const msg::msgs10008& reply);
    void saveUserAccount();
    void signInAgain();
    void showRefusal(int code);

    LoginState m_state = LoginState::kFree;
    Account m_account;                              // who is signed in, or was so last
    Account m_newAccount;                           // that is being registered
    std::unique_ptr<msg::msgc10000> m_loginRecord;  // the sign-in that holds; later requests are filled from it
    std::unique_ptr<msg::msgc10000> m_sentRecord;   // one that the login server has yet to answer
    std::map<int, ServerPtr> m_servers;
    std::vector<ServerPtr> m_serverList;  // by id
    ServerPtr m_loginServer;
    int m_connectedServer = 0;  // whose connection it is; 0: none, or the login server's
    std::function<void()> m_connectHandler;
    std::string m_announcement;
};
