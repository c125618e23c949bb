/*
 * Drives the social features of the server as clients would: chat, friend requests, mail, legion
 * comments and the chat history sent at login. A test sends a request with ask, or askAs for a
 * second lord, lets time go by with pass and then checks the reply, the pushes and the stored
 * state. The main lord has id 100001, and the one added with meet has id 100002. Each request
 * drops the pushes received before it, while pass adds to them, so a check belongs between its own
 * request and the next. The history tests share a fixture that repeats the login and parses the
 * resulting push.
 */
#include <algorithm>
#include <set>

#include "People.h"
#include "ServerTest.h"
#include "Tables.h"
#include "Util/ServerDate.h"
#include "account/Servers.h"
#include "proto/Chat.pb.h"
#include "proto/DailyCopy.pb.h"
#include "proto/Friend.pb.h"
#include "proto/Group.pb.h"
#include "proto/Mail.pb.h"
#include "proto/Match.pb.h"
#include "shared/social/ChatTypes.h"
#include "social/Chat.h"
#include "social/Mail.h"
#include "social/Talk.h"

namespace {
// The chat history that the server sends at login.
class HistoryTest : public ServerTest {
protected:
    // Clears what has arrived before it repeats the login, so that the search can't find the push
    // of an earlier login.
    msg::msgs10801 history() {
        clearReceived();
        RoleRule::runLogin(player);
        msg::msgs10801 push;
        // The names in received() and the bodies in texts have the same order, so the position of
        // the name is also that of the body. If the push is missing, the position is past the end,
        // and at() throws instead of reading a wrong message.
        const auto place = static_cast<size_t>(std::ranges::find(received(), "msgs10801") - received().begin());
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(player.texts.at(place), &push));
        return push;
    }
};
}  // namespace

TEST_F(ServerTest, ComputerLordsAnswerAfterFewSeconds) {
    const std::string own = ask<msg::msgc10800>("channel: 2 content: '有人吗'");
    EXPECT_NE(own.find("id: 100001"), std::string::npos) << own;
    // Only the player's own line has come back so far. There is still no answer after two seconds,
    // but there is one after four. Since pass keeps earlier pushes, the count goes from 1 to 2.
    EXPECT_EQ(received().size(), 1u);
    pass(2);
    EXPECT_EQ(received().size(), 1u);
    pass(2);
    ASSERT_EQ(received().size(), 2u);
    EXPECT_EQ(received().back(), "msgs10800");
    pass(9);
    EXPECT_EQ(received().size(), 2u);  // only one answer

    ask<msg::msgc10902>("role_id: 41");  // lord 41 has sent a request to the player
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs10902", "msgs10901"}));
    // Lord 44 has no open request, so the reply comes alone and the friendship follows within four
    // seconds. With lord 41, the second push came at once.
    ask<msg::msgc10902>("role_id: 44");
    EXPECT_EQ(received(), std::vector<std::string>{"msgs10902"});
    pass(4);
    EXPECT_NE(player.texts.back().find("is_friend: true"), std::string::npos);
}

TEST_F(ServerTest, FriendListShowsRelationsOfLord) {
    std::map<int64_t, std::string> relations;
    for (const auto all = get<msg::msgs10900, msg::msgc10900>(); const msg::msgfriend& one : all.friend_list()) {
        // This dereference relies on the list containing computer lords only, which holds as long
        // as the test doesn't meet a second player.
        const Lord& lord = *findComputerLord(one.role().id());
        EXPECT_EQ(std::tuple(one.role().name(), one.level(), one.online()),
                  std::tuple(lord.name, lord.level, isOnline(lord.id)));
        // Each of the first two words brings its own space, so a blocked friend becomes "friend
        // blocked " and the expected strings below end with a space, too.
        relations[lord.id] = std::string(one.is_friend() ? "friend " : "") + (one.is_black() ? "blocked " : "") +
                             (one.is_apply() ? "asks" : "");
    }
    // Comparing the whole map also detects a missing lord or one too many. Six of these are
    // friends, and without the blocked lord 33 five remain.
    EXPECT_EQ(relations, (std::map<int64_t, std::string>{{12, "friend "},
                                                         {17, "friend "},
                                                         {24, "friend "},
                                                         {33, "friend blocked "},
                                                         {41, "asks"},
                                                         {52, "blocked "},
                                                         {57, "friend "},
                                                         {58, "friend "}}));
    EXPECT_EQ(friendsOf(player).size(), 5u) << "without the blocked one";
}

