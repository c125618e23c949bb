/*
 * Drives the client from the login dialog to the home scene while the tests play the server:
 * replies and pushes are given as protobuf text, and the messages the client sends are read back
 * from the link. The steps of the fixture build on one another, in the order account, list of
 * servers, connection to a game server, login of the lord and initial data, so a test stops at the
 * step it needs and checks the scene, the dialogs and the traffic there. Settings, the current
 * scene, the login manager and the saved records are global, so a test that logs in again first
 * leaves the old session with switchAccount() or the relogin dialog, or signs in again from the
 * choice of servers. The checks of account and lord names run without the fixture.
 */
#include <filesystem>
#include <nlohmann/json.hpp>

#include "Battle/BattleLoadingScene.h"
#include "Login/CreateRoleScene.h"
#include "Login/LoginManager.h"
#include "Login/LoginUI.h"
#include "Login/RegisterUI.h"
#include "Login/ReloginUI.h"
#include "Login/ServerListPanel.h"
#include "Login/SystemAnnouncePanel.h"
#include "Player/GamePlayer.h"
#include "Sdk/SdkManager.h"
#include "Setting.h"
#include "UI/ConfirmBox.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Login.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"
#include "support/OwnFiles.h"
#include "support/ScreenPictures.h"

namespace {

// The ids are out of order, so a test notices when the client relies on the order of the list.
// Server 1 has a lord, so connecting to it leads to the role login, while server 3 has none and
// leads to the creation of a lord. The role id is 2^53 + 1, which a double can't hold: a detour
// through floating point would turn ...993 into ...992.
constexpr const char* kServers =
    "server_list { id: 3 name: '官渡' ip: '10.0.0.3' port: 7003 state: 1 groupid: 2 }"
    "server_list { id: 1 name: '虎牢关' ip: '10.0.0.1' port: 7001 state: 3 groupid: 1"
    "  role_list { role_id: 9007199254740993 role_name: '刘备' } }"
    "server_list { id: 2 name: '赤壁' ip: '10.0.0.2' port: 7002 state: 2 groupid: 1 }";

// Starts each test at the open login dialog. The steps below clear link().sent before the message
// that matters, because nextSent() would otherwise return an older one.
class LoginRoadTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        enter("Login.LoginScene");
        wait(0.5f);  // until the login dialog opens
    }

    LoginManager& login() { return LoginManager::instance(); }
    // The frame after the switch lets the new scene take over before the caller looks for its
    // nodes.
    void enter(const char* path) {
        switchScene(path);
        frame();
    }
    // Returns null if no such dialog is open, so a test can also check that a dialog is absent.
    // Where the dialog must exist, the tests use needDialog(), which gives a reference.
    template <class D>
    D* dialog() {
        return scene().getDialog<D>();
    }
    // g_scene is null after the client has restarted itself. The name is then empty instead of a
    // crash.
    std::string sceneName() { return g_scene ? g_scene->getName() : ""; }

    // --- the steps of the login
    void sendAccount() {
        // An earlier signIn() has closed the dialog. The SDK login opens it again, so this step
        // also works from the choice of servers.
        if (!dialog<LoginUI>()) SdkManager::instance().login();
        tap(needDialog<LoginUI>(), "login");
        // The account is sent once the connection is answered, so clearing between the tap and the
        // answer leaves the account message as the first one.
        link().sent.clear();
        link().answer();
        EXPECT_EQ(nextSent().substr(0, 9), "msgc10000");
    }
    // Goes as far as the choice of a server. Tests pass their own list in protobuf text format to
    // get other servers, or an empty text for no servers.
    void signIn(const char* servers = kServers) {
        sendAccount();
        reply<msg::msgs10000>(servers);
        // Drops the request for the announcement, which the client sends as soon as it has the
        // list.
        link().sent.clear();
        reply<msg::msgs10008>("content: '欢迎'");
        // The announcement has opened a panel that would cover the scene. The wait lets it finish
        // closing before a test taps the scene.
        scene().closeAllDialog();
        wait(0.3f);
    }
    // Needs a list that contains this server, so signIn() comes first. It bypasses the login
    // button and therefore the consent to the terms and the check for maintenance.
    void connectTo(int server) {
        login().onLoginGameServerRequest(server);
        link().answer();
        frame();
    }
    // Uses server 1 because its entry in kServers has a lord. With a server without one, the
    // client would open the creation of a lord and not wait for this reply.
    void enterGame() {
        connectTo(1);
        // Removes the role login, so later checks see just what the client sends after it has
        // entered.
        link().sent.clear();
        reply<msg::msgs10001>("role { id: 9007199254740993 name: '刘备' icon: 2 } open_server_time: 1699000000");
        frame();
    }
    void finishLoading() {
        // This message ends the initial data. The home scene follows about half a second later, so
        // waiting one second is enough.
        reply<msg::msgs10203>();
        wait(1);
    }
};

// The first lord has a final animation, which replaces the sample.
class FinalLordTest : public LoginRoadTest {
protected:
    // The constructor runs before SetUp(), so the files exist before the first scene is entered.
    FinalLordTest() {
        // This description has no actions. The one below images/figures adds an animation, which
        // makes the figure final.
        m_files.write("figures/XuanRen1.json", R"({"kind": "figure"})");
        // A plain-text PPM with a single red pixel is enough for a frame of the animation.
        m_files.write("images/Lord.ppm", "P3 1 1 1  1 0 0\n");
        m_files.write("images/figures/XuanRen1.json",
                      R"({"kind": "figure", "actions": {"animation": {"frames": ["Lord.ppm"]}}})");
    }

private:
    // Declared as a member so that it lives until the test object is destroyed, which is after
    // TearDown().
    OwnFiles m_files;
};

}  // namespace

