/*
 * Sends requests in protobuf text format and compares the replies, to check registration, sign-in
 * and the right to play a lord. The constructor registers two accounts. A test then gets a token
 * from signIn(), puts it into request text with by(), creates a lord with makeLord(), and enters
 * with his id through msgc10001. The accounts are in the shared World, so they are cleared before
 * and after each test.
 */
#include "ServerTest.h"
#include "proto/Activity1.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Login.pb.h"

// Tests for accounts: registration, passwords, and who may play a lord.
class AccountTest : public ServerTest {
protected:
    AccountTest() {
        World::instance().accounts.clear();
        ask<msg::msgc10006>("account: 'liubei' passwd: 'taoyuan'");
        ask<msg::msgc10006>("account: 'caocao' passwd: 'weiwang'");
        player.leave();
    }
    ~AccountTest() override { World::instance().accounts.clear(); }

    // The token is empty if the sign-in is refused, and the tests rely on this.
    std::string signIn(const std::string& account, const std::string& password) {
        return get<msg::msgs10000, msg::msgc10000>("sdkuid: '" + account + "' passwd: '" + password + "'")
            .login_token();
    }
    // Returns the fields that identify the account in a request.
    static std::string by(const std::string& account, const std::string& token) {
        // The spaces at both ends let this text stand before or after other fields.
        return " sdkuid: '" + account + "' login_token: '" + token + "' ";
    }
    // Creates a lord and returns his id.
    int64_t makeLord(const std::string& who, const std::string& name) {
        return get<msg::msgs10002, msg::msgc10002>(who + "chooseserverid: 1001 icon: 1 name: '" + name + "'")
            .role()
            .id();
    }
};

TEST_F(AccountTest, LordsNeedLoginWithTheirAccount) {
    const std::string liu = by("liubei", signIn("liubei", "taoyuan")), cao = by("caocao", signIn("caocao", "weiwang"));
    const int64_t lord = makeLord(liu, "刘玄德");
    ASSERT_GT(lord, 0);
    const std::string id = "role_id: " + std::to_string(lord);
    // These are a request without an account, an empty token, a wrong token, and an unknown
    // account. All of them get the same error, both for entering and for creating a lord.
    for (const std::string& who : {std::string(), by("liubei", ""), by("liubei", "guessed"), by("nobody", "")}) {
        EXPECT_EQ(ask<msg::msgc10001>(id + who), "err_code: 登录已失效，请重新登录") << who;
        EXPECT_EQ(ask<msg::msgc10002>(who + "name: '关云长'"), "err_code: 登录已失效，请重新登录") << who;
    }
    // The token is valid here, so the error is a different one: it concerns the lord and not the
    // login.
    EXPECT_EQ(ask<msg::msgc10001>(id + cao), "err_code: 账号不存在") << "the lord belongs to another account";
    EXPECT_FALSE(player.hasRole());
    const auto entered = get<msg::msgs10001, msg::msgc10001>(id + liu);
    EXPECT_EQ(player.role().id, lord);
    EXPECT_EQ(std::tuple(entered.role().id(), entered.role().name(), entered.role().icon()),
              std::tuple(lord, "刘玄德", 1));
    EXPECT_EQ(std::pair(entered.role().create_time(), entered.open_server_time()),
              std::pair(now(), World::instance().openTime));
    EXPECT_EQ(std::pair(received().front(), received().back()),
              std::pair(std::string("msgs10001"), std::string("msgs10203")))
        << "the client opens the home screen after the last message";
}

TEST_F(AccountTest, SecondLoginTakesLordFromFirstClient) {
    const std::string first = by("liubei", signIn("liubei", "taoyuan"));
    const std::string id = "role_id: " + std::to_string(makeLord(first, "刘玄德"));
    ask<msg::msgc10001>(id + first);
    Player other;
    const std::string second = by("liubei", signIn("liubei", "taoyuan"));
    msg::msgc10001 login;
    // ask() has no parameter for the player, so the request of the second client is parsed and
    // handled by hand.
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(id + second, &login));
    clearReceived();
    Rules::handle(other, 10001, login.SerializeAsString());
    // The first client gets just this one message when the lord is taken from it.
    EXPECT_EQ(received(), std::vector<std::string>{"msgs10004"});
    EXPECT_TRUE(other.hasRole());
    EXPECT_EQ(ask<msg::msgc10204>(), "err_code: 登录已失效，请重新登录")
        << "the first client must not act for the lord any more";
    EXPECT_EQ(ask<msg::msgc10001>(id + first), "err_code: 登录已失效，请重新登录")
        << "a new sign-in must end the older one";
}