TEST_F(ServerTest, PlayersCanChatAndBecomeFriends) {
    Player& other = meet("赵云");
    // The role is fetched while the lord is online because enter needs it again after each leave.
    const auto role = findRole(100002);
    ask<msg::msgc10800>("channel: 2 content: 'to all'");
    EXPECT_TRUE(other.hasReceived("to all"));
    ask<msg::msgc10800>("channel: 6 content: 'to my legion'");
    EXPECT_FALSE(other.hasReceived("to my legion"));
    ask<msg::msgc10800>("channel: 1 content: 'to you' role_id: 100002");
    EXPECT_TRUE(other.hasReceived("to you"));
    other.leave();
    // The receiver is offline now, so the server has to keep the line and deliver it once he has
    // logged in again.
    ask<msg::msgc10800>("channel: 1 content: 'for later' role_id: 100002");
    other.enter(role);
    RoleRule::runLogin(other);
    pass(1);
    EXPECT_TRUE(other.hasReceived("for later"));
    const auto card = get<msg::msgs10907, msg::msgc10907>("role_id: 100002");
    EXPECT_EQ(card.friend_detail().name(), "赵云");
    EXPECT_EQ((get<msg::msgs10907, msg::msgc10907>("role_id: 41").friend_detail().level()),
              findComputerLord(41)->level);

    ask<msg::msgc10902>("role_id: 100002");
    EXPECT_TRUE(other.hasReceived("is_apply: true"));
    // A request in the opposite direction accepts the first one. Old pushes are dropped before it,
    // so that both lords must be told about the friendship now.
    clearReceived();
    askAs<msg::msgc10902>(other, "role_id: 100001");
    EXPECT_TRUE(player.hasReceived("is_friend: true"));
    EXPECT_TRUE(other.hasReceived("is_friend: true"));

    for (const bool isThere : {false, true}) {
        isThere ? other.enter(role) : other.leave();
        // Clearing after the change of state means that the push must come from the following
        // second, not from enter or leave itself.
        clearReceived();
        pass(1);
        EXPECT_TRUE(player.hasReceived(std::string("online: ") + (isThere ? "true" : "false")));
    }
    setAttrs(other, {{PlayerAttr::level, 20}});
    pass(1);
    EXPECT_TRUE(player.hasReceived("level: 20"));
    // hasReceived discards the texts that it has searched. The second check therefore sees only
    // what this further second brings, which must not repeat the level.
    pass(1);
    EXPECT_FALSE(player.hasReceived("level: 20")) << "sent only once";

    askAs<msg::msgc10910>(other, "role_id: 100001");
    // A block stops lines in the world channel as well as private ones.
    for (const char* line : {"channel: 2 content: 'psst'", "channel: 1 content: 'psst' role_id: 100002"}) {
        ask<msg::msgc10800>(line);
        EXPECT_FALSE(other.hasReceived("psst")) << line;
    }
    askAs<msg::msgc10911>(other, "role_id: 100001");
    ask<msg::msgc10800>("channel: 1 content: 'unblocked' role_id: 100002");
    EXPECT_TRUE(other.hasReceived("unblocked"));
    ask<msg::msgc10904>("role_id: 100002");
    EXPECT_TRUE(other.hasReceived("is_friend: false")) << "the friendship ends for both";
    EXPECT_TRUE(player.hasReceived("is_friend: false"));
    askAs<msg::msgc10910>(other, "role_id: 100001");
    ask<msg::msgc10902>("role_id: 100002");
    EXPECT_FALSE(other.hasReceived("is_apply: true")) << "he has blocked the player";
    EXPECT_EQ(ask<msg::msgc10902>("role_id: 100001"), "err_code: 查无此人") << "nobody can be his own friend";
}