TEST_F(LoginRoadTest, HealthNoticeClosesAfterTwoSeconds) {
    enter("Login.AntiAddictScene");
    // The two checks lie at about 1.9 and 2.1 seconds, so they bracket the change of scene without
    // depending on the exact frame.
    wait(1.9f);
    EXPECT_EQ(sceneName(), "AntiAddictScene");
    wait(0.2f);
    EXPECT_EQ(sceneName(), "LoginScene");
}

TEST_F(LoginRoadTest, LoginLooksAsBefore) {
    g_setting.isDebug = false;  // without the fields for developers
    const ScreenPictures pictures;
    enter("Login.LoginScene");
    wait(0.7f);
    pictures.compare("sign-in");
    tap(needDialog<LoginUI>(), "register");
    wait(0.7f);
    pictures.compare("sign-up");
    needDialog<RegisterUI>().close();
    signIn();
    pictures.compare("servers");
}

TEST_F(LoginRoadTest, LoginLeadsToHomeScene) {
    // Walks the whole way once with a check at each step. The other tests take shortcuts through
    // the steps of the fixture.
    auto& dialog = needDialog<LoginUI>();
    dialog.need<TextInput>("account").setString("刘a1");
    dialog.need<TextInput>("password").setString("secret");
    tap(dialog, "login");
    EXPECT_EQ(link().address, "127.0.0.1:7000");
    link().answer();
    const std::string account = nextSent();
    for (const char* field : {"msgc10000", "passwd: \"secret\"", "ver: \"1.0\"", "type: 0"})
        EXPECT_NE(account.find(field), std::string::npos) << account;

    // While the client waits for the reply, a second tap sends nothing and the dialog keeps its text.
    link().address.clear();
    tap(dialog, "login");
    // The address was cleared before the tap, so an empty one proves that no second connection was
    // started.
    EXPECT_EQ(link().address, "");
    // The SDK login is what opens the dialog elsewhere. Here it must keep the existing one, which
    // the comparison of the pointers shows, or the typed text would be lost.
    SdkManager::instance().login();
    EXPECT_EQ(this->dialog<LoginUI>(), &dialog);

    reply<msg::msgs10000>(kServers);
    EXPECT_SENT("msgc10008", "channel: \"\" login_channel: \"\" platform: \"0\"");
    reply<msg::msgs10008>("content: '<A2>新服<A0>开启'");
    ASSERT_NE(this->dialog<SystemAnnouncePanel>(), nullptr);
    EXPECT_EQ(this->dialog<LoginUI>(), nullptr);
    tap(needDialog<SystemAnnouncePanel>(), "confirmButton");
    wait(0.3f);

    // Without consent to the terms, the button only shows a tip.
    EXPECT_EQ(textOf(scene(), "selectZone.name"), "官渡");
    // The selected server is 3, as no server has been saved yet and the highest id wins.
    tap(scene(), "login");
    EXPECT_EQ(tips(), std::vector<std::string>{"请先阅读并同意用户协议和隐私保护引导"});
    tap(scene(), "argeeInfo.argee");
    // Server 1 is requested directly because the selected server 3 has no lord, and this test
    // needs the role login.
    login().onLoginGameServerRequest(1);
    EXPECT_EQ(link().address, "10.0.0.1:7001");
    link().answer();
    const std::string role = nextSent();
    // The id must arrive digit for digit. Rounding to a double would give 9007199254740992.
    EXPECT_NE(role.find("msgc10001 {role_id: 9007199254740993"), std::string::npos) << role;
    // The password belongs to the login server and must not be sent on to a game server.
    EXPECT_EQ(role.find("secret"), std::string::npos);

    reply<msg::msgs10001>("role { id: 9007199254740993 name: '刘备' icon: 2 } open_server_time: 1699000000");
    frame();
    EXPECT_EQ(sceneName(), "InitDataScene");
    EXPECT_EQ(GamePlayer::instance().getPlayerID(), 9007199254740993);
    // The record keeps the server for the next login but not the password, which is stored through
    // Device under the name of the account.
    EXPECT_EQ(Files::loadRecord("account")["serverId"], 1);
    EXPECT_EQ(Files::loadRecord("account").dump().find("secret"), std::string::npos);
    EXPECT_EQ(Device::loadPassword("刘a1"), "secret");

    finishLoading();
    EXPECT_EQ(sceneName(), "MenuScene");
}

TEST_F(LoginRoadTest, LoginDialogWorksWithKeyboard) {
    auto& dialog = needDialog<LoginUI>();
    Input& input = Application::instance().input();
    dialog.need<TextInput>("account").focus();
    // The old text shows that Tab also selects the content of the field: the typed "new" replaces
    // "saved" and is not appended to it.
    dialog.need<TextInput>("password").setString("saved");
    input.key("Tab", true);
    EXPECT_TRUE(dialog.need<TextInput>("password").hasFocus());
    input.text("new");
    EXPECT_EQ(dialog.need<TextInput>("password").getString(), "new");
    // One Tab led from the account to the password, and three more lead back, so the focus goes
    // round four stops.
    for (int i = 0; i < 3; ++i) input.key("Tab", true);
    EXPECT_TRUE(dialog.need<TextInput>("account").hasFocus());
    // Return in a text field must start the login just as the button does.
    input.key("Return", true);
    EXPECT_EQ(link().address, "127.0.0.1:7000");
}

