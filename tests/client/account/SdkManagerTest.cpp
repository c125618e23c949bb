/*
 * Tests the exchange between the client and the plug-in of a publisher. SdkManager hands its event
 * handlers to the fake plug-in, which stores them in a record of the fixture together with the
 * calls it gets. A test plays the publisher by calling these handlers and the server by pushing
 * messages, and then compares the calls, the requests and the tips. The record belongs to the
 * fixture because the manager owns the plug-in and may replace it.
 */
#include "Sdk/SdkManager.h"

#include <nlohmann/json.hpp>

#include "NativeCall.h"
#include "Setting.h"
#include "platform/Application.h"
#include "proto/Chat.pb.h"
#include "proto/Login.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

using Json = nlohmann::json;

namespace {

// A publisher's plug-in that records its calls.
struct FakePlugin : SdkPlugin {
    struct Seen {
        Events events;
        std::vector<std::string> calls;
        std::vector<Json> records;  // the JSON arguments of the calls, in order
    };
    explicit FakePlugin(Seen& seen) : m_seen(seen) {}
    void setEvents(Events events) override { m_seen.events = std::move(events); }
    void auth() override { m_seen.calls.push_back("auth"); }
    void logout() override { m_seen.calls.push_back("logout"); }
    void exit() override { m_seen.calls.push_back("exit"); }
    // Runs the handler at once, as if the player had closed the message immediately, so its effect
    // follows directly in the list of calls.
    void warm(const std::string& text, std::function<void()> handler) override {
        m_seen.calls.push_back("warm " + text);
        handler();
    }
    // The flags become words in the call: "role" for a plain report, "role new" for a new role,
    // and "role up" for a new level.
    void setRoleInfo(const std::string& json, bool isCreateRole, bool isLevelUp) override {
        m_seen.calls.push_back(std::string("role") + (isCreateRole ? " new" : "") + (isLevelUp ? " up" : ""));
        m_seen.records.push_back(Json::parse(json));
    }
    // Appears only in records, not in calls.
    void chatMonitor(const std::string& json) override { m_seen.records.push_back(Json::parse(json)); }
    // Adds two records, first the order and then the role, so the second purchase starts at index
    // 2.
    void payBill(const std::string& orderJson, const std::string& roleJson) override {
        m_seen.calls.push_back("pay");
        m_seen.records.push_back(Json::parse(orderJson));
        m_seen.records.push_back(Json::parse(roleJson));
    }
    Seen& m_seen;
};

class SdkManagerTest : public GameTest {
protected:
    // setPlugin also delivers the event handlers, so it must run before a test uses sdk.events.
    void SetUp() override {
        GameTest::SetUp();
        g_setting.platform = Platform::Android;
        SdkManager::instance().setPlugin(std::make_unique<FakePlugin>(sdk));
    }
    // Returns the request that the login server gets after a sign-in.
    std::string signIn(const Json& json) {
        sdk.events.onAuthSuccess(json.dump());
        link().answer();
        return nextSent();
    }
    // Sets the player's data as after a login.
    void loadPlayer() {
        // The id is 2^53 + 1, the first whole number that a double can't hold. If it went through
        // a double anywhere, it would arrive as 9007199254740992.
        push<msg::msgs10200>("id: 9007199254740993 name: '刘备' level: 12 gold: 5 diamond: 6 role_create_time: 1699");
        // Drops the requests that the login data caused, so that a test sees only its own.
        link().sent.clear();
    }

    FakePlugin::Seen sdk;
};

}  // namespace

TEST_F(SdkManagerTest, PublisherSignInSendsAccountLogin) {
    // Numbers and texts are both accepted: uid 7001 is sent as a text and pfId "38" as a number.
    // The channel comes from gameId, and the login channel "127" is 12 followed by the sub-channel
    // 007 read as the number 7.
    const std::string sent = signIn({{"uid", 7001},
                                     {"token", "t0k3n"},
                                     {"channel", "12"},
                                     {"subchannelId", "007"},
                                     {"gameId", 2},
                                     {"pfId", "38"},
                                     {"ip", "10.1.1.1"}});
    for (const char* field : {"sdkuid: \"7001\"", "channel: \"2\"", "login_channel: \"127\"", "login_token: \"t0k3n\"",
                              "passwd: \"\"", "mac: \"\"", "city: \"\"", "type: 1", "pfId: 38"})
        EXPECT_NE(sent.find(field), std::string::npos) << field << " in " << sent;
    EXPECT_EQ(SdkManager::instance().getLocalIp(), "10.1.1.1");
    // The publisher's success is not enough; the client counts as signed in only after the reply
    // of the login server.
    EXPECT_FALSE(SdkManager::instance().isLogin());
    push<msg::msgs10000>();
    EXPECT_TRUE(SdkManager::instance().isLogin());
}

