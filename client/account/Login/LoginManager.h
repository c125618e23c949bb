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
// Sent twice: after the role login, and after the initial data has arrived.
inline constexpr Event<> enter_game_server{"enter_game_server"};
inline constexpr Event<> create_role{"create_role"};

struct LoginObserver {
    virtual void onConnectLoginServer(bool /*succeeded*/) {}  // called only for failures
    virtual void onLoginLoginServer(int /*errorCode*/) {}
    virtual void onRegisterAccount(int /*errorCode*/) {}
    virtual void onConnectLost() {}
    // Called when the server refuses a new role, unless the player only has to sign in again. `words` are the forbidden
    // words in its name, if there are any.
    virtual void onRoleRefused(const std::vector<std::string>& /*words*/) {}

protected:
    ~LoginObserver() = default;
};

// The data of an account login, for example from the publisher's plug-in or from the login dialog.
struct LoginInfo {
    std::string sdkuid, gameId, loginChannel, password, token;
    std::string mac, agent, serial, imei, imei2, idfa, idfv, systemId, systemInfo, screen, ip, ver;
    std::string city, province, udid, useName, jpushId;
    int type = 0;  // 0: desktop, 1: Android, 2: iOS
    int pfId = 0;
};

// Signs the account in, stores the list of servers, connects to a game server and logs the role in. It opens ReloginUI
// when the connection to a game server is lost, and when another device logs in with the same role.
class LoginManager : public BaseModel<LoginObserver>, public Singleton<LoginManager> {
public:
    struct Account {
        std::string username, password, channel, loginChannel;
        int serverId = 0;  // the server of the last successful role login
    };

    LoginManager();
    ~LoginManager() override;

    void onLoginLoginServerRequest(const LoginInfo& info);
    void onRegisterAccountRequest(const std::string& username, const std::string& password);
    // Requests the announcement (公告) from the login server. Without a connection to the login server, the last
    // announcement is shown again. If there is none, the player sees a tip.
    void onSystemAnnouncementRequest();
    void onLoginGameServerRequest(int serverId);
    void onRegisterRoleRequest(const std::string& roleName, int icon, std::optional<int> serverId = {});
    void onReloginServerRequest();
    // Restarts the client. `loggedOut` is true if the publisher's plug-in has already signed the account out.
    void switchAccount(bool loggedOut = false);

    LoginState getState() const { return m_state; }
    bool isHasLoginLoginServer() const { return m_state > LoginState::kLoginingLoginServer; }
    Account getUserAccount() const;

    // Each account login creates new LoginServer objects. Code that still holds an old pointer keeps the old object.
    using ServerPtr = std::shared_ptr<LoginServer>;
    ServerPtr getServer(int serverId) const;
    // Returns the selected game server, or null. A choice in the server list of LoginScene takes effect when the player
    // enters the game.
    ServerPtr getLoginServer() const { return m_loginServer; }
    const std::vector<ServerPtr>& getServerListWithSort() const { return m_serverList; }
    // Return the short name and the letter of a server, see LoginServer. For an unknown id, they describe the selected
    // server.
    std::string getServerAreaName(int serverId, bool haveServerName) const;
    std::string getServerTag(int serverId) const;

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
    Account m_account;                              // the account of the current or last login
    Account m_newAccount;                           // the account that is being registered
    std::unique_ptr<msg::msgc10000> m_loginRecord;  // the last successful account login; later requests copy its fields
    std::unique_ptr<msg::msgc10000> m_sentRecord;   // the last account login that was sent, until it succeeds
    std::map<int, ServerPtr> m_servers;
    std::vector<ServerPtr> m_serverList;  // sorted by id
    ServerPtr m_loginServer;
    // Id of the game server to which the client is connected or connecting; 0: none, or the login server.
    int m_connectedServer = 0;
    std::function<void()> m_connectHandler;
    std::string m_announcement;
};
