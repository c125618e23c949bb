/*
 * Signs the account in on the login server, keeps the server list from the reply, then connects to
 * a game server and logs a role in or has one created. Requests go out through Socket; replies and
 * connection events arrive at the handlers registered in the constructor, which advance m_state
 * and tell the observers. m_connectedServer is 0 while no game server is in use, otherwise its id.
 * m_loginRecord, the last accepted account login, supplies the fields of the role login, so the
 * account login has to succeed first.
 */
#include "Login/LoginManager.h"

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>

#include "EventBook/ActivityTrailer.h"
#include "LogError.h"
#include "Login/ReloginUI.h"
#include "Login/ResourceUpdate.h"
#include "Login/SystemAnnouncePanel.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Sdk/SdkManager.h"
#include "Serialize.h"
#include "Setting.h"
#include "UI/ConfirmBox.h"
#include "Util/FindIn.h"
#include "Util/MessageFields.h"
#include "Util/Record.h"
#include "platform/Application.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "proto/Login.pb.h"

namespace {
constexpr const char* kAccountFile = "account";
constexpr int kSignedOut = 10001;  // error code: the account isn't signed in any more

// Returns the key under which the device stores the account's login token. An account login without a token from the
// publisher contains the stored token.
std::string tokenOf(const std::string& account) { return account + " token"; }

// The role login contains the same fields as the account login, without the password and the package id. The fields of
// both messages have the same names.
msg::msgc10001 roleLoginOf(msg::msgc10000 account, int64_t roleId) {
    // The parameter is a copy, so m_loginRecord keeps its password and package id.
    account.clear_passwd();
    account.clear_packageid();
    msg::msgc10001 request;
    request.set_role_id(roleId);
    MessageFields::copyMissing(account, request);
    return request;
}

}  // namespace

LoginManager::LoginManager() {
    listen(connect_login_server, &LoginManager::onConnectLoginServerReply);
    listen(connect_game_server, &LoginManager::onConnectGameServerReply);
    listen(connect_lost, &LoginManager::onConnectLostNotify);
    listen(&LoginManager::onLoginLoginServerReply);
    listen(&LoginManager::onLoginGameServerReply);
    listen(&LoginManager::onRegisterRoleReply);
    listen(&LoginManager::onAccountConflictNotify);
    listen(&LoginManager::onRegisterAccountReply);
    listen(&LoginManager::onSystemAnnouncementReply);
    setReportTitle(LoginUtil::getReportTitle);

    const nlohmann::json stored = Files::loadRecord(kAccountFile);
    m_account.username = Record::valueOr(stored, "username", std::string());
    m_account.serverId = Record::valueOr(stored, "serverId", 0);
    // Older files contain the password. The next save moves it to the device's password store.
    m_account.password = Record::valueOr(stored, "password", std::string());
    // The password store is asked when the file has no password but does have a name to look up.
    if (m_account.password.empty() && !m_account.username.empty())
        m_account.password = Device::loadPassword(m_account.username);
}

LoginManager::~LoginManager() = default;

void LoginManager::saveUserAccount() {
    // onLoginLoginServerReply() looks this id up after the next sign-in to preselect the server. 0
    // stands for no server.
    m_account.serverId = m_loginServer ? m_loginServer->getId() : 0;
    Files::saveRecord(kAccountFile, {{"username", m_account.username},
                                     {"serverId", m_account.serverId},
                                     {"channel", m_account.channel},
                                     {"loginChannel", m_account.loginChannel}});
    Device::savePassword(m_account.username, m_account.password);
}

LoginManager::Account LoginManager::getUserAccount() const {
    // The developer's account can replace the stored one on desktops, not on other platforms.
    if (!isDesktop()) return m_account;
    Account developer;
    // Keeps ASCII letters and digits, so "dev_01" becomes "dev01". The unsigned parameter matters,
    // because std::isalnum is undefined for negative values other than EOF.
    std::ranges::copy_if(g_setting.developerAccount, std::back_inserter(developer.username),
                         [](unsigned char c) { return c < 128 && std::isalnum(c); });
    developer.password = g_setting.developerPassword;
    // Without a password store, the client forgets passwords when it ends. The password of the developer's account is
    // known from the settings.
    const bool isDeveloper = m_account.username == developer.username && m_account.password.empty();
    const bool hasNone = g_setting.isDebug && m_account.username.empty();
    // The developer's account is used if debugging starts without a stored name, or if the stored
    // name is the developer's and its password is missing.
    return hasNone || isDeveloper ? developer : m_account;
}