TEST_F(SdkManagerTest, LoginChannelConsistsOfChannelAndSubChannel) {
    // A sub-channel that is no number is left out, and channelId replaces a missing channel, so 34
    // and 5 give "345". Without both the login channel is "1", whatever the sub-channel is. On iOS
    // the sub-channel is ignored.
    const std::tuple<Platform, Json, const char*> cases[] = {
        {Platform::Android, {{"channel", "12"}, {"subchannelId", "x1"}}, "12"},
        {Platform::Android, {{"channel", "12"}}, "12"},
        {Platform::Android, {{"channelId", 34}, {"subchannelId", 5}}, "345"},
        {Platform::Android, {{"subchannelId", "5"}}, "1"},
        {Platform::Ios, {{"channel", "12"}, {"subchannelId", "5"}}, "12"},
    };
    for (const auto& [platform, json, channel] : cases) {
        g_setting.platform = platform;
        const std::string sent = signIn(json);
        EXPECT_NE(sent.find("login_channel: \"" + std::string(channel) + "\""), std::string::npos) << json << sent;
        EXPECT_NE(sent.find(platform == Platform::Ios ? "type: 2" : "type: 1"), std::string::npos) << sent;
    }
}

TEST_F(SdkManagerTest, FailedPublisherSignInShowsTip) {
    sdk.events.onAuthFailure();
    EXPECT_EQ(tips(), std::vector<std::string>{"login fail!"});
    // Lets the first tip disappear, so that the next check sees only the one for the unreadable
    // reply.
    wait(2);
    sdk.events.onAuthSuccess("no json");
    EXPECT_EQ(tips(), std::vector<std::string>{"login fail!"});
    EXPECT_NOTHING_SENT();

    // With this error code of the login server, the player has to sign in to the publisher again.
    signIn({{"uid", "1"}});
    // The fake runs the handler of the message at once, so "auth" right after "warm" shows that
    // closing the message starts a new sign-in.
    push<msg::msgs10000>("err_code: 8");
    EXPECT_EQ(sdk.calls, (std::vector<std::string>{"warm 无法登录账号，请再次尝试", "auth"}));
}

TEST_F(SdkManagerTest, PurchaseRequestsBillAndSendsItToPublisher) {
    loadPlayer();
    SdkManager::instance().onApplyBillIDRequest(81);
    EXPECT_SENT("msgc10211", "item_id: 81 pf_id: 0");
    // An error ends the purchase with a tip, and the publisher must not be called.
    reply<msg::msgs10211>("err_code: 77");
    EXPECT_EQ(tips(), std::vector<std::string>{"错误码:77"});
    EXPECT_TRUE(sdk.calls.empty());

    reply<msg::msgs10211>("product_id: '81' order_id: 'B1' extra_info: 'signed'");
    ASSERT_EQ(sdk.records.size(), 2u);
    const Json order = sdk.records[0], role = sdk.records[1];
    // The reply has only the product, the order and the signature. Price and subject come from the
    // tables and the rest from the player. The id is a text here, which keeps all its digits.
    EXPECT_EQ(order, (Json{{"orderId", "B1"},
                           {"pid", "81"},
                           {"sign", "signed"},
                           {"roleId", "9007199254740993"},
                           {"name", "刘备"},
                           {"level", "12"},
                           {"server", ""},
                           {"itemCount", 1},
                           {"price", "28.00"},
                           {"subject", "投资计划"}}));
    EXPECT_EQ(role["scene"], "");
    EXPECT_FALSE(role.contains("forcePower"));

    // Products that are missing in the tables can be bought, too.
    reply<msg::msgs10211>("product_id: 'new' order_id: 'B2'");
    // The order of the second purchase, after the two records of the first. Without an entry in
    // the tables the price is left out, but the order is still sent.
    EXPECT_FALSE(sdk.records[2].contains("price"));

    wait(2);
    sdk.events.onPaySuccess();
    EXPECT_EQ(tips(), std::vector<std::string>{"充值成功"});
    wait(2);
    sdk.events.onPayCancel();
    EXPECT_EQ(tips(), std::vector<std::string>{"充值失败"});
}

TEST_F(SdkManagerTest, DesktopClientAsksBeforePayment) {
    g_setting.platform = Platform::Desktop;
    // Without a plug-in the client itself asks for the payment.
    SdkManager::instance().setPlugin(nullptr);
    push<msg::msgs10200>("id: 1 total_recharge_num: 960 last_recharge_num: 6 first_pay_list: 7");
    const std::pair<int, const char*> questions[] = {{7, "确定支付<A2>488元<A0>购买48,800元宝（送5600元宝）吗？"},
                                                     {8, "确定支付<A2>30元<A0>购买白银卡吗？"},
                                                     {81, "确定支付<A2>28元<A0>购买投资计划吗？"}};
    link().sent.clear();
    for (const auto& [product, question] : questions) {
        SdkManager::instance().onApplyBillIDRequest(product);
        EXPECT_EQ(textOf(needDialog("TerrCommonConfirmPanel"), "text"), question);
        wait(1);  // the previous question closes
    }
    // Opening the three questions must not send anything; only the ok of the last one, for product
    // 81, starts the payment.
    EXPECT_NOTHING_SENT();
    tap(needDialog("TerrCommonConfirmPanel"), "ok");
    nextSent();  // "command_on"
    EXPECT_NE(nextSent().find("recharge 81"), std::string::npos);
}