// The connection breaks, or the server stops replying, at different moments during and after the login. The player must
// then be able to log in again.
TEST_F(LoginRoadTest, PlayerCanLogInAgainAfterLostConnection) {
    // A moment at which the connection is disturbed. Each entry starts from the open login dialog,
    // so the end of the loop below has to restore that state.
    struct Place {
        const char* name;
        std::function<void()> reach;
        // True if the client must show the relogin dialog. Otherwise the player is still before
        // the choice of a server or at it, and can start again from the login scene.
        bool needsRelogin;
        // Seconds after which the client must have noticed that the server is silent. 0: the test doesn't check a
        // silent server here.
        float patience = 0;
    };
    // Server 3 has no lord, so connecting to it opens the creation of one.
    const auto newRole = [this] { signIn(), connectTo(3); };
    const std::vector<Place> places{
        {"after the account was sent", [this] { sendAccount(); }, false, 16},
        {"before the announcement arrives", [this] { sendAccount(), reply<msg::msgs10000>(kServers); }, false, 16},
        {"at the choice of a server", [this] { signIn(); }, false},
        {"at the creation of a lord", newRole, true},
        {"after the new lord was sent", [&] { newRole(), login().onRegisterRoleRequest("新君", 1); }, true, 16},
        {"after the role login was sent", [this] { signIn(), connectTo(1); }, true, 16},
        {"while the initial data is loaded", [this] { signIn(), enterGame(); }, true, 61},
        {"before the home scene opens", [this] { signIn(), enterGame(), reply<msg::msgs10203>(), wait(0.4f); }, true},
        {"in the home scene", [this] { signIn(), enterGame(), finishLoading(); }, true},
        {"while a fight is loaded",
         [this] {
             // The loading scene is opened directly, without a request for a fight, because only
             // the loss of the connection matters here.
             signIn(), enterGame(), finishLoading();
             switchScene<BattleLoadingScene>();
             frame();
         },
         true},
    };
    for (const Place& place : places) {
        for (const bool isSilent : {false, true}) {
            // Without a limit there is nothing to wait for, so such a place is tested only with a
            // broken connection.
            if (isSilent && place.patience == 0) continue;
            SCOPED_TRACE(std::string(place.name) + (isSilent ? ": the server is silent" : ": the connection breaks"));
            place.reach();
            if (!isSilent) link().lose();
            // A broken connection must be noticed within two seconds. Silence can only be noticed
            // by a timeout, so it gets the time given for the place.
            wait(isSilent ? place.patience : 2);
            // A request that was waiting for its reply may have locked the screen. If the lock
            // stayed, the player could not tap anything.
            EXPECT_FALSE(scene().isTouchLocked());
            auto* relogin = dialog<ReloginUI>();
            // An assertion, because the rest of the loop would fail in confusing ways from the
            // wrong dialog. Both directions count: a relogin dialog where none is needed is also
            // an error.
            ASSERT_EQ(relogin != nullptr, place.needsRelogin);
            if (relogin) {
                EXPECT_EQ(textOf(*relogin, "reason"), "网络出现异常，请重新登录");
                tap(*relogin, "login");
                EXPECT_EQ(g_scene, nullptr);  // the client restarts
                // After the restart there is no scene, so the test opens the login scene itself,
                // as a fresh start would.
                enter("Login.LoginScene");
                wait(0.5f);
            } else if (!dialog<LoginUI>()) {
                // Neither dialog is open at the choice of a server. The player starts from the
                // background of the scene.
                tap(scene(), "bg");
            }
            // The player can log in again.
            signIn();
            enterGame();
            EXPECT_EQ(sceneName(), "InitDataScene");
            // Leaves the session, so the next place begins at the login dialog again.
            login().switchAccount();
            frame();
            enter("Login.LoginScene");
            wait(0.5f);
        }
    }
}

TEST_F(LoginRoadTest, LoginCanBeRepeatedWhenServerIsUnreachable) {
    // The second round shows that a failed attempt leaves nothing behind that blocks the next one.
    for (int i = 0; i < 2; ++i) {
        tap(needDialog<LoginUI>(), "login");
        // The screen is locked while the connection is being made, and the failure has to release
        // it.
        EXPECT_TRUE(scene().isTouchLocked());
        link().answer(false);
        EXPECT_FALSE(scene().isTouchLocked());
        EXPECT_EQ(tips().size(), 1u);
        // The tip must be gone before the next round counts its own, or there would be two.
        wait(2);
    }
    signIn();
    login().onLoginGameServerRequest(1);
    link().answer(false);
    EXPECT_EQ(tips().size(), 1u);
    // The game server was not reached, so the player still has his list of servers and a tip is
    // enough.
    EXPECT_EQ(dialog<ReloginUI>(), nullptr);
    // Connects once more without a new sign-in, so the failure must not have discarded the account
    // or the list.
    enterGame();
    EXPECT_EQ(sceneName(), "InitDataScene");
}

TEST_F(LoginRoadTest, LoginDialogStaysOpenWhenAccountIsRefused) {
    struct Refusal {
        int code;
        const char* tip;
    };
    // The first two codes have texts of their own. Code 8 has none and falls back to the general
    // text with the number.
    for (const Refusal& refusal : {Refusal{10006, "账号不存在"}, {10007, "密码错误"}, {8, "错误码:8"}}) {
        sendAccount();
        reply<msg::msgs10000>("err_code: " + std::to_string(refusal.code));
        EXPECT_EQ(tips(), std::vector<std::string>{refusal.tip});
        // Exactly one dialog means that the login dialog stayed and no second one was put over it.
        EXPECT_EQ(scene().getAllDialogs().size(), 1u);
        wait(2);
    }
    signIn();
    EXPECT_EQ(dialog<LoginUI>(), nullptr);
}

TEST_F(LoginRoadTest, RefusedAccountDoesNotReplaceCurrentAccount) {
    // The first account is accepted and the second refused. The current account may change only
    // when the reply is a success, not when the request is sent.
    login().onLoginLoginServerRequest({.sdkuid = "first"});
    link().answer();
    reply<msg::msgs10000>(kServers);
    login().onLoginLoginServerRequest({.sdkuid = "second"});
    link().answer();
    reply<msg::msgs10000>("err_code: 10007");
    // Both account messages are dropped, so the next message is the role login, and it must name
    // the first account.
    link().sent.clear();
    connectTo(1);
    EXPECT_NE(nextSent().find("sdkuid: \"first\""), std::string::npos);
    EXPECT_EQ(login().getUserAccount().username, "first");
}