// ---------------------------------------------------------------- the account

void LoginManager::onConnectLoginServerRequest(std::function<void()> handler) {
    m_state = LoginState::kConnectingLoginServer;
    // With 0 here, the loss of an earlier game connection doesn't open ReloginUI in
    // onConnectLostNotify().
    m_connectedServer = 0;
    m_connectHandler = std::move(handler);
    Socket::instance().connectLoginServer(g_serverConfig.loginServerHost, g_serverConfig.loginServerPort);
}

void LoginManager::onConnectLoginServerReply(bool succeeded) {
    if (succeeded) {
        // The handler is taken out before it runs, so it runs once and may itself start another
        // connection with a new handler.
        if (const auto handler = std::exchange(m_connectHandler, nullptr)) handler();
        return;
    }
    m_state = LoginState::kFree;
    notifyObservers(&LoginObserver::onConnectLoginServer, false);
    g_scene->showTipByKey("connect_error");
}

void LoginManager::onLoginLoginServerRequest(const LoginInfo& info) {
    // The order of the values in LoginState matters: in states after kLoginingLoginServer, the
    // request is dropped without a message.
    if (m_state > LoginState::kLoginingLoginServer) return;
    // The lambda runs when the connection is there, after this method has returned, so it holds
    // its own copy of info.
    onConnectLoginServerRequest([this, info] {
        auto record = std::make_unique<msg::msgc10000>();
        msg::msgc10000& r = *record;
        r.set_sdkuid(info.sdkuid);
        r.set_channel(info.gameId);
        r.set_login_channel(info.loginChannel);
        r.set_passwd(info.password);
        r.set_mac(info.mac);
        r.set_agent(info.agent);
        r.set_serial(info.serial);
        r.set_imei(info.imei);
        r.set_imei2(info.imei2);
        r.set_idfa(info.idfa);
        r.set_idfv(info.idfv);
        r.set_systemid(info.systemId);
        r.set_systeminfo(info.systemInfo);
        r.set_screen(info.screen);
        r.set_ip(info.ip);
        r.set_ver(info.ver);
        r.set_city(info.city);
        r.set_province(info.province);
        r.set_udid(info.udid);
        // The stored token is looked up by the account name, so sdkuid must be set before this
        // line.
        r.set_login_token(info.token.empty() ? Device::loadPassword(tokenOf(r.sdkuid())) : info.token);
        r.set_type(info.type);
        r.set_pfid(info.pfId);
        r.set_packageid(LoginUtil::getPackageId());
        // The record waits in m_sentRecord until the server accepts it. A refused login leaves the
        // earlier m_loginRecord as it was.
        m_sentRecord = std::move(record);
        m_state = LoginState::kLoginingLoginServer;
        Socket::instance().send(*m_sentRecord);
    });
}

void LoginManager::signInAgain() {
    SdkManager& sdk = SdkManager::instance();
    if (isDesktop())
        sdk.login();
    else
        sdk.warm(Serialize::text("Login_sdkFailed"), [&sdk] { sdk.login(); });
}