// The client sends no such lines. Other programs could speak as the system, or fill the history at login.
TEST_F(ServerTest, LinesThatClientCannotSendAreRefused) {
    Player& other = meet("赵云");
    std::string longest;
    // Sixty characters are the longest line allowed. In UTF-8 they take 180 bytes, so the limit
    // must count characters and not bytes. One more character is refused below.
    for (int i = 0; i < 60; ++i) longest += "酒";
    const auto sendText = [&](int channel, const std::string& text) {
        return ask<msg::msgc10800>("channel: " + std::to_string(channel) + " content: '" + text + "'");
    };
    EXPECT_FALSE(has(sendText(3, longest), "err_code"));
    EXPECT_TRUE(other.hasReceived("channel: 3"));
    // The text format turns the backslash and n into a real line break, so the server gets a line
    // with two rows. The last text starts with a tag in angle brackets.
    for (const std::string& text : {longest + "酒", std::string("a\\nb"), std::string("<Q6>a")})
        EXPECT_EQ(sendText(3, text), "err_code: 请先输入聊天内容") << text;
    for (const int channel : {0, 4, 5, 7, -1}) {
        EXPECT_EQ(sendText(channel, "a"), "err_code: 请先输入聊天内容") << channel;
        EXPECT_EQ(ask<msg::msgc10803>("type: 4 content: '7' channel: " + std::to_string(channel)),
                  "err_code: 请先输入聊天内容");
    }
    EXPECT_EQ(ask<msg::msgc10803>("channel: 1 type: 4 content: '7'"), "err_code: 请先输入聊天内容");
    for (const char* type : {"type: 1 ", "type: 2 "})  // text without its price, and a notice of the system
        EXPECT_EQ(ask<msg::msgc10803>(std::string(type) + "channel: 2 content: 'a'"), "err_code: 请先输入聊天内容");
    EXPECT_TRUE(has(ask<msg::msgc10803>("channel: 6 type: 4 content: '7'"), "err_code")) << "he has no legion";
    EXPECT_EQ(ask<msg::msgc10800>("channel: 1 role_id: 61 content: 'a'"), "err_code: 查无此人");
    // The hasReceived call above has emptied the texts, so anything found here would come from a
    // line that should have been refused.
    EXPECT_TRUE(other.texts.empty());
}

TEST_F(ServerTest, PlayersMayOnlyPayByCommand) {
    World::instance().allowsCommands = false;  // as on a server for players
    // The error text alone would not prove that the command did nothing, so the clock is compared
    // as well.
    const int64_t before = now();
    EXPECT_EQ(command("pass 86400"), "err_code: 没有这个命令");
    EXPECT_EQ(now(), before);
    EXPECT_EQ(command("command_on"), "");
    EXPECT_EQ(command("recharge 1"), "");
}

TEST_F(ServerTest, ItemsOfMailAreTakenOnce) {
    sendMail(player.role().id, "讨伐奖励", "军团击败了敌酋。", {{1002, 5}, {Item::gold, 300}});
    const std::string id = "id: 5";  // the initial data contains four mails
    EXPECT_EQ(ask<msg::msgc11003>(id), id);
    EXPECT_EQ(gains(), "金币 +300, 磨刀石 +5");
    EXPECT_EQ(ask<msg::msgc11003>(id), "err_code: 邮件中的物品已经领取");
    // The refused request must not hand out the items a second time.
    EXPECT_EQ(gains(), "");
    EXPECT_EQ(ask<msg::msgc11003>("id: 4"), "err_code: 邮件中的物品已经领取");  // contains no items
    EXPECT_EQ(ask<msg::msgc11002>("id: 99"), "err_code: 邮件不存在");
    sendMail(player.role().id, "军令", "", ItemCounts());
    // The first order is mail 6, after four initial mails and the reward. Only this one is opened,
    // so the states 1 and 0 also show that the older mail is listed first.
    ask<msg::msgc11002>("id: 6");
    sendMail(player.role().id, "军令", "", ItemCounts());
    const auto orders = letters("军令");
    ASSERT_EQ(orders.size(), 2u);
    EXPECT_EQ(std::pair(orders[0].state(), orders[1].state()), std::pair(1, 0)) << "the first one was read";
    EXPECT_EQ(orders[1].time(), now());
}