TEST_F(LoginRoadTest, RoleLoginCanBeRepeatedAfterRefusal) {
    signIn();
    connectTo(1);
    link().sent.clear();
    // This code has no special treatment: the client shows the number and keeps the connection.
    reply<msg::msgs10001>("err_code: 77");
    EXPECT_EQ(tips(), std::vector<std::string>{"错误码:77"});
    login().onLoginGameServerRequest(1);
    EXPECT_EQ(nextSent().substr(0, 9), "msgc10001");  // over the same connection

    // After this code, the client needs a new connection.
    reply<msg::msgs10001>("err_code: 10001");
    EXPECT_NE(dialog<LoginUI>(), nullptr);
    // Clearing the address proves that the next request connects anew, although the server is the
    // same as before.
    link().address.clear();
    login().onLoginGameServerRequest(1);
    EXPECT_EQ(link().address, "10.0.0.1:7001");
    link().answer();
    // In the reply to the role login, negative codes mean success.
    reply<msg::msgs10001>("err_code: -1 role { id: 5 }");
    // A check for any code other than zero would treat -1 as a refusal and leave the player
    // outside.
    EXPECT_EQ(login().getState(), LoginState::kEnterGame);
}

TEST_F(LoginRoadTest, RefusedVersionRemovesUpdates) {
    // Saving the record creates the folder Update, which the test needs to see it removed.
    Files::saveRecord("Update/version", {{"main", 1}, {"sub", 9}});
    signIn();
    connectTo(1);
    reply<msg::msgs10001>("err_code: 12");
    ASSERT_NE(dialog<ConfirmBox>(), nullptr);
    // The updates must still be there while the question is open. They are removed, and the client
    // restarts, only after the player confirms.
    EXPECT_TRUE(std::filesystem::exists(Files::writablePath() + "/Update"));
    tap(needDialog<ConfirmBox>(), "ok");
    EXPECT_FALSE(std::filesystem::exists(Files::writablePath() + "/Update"));
    EXPECT_EQ(g_scene, nullptr);
}

TEST_F(LoginRoadTest, ChangeOfServerOpensNewConnection) {
    signIn();
    connectTo(1);
    link().sent.clear();
    reply<msg::msgs10001>("err_code: 77");
    // The refusal has left the connection to server 1 open. Reusing it, as for a repeated login to
    // the same server, would send the role login to the wrong server.
    login().onLoginGameServerRequest(3);
    EXPECT_EQ(link().address, "10.0.0.3:7003");
    // The new connection has not been answered yet, so the role login has to wait.
    EXPECT_NOTHING_SENT();
}

TEST_F(LoginRoadTest, AccountCanBeChangedWhenServerIsUnreachable) {
    signIn();
    login().onLoginGameServerRequest(1);
    link().answer(false);
    sendAccount();
    // The last address was that of a game server. A new account must go to the login server again.
    EXPECT_EQ(link().address, "127.0.0.1:7000");
}

TEST_F(LoginRoadTest, LoginElsewhereShowsOneMessage) {
    signIn();
    enterGame();
    // The message has a meaning only when it is empty. With this field set, it must not throw the
    // player out.
    push<msg::msgs10004>("not_used: 1");
    EXPECT_EQ(dialog<ReloginUI>(), nullptr);
    push<msg::msgs10004>();
    // The second message arrives while the dialog is open and must not put another one on top.
    push<msg::msgs10004>();
    ASSERT_NE(dialog<ReloginUI>(), nullptr);
    EXPECT_EQ(scene().getAllDialogs().size(), 1u);
    EXPECT_EQ(textOf(needDialog<ReloginUI>(), "reason"), "您的账号已在其他设备登录");
    tapAt({4, 4});  // outside the dialog
    // A tap outside must not close this dialog, since the session is over and the player would be
    // left in a dead scene.
    EXPECT_NE(dialog<ReloginUI>(), nullptr);
}

TEST_F(LoginRoadTest, LoadingProgressCountsInitialMessages) {
    signIn();
    enterGame();
    const auto share = [this] { return textOf(scene(), "LoadingLayout.progress.state"); };
    push<msg::msgs10200>("id: 5 level: 1");
    push<msg::msgs10200>("id: 5 level: 1");  // the same message counts only once
    push<msg::msgs10202>();
    frame();
    // 2 / 18 is 11.1 percent, shown as 11%. If the repeated message counted, 3 / 18 would give
    // more than 16 percent.
    EXPECT_EQ(share(), "11%");  // 2 of 18 messages
    link().sent.clear();
    // Loading ends with this message even though most of the 18 have not arrived, so the progress
    // is only a display and not the condition.
    push<msg::msgs10203>();
    EXPECT_SENT("msgc11200", "");  // the first request after the initial data
    // The checks at 0.4 and 0.6 seconds bracket the delay before the home scene opens.
    wait(0.4f);
    EXPECT_EQ(sceneName(), "InitDataScene");
    wait(0.2f);
    EXPECT_EQ(sceneName(), "MenuScene");
}

// ---------------------------------------------------------------- what the client saves

TEST_F(LoginRoadTest, LastServerIsSelectedAtNextLogin) {
    signIn();
    EXPECT_EQ(login().getLoginServer()->getId(), 3);  // the newest server
    // Entering the game is what saves the server, here 1, which differs from the one selected by
    // default.
    enterGame();
    login().switchAccount();
    frame();
    enter("Login.LoginScene");
    wait(0.5f);
    signIn();
    EXPECT_EQ(login().getLoginServer()->getId(), 1);
    signIn("server_list { id: 2 } server_list { id: 8 }");  // the last server doesn't exist any more
    // Neither server is the saved one, so the choice falls back to the highest id, 8 rather than
    // 2.
    EXPECT_EQ(login().getLoginServer()->getId(), 8);
    signIn("");
    // An empty list gives no selection at all, so users of getLoginServer() must expect null.
    EXPECT_EQ(login().getLoginServer(), nullptr);
    EXPECT_FALSE(isShown(scene(), "selectZone"));
}