void LoginManager::onLoginLoginServerReply(const msg::msgs10000& reply) {
    constexpr int kSignInAgain = 8;
    if (reply.err_code() != 0) {
        g_scene->handleErrorCode(reply.err_code());
        notifyObservers(&LoginObserver::onLoginLoginServer, reply.err_code());
        // The observers hear of the error first, then the new sign-in starts.
        if (reply.err_code() == kSignInAgain) signInAgain();
        return;
    }
    // Moving the record empties m_sentRecord, so a further reply without a new request doesn't
    // touch the account.
    if (m_sentRecord) {
        m_loginRecord = std::move(m_sentRecord);
        m_account.username = m_loginRecord->sdkuid();
        m_account.password = m_loginRecord->passwd();
        m_account.channel = m_loginRecord->channel();
        m_account.loginChannel = m_loginRecord->login_channel();
    }
    // The new token goes into the record, from which role login and role creation take it, and
    // into the device's store for a later login without a token.
    if (m_loginRecord && reply.has_login_token()) {
        m_loginRecord->set_login_token(reply.login_token());
        Device::savePassword(tokenOf(m_loginRecord->sdkuid()), reply.login_token());
    }
    // Both containers share the same LoginServer objects: the list gives the order, the map the
    // lookup by id.
    m_serverList.clear();
    m_servers.clear();
    for (const msg::msgserver& info : reply.server_list()) {
        m_serverList.push_back(std::make_shared<LoginServer>(info));
        m_servers[info.id()] = m_serverList.back();
    }
    std::ranges::stable_sort(m_serverList, {}, &LoginServer::getId);
    std::map<int, std::vector<LoginServer*>> groups;
    int index = 0;
    for (const ServerPtr& server : m_serverList) {
        // Numbers servers from 1, overall and within their group. If the servers 1, 2 and 3 belong
        // to the groups 7, 8 and 7, their indices are 1, 2, 3 and their group indices 1, 1, 2.
        server->setIndex(++index);
        auto& group = groups[server->getGroup()];
        group.push_back(server.get());
        server->setGroupIndex(static_cast<int>(group.size()));
    }
    // Marks the server with the highest id in each group, because the list is sorted by id. A
    // group exists here just when it has a server, so back() is valid.
    for (const auto& [id, group] : groups) group.back()->setIsRecommand(true);

    // Prefers the server of the stored account, then the one with the highest id; with an empty
    // list it stays null. This must come before the observers are told, because CreateRoleScene
    // picks its own server during that call, and the choice would be overwritten.
    m_loginServer = getServer(m_account.serverId);
    if (!m_loginServer && !m_serverList.empty()) m_loginServer = m_serverList.back();
    notifyObservers(&LoginObserver::onLoginLoginServer, 0);
    EventDispatcher::instance().dispatcher(login_login_server);
    onSystemAnnouncementRequest();
}

void LoginManager::onRegisterAccountRequest(const std::string& username, const std::string& password) {
    // Kept as a member because both the request and the login after the reply need the name and
    // password.
    m_newAccount = {.username = username, .password = password};
    onConnectLoginServerRequest([this] {
        msg::msgc10006 request;
        request.set_account(m_newAccount.username);
        request.set_passwd(m_newAccount.password);
        request.set_channel("");
        request.set_login_channel("");
        m_state = LoginState::kRegisterAccount;
        Socket::instance().sendAndLock(request);
    });
}

void LoginManager::onRegisterAccountReply(const msg::msgs10006& reply) {
    // A successful registration goes straight on to an account login with the same data, which
    // asks for a connection again.
    if (reply.err_code() == 0)
        onLoginLoginServerRequest({.sdkuid = m_newAccount.username, .password = m_newAccount.password});
    else
        g_scene->handleErrorCode(reply.err_code());
    notifyObservers(&LoginObserver::onRegisterAccount, reply.err_code());
}

void LoginManager::onSystemAnnouncementRequest() {
    // The announcement can be requested on the login server. Elsewhere, the last text received is
    // shown again, or an error tip if there is none.
    const bool isOnLoginServer = Socket::instance().isConnected() && m_connectedServer == 0;
    if (!isOnLoginServer) {
        if (m_announcement.empty())
            g_scene->showTipByKey("connect_error");
        else
            g_scene->openDialog<SystemAnnouncePanel>({.text = m_announcement});
        return;
    }
    msg::msgc10008 request;
    request.set_channel(m_loginRecord ? m_loginRecord->channel() : "0");
    request.set_login_channel(m_loginRecord ? m_loginRecord->login_channel() : "0");
    request.set_platform(std::to_string(m_loginRecord ? m_loginRecord->type() : 0));
    Socket::instance().sendAndLock(request);
}

void LoginManager::onSystemAnnouncementReply(const msg::msgs10008& reply) {
    // The text is stored even if the dialog isn't opened, so that a later request without the
    // login server can show it.
    m_announcement = reply.content();
    if (!isAuditVersion()) g_scene->openDialog<SystemAnnouncePanel>({.text = m_announcement});
}