TEST_F(ServerTest, OldMailIsDeletedOnlyWhenItsItemsAreTaken) {
    // The ids follow from the order of the calls: the first two mails are 5 and 6, the one after
    // thirty days is 7 and the last one is 8.
    const auto write = [this] { sendMail(player.role().id, "讨伐奖励", "军团击败了敌酋。", {{1002, 5}}); };
    write();
    write();
    // The items of mail 5 are taken, while mail 6 is only opened and keeps its items. This
    // difference decides which one is deleted later.
    ask<msg::msgc11003>("id: 5");
    ask<msg::msgc11002>("id: 6");
    pass(30 * kDaySeconds);
    write();
    EXPECT_EQ(ask<msg::msgc11002>("id: 5"), "id: 5") << "mails are kept for thirty days";
    // At exactly thirty days mail 5 still existed. One more second makes it too old.
    pass(1);
    write();
    EXPECT_EQ(ask<msg::msgc11002>("id: 5"), "err_code: 邮件不存在");
    // Mail 6 is as old as mail 5 and has been read, but it survives because its items are still in
    // it. Mail 8 is new.
    for (const std::string id : {"id: 6", "id: 8"}) EXPECT_EQ(ask<msg::msgc11003>(id), id);
}

TEST_F(ServerTest, WorldChatCostsDiamondsAfterFreeLines) {
    const auto diamonds = [this] { return countOf(player, Item::diamond); };
    const int64_t before = diamonds();
    for (int i = 0; i < argOf("cose_free_frequency"); ++i) ask<msg::msgc10800>("channel: 2 content: 'a'");
    EXPECT_EQ(diamonds(), before);
    // This is the first line beyond the free ones. It costs the price once, and the counter
    // includes it, so it stands at the free number plus one.
    ask<msg::msgc10800>("channel: 2 content: 'a'");
    EXPECT_EQ(diamonds(), before - argOf("cose_price"));
    EXPECT_EQ(player.role().info.world_chat_num(), argOf("cose_free_frequency") + 1);
    // Channel 3 costs nothing even when the free lines of the world channel are used up.
    ask<msg::msgc10800>("channel: 3 content: 'a'");
    EXPECT_EQ(diamonds(), before - argOf("cose_price"));
    pass(kDaySeconds);
    RoleRule::runLogin(player);
    EXPECT_EQ(attrOf(player, PlayerAttr::world_chat_num), 0) << "the free lines must be available again";
}

TEST_F(ServerTest, LegionMembersCommentOnEvents) {
    player.role().info.set_name("刘玄德");
    command("until 5 20:00");
    command("post 5");
    // Waits five seconds and returns the chat lines written by lords. It doesn't clear anything
    // itself, so the request before each later call has to remove the lines already counted.
    const auto heard = [this] {
        pass(5);
        std::vector<std::string> lines;
        for (size_t i = 0; i < received().size(); ++i) {
            msg::msgs10800 push;
            if (received()[i] != "msgs10800") continue;
            google::protobuf::TextFormat::ParseFromString(player.texts[i], &push);
            // A push without a sender has id 0 and isn't the comment of a member.
            if (push.chat().from_role().id() > 0) lines.push_back(push.chat().content());
        }
        return lines;
    };
    ASSERT_EQ(heard().size(), 1u) << "a member must welcome the new lord";
    ask<msg::msgc12118>("type: 1");
    const auto thanks = heard();
    ASSERT_EQ(thanks.size(), 1u);
    EXPECT_TRUE(has(thanks[0], "刘玄德"));
    ask<msg::msgc12118>("type: 1");
    EXPECT_TRUE(heard().empty()) << "only the first donation of a day gets a comment";
    for (const char* occasion : {"donated", "joined", "rose", "promoted", "boss", "march", "help"}) {
        std::set<std::string> lines;
        // Five calls in a row must give five different lines. A repeated one would make the set
        // smaller than five. A brace left in a line would be a placeholder that was not filled in.
        for (int i = 0; i < 5; ++i) lines.insert(wordsFor(occasion, "刘玄德", "洛阳"));
        EXPECT_EQ(lines.size(), 5u) << occasion;
        for (const std::string& line : lines) EXPECT_FALSE(has(line, "{"));
    }
}