// Two players can use the same folder, each in a window of his own.
TEST_F(LoginRoadTest, WindowKeepsItsAccountAfterLoginInAnotherWindow) {
    needDialog<LoginUI>().need<TextInput>("account").setString("first");
    needDialog<LoginUI>().need<TextInput>("password").setString("secret");
    signIn();
    enterGame();
    // Stands for the other window, which writes its account into the shared record.
    Files::saveRecord("account", {{"username", "second"}});
    link().lose();
    tap(needDialog<ReloginUI>(), "login");
    enter("Login.LoginScene");
    wait(0.5f);
    // After the restart, this window uses the account it remembers and not the one from the shared
    // record, which would be "second".
    EXPECT_EQ(needDialog<LoginUI>().need<TextInput>("account").getString(), "first");
    EXPECT_EQ(needDialog<LoginUI>().need<TextInput>("password").getString(), "secret");
}

TEST_F(LoginRoadTest, LoginAcceptsDamagedAndOldAccountFiles) {
    // The first two records have values of the wrong type: a number and null as names, a text as
    // the id of a server and an array as the password. They only have to be survived, so nothing
    // is checked after them.
    const std::vector<nlohmann::json> files{{{"username", 7}, {"serverId", "three"}},
                                            {{"username", nullptr}, {"password", {1, 2}}},
                                            {{"username", "old"}, {"password", "kept"}, {"serverId", 3}}};
    for (const auto& file : files) {
        Files::saveRecord("account", file);
        // Makes the client forget the account in memory, so that it reads the record written
        // above.
        login().switchAccount();
        frame();
        enter("Login.LoginScene");
    }
    // The last file has the format of an older client, which saved the password in it.
    EXPECT_EQ(login().getUserAccount().username, "old");
    EXPECT_EQ(login().getUserAccount().password, "kept");
    wait(0.5f);
    signIn();
    enterGame();
    // The first login with an old record moves the password: it is removed from the file and
    // stored through Device.
    EXPECT_FALSE(Files::loadRecord("account").contains("password"));
    EXPECT_EQ(Device::loadPassword("old"), "kept");
}

TEST_F(LoginRoadTest, ConsentIsSaved) {
    // The same tap switches consent on in the first round and off in the second, so both values
    // are saved and read again.
    for (const bool consents : {true, false}) {
        wait(0.5f);  // until the login dialog opens
        scene().closeAllDialog();
        wait(0.3f);
        tap(scene(), "argeeInfo.argee");
        EXPECT_EQ(isShown(scene(), "argeeInfo.argee.text"), consents);
        // A new scene builds its check mark from the saved value, not from the state of the old
        // one.
        enter("Login.LoginScene");
        EXPECT_EQ(isShown(scene(), "argeeInfo.argee.text"), consents);
    }
}

// ---------------------------------------------------------------- servers

TEST_F(LoginRoadTest, ServersAreSortedAndNumberedWithinTheirGroup) {
    g_setting.platform = Platform::Android;
    EXPECT_EQ(LoginUtil::getPackageId(), 1);
    // The text must be a number as a whole: "2" gives package 2, while "2a" and the empty text
    // fall back to 1.
    for (const auto& [censoring, package] : {std::pair{"2", 2}, {"2a", 1}, {"", 1}}) {
        g_serverConfig.censoring = censoring;
        EXPECT_EQ(LoginUtil::getPackageId(), package) << censoring;
    }
    // The censoring is empty after the loop, which alone would give 1, so the 2 comes from this
    // setting.
    g_setting.isSingleServerZone = true;
    EXPECT_EQ(LoginUtil::getPackageId(), 2);
    reply<msg::msgs10000>(
        "server_list { id: 12 name: 'd' groupid: 2 } server_list { id: 10 name: 'a' groupid: 0 }"
        "server_list { id: 11 name: 'b' groupid: 1 } server_list { id: 13 name: 'e' groupid: 9 }");
    std::string list;
    for (const auto& server : login().getServerListWithSort())
        list += server->getAreaName(true) + (server->isRecommand() ? "* " : " ");
    // The servers arrive as 12, 10, 11, 13 and come out by id. Server 11 of group 1 is numbered 2
    // after server 10 of group 0, while groups 2 and 9 start at 1. Group 9 has no letter. The star
    // marks a recommended server.
    EXPECT_EQ(list, "V1-a D2-b* Q1-d* 1-e* ");
    EXPECT_EQ(login().getServerAreaName(11, false), "D-2");
    // This is not an error code. The selected server is 13, the newest, whose group has no letter,
    // so its empty prefix, the hyphen and its number 1 form "-1".
    EXPECT_EQ(login().getServerAreaName(999, false), "-1");  // unknown server: returns the selected one
}

TEST_F(LoginRoadTest, ServerListShowsTenServersPerTab) {
    std::string servers;
    // 23 servers fill two tabs of ten and leave three for the newest tab. The lord on server 4
    // puts that server on the tab of the player's own servers.
    for (int i = 1; i <= 23; ++i)
        servers += "server_list { id: " + std::to_string(i) + " name: 's' groupid: 1 " +
                   (i == 4 ? "role_list { role_id: 9 }" : "") + "}";
    signIn(servers.c_str());
    tap(scene(), "selectZone.changeBtn");
    auto& panel = needDialog<ServerListPanel>();
    // Both lists are held by reference, so the checks below see the content after each change of
    // tab.
    const auto& tabs = panel.need<ScrollView>("typelist").getItems();
    const auto& cells = panel.need<ScrollView>("zoneScrollView").getItems();
    const auto firstCell = [&] { return cells.empty() ? "" : cells.front()->need<Label>("name").getShownText(); };
    // Two special tabs and three for the ranges, the newest range first. Within a range the lowest
    // number comes first.
    ASSERT_EQ(tabs.size(), 5u);
    const std::vector<std::tuple<const char*, size_t, const char*>> expected{{"我的服务器", 1, "4区 s"},
                                                                             {"推荐服务器", 1, "23区 s"},
                                                                             {"21-23区", 3, "21区 s"},
                                                                             {"11-20区", 10, "11区 s"},
                                                                             {"1-10区", 10, "1区 s"}};
    for (size_t i = 0; i < expected.size(); ++i) {
        const auto& [caption, count, first] = expected[i];
        tap(*tabs[i]);
        // The caption is the last child of the node "light", which has no name to look it up by
        // here.
        EXPECT_EQ(dynamic_cast<Label&>(*tabs[i]->need("light").getChildren().back()).getString(), caption);
        EXPECT_EQ(cells.size(), count) << caption;
        EXPECT_EQ(firstCell(), first);
    }
    // Goes from ten rows back to one, the case in which leftover rows would show.
    tap(*tabs[0]);
    EXPECT_EQ(cells.size(), 1u);  // no rows of the longer list are left
    tap(*tabs[4]);
    // The second row of the range 1-10 is server 2. Choosing it closes the panel and changes the
    // selection in the scene.
    tap(*cells[1]);
    wait(0.3f);
    EXPECT_EQ(dialog<ServerListPanel>(), nullptr);
    EXPECT_EQ(textOf(scene(), "selectZone.area"), "2区");
}