// ---------------------------------------------------------------- the role

void LoginManager::onLoginGameServerRequest(int serverId) {
    // A role login passes through here twice. The first call finds no connection to the server and
    // starts one; onConnectGameServerReply() calls again with the same id, and then the message is
    // sent. Once the game has been entered, further calls do nothing.
    if (m_state == LoginState::kEnterGame) return;
    m_loginServer = getServer(serverId);
    // If the client isn't connected to this game server, it connects first.
    if (m_state < LoginState::kConnectingGameServer || m_connectedServer != serverId)
        return onConnectGameServerRequest(serverId);
    // The server is null if its id isn't in the current list, and the record is null before the
    // first accepted account login.
    if (!m_loginServer || !m_loginRecord) return;
    m_state = LoginState::kLoginingGameServer;
    Socket::instance().sendAndLock(roleLoginOf(*m_loginRecord, m_loginServer->getRoleId()));
}

void LoginManager::onConnectGameServerRequest(int serverId) {
    m_loginServer = getServer(serverId);
    if (!m_loginServer) return;
    m_state = LoginState::kConnectingGameServer;
    // The id is set with the request, so that the second call of onLoginGameServerRequest() finds
    // it equal and sends the login instead of connecting again.
    m_connectedServer = serverId;
    Socket::instance().connectGameServer(m_loginServer->getIp(), m_loginServer->getPort());
}

void LoginManager::onConnectGameServerReply(bool succeeded) {
    if (succeeded) {
        if (!m_loginServer) return;
        if (m_loginServer->hasRole()) return onLoginGameServerRequest(m_loginServer->getId());
        // If the player had to sign in again while he was entering a name, the scene stays open, so that it keeps the
        // name.
        if (g_scene->getName() != "CreateRoleScene") switchScene("Login.CreateRoleScene");
        return;
    }
    // Resetting both values makes the next attempt connect from the start.
    m_connectedServer = 0;
    m_state = LoginState::kFree;
    g_scene->showTipByKey("connect_error");
    if (g_scene->getName() != "LoginScene") g_scene->openDialog<ReloginUI>().setToConnectLost();
}

// Shows why a game server refused a request. If the account isn't signed in any more, the login starts again.
void LoginManager::showRefusal(int code) {
    // The state must be free before the sign-in starts, because onLoginLoginServerRequest() drops
    // requests in the later states.
    if (code == kSignedOut) m_state = LoginState::kFree;
    g_scene->handleErrorCode(code);
    if (code == kSignedOut) signInAgain();
}

void LoginManager::onLoginGameServerReply(const msg::msgs10001& reply) {
    constexpr int kVersionRefused = 12;
    // This code is handled before the other errors, because it needs the player's consent to
    // delete the content and restart.
    if (reply.err_code() == kVersionRefused) {
        g_scene->openDialog<ConfirmBox>({
            .tips = Serialize::text("Login_update_invalid"),
            .onConfirm =
                [] {
                    ResourceUpdate::removeContent();
                    // The restart is necessary because files that the client uses have been deleted.
                    Application::instance().restart();
                },
        });
        return;
    }
    if (reply.err_code() > 0) return showRefusal(reply.err_code());
    // The player's data is filled in before the scene changes and the events go out, so that their
    // receivers can read it.
    GamePlayer& player = GamePlayer::instance();
    player.setPlayerID(reply.role().id());
    player.setRoleName(reply.role().name());
    player.setIcon(reply.role().icon());
    player.setAccount(m_account.username);
    player.setOpenServerTime(reply.open_server_time());
    // Saving waits for the accepted role login, so a server that refuses the role doesn't become
    // the stored one.
    saveUserAccount();
    m_state = LoginState::kEnterGame;
    switchScene("Login.InitDataScene");
    EventDispatcher::instance().dispatcher(activity_trailer_state_changed);
    EventDispatcher::instance().dispatcher(enter_game_server);
}