TEST_F(ServerTest, ComputerLordAnswersQuestionsWhileOnline) {
    // Asks lord 41 in private and returns the last text that arrives within four seconds, or an
    // empty string if none does. The player's own line is cleared first, since it would otherwise
    // pass for an answer.
    const auto answer = [this](const std::string& words) {
        ask<msg::msgc10800>("channel: 1 role_id: 41 content: '" + words + "'");
        clearReceived();
        pass(4);
        return received().empty() ? std::string() : player.texts.back();
    };
    while (!isOnline(41)) pass(3600);
    EXPECT_TRUE(has(answer("你几级了"), std::to_string(findComputerLord(41)->level)));
    EXPECT_TRUE(has(answer("军团boss几点打"), "boss"));
    EXPECT_NE(answer("何处有马卖？"), "") << "every question must get an answer";
    // This is no question, so silence is right even though the lord is online.
    EXPECT_EQ(answer("唔"), "");
    while (isOnline(41)) pass(3600);
    EXPECT_EQ(answer("你几级了"), "") << "the lord is offline";
}

TEST_F(HistoryTest, WorldChatHistoryChangesEachDay) {
    command("level 60");
    // Two logins at the same moment must show the same history, or the lines would change whenever
    // a player reconnects.
    EXPECT_EQ(history().ShortDebugString(), history().ShortDebugString());
    // If a player logs in at the same hour for a week, he reads almost no line of the world channel twice.
    std::set<std::string> said;
    size_t count = 0;
    // The clock moves by a whole day after each round, so all seven logins happen at the same
    // hour.
    for (int day = 0; day < 7; ++day, pass(kDaySeconds)) {
        for (const msg::msgs10801 today = history(); const msg::msgchat& line : today.chat_list()) {
            // The shared report stays the same until another lord attacks.
            if (line.channel() != 2 || line.type() == static_cast<int>(ChatType::kShareReport)) continue;
            said.insert(line.content());
            ++count;
        }
    }
    EXPECT_GE(count, 7u * 5);
    // At most three lines may be repeated in the week. Of 40 lines, for example, at least 37 must
    // differ.
    EXPECT_GE(said.size() + 3, count);
}

TEST_F(HistoryTest, OnlyLordsOfOwnServerWriteInItsChannel) {
    int lines = 0;
    // Goes through a whole day, since different lords are online at different hours. The question
    // makes one of them answer, so that answers are checked along with the other lines.
    for (int hour = 0; hour < 24; ++hour, pass(3600)) {
        ask<msg::msgc10800>("channel: 3 content: '你几级了'");
        pass(4);
        for (const msg::msgs10801 all = history(); const msg::msgchat& line : all.chat_list()) {
            if (line.channel() != 3) continue;
            ++lines;
            EXPECT_EQ(serverOf(player, line.from_role().id()), player.role().serverId) << line.ShortDebugString();
        }
    }
    // Without enough lines the check in the loop would prove little. A line that is still in the
    // history an hour later counts again.
    EXPECT_GT(lines, 100);
}

TEST_F(HistoryTest, HistoryKeepsLinesOfYesterdayInOrder) {
    const auto say = [this](const std::string& words) { ask<msg::msgc10800>("channel: 3 content: '" + words + "'"); };
    // With the line of the next morning 32 lines are written. The last thirty are evening 3 to
    // evening 31, which are 29 lines, and the morning.
    for (int line = 1; line <= 31; ++line) say("evening " + std::to_string(line));
    pass(kDaySeconds);
    say("morning");
    std::vector<std::string> lines;
    for (const msg::msgs10801 all = history(); const msg::msgchat& line : all.chat_list()) {
        if (line.channel() == 3) lines.push_back(line.content());
    }
    EXPECT_EQ(lines.front(), "evening 3") << "only the last thirty lines must be stored";
    EXPECT_EQ(lines.back(), "morning");
    EXPECT_GT(lines.size(), 30u) << "lines of computer-controlled lords must be between them";
    // Evening 3 has index 0, so evening 31 has index 28 if nothing stands between them. The lines
    // of other lords must therefore come after the evening and before the morning.
    EXPECT_EQ(lines[28], "evening 31");
}