TEST_F(LoginRoadTest, ServerListHasOneTabPerGroup) {
    g_setting.platform = Platform::Android;
    // Group 1 has three servers, numbered 1 to 3 by id, and group 2 has one. Server 4 has the
    // highest id and is therefore selected.
    signIn(
        "server_list { id: 1 name: 'a' groupid: 1 } server_list { id: 3 name: 'c' groupid: 1 }"
        "server_list { id: 2 name: 'b' groupid: 1 role_list { role_id: 9 } } server_list { id: 4 name: 'd' groupid: 2 "
        "}");
    tap(scene(), "selectZone.changeBtn");
    auto& panel = needDialog<ServerListPanel>();
    const auto last = [&] { return panel.need<Label>("lastZone.zone.ServerItemView.name").getShownText(); };
    EXPECT_EQ(last(), "1区 d");  // the selected server
    tap(panel, "tabs.fenye1");
    // Server 2 is the second of its group. The lord on it outweighs server 3, which has the higher
    // id.
    EXPECT_EQ(last(), "2区 b");  // the server on which the player has a lord, although another one is newer
    EXPECT_FALSE(isShown(panel, "tabs.fenye3"));
}

TEST_F(LoginRoadTest, LoginIsRefusedWhenServerIsInMaintenance) {
    signIn("server_list { id: 2 state: 2 }");
    // Consent is given first, as the tap on the button would otherwise end with the tip about the
    // terms.
    tap(scene(), "argeeInfo.argee");
    link().address.clear();
    tap(scene(), "login");
    EXPECT_EQ(tips(), std::vector<std::string>{"服务器正在维护中，请选择其他服进行登录"});
    // The refusal happens in the client, without trying to reach the server.
    EXPECT_EQ(link().address, "");
}

TEST_F(LoginRoadTest, AnnouncementOpensWithoutConnection) {
    signIn();
    link().lose();
    tap(scene(), "SystemPopup");
    EXPECT_NE(dialog<SystemAnnouncePanel>(), nullptr);
    // Without a connection no reply can come, so waiting for one would lock the screen for good.
    EXPECT_FALSE(scene().isTouchLocked());
}

// ---------------------------------------------------------------- new accounts

TEST(RegisterUITest, FindFaultReturnsReasonForInvalidAccount) {
    const std::string longest(20, 'p');
    // The cases lie on the limits: a name of 15 characters passes and one of 16 is too long, and a
    // password of 20 passes and one of 21 is too long. The order of the checks matters too: "a"
    // and "b" are reported as unequal, although both are also too short.
    const std::vector<std::tuple<std::string, std::string, std::string, std::string>> cases{
        {"", "secret1", "secret1", "userNameNil"},
        {"a", "secret1", "secret1", "userNameShort"},
        {"a123456789012345", "secret1", "secret1", "userNameLong"},
        {"a_b", "secret1", "secret1", "userInvalid"},
        {"刘", "secret1", "secret1", "userInvalid"},
        {"管理员大人刘备", "secret1", "secret1", "userInvalid"},
        {"ab", "a", "b", "passwordNotEqual"},
        {"ab", "", "", "passwordNil"},
        {"ab", "12345", "12345", "passwordShort"},
        {"ab", longest + "p", longest + "p", "passwordLong"},
        {"ab", "secret!", "secret!", "passwordInvalid"},
        {"a12345678901234", longest, longest, ""},
    };
    for (const auto& [name, password, repeated, fault] : cases)
        EXPECT_EQ(RegisterUI::findFault(name, password, repeated), fault) << name << " " << password;
}

TEST_F(LoginRoadTest, LoginDialogAcceptsPastedAccountAndChannel) {
    Device::setClipboard("pasted1");
    // The key goes to the dialog and not to a text field, so pasting works without focus on the
    // account.
    needDialog<LoginUI>().onKeyDown("Ctrl+V");
    needDialog<LoginUI>().need<TextInput>("channel").setString("5");
    g_setting.innerUsed = true;
    // Nothing changes between the rounds except the login itself. The first uses the channels 1
    // and 1001 in place of the typed one, and the second uses the typed 5.
    for (const char* channel : {"channel: \"1\" login_channel: \"1001\"", "channel: \"5\" login_channel: \"\""}) {
        tap(needDialog<LoginUI>(), "login");
        link().answer();
        // A position of 0 means that the message starts with this text, so the order of the fields
        // is checked as well.
        EXPECT_EQ(nextSent().find("msgc10000 {sdkuid: \"pasted1\" " + std::string(channel)), 0u) << channel;
        // A refusal keeps the dialog and its text, which the second round needs.
        reply<msg::msgs10000>("err_code: 10007");
    }
}