void LoginManager::onRegisterRoleRequest(const std::string& roleName, int icon, std::optional<int> serverId) {
    msg::msgc10002 request;
    request.set_sdkuid(m_account.username);
    request.set_channel(m_account.channel);
    request.set_login_channel(m_account.loginChannel);
    request.set_name(roleName);
    request.set_icon(icon);
    // The field stays unset, rather than empty, when there is no token.
    if (m_loginRecord && !m_loginRecord->login_token().empty()) request.set_login_token(m_loginRecord->login_token());
    // An explicit server comes first, then the current login server, then the stored one.
    // CreateRoleScene passes none and so gets the current one.
    request.set_chooseserverid(serverId.value_or(m_loginServer ? m_loginServer->getId() : m_account.serverId));
    Socket::instance().sendAndLock(request);
}

void LoginManager::onRegisterRoleReply(const msg::msgs10002& reply) {
    if (reply.err_code() != 0) {
        showRefusal(reply.err_code());
        // When the account is signed out, the observers aren't told of a refused name.
        // CreateRoleScene then keeps the typed name for use after the new sign-in.
        if (reply.err_code() != kSignedOut)
            notifyObservers(&LoginObserver::onRoleRefused,
                            std::vector(reply.minganci().begin(), reply.minganci().end()));
        return;
    }
    if (!m_loginServer) return;
    // The role must be added before the login, which reads its id from the server object. If that
    // login is refused, CreateRoleScene::submit() sees the role and repeats the login without
    // creating another.
    m_loginServer->addRole({reply.role().id(), reply.role().name()});
    onLoginGameServerRequest(m_loginServer->getId());
    GamePlayer& player = GamePlayer::instance();
    player.setRoleCreateTime(reply.role().create_time());
    player.setPlayerID(reply.role().id());
    player.setRoleName(reply.role().name());
    // Sent after the fields above are set, so that listeners find the new role in GamePlayer.
    EventDispatcher::instance().dispatcher(create_role);
}

// Names the role by the id in GamePlayer, so a role login or role creation must have set it
// before.
void LoginManager::onReloginServerRequest() {
    msg::msgc10005 request;
    request.set_role_id(GamePlayer::instance().getPlayerID());
    if (m_loginRecord) request.set_ver(m_loginRecord->ver());
    Socket::instance().send(request);
}

// ---------------------------------------------------------------- what can go wrong

void LoginManager::onConnectLostNotify() {
    // This function opens ReloginUI only if a connection to a game server is lost. The client connects to the login
    // server again when necessary.
    const bool wasOnGameServer = std::exchange(m_connectedServer, 0) != 0;
    notifyObservers(&LoginObserver::onConnectLost);
    // The exchange above leaves 0, so a repeated event without a new game connection opens no
    // further dialog.
    if (m_state < LoginState::kConnectingGameServer || !wasOnGameServer || !g_scene) return;
    g_scene->openDialog<ReloginUI>().setToConnectLost();
}

void LoginManager::onAccountConflictNotify(const msg::msgs10004& push) {
    if (push.not_used() != 0) return;
    // A ReloginUI that is already open stays as it is, so the notice doesn't put a second one on
    // top.
    if (!g_scene->getDialog<ReloginUI>()) g_scene->openDialog<ReloginUI>();
}

void LoginManager::switchAccount(bool loggedOut) {
    // Another window of the game may have saved its account since then. After the restart, the login dialog should show
    // the account of this window.
    if (m_state == LoginState::kEnterGame) saveUserAccount();
    m_state = LoginState::kFree;
    // With loggedOut set, the SDK isn't told to log out again.
    if (!loggedOut) SdkManager::instance().loginOut();
    Application::instance().restart();
}

// ---------------------------------------------------------------- servers

LoginManager::ServerPtr LoginManager::getServer(int serverId) const { return valueIn(m_servers, serverId); }

// An unknown id falls back to the current login server, and without one the result is "". If 99
// isn't in the list and the login server is 5, the name of 5 is returned.
std::string LoginManager::getServerAreaName(int serverId, bool haveServerName) const {
    const ServerPtr known = getServer(serverId), server = known ? known : m_loginServer;
    return server ? server->getAreaName(haveServerName) : "";
}

// Uses the same fallback as getServerAreaName().
std::string LoginManager::getServerTag(int serverId) const {
    const ServerPtr known = getServer(serverId), server = known ? known : m_loginServer;
    return server ? server->getTag() : "";
}