TEST_F(AccountTest, WaitingTimeDoublesAfterEachWrongPassword) {
    constexpr const char *kWrong = "err_code: 密码错误", *kWait = "err_code: 密码错误次数过多，请稍后再试";
    const auto guess = [this] { return ask<msg::msgc10000>("sdkuid: 'liubei' passwd: 'guess'"); };
    // The first three wrong passwords cause no wait. The fourth try is refused before its password
    // counts.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(guess(), kWrong);
    for (const int pause : {2, 4, 8, 16}) {
        EXPECT_EQ(guess(), kWait) << pause;
        // The division is between integers, so 1.5, 2.5, 4.5 and 8.5 seconds pass. Each time, one
        // more guess is let through, and it starts the next and longer wait.
        World::instance().pass(pause / 2 + 0.5);
        EXPECT_EQ(guess(), kWrong) << pause;
    }
    EXPECT_EQ(signIn("liubei", "taoyuan"), "") << "the right password must wait as well";
    player.place = "10.0.0.2";
    const std::string token = signIn("liubei", "taoyuan");
    EXPECT_NE(token, "") << "another address must not have to wait";
    // Back at the first address, the wait is still on, but a request with the valid token is
    // accepted.
    player.place.clear();
    EXPECT_TRUE(
        has(ask<msg::msgc10000>("sdkuid: 'liubei' passwd: 'taoyuan' login_token: '" + token + "'"), "server_list"));
    EXPECT_NE(signIn("caocao", "weiwang"), "") << "other accounts must not have to wait";
    // After this time the wait is over. The successful sign-in also resets the count, so the next
    // wrong guess gets the plain error again.
    World::instance().pass(301);
    EXPECT_NE(signIn("liubei", "taoyuan"), "");
    EXPECT_EQ(guess(), kWrong) << "a successful sign-in must end the waiting time";
    signIn("liubei", "taoyuan");
}

TEST_F(AccountTest, InvalidNamesAndPasswordsAreRefused) {
    const std::string who = by("liubei", signIn("liubei", "taoyuan"));
    const std::string endless(100'000, 'a');
    // The names are empty, one character long, eight characters long, and one with a forbidden
    // sign.
    for (const std::string& name :
         {std::string(), std::string("刘"), std::string("一二三四五六七八"), std::string("a<b")})
        EXPECT_EQ(ask<msg::msgc10002>(who + "name: '" + name + "'"), "err_code: 名字中有禁用词") << name;
    EXPECT_EQ(ask<msg::msgc10002>(who + "name: '" + endless + "'"), "err_code: 服务器出错，请重试");
    // The protobuf parser turns these octal escapes into the bytes 0xFF and 0xFE, which can't
    // occur in UTF-8.
    EXPECT_EQ(ask<msg::msgc10002>(who + "name: '\\377\\376'"), "err_code: 服务器出错，请重试");
    EXPECT_EQ(ask<msg::msgc10006>("account: 'x y' passwd: 'taoyuan'"), "err_code: 名字中有禁用词");
    EXPECT_EQ(ask<msg::msgc10006>("account: 'zhangfei' passwd: 'short'"), "err_code: 密码错误");
    // The registration with the short password must not have left an account behind.
    EXPECT_EQ(ask<msg::msgc10000>("sdkuid: 'zhangfei' passwd: 'taoyuan'"), "err_code: 账号不存在");
    EXPECT_EQ(ask<msg::msgc10006>("account: 'caocao' passwd: 'taoyuan'"), "err_code: 名字已被使用");
    EXPECT_EQ(signIn("caocao", "taoyuan"), "") << "another registration must not replace the password";
    EXPECT_NE(signIn("caocao", "weiwang"), "");
}

TEST_F(AccountTest, AccountHasOneLordOnEachKnownServer) {
    const std::string who = by("liubei", signIn("liubei", "taoyuan"));
    const auto make = [&](const std::string& name, int server, int icon) {
        return ask<msg::msgc10002>(who + "name: '" + name + "' chooseserverid: " + std::to_string(server) +
                                   " icon: " + std::to_string(icon));
    };
    EXPECT_EQ(make("刘玄德", 7, 1), "err_code: 尚未达到条件") << "there is no such server";
    EXPECT_EQ(make("刘玄德", 1001, 101), "err_code: 尚未达到条件") << "this portrait is a reward";
    // The two refusals above must not use up the place on server 1001. The next lord is refused
    // there, but accepted on server 1002.
    EXPECT_TRUE(has(make("刘玄德", 1001, 1), "role"));
    EXPECT_EQ(make("关云长", 1001, 1), "err_code: 您在此服务器已有君主");
    EXPECT_TRUE(has(make("关云长", 1002, 3), "role"));
    std::map<int, std::string> lords;  // by server
    const auto signedIn = get<msg::msgs10000, msg::msgc10000>("sdkuid: 'liubei' passwd: 'taoyuan'");
    for (const msg::msgserver& server : signedIn.server_list()) {
        // Names on the same server are joined, so a second lord there would change the text and
        // fail the comparison.
        for (const auto& role : server.role_list()) lords[server.id()] += role.role_name();
    }
    EXPECT_EQ(lords, (std::map<int, std::string>{{1001, "刘玄德"}, {1002, "关云长"}}));
}

// Activity 1 has no reels. The server refuses the request and continues to run.
TEST_F(AccountTest, DrawRequestForActivityWithoutReelsIsRefused) {
    const std::string who = by("liubei", signIn("liubei", "taoyuan"));
    // The lord has to be entered first, so that the draw request isn't refused for want of a
    // login.
    ask<msg::msgc10001>("role_id: " + std::to_string(makeLord(who, "刘玄德")) + who);
    EXPECT_TRUE(has(ask<msg::msgc12039>("activity_id: 1 draw_times: 1"), "err_code"));
    EXPECT_TRUE(has(ask<msg::msgc10202>(), "cur_time"));
}