TEST_F(LoginRoadTest, RegistrationSignsInWithNewAccount) {
    tap(needDialog<LoginUI>(), "register");
    auto& form = needDialog<RegisterUI>();
    form.need<TextInput>("account").setString("newlord");
    form.need<TextInput>("password1").setString("secret1");
    tap(form, "submitBtn");
    EXPECT_EQ(tips(), std::vector<std::string>{"两次输入的密码不一致"});
    form.need<TextInput>("password2").setString("secret1");
    tap(form, "submitBtn");
    link().answer();
    EXPECT_SENT("msgc10006", "account: \"newlord\" passwd: \"secret1\" channel: \"\" login_channel: \"\"");
    // Lets the tip about the passwords disappear, as the next check counts the tips.
    wait(2);
    reply<msg::msgs10006>("err_code: 10013");
    EXPECT_EQ(tips().size(), 1u);
    EXPECT_NE(dialog<RegisterUI>(), nullptr);
    // Success closes the form and starts the login without another tap, over a connection that has
    // to be answered again.
    reply<msg::msgs10006>();
    EXPECT_EQ(dialog<RegisterUI>(), nullptr);
    link().answer();
    EXPECT_EQ(nextSent().substr(0, 30), "msgc10000 {sdkuid: \"newlord\" c");
}

TEST_F(LoginRoadTest, LoginDialogRecommendsRegistrationUntilPlayerHasAccount) {
    const auto kindOf = [this](const char* button) { return needDialog<LoginUI>().need<Button>(button).getKind(); };
    // The developer account is filled in at this point, but it doesn't count as an account of the
    // player.
    EXPECT_EQ(kindOf("register"), Button::Kind::Primary);
    EXPECT_EQ(kindOf("login"), Button::Kind::Secondary);
    needDialog<LoginUI>().need<TextInput>("account").setString("newlord");
    signIn();
    // Entering the game saves the account, and from then on the dialog puts the login first.
    enterGame();
    login().switchAccount();
    frame();
    enter("Login.LoginScene");
    wait(0.5f);
    EXPECT_EQ(kindOf("register"), Button::Kind::Secondary);
    EXPECT_EQ(kindOf("login"), Button::Kind::Primary);
}

TEST_F(LoginRoadTest, LoginDialogHasFieldsForDevelopersOnlyInDebugMode) {
    EXPECT_TRUE(isShown(needDialog<LoginUI>(), "channel"));
    EXPECT_EQ(needDialog<LoginUI>().need<TextInput>("account").getString(), "dev");
    // Resets all settings, not just the debug mode, so the developer account is gone too. The
    // dialog has to be opened again to show this.
    g_setting = {};
    login().switchAccount();
    frame();
    enter("Login.LoginScene");
    wait(0.5f);
    EXPECT_FALSE(isShown(needDialog<LoginUI>(), "channel"));
    EXPECT_EQ(needDialog<LoginUI>().need<TextInput>("account").getString(), "");
    EXPECT_EQ(needDialog<LoginUI>().need<Button>("register").getKind(), Button::Kind::Primary);
}

// Earlier versions filled in this account for all players, so they have never typed its password.
TEST_F(LoginRoadTest, StoredDeveloperAccountIsFilledInWithPassword) {
    g_setting = {};
    Device::savePassword("dev", "");  // as without a keyring
    Files::saveRecord("account", {{"username", "dev"}});
    login().switchAccount();
    frame();
    enter("Login.LoginScene");
    wait(0.5f);
    const auto& dialog = needDialog<LoginUI>();
    EXPECT_EQ(dialog.need<TextInput>("account").getString(), "dev");
    // The stored password is empty, so this text is supplied by the client. With an empty field,
    // the player would be stuck with an account he doesn't know.
    EXPECT_EQ(dialog.need<TextInput>("password").getString(), "dev");
    EXPECT_EQ(dialog.need<Button>("login").getKind(), Button::Kind::Primary);
}

// Otherwise, the player would type his password into the field of the account, where everybody can read it.
TEST_F(LoginRoadTest, PasswordFieldHasFocusWhenOnlyPasswordIsMissing) {
    // Returns a reference into the current scene. It is used at once, because the next call
    // replaces the scene and with it the dialog.
    const auto openLogin = [this](const char* password) -> LoginUI& {
        Device::savePassword("newlord", password);
        Files::saveRecord("account", {{"username", "newlord"}});
        login().switchAccount();
        frame();
        enter("Login.LoginScene");
        wait(1);
        return needDialog<LoginUI>();
    };
    EXPECT_TRUE(openLogin("").need<TextInput>("password").hasFocus());
    // With the password present, nothing is missing and the focus stays at the first field.
    EXPECT_TRUE(openLogin("secret").need<TextInput>("account").hasFocus());
}

TEST_F(LoginRoadTest, TestAccountConnectsToItsServer) {
    // The last two parts are the channel and the login channel. What precedes them is the account,
    // which may itself contain the separator: "robot@12".
    g_setting.testAccounts = {"robot@12@1@1001"};
    // This scene logs in by itself, without a tap, so older messages must be removed before it
    // opens.
    link().sent.clear();
    enter("Login.TestLoginScene");
    link().answer();
    EXPECT_EQ(nextSent().find("msgc10000 {sdkuid: \"robot@12\" channel: \"1\" login_channel: \"1001\""), 0u);
    link().address.clear();
    reply<msg::msgs10000>();  // the list of servers can be empty
    EXPECT_EQ(link().address, "");
    reply<msg::msgs10000>(kServers);
    // The server is chosen without a tap as well. It is 3, the one with the highest id.
    EXPECT_EQ(link().address, "10.0.0.3:7003");
}

TEST_F(LoginRoadTest, DeveloperAccountIsMissingOnPhones) {
    EXPECT_EQ(login().getUserAccount().username, "dev");
    g_setting = {.platform = Platform::Android};
    login().switchAccount();
    frame();
    // The joined text is empty only if both parts are, so one check covers the setting and the
    // account.
    EXPECT_EQ(g_setting.developerAccount + login().getUserAccount().username, "");
}