TEST_F(HistoryTest, PublicAnswerReachesAllPlayersAndHistory) {
    Player& other = meet("赵云", 60);
    ask<msg::msgc10800>("channel: 2 content: '你几级了'");
    const auto asker = findRole(player.role().id);
    player.leave();
    // Throws away what the other lord has received so far, including the question itself, so that
    // the check below can only find the answer.
    other.hasReceived("");
    pass(4);
    EXPECT_TRUE(other.hasReceived("channel: 2 type: 1 from_role { id: "))
        << "the answer must come even if the player has left";
    pass(kDaySeconds);
    player.enter(asker);
    const msg::msgs10801 all = history();
    const auto question = std::ranges::find(all.chat_list(), "你几级了", &msg::msgchat::content);
    // Stops the test if the question is missing or is the last line, because the next line is read
    // below.
    ASSERT_LT(question + 1, all.chat_list().end());
    EXPECT_TRUE(has((question + 1)->content(), "级"));
}

TEST_F(HistoryTest, InvitationsAndNewsAreDeletedAtMidnight) {
    command("level 57");
    Player& other = meet("赵云", 57);
    ask<msg::msgc10902>("role_id: 100002");
    askAs<msg::msgc10902>(other, "role_id: 100001");
    askAs<msg::msgc10800>(other, "channel: 1 content: 'old talk' role_id: 100001");
    askAs<msg::msgc10800>(other, "channel: 2 content: 'old talk'");
    // Sends everything that must vanish at midnight: an invitation to the player, a call in the
    // world channel and a piece of news.
    const auto call = [&] {
        askAs<msg::msgc11201>(other, "relation_type: 3");
        askAs<msg::msgc11209>(other, "friend_id_list: 100001 relation_type: 3");
        askAs<msg::msgc10803>(other, "channel: 2 type: 8 content: 'a call'");
        broadcast("news");
    };
    // Returns whether the invitation is in the history, and checks that the call and the news
    // share its fate. The old talk, one private and one public line, must be there in either case.
    const auto isRead = [](const msg::msgs10801& all) {
        std::map<std::string, int> lines;
        for (const msg::msgchat& line : all.chat_list()) ++lines[line.content()];
        // The sender is checked too, because computer lords may have invitations in the history as
        // well.
        const bool hasInvitation = std::ranges::any_of(all.chat_list(), [](const msg::msgchat& line) {
            return line.type() == static_cast<int>(ChatType::kApplyMatch) && line.from_role().id() == 100002;
        });
        EXPECT_EQ(lines["old talk"], 2);
        // The flag counts as 0 or 1 here, so the call and the news must each appear exactly once
        // or not at all.
        EXPECT_TRUE(lines["a call"] == lines["news"] && lines["news"] == hasInvitation);
        return hasInvitation;
    };
    call();
    EXPECT_TRUE(isRead(history()));
    pass(kDaySeconds);
    EXPECT_FALSE(isRead(history()));
}

TEST_F(HistoryTest, InvitationsInHistoryCanBeAccepted) {
    command("level 40");
    const msg::msgs10801 all = history();
    // Finds the first line of a type and returns the id of its writer, which is the friend_id for
    // type 6 and the team_id for type 8. If there is no such line, it returns "0", so that the
    // request can still be parsed.
    const auto callerOf = [&all](int type) {
        const auto line = std::ranges::find(all.chat_list(), type, &msg::msgchat::type);
        return line == all.chat_list().end() ? "0" : std::to_string(line->from_role().id());
    };
    EXPECT_FALSE(has(ask<msg::msgc11202>("agree: true friend_id: " + callerOf(6)), "err_code"));
    EXPECT_FALSE(has(ask<msg::msgc12502>("team_id: " + callerOf(8)), "err_code"));
}