TEST_F(SdkManagerTest, PublisherGetsRoleAfterInitialData) {
    // No player data has arrived yet, so there is no role to report.
    EventDispatcher::instance().dispatcher(enter_game_server);
    EXPECT_TRUE(sdk.calls.empty());
    loadPlayer();
    EventDispatcher::instance().dispatcher(enter_game_server);
    g_serverConfig.isSdkNeedPrefix = true;
    // The level rises from 12 to 13, which is reported with the flag for a new level. The prefix
    // "qm_" in the scene comes from the setting above; the first report was made before it and has
    // none.
    push<msg::msgs10201>("type: 4 value: 13");
    push<msg::msgs10201>("type: 9 value: 99");  // a change of gold isn't reported
    EventDispatcher::instance().dispatcher(create_role);
    EXPECT_EQ(sdk.calls, (std::vector<std::string>{"role", "role up", "role new"}));
    ASSERT_EQ(sdk.records.size(), 3u);
    EXPECT_EQ(sdk.records[0]["scene"], "enterServer");
    EXPECT_EQ(sdk.records[1]["scene"], "qm_levelUp");
    EXPECT_EQ(sdk.records[1]["roleLevel"], "13");
    EXPECT_EQ(sdk.records[1]["power"], "1");  // stamina and membership are at least 1 in reports
    EXPECT_EQ(sdk.records[1]["vip"], "1");

    // On iOS the same event is not reported, so the number of calls stays at three.
    g_setting.platform = Platform::Ios;
    EventDispatcher::instance().dispatcher(create_role);
    EXPECT_EQ(sdk.calls.size(), 3u);
}

TEST_F(SdkManagerTest, ChangeOfAccountCallsLogoutOnlyWhenSignedIn) {
    // After a change of account on the publisher's side, the client restarts without calling
    // logout. The scene disappears only with the next frame.
    sdk.events.onSwitchSuccess(true);
    EXPECT_TRUE(sdk.calls.empty());
    frame();
    EXPECT_EQ(g_scene, nullptr);

    SdkManager::instance().setPlugin(std::make_unique<FakePlugin>(sdk));
    // A logout that comes from the client's side is passed on to the plug-in.
    NativeCall::onNativeCall(NetCode::kSdkLogout);
    EXPECT_EQ(sdk.calls, std::vector<std::string>{"logout"});
}

TEST_F(SdkManagerTest, KeyboardHeightIsSentAsEvent) {
    struct Hearer : Listener {
        std::vector<int> heights;
    } hearer;
    hearer.listen(ios_keyboard_show, [&hearer](int height) { hearer.heights.push_back(height); });
    hearer.listen(ios_keyboard_hide, [&hearer] { hearer.heights.push_back(-1); });
    // A height of 0 means that the keyboard is gone, so it must arrive as the hide event, which is
    // recorded as -1 to tell it from a shown keyboard.
    for (const int height : {260, 0}) sdk.events.onKeyboardChange(height);
    EXPECT_EQ(hearer.heights, (std::vector<int>{260, -1}));
}

TEST_F(SdkManagerTest, PhoneRegistersForPushNotifications) {
    loadPlayer();
    // The id of the device comes with the sign-in and is kept until the request, which combines it
    // with the id of the loaded player.
    signIn({{"uid", "1"}, {"jpushId", "device7"}});
    SdkManager::instance().onPushJPushIDToServerRequest();
    EXPECT_SENT("msgc10007", "jpush_id: \"device7\" role_id: 9007199254740993 platform: \"android\"");
    g_setting.platform = Platform::Desktop;
    SdkManager::instance().onPushJPushIDToServerRequest();
    EXPECT_NOTHING_SENT();
}

TEST_F(SdkManagerTest, PublisherGetsOnlyPlayersOwnChatMessages) {
    loadPlayer();
    // The index and the count below shall cover only the chat.
    sdk.records.clear();
    // Role 5 is somebody else, so this message must not be recorded; the next one has the id of
    // the loaded player.
    push<msg::msgs10800>("chat { channel: 2 type: 1 from_role { id: 5 } content: '别人' }");
    push<msg::msgs10800>("chat { channel: 2 type: 1 from_role { id: 9007199254740993 } content: '在吗' }");
    ASSERT_EQ(sdk.records.size(), 1u);
    EXPECT_EQ(sdk.records[0]["chatContent"], "在吗");
    // Unlike in an order, the id is a number here, and it must still have all its digits.
    EXPECT_EQ(sdk.records[0]["chatRoleID"], 9007199254740993);
    EXPECT_EQ(sdk.records[0].size(), 11u);
}