// ---------------------------------------------------------------- new lords

TEST(CreateRoleSceneTest, FindFaultReturnsReasonForInvalidName) {
    // The limits count characters, not bytes: seven Chinese characters pass, although they take 21
    // bytes in UTF-8, and eight are too long. Spaces and colour tags are refused because the name
    // is shown in text that understands such tags.
    const std::pair<const char*, const char*> cases[] = {
        {"", "名字不能为空!"},          {"刘", "君主名不能少于2个字!"},  {"刘关张赵马黄魏姜", "君主名不能多于7个字!"},
        {"刘 备", "名字中有无效字符!"}, {"刘<A0>", "名字中有无效字符!"}, {"ab", ""},
        {"刘关张赵马黄魏", ""},
    };
    for (const auto& [name, fault] : cases) EXPECT_EQ(CreateRoleScene::findFault(name), fault) << name;
}

TEST(CreateRoleSceneTest, MarkWordsColorsForbiddenWords) {
    using Words = std::vector<std::string>;
    // The first case marks each occurrence, and the second joins neighbouring words under one tag.
    // In the third, the dot is taken literally and not as a pattern, and the empty word, which
    // would match everywhere, is skipped.
    const std::tuple<const char*, Words, const char*> cases[] = {
        {"坏人坏", {"坏"}, "<R0>坏<A0>人<R0>坏<A0>"},
        {"R0坏", {"坏", "R0", "A0"}, "<R0>R0坏<A0>"},  // words are not marked inside of a tag
        {"a.b", {".", ""}, "a<R0>.<A0>b"},
        {"好名", {}, "好名"},
    };
    for (const auto& [name, words, marked] : cases) EXPECT_EQ(CreateRoleScene::markWords(name, words), marked);
}

TEST_F(LoginRoadTest, CreationOfLordContinuesAfterNewLogin) {
    signIn();
    connectTo(2);  // not the server that is selected at first
    // The typed name must survive the loss of the session and the change of scene.
    scene().need<TextInput>("name").setString("好名字");
    reply<msg::msgs10002>("err_code: 10001");
    EXPECT_NE(dialog<LoginUI>(), nullptr);
    link().address.clear();
    // No server is requested afterwards. The client itself returns to server 2, where the creation
    // was interrupted, and not to the selected server.
    signIn();
    EXPECT_EQ(link().address, "10.0.0.2:7002");
    link().answer();
    frame();
    EXPECT_EQ(sceneName(), "CreateRoleScene");
    EXPECT_EQ(scene().need<TextInput>("name").getString(), "好名字");
    EXPECT_TRUE(isShown(scene(), "name"));
}

TEST_F(FinalLordTest, FinalFigureOfLordStandsAloneInMiddle) {
    signIn();
    connectTo(3);
    const auto& figures = scene().need("effect").getChildren();
    ASSERT_EQ(figures.size(), 1u);
    // With a single figure, the offset that would make room for a second one must be gone.
    EXPECT_EQ(figures.front()->getPosition().x, 0);
}

TEST_F(LoginRoadTest, NewLordIsCreatedAndEntersGame) {
    signIn();
    connectTo(3);
    EXPECT_EQ(sceneName(), "CreateRoleScene");
    wait(1);
    auto& name = scene().need<TextInput>("name");
    tap(scene(), "button");
    EXPECT_EQ(tips(), std::vector<std::string>{"名字不能为空!"});
    EXPECT_NOTHING_SENT();
    tap(scene(), "random");
    // The name from the button has to pass the same check as a typed one.
    EXPECT_EQ(CreateRoleScene::findFault(name.getString()), "");

    // The second portrait is the one on the right.
    tapAt(scene().worldBox().getCenterXY() + Vec{170, -44});
    wait(2);
    name.setString("坏名字");
    name.focus();
    // The second Return comes while the first request is still waiting for its reply.
    for (int i = 0; i < 2; ++i) Application::instance().input().key("Return", true);
    // The protobuf text format writes the bytes of the Chinese name as octal escapes. The icon 2
    // comes from the tap on the right portrait.
    EXPECT_SENT("msgc10002",
                "sdkuid: \"dev\" channel: \"\" login_channel: \"\" name: \"\\345\\235\\217\\345\\220\\215\\345"
                "\\255\\227\" icon: 2 chooseserverid: 3");
    reply<msg::msgs10002>("err_code: 10014 minganci: '坏'");
    // The input field can't show colours, so a label with the marked name takes its place until
    // the player taps it to type again.
    EXPECT_FALSE(isShown(scene(), "name"));
    EXPECT_EQ(textOf(scene(), "nameText"), "<R0>坏<A0>名字");
    tap(scene(), "contentBg");
    EXPECT_TRUE(isShown(scene(), "name"));

    // The lord has been created, but the login with him is refused. The button then repeats only the login.
    name.setString("好名字");
    tap(scene(), "button");
    // Drops the request for the lord, so the next message is the role login that follows the
    // reply.
    link().sent.clear();
    reply<msg::msgs10002>("role { id: 42 name: '好名字' create_time: 1700000000 }");
    EXPECT_EQ(nextSent().substr(0, 22), "msgc10001 {role_id: 42");
    reply<msg::msgs10001>("err_code: 77");
    // The lord exists on the server now, so sending his name again would be wrong. The client has
    // to remember the id 42.
    tap(scene(), "button");
    EXPECT_EQ(nextSent().substr(0, 22), "msgc10001 {role_id: 42");
    reply<msg::msgs10001>("role { id: 42 name: '好名字' icon: 2 }");
    frame();
    EXPECT_EQ(sceneName(), "InitDataScene");
    // The time was given only in the reply to the creation. The later role login has no such field
    // and must not reset it to zero.
    EXPECT_EQ(GamePlayer::instance().getRoleCreateTime(), 1700000000);
}
