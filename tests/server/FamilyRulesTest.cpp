/*
 * These tests drive the rules of legions through the messages that clients send, and compare the
 * text of the replies. `ask` sends a request for the player and `askAs` one for another player,
 * while `pass` moves the clock forward by seconds so that timed work such as join requests, upkeep
 * and daily resets takes place. State that is awkward to reach by messages is set directly through
 * `legionOf` and `allLegions`, or by commands such as `post 1`, which gives the player that post
 * in a legion. Messages sent without a request are checked in the lists of received messages, so
 * the moment at which these lists are cleared is part of many tests.
 */
#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <set>

#include "Commands.h"
#include "ServerTest.h"
#include "Tables.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "proto/Achievement.pb.h"
#include "proto/Chat.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Rank.pb.h"
#include "shared/activities/AchieveTables.h"
#include "shared/legion/RatingTables.h"
#include "social/Mail.h"

namespace {

// The player's lord has level 40 and enough money. `other` is the lord of a second player.
class FamilyRulesTest : public ServerTest {
protected:
    // Several tests depend on these numbers. Founding a legion is refused at a recharge number of
    // 29 and allowed at 30, and it costs 50000 of the 100000 diamonds.
    FamilyRulesTest() {
        setAttrs(player, {{PlayerAttr::level, 40}, {PlayerAttr::diamond, 100000}, {PlayerAttr::gold, 9000000}});
        player.role().info.set_total_recharge_num(30);
    }

    // The player must be in a legion and `id` must belong to one of its members, because `at`
    // throws otherwise. Post 1 is the leader and post 5 a plain member.
    int postOf(int64_t id) { return legionOf(player)->members.at(id).post; }
    // This initializer runs before the body of the constructor. The tests write the ids into their
    // requests as numbers: 100001 is the player and 100002 is `other`.
    Player& other = meet("张翼德", 40);
};

}  // namespace

// Legions 1 to 4 differ in how they treat this lord: 2 demands more than he has, 3 is full, and 4
// considers the request for a few seconds. The test asks legion 4 twice, once with a withdrawal
// and once without.
TEST_F(FamilyRulesTest, LegionChecksConditionsOfJoinRequests) {
    EXPECT_EQ(ask<msg::msgc12102>(), "");  // the client requests the legion at each login
    EXPECT_EQ(ask<msg::msgc12103>("group_id: 99"), "err_code: 1");
    EXPECT_EQ(ask<msg::msgc12103>("group_id: 2"), "err_code: 您尚未达到该军团的要求");
    EXPECT_EQ(ask<msg::msgc12103>("group_id: 3"), "err_code: 该军团人数已满");
    EXPECT_EQ(ask<msg::msgc12103>("group_id: 4"), "group_id: 4");
    EXPECT_EQ(ask<msg::msgc12100>(), "request_id_list: 4");
    ask<msg::msgc12104>("group_id: 4");
    EXPECT_EQ(ask<msg::msgc12100>(), "");
    // The same wait is enough for legion 4 to accept the second request below, so a lord without
    // legion at this point shows that the withdrawal took effect.
    pass(6);
    EXPECT_EQ(legionOf(player), nullptr) << "the request was withdrawn";
    EXPECT_EQ(ask<msg::msgc12103>("group_id: 4"), "group_id: 4");
    EXPECT_EQ(legionOf(player), nullptr);
    pass(6);
    ASSERT_NE(legionOf(player), nullptr);
    EXPECT_EQ(legionOf(player)->id, 4);
    // The reply comes first here because the legion decides later. Membership is reported by 12109
    // and 12113 once the time has passed, whereas a legion that accepts at once sends 12109 before
    // the reply.
    EXPECT_EQ(player.names, (std::vector<std::string>{"msgs12103", "msgs12109", "msgs12113"}));
    EXPECT_EQ(ask<msg::msgc12112>(), "err_code: 您已经加入了军团");
}

// Also checks that joining without a choice selects the legion with the highest score that accepts the lord
// immediately.
TEST_F(FamilyRulesTest, LegionWithoutApprovalReportsMembershipBeforeReply) {
    EXPECT_EQ(ask<msg::msgc12103>("group_id: 1"), "group_id: 1");
    ASSERT_NE(legionOf(player), nullptr);
    // If 12109 were missing, `find` would return the end of the list and the comparison would
    // fail, so this also checks that the message was sent.
    EXPECT_LT(std::ranges::find(received(), "msgs12109"), std::ranges::find(received(), "msgs12103"));
    askAs<msg::msgc12112>(other);
    ASSERT_NE(legionOf(other), nullptr);
    for (const auto& [id, legion] : allLegions()) {
        // Legions that need approval or whose conditions the lord doesn't meet may have a higher
        // score, so they are left out of the comparison.
        if (legion.takesAtOnce && checkJoin(legion, lordOf(other)) == 0)
            EXPECT_LE(legion.score(), legionOf(other)->score()) << legion.name;
    }
}

// A request that stayed open after the founding could put the lord into two legions as soon as
// legion 4 accepts it.
TEST_F(FamilyRulesTest, FoundingLegionWithdrawsOtherJoinRequests) {
    ask<msg::msgc12103>("group_id: 4");
    ask<msg::msgc12101>("name: '桃园'");
    // Legion 4 accepts a waiting request within this time, so the check of its members below would
    // notice a request that was left open.
    pass(6);
    EXPECT_EQ(legionOf(player)->name, "桃园");
    EXPECT_FALSE(allLegions().at(4).members.contains(player.role().id));
}

// If the id were reused, the new legion would take the place of the old one in a war.
TEST_F(FamilyRulesTest, IdOfDissolvedLegionIsNotReused) {
    // Each founding costs 50000 diamonds, so this amount pays for both legions.
    setItems(Item::diamond, 100000);
    ask<msg::msgc12101>("name: '桃园'");
    const int64_t first = legionOf(player)->id;
    ask<msg::msgc12133>();
    ASSERT_EQ(legionOf(player), nullptr);
    ask<msg::msgc12101>("name: '桃园'");
    EXPECT_GT(legionOf(player)->id, first);
}

// The index range counts from 1 and includes its end. With 27 legions, the first page from 1 to 20
// is full and the second has the remaining 7.
TEST_F(FamilyRulesTest, LegionListHasSecondPage) {
    const auto countOn = [this](const char* page) {
        const std::string list = ask<msg::msgc12100>(page);
        int count = 0;
        // Counts the entries by their field name in the text of the reply. Moving on by one
        // character after a match keeps `find` from returning the same place forever.
        for (size_t at = 0; (at = list.find("group_list", at)) != std::string::npos; ++at) ++count;
        return count;
    };
    EXPECT_EQ(countOn("start: 1 end_index: 20"), 20);
    EXPECT_EQ(countOn("start: 21 end_index: 40"), 7);
    const auto all = get<msg::msgs12100, msg::msgc12100>("start: 1 end_index: 40").group_list();
    EXPECT_TRUE(std::ranges::is_sorted(all, std::greater(), &msg::msggroupsimple::jifen));
    // A list of equal scores would also count as sorted. Comparing the first with the last of the
    // 27 legions shows that there is something to sort.
    EXPECT_GT(all[0].jifen(), all[26].jifen());
}

// Follows one legion through its life: refused and successful founding, a request that a player
// decides, and the change of leader when the founder leaves.
TEST_F(FamilyRulesTest, FounderPaysAndLeadsLegionUntilHeLeaves) {
    player.role().info.set_total_recharge_num(29);
    EXPECT_EQ(ask<msg::msgc12101>("name: '桃园' desc: 'a'"), "err_code: 尚未达到条件");
    player.role().info.set_total_recharge_num(30);
    EXPECT_EQ(ask<msg::msgc12101>("name: '虎贲'"), "err_code: 名字已被使用");
    EXPECT_EQ(ask<msg::msgc12101>("name: '桃园' desc: 'a'"), "");
    // The two refused attempts must not cost anything: exactly one payment of 50000 is missing
    // from the initial 100000.
    EXPECT_EQ(countOf(player, Item::diamond), 50000);
    EXPECT_EQ(postOf(player.role().id), 1);
    const int64_t id = legionOf(player)->id;
    // Another player asks to join, and the leader accepts him.
    msg::msgc12103 request;
    request.set_group_id(id);
    Rules::handle(other, 12103, request.SerializeAsString());
    // Longer than the six seconds after which legion 4 accepts lords in the first test, so a
    // legion led by a player must not decide by itself.
    pass(9);
    EXPECT_EQ(legionOf(other), nullptr);  // the player hasn't decided yet
    EXPECT_EQ(ask<msg::msgc12105>("request_role_id: 100002 agree: 1"), "request_role_id: 100002 agree: 1");
    ASSERT_EQ(legionOf(other), legionOf(player));
    // The request disappeared when it was accepted, so a second decision finds nothing. Only the
    // first eleven characters are compared, which is the length of the expected text.
    EXPECT_EQ(ask<msg::msgc12105>("request_role_id: 100002 agree: 1").substr(0, 11), "err_code: 1");
    // When the leader leaves, another player becomes the leader, even if a computer-controlled member has contributed
    // more.
    join(*legionOf(player), *findLordWithoutLegion(0));
    legionOf(player)->members.at(findLordWithoutLegion(0)->id).contribution = 9000;
    // A member leaves by naming himself as the target. With the id of someone else, the same
    // message expels that member.
    EXPECT_EQ(ask<msg::msgc12106>("target_id: 100001"), "target_id: 100001");
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs12109", "msgs12106"}));
    EXPECT_EQ(legionOf(player), nullptr);
    EXPECT_EQ(legionOf(other)->members.at(100002).post, 1);
}

// Computer-controlled lords apply to the player's legion as time passes. The test checks in turn a
// condition that nobody meets, a legion that takes lords at once, and a legion that needs a
// decision.
TEST_F(FamilyRulesTest, JoinRequestsComeOnlyFromQualifiedLordsWithoutLegion) {
    command("post 1");
    LegionState& legion = *legionOf(player);
    const size_t members = legion.members.size();
    // Condition type 1 is the lowest lord level allowed. A value of 90 keeps all the lords away
    // during the next ten minutes.
    legion.conditions = {{1, 90}};
    pass(601);
    EXPECT_EQ(std::pair(legion.members.size(), legion.requests.size()), std::pair(members, size_t{0}));
    legion.conditions.clear();
    pass(601);
    EXPECT_EQ(std::pair(legion.members.size(), legion.requests.size()), std::pair(members + 1, size_t{0}))
        << "the legion accepts lords without a decision";
    legion.takesAtOnce = false;
    pass(601);
    // More than ten minutes have passed when these three steps begin, but the number of open
    // requests doesn't exceed three.
    for (int i = 0; i < 3; ++i) pass(61);
    const auto& requests = legionOf(player)->requests;
    EXPECT_EQ(requests.size(), 3u);
    // A lord can find another legion while his request is waiting here. Such a request must not
    // remain in the list.
    for (const auto& [id, lord] : requests) EXPECT_EQ(legionOf(id), nullptr) << lord.name;
}

// When approval is switched off, the open requests are compared with the new conditions, and only
// those that meet them are accepted.
TEST_F(FamilyRulesTest, OpenRequestsAreAcceptedWhenLegionStopsNeedingApproval) {
    ask<msg::msgc12101>("name: '桃园'");
    for (int i = 0; i < 3; ++i) pass(61);
    LegionState& legion = *legionOf(player);
    ASSERT_EQ(legion.requests.size(), 3u);
    // This lord falls below the level of 2 that the next request demands. So two of the three
    // lords join the founder, which makes three members, and one request stays open.
    legion.requests.begin()->second.level = 1;
    ask<msg::msgc12108>("auto: 1 condition_type: 1 condition_value: 2");
    EXPECT_EQ(std::pair(legion.members.size(), legion.requests.size()), std::pair(size_t{3}, size_t{1}));
    // Each step is one second longer than the ten minutes between two new members. Nine steps
    // raise the number from 3 to 12.
    for (int i = 0; i < 9; ++i) pass(601);
    EXPECT_EQ(legion.members.size(), 12u) << "each ten minutes bring a new member";
}

// Forty lords are in no legion, and one of them asks to join each minute.
TEST_F(FamilyRulesTest, RefusedOrExpelledLordsDoNotReturnForTwoWeeks) {
    ask<msg::msgc12101>("name: '桃园'");
    LegionState& legion = *legionOf(player);
    std::set<int64_t> met;
    const auto meetNext = [&](bool isTaken) {
        pass(61);
        // Loops over a copy, because each decision removes an entry from `legion.requests` and
        // would invalidate the iterator of a loop over the map itself.
        for (const auto& [id, lord] : std::map(legion.requests)) {
            EXPECT_TRUE(met.insert(id).second) << lord.name << " has asked before";
            const std::string decision = isTaken ? "1" : "2";
            ask<msg::msgc12105>("request_role_id: " + std::to_string(id) + " agree: " + decision);
            // The accepted lord is expelled at once, so he is without a legion again and could
            // apply a second time if nothing kept him away.
            if (isTaken) ask<msg::msgc12106>("target_id: " + std::to_string(id));
        }
    };
    // Even minutes accept and expel, odd minutes refuse, so both ways of turning a lord away are
    // covered. There are twice as many minutes as lords, which leaves time for a lord to return
    // too early and fail the check in `meetNext`.
    for (size_t minute = 0; minute < 2 * kLordsWithoutLegion; ++minute) meetNext(minute % 2 == 0);
    EXPECT_EQ(met.size(), kLordsWithoutLegion);
    ask<msg::msgc12108>("auto: 1");
    pass(13 * 86400);
    EXPECT_EQ(legion.members.size(), 1u) << "expelled lords stay away even if no decision is needed";
    // Completes fourteen days since the last decision. Although a day contains many spans of ten
    // minutes, one long step brings just one member, which is why other tests pass time in short
    // steps.
    pass(86400);
    EXPECT_EQ(legion.members.size(), 2u);
}

TEST_F(FamilyRulesTest, NextJoinRequestComesMinuteAfterDecision) {
    ask<msg::msgc12101>("name: '桃园'");
    // Nine minutes could bring nine requests, but no more than three wait at the same time. The
    // list has to be full before the refusal makes room for another one.
    for (int i = 0; i < 9; ++i) pass(61);
    // A reference, so the sizes below are read from the legion as it is at that moment.
    const auto& requests = legionOf(player)->requests;
    ASSERT_EQ(requests.size(), 3u);
    ask<msg::msgc12105>("request_role_id: " + std::to_string(requests.begin()->first) + " agree: 2");
    // The minute counts from the decision and not from the last request. After 59 seconds the
    // place is still empty, and the sixtieth second fills it.
    pass(59);
    EXPECT_EQ(requests.size(), 2u);
    pass(1);
    EXPECT_EQ(requests.size(), 3u);
}

TEST_F(FamilyRulesTest, RefusedPlayerGetsMail) {
    ask<msg::msgc12101>("name: '桃园'");
    askAs<msg::msgc12103>(other, "group_id: " + std::to_string(legionOf(player)->id));
    // Drops what `other` received for his own request, so that the count below covers just the
    // messages caused by the refusal.
    other.names.clear();
    ask<msg::msgc12105>("request_role_id: 100002 agree: 2");
    EXPECT_EQ(std::ranges::count(other.names, "msgs11001"), 1) << "the refusal comes by mail";
}

// Gives nearly every field a number of its own, so that two fields confused with each other change
// the text. A few numbers repeat, such as the score of the only member, which is also the score of
// the legion.
TEST_F(FamilyRulesTest, LegionPageHasAllDetailsOfMembersAndRequests) {
    player.role().info.set_name("Liu Bei");
    other.role().info.set_name("Zhang Fei");
    other.role().info.set_icon(7);
    ask<msg::msgc12101>("name: 'Taoyuan' desc: 'Welcome'");
    LegionState& legion = *legionOf(player);
    legion.conditions = {{1, 20}};
    EXPECT_EQ(askAs<msg::msgc12103>(other, "group_id: " + std::to_string(legion.id)),
              "group_id: " + std::to_string(legion.id));
    legion.funds = 11;
    legion.loong = 12;
    legion.prestige = 13;
    legion.grade = 1;
    legion.donationScore = 14;
    LegionMember& self = legion.members.at(100001);
    // Replaces the whole entry, and members not named here get their default values. Some fields
    // have other names in the message: `tier` is sent as `rank_level`, `vitality` as `active_num`
    // and `military` as `military_rank`.
    self = {.lord = {.id = 100001, .name = "Liu Bei", .icon = 3, .level = 40, .tier = 6},
            .post = 1,
            .military = 9,
            .vitality = 15,
            .contribution = 16,
            .score = 17,
            .lastSeen = 18};
    // The game starts with 27 legions, so the founded one has the id 28.
    const std::string list =
        "group_id: 28 level: 1 jifen: 17 member_num: 1 condition_type: 1 condition_value: 20 group_name: \"Taoyuan\" ";
    const std::string members =
        "member_list { id: 100001 name: \"Liu Bei\" level: 40 icon: 3 jifen: 17 title: 1 rank_level: 6 contribution: "
        "16 "
        "last_offline_time: 18 on_line: true active_num: 15 military_rank: 9 } ";
    // The tier of the other lord and the power of the legion are taken from the rules, since the
    // test doesn't set the values they come from.
    const std::string requests = fmt::format(
        "request_list {{ id: 100002 name: \"Zhang Fei\" level: 40 icon: 7 rank_level: {} }} ", lordOf(other).tier);
    // The extra parentheses are needed because the preprocessor would take the comma between the
    // template arguments as the end of the macro's first argument.
    EXPECT_EQ((get<msg::msgs12102, msg::msgc12102>().group_info().ShortDebugString()),
              list + members + requests +
                  fmt::format("desc: \"Welcome\" auto_join: false money: 11 loong: 12 all_power: {} junwei: 13 "
                              "rating: 1 donation_score: 14",
                              legion.power()));
}

TEST_F(FamilyRulesTest, LegionIsSentAgainWhenOtherMemberChangesIt) {
    command("post 1");
    LegionState& legion = *legionOf(player);
    join(legion, lordOf(other));
    // An invented lord whose request can be refused later without affecting anybody else.
    legion.requests[7] = {.id = 7, .name = "赵云"};
    // Enough prestige for the next grade, so that the promotion at the end of the test succeeds.
    legion.prestige = 1000000;
    pass(1);  // a computer-controlled lord applies for membership
    askAs<msg::msgc12102>(other);
    // Counts how often `other` gets the legion's page within one second after `change`. The list
    // is cleared first, and the second is needed because the page is not sent during the player's
    // own request.
    const auto countAfter = [this](const std::function<void()>& change) {
        other.names.clear();
        change();
        pass(1);
        return std::ranges::count(other.names, "msgs12102");
    };
    // Without a change nothing may be sent. Otherwise the counts of one below would prove nothing.
    EXPECT_EQ(countAfter([] {}), 0);
    EXPECT_EQ(countAfter([this] { ask<msg::msgc12105>("request_role_id: 7 agree: 2"); }), 1) << "an application";
    EXPECT_EQ(countAfter([this] { ask<msg::msgc12147>(); }), 1) << "the grade";
}

TEST_F(FamilyRulesTest, LegionChatAnnouncesJoinRequestsAndNewLeader) {
    command("post 1");
    LegionState& legion = *legionOf(player);
    legion.conditions.clear();
    legion.takesAtOnce = false;
    EXPECT_EQ(askAs<msg::msgc12103>(other, "group_id: 1"), "group_id: 1");
    EXPECT_TRUE(wasAnnounced("张翼德申请加入军团"));
    ask<msg::msgc12105>("request_role_id: 100002 agree: 1");
    // Removes the messages about his own admission, so that the chat message counted below can
    // come only from the change of leader.
    other.names.clear();
    ask<msg::msgc12106>("target_id: 100001");
    EXPECT_EQ(std::ranges::count(other.names, "msgs10800"), 1) << "the chat names the new leader";
}

TEST_F(FamilyRulesTest, LegionIsToldWhenMemberLeavesOrIsExpelled) {
    command("post 1");
    // The member leaves by himself in the first round and is expelled in the second, after joining
    // again. Both are announced with the same text, but only the expulsion brings a letter. With
    // this order, a letter kept from an earlier round can't spoil the expected zero.
    for (const bool isExpelled : {false, true}) {
        join(*legionOf(player), lordOf(other));
        clearReceived();
        if (isExpelled)
            ask<msg::msgc12106>("target_id: 100002");
        else
            askAs<msg::msgc12106>(other, "target_id: 100002");
        EXPECT_TRUE(wasAnnounced("张翼德离开了军团")) << isExpelled;
        EXPECT_EQ(legionOf(other), nullptr);
        EXPECT_EQ(lettersOf(other, "军团除名").size(), isExpelled ? 1u : 0u);
    }
}

// The leader who dissolves the legion knows about it, so he gets no letter, while `other` must get
// exactly one.
TEST_F(FamilyRulesTest, OnlyOtherMembersGetMailAboutDissolvedLegion) {
    ask<msg::msgc12101>("name: '桃园'");
    join(*legionOf(player), lordOf(other));
    ask<msg::msgc12133>();
    EXPECT_EQ(lettersOf(other, "军团解散").size(), 1u);
    EXPECT_TRUE(letters("军团解散").empty());
}

TEST_F(FamilyRulesTest, InvitationInChatBringsJoinRequestImmediately) {
    ask<msg::msgc12101>("name: '桃园'");
    pass(61);
    // The request that was due after a minute has arrived, so the next one would normally take
    // another minute. The invitation below brings it after one second.
    pass(1);
    ASSERT_EQ(legionOf(player)->requests.size(), 1u);
    ask<msg::msgc10803>("channel: 2 type: 5 content: 'groupId'");
    pass(1);
    EXPECT_EQ(legionOf(player)->requests.size(), 2u);
}

TEST_F(FamilyRulesTest, LegionActionsNeedSufficientPost) {
    // Post 2 may change the legion's text, but it has no power over the leader, can't appoint
    // others to its own post and can't rename the legion.
    command("post 2");
    const int64_t id = player.role().id;
    const LegionState& legion = *legionOf(player);
    int64_t leader = 0, plain = 0;
    for (const auto& [role, member] : legion.members) {
        if (member.post == 1) leader = role;
        if (member.post == 5) plain = role;
    }
    // Asks for the post `title` for the member `whom` and returns the text of the reply, which
    // starts with `err_code` if the request is refused.
    const auto appoint = [&](int64_t whom, int title) {
        return ask<msg::msgc12107>("target_id: " + std::to_string(whom) + " title: " + std::to_string(title));
    };
    EXPECT_EQ(ask<msg::msgc12106>("target_id: " + std::to_string(leader)), "err_code: 您没有这项权限");
    EXPECT_EQ(appoint(leader, 5), "err_code: 您没有这项权限");
    EXPECT_EQ(appoint(plain, 2), "err_code: 您没有这项权限");
    EXPECT_EQ(appoint(plain, 3), "err_code: 这个职位已经满员");  // another member has this post
    EXPECT_EQ(appoint(999, 5), "err_code: 对方已不在军团中") << "no longer a member";
    EXPECT_EQ(ask<msg::msgc12110>("name: '新'"), "err_code: 您没有这项权限");
    EXPECT_EQ(ask<msg::msgc12108>("desc: 'y'"), "desc: \"y\"");
    command("post 1");
    // There is one leader, so giving away post 1 moves the former leader to post 5. That is why
    // two changed members are sent.
    EXPECT_EQ(appoint(plain, 1).find("err_code"), std::string::npos);
    EXPECT_EQ(postOf(plain), 1);
    EXPECT_EQ(postOf(id), 5);
    EXPECT_EQ(std::ranges::count(received(), "msgs12113"), 2) << "both changed members are sent";
    command("post 3");
    // The settings are sent together, and post 3 may change the conditions but not the text. The
    // request has to repeat the current text, because a different one would be refused as a whole.
    const std::string unchanged = "desc: '" + legion.declaration + "' ";
    EXPECT_EQ(ask<msg::msgc12108>("desc: 'x'"), "err_code: 您没有这项权限");
    EXPECT_FALSE(has(ask<msg::msgc12108>(unchanged + "condition_type: 1 condition_value: 50"), "err_code"));
    // The request had no `auto` field, which counts as a legion that needs approval. The
    // conditions are replaced by the single one in the request.
    EXPECT_EQ(std::pair(legion.takesAtOnce, legion.conditions), std::pair(false, std::map<int, int>{{1, 50}}));
    command("post 4");
    EXPECT_EQ(ask<msg::msgc12108>(unchanged + "auto: 1"), "err_code: 您没有这项权限");
    EXPECT_EQ(ask<msg::msgc12126>("title: '集结' content: '今晚开战'"), "err_code: 您没有这项权限");
}

TEST_F(FamilyRulesTest, MembersSeeNewNameOfOtherMember) {
    command("post 5");
    join(*legionOf(player), lordOf(other));
    pass(1);
    clearReceived();
    // Changes the name without any message, so the members can hear of it only from the regular
    // comparison that runs as time passes.
    other.role().info.set_name("Zhao Yun");
    pass(1);
    EXPECT_TRUE(player.hasReceived("Zhao Yun"));
    pass(1);
    // This works because `hasReceived` also forgets the messages it has searched. The first call
    // above has removed the message with the new name.
    EXPECT_FALSE(player.hasReceived("Zhao Yun")) << "sent only once";
}

TEST_F(FamilyRulesTest, MembersAreToldAboutRenamingAndOfflineMembers) {
    player.role().info.set_name("刘备");
    command("post 1");
    join(*legionOf(player), lordOf(other));
    pass(1);
    // The result doesn't matter. The call empties the list of `other`, so that the next check sees
    // only messages about the renaming.
    other.hasReceived("");
    ask<msg::msgc12110>("name: 'Taoyuan'");
    EXPECT_EQ(gains(), "元宝 -200");
    EXPECT_TRUE(other.hasReceived("Taoyuan"));
    ask<msg::msgc12126>("title: '集结' content: '今晚开战'");
    const auto letters = lettersOf(other, "集结");
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_EQ(letters[0].sender(), "刘备");
    // Going offline changes the member's entry, which the remaining members must receive once and
    // not again every second.
    other.leave();
    clearReceived();
    pass(1);
    EXPECT_TRUE(player.hasReceived("member { id: 100002 "));
    clearReceived();
    pass(1);
    EXPECT_FALSE(player.hasReceived("member { id: 100002 ")) << "sent only once";
}

// The news makes the clients load the legion again. An officer's next request contains all settings.
TEST_F(FamilyRulesTest, EachNewSettingIsPostedInLegionChat) {
    command("post 1");
    join(*legionOf(player), lordOf(other));
    // Returns the number of chat messages that `other` gets for one request with these settings.
    // The first call changes approval and conditions, the second only the text, and the third
    // repeats everything.
    const auto countNews = [&](const std::string& settings) {
        other.names.clear();
        EXPECT_FALSE(has(ask<msg::msgc12108>("auto: 2 condition_type: 1 condition_value: 30" + settings), "err_code"));
        return std::ranges::count(other.names, "msgs10800");
    };
    EXPECT_EQ(countNews(""), 1);
    EXPECT_EQ(countNews(" desc: '匡扶汉室'"), 1);
    EXPECT_EQ(countNews(" desc: '匡扶汉室'"), 0) << "nothing has changed";
}

// Covers three daily limits: donations, boxes for donations and the daily pay. Each is used up on
// the first day, and the next day makes the donation and the pay available again.
TEST_F(FamilyRulesTest, DailyLimitsOfLegionAreResetNextDay) {
    command("post 5");
    // The first box needs a donation score of 6000 for the legion as well as a donation by the
    // member himself. This meets just the first condition.
    legionOf(player)->donationScore = 6000;
    EXPECT_EQ(ask<msg::msgc12153>("box_id: 1"), "err_code: 尚未达到领取条件") << "he hasn't donated himself";
    const int64_t funds = legionOf(player)->funds, contribution = countOf(player, 127);
    for (int i = 1; i <= 3; ++i)
        EXPECT_EQ(ask<msg::msgc12118>("type: 1"),
                  "type: 1 total_time: " + std::to_string(i) + " add_donation_score: 100");
    // `gains` covers only the last request: one donation costs 250000 gold and brings 300
    // contribution, although three were made.
    EXPECT_EQ(gains(), "金币 -250000, 贡献币 +300");
    EXPECT_EQ(ask<msg::msgc12118>("type: 1"), "err_code: 今日次数已经用完");
    EXPECT_EQ(legionOf(player)->members.at(100001).contribution, 3 * 300);
    EXPECT_EQ(timesDone(player, ProgressType::kDonated), 3);
    EXPECT_EQ(legionOf(player)->funds, funds + 3 * 11000);
    // One point less than the box needs. The refusal here and the reward at 6000 fix the limit
    // exactly.
    legionOf(player)->donationScore = 5999;
    EXPECT_EQ(ask<msg::msgc12153>("box_id: 1"), "err_code: 尚未达到领取条件");
    legionOf(player)->donationScore = 6000;
    EXPECT_EQ(ask<msg::msgc12153>("box_id: 1"), "reward_list { id: 127 num: 500 } donation_reward_record: 1");
    EXPECT_EQ(ask<msg::msgc12153>("box_id: 1"), "err_code: 您今日已经领取");
    const auto legion = get<msg::msgs12102, msg::msgc12102>();
    EXPECT_EQ(std::pair(legion.donation_total_time(), legion.donation_reward_record_size()), std::pair(3, 1));
    // Three donations bring 900 and the box another 500, so the player has 1400 more than before.
    EXPECT_EQ(countOf(player, 127), contribution + 3 * 300 + 500);
    // State 1 marks a building whose upkeep is unpaid. Building 1 is the hall, and the daily pay
    // isn't given out while it is in this state.
    legionOf(player)->buildings.at(1).set_state(1);
    EXPECT_EQ(ask<msg::msgc12127>(), "err_code: 尚未达到领取条件") << "the upkeep of the hall isn't paid";
    legionOf(player)->buildings.at(1).set_state(0);
    EXPECT_EQ(ask<msg::msgc12127>(), "");
    EXPECT_EQ(gains(), "金币 +60000, 兵法书 +36, 贡献币 +600");
    EXPECT_EQ(ask<msg::msgc12127>(), "err_code: 您今日已经领取");
    EXPECT_EQ(ask<msg::msgc12130>(), "is_reward: true");
    pass(86400);
    EXPECT_EQ(ask<msg::msgc12130>(), "is_reward: false");
    EXPECT_EQ(ask<msg::msgc12118>("type: 1").substr(0, 7), "type: 1");
}

// If the leader has been offline for three days, members with the right to succeed him can take over. After seven days,
// every member can.
TEST_F(FamilyRulesTest, OfflineLeaderCanBeReplaced) {
    command("post 5");
    LegionState& legion = *legionOf(player);
    // Removes the computer-controlled leader, so that `other` is the only one with post 1 and his
    // absence alone decides who may take over.
    for (auto& [id, member] : legion.members) member.post = 5;
    join(legion, lordOf(other));
    legion.members.at(other.role().id).post = 1;
    EXPECT_EQ(ask<msg::msgc12132>(), "err_code: 您没有这项权限");
    // Cuts the connection between the role and its player, which makes the leader offline from now
    // on. The refusal before this line shows that nobody can replace a leader who is online.
    other.role().player = nullptr;
    // Four days lie between the two limits: post 5 is still refused, while post 4 may take over.
    pass(4 * 86400);
    EXPECT_EQ(ask<msg::msgc12132>(), "err_code: 您没有这项权限");
    command("post 4");
    const size_t before = ::lettersOf(other).size();
    EXPECT_EQ(ask<msg::msgc12132>(), "");
    EXPECT_EQ(postOf(player.role().id), 1);
    EXPECT_EQ(::lettersOf(other).size(), before + 1) << "the former leader must learn it when he returns";
    // Makes the absent player leader again without ending his absence, so that the second limit
    // can be tested with the same four days already behind him.
    legion.members.at(other.role().id).post = 1;
    command("post 5");
    // Four days and three days less a minute are one minute short of seven days. The following 120
    // seconds go one minute beyond.
    pass(3 * 86400 - 60);
    EXPECT_EQ(ask<msg::msgc12132>(), "err_code: 您没有这项权限");
    pass(120);
    EXPECT_EQ(ask<msg::msgc12132>(), "") << "after seven days";
    EXPECT_EQ(postOf(other.role().id), 5);
}

// The legion's page, the rankings and the activity page must show the same numbers.
TEST_F(FamilyRulesTest, LegionPageAndRankingsShowSameNumbers) {
    command("post 5");
    command("until 5 21:00");
    const LegionState& legion = *legionOf(player);
    // A copy, so the numbers stay as they were at 21:00 while the time moves on.
    const auto page = get<msg::msgs12102, msg::msgc12102>().group_info();
    EXPECT_EQ(page.jifen(), legion.score());
    EXPECT_GT(page.all_power(), legion.members.begin()->second.lord.power);
    const auto board = [this] { return get<msg::msgs11600, msg::msgc11600>("type: 4 start_index: 1 end_index: 99"); };
    // The rank counts from 1 and the list from 0. For legions, `rank_first_key` contains the score
    // and `role_icon` the number of members.
    const auto own = [&] { return board().rank_list(board().self_rank() - 1); };
    EXPECT_EQ(own().rank_first_key(), page.jifen());
    EXPECT_EQ(own().role_icon(), page.member_num());
    command("prestige 9000000");
    EXPECT_EQ(board().self_rank(), 1) << "the new score must change the rank";

    const int activity = get<msg::msgs12128, msg::msgc12128>().group_task_num();
    int sum = 0;
    for (const auto& member : page.member_list()) sum += member.active_num();
    EXPECT_EQ(activity, sum);
    EXPECT_GT(activity, 500) << "computer-controlled members are active during the day";
    EXPECT_GT(page.donation_score(), 1000);
    EXPECT_GT((get<msg::msgs12160, msg::msgc12160>().active_num()), activity) << "activity points of the whole week";
    // From 21:00 this passes midnight, so the daily activity has started again and only the points
    // of one hour can have been added.
    pass(4 * 3600);
    EXPECT_LT((get<msg::msgs12128, msg::msgc12128>().group_task_num()), 500) << "activity points are reset at midnight";
    for (const auto& [id, member] : legion.members) {
        const auto lord = findComputerLord(id);
        // There is no computer-controlled lord for a player's id, so players are skipped. For the
        // others, the legion's copy of the level must follow the lord himself.
        if (lord) EXPECT_EQ(member.lord.level, lord->level) << lord->name << " must make progress while he is offline";
    }
}

// Checks players and computer-controlled members.
TEST_F(FamilyRulesTest, ActivityPointsRaiseMemberScore) {
    command("post 5");
    command("until 5 08:00");
    LegionState& legion = *legionOf(player);
    // A copy of all members, since the originals change during the next four hours.
    const auto before = legion.members;
    pass(4 * 3600);
    int active = 0;
    for (const auto& [id, member] : legion.members) {
        // A lord may have joined during these hours. He has no earlier numbers to compare with.
        if (!before.contains(id)) continue;
        const LegionMember& then = before.at(id);
        // Activity points and score must grow by the same amount. The test starts at 08:00 and
        // ends at noon, so the daily reset of the activity points doesn't disturb the difference.
        EXPECT_EQ(member.score - then.score, member.vitality - then.vitality) << member.lord.name;
        active += member.vitality > then.vitality;
    }
    EXPECT_GT(active, 5);
    EXPECT_GT(legion.members.at(player.role().id).score, 0) << "the login is worth activity points";
}

TEST_F(FamilyRulesTest, NewLegionStartsWithoutActivityAndDonations) {
    ask<msg::msgc12101>("name: '桃园'");
    // Days pass, but applicants wait for the player's decision, so he stays the only member and
    // nobody donates for him.
    command("until 5 21:00");
    EXPECT_EQ(legionOf(player)->activity(), 0);
    EXPECT_EQ(legionOf(player)->donationScore, 0);
    join(*legionOf(player), lordOf(other));
    other.hasReceived("");
    ask<msg::msgc12118>("type: 1");
    EXPECT_EQ(legionOf(player)->donationScore, 100);
    EXPECT_TRUE(other.hasReceived("member { id: 100001 ")) << "other members get the new contribution";
}

TEST_F(FamilyRulesTest, LargestDonationOfLeaderMattersBesideOtherMembers) {
    command("post 1");
    // The next day is the day of the legion war, when computer-controlled members donate the most.
    command("until 3 23:00");
    LegionState& legion = *legionOf(player);
    setItems(Item::diamond, 18800);
    legion.funds = 0;
    ask<msg::msgc12118>("type: 3");
    // Keeps what the player's donation brought and sets the funds back to zero, so that the next
    // day shows only the effect of the other members.
    const int64_t own = std::exchange(legion.funds, 0);
    pass(86400);
    EXPECT_GT(legion.funds, 0);
    // The income of the whole day stays below three fifths of what the legion would get if each
    // member donated as much as the player did.
    EXPECT_LT(legion.funds, own * std::ssize(legion.members) * 3 / 5);
}

TEST_F(FamilyRulesTest, LegionBuildingsNeedFundsAndHallLevel) {
    command("post 5");
    EXPECT_EQ(ask<msg::msgc12120>("type: 2"), "err_code: 您没有这项权限");
    command("post 2");
    LegionState& legion = *legionOf(player);
    ASSERT_EQ(legion.level(), 2);
    // Type 1 is the hall. Its next level requires higher levels of other buildings.
    EXPECT_EQ(ask<msg::msgc12120>("type: 1"), "err_code: 尚未达到条件");
    EXPECT_EQ(ask<msg::msgc12120>("type: 9"), "err_code: 尚未达到条件");
    // Exactly the price of the second level of building 2, so the funds must be empty afterwards
    // and building 3 can't be paid.
    legion.funds = 1500000;
    EXPECT_NE(ask<msg::msgc12120>("type: 2").find("level: 2"), std::string::npos);
    EXPECT_EQ(legion.funds, 0);
    EXPECT_EQ(ask<msg::msgc12120>("type: 3"), "err_code: 军团资金不足");
    EXPECT_EQ(ask<msg::msgc12111>(), "err_code: 尚未达到条件");
    // The next level of the hall requires buildings 2, 3 and 4 to have level 2. Then 12111 raises
    // the legion from level 2 to 3 for exactly the 5000000 in its funds.
    for (const int type : {2, 3, 4}) legion.buildings.at(type).set_level(2);
    legion.funds = 5000000;
    EXPECT_EQ(ask<msg::msgc12111>(), "");
    EXPECT_EQ(std::pair(legion.level(), legion.funds), std::pair(3, int64_t{0}));
}

TEST_F(FamilyRulesTest, ComputerControlledLeaderImprovesLegion) {
    command("post 5");
    command("until 7 12:00");
    LegionState& legion = *legionOf(player);
    // Adds up the levels of a map's entries. `level` extracts the number, because buildings store
    // it in a message while sciences are plain numbers.
    const auto sum = [](const auto& levels, auto level) {
        int all = 0;
        for (const auto& one : levels) all += level(one.second);
        return all;
    };
    const auto levels = [&] {
        return std::pair(sum(legion.buildings, [](const auto& building) { return building.level(); }),
                         sum(legion.sciences, std::identity()));
    };
    const auto [buildings, sciences] = levels();
    EXPECT_GE(sciences, std::ssize(legion.sciences) * legion.level()) << "earlier upgrades count, too";
    const int next = legion.grade + 1;
    // Exactly the lowest prestige of the next grade, so the promotion must happen at the limit
    // itself.
    legion.prestige = LegionRankScoreConfig::find(next)->min;
    legion.funds = 50'000'000;
    // The leader also has to pay the upkeep that is owed for a building, and not just buy new
    // levels.
    legion.buildings.at(4).set_state(1);
    clearReceived();
    pass(86400);
    EXPECT_EQ(legion.buildings.at(4).state(), 0);
    // Despite funds of 50 million, one day brings one level for a building and one for a science.
    EXPECT_EQ(levels(), std::pair(buildings + 1, sciences + 1));
    EXPECT_EQ(legion.grade, next);
    EXPECT_TRUE(wasAnnounced("军团晋升为" + LegionRankScoreConfig::find(next)->name));
    EXPECT_GT(legion.members.at(player.role().id).military, 0) << "the player must get a military rank, too";

    command("post 1");
    for (int day = 0; day < 7; ++day) pass(86400);
    EXPECT_EQ(levels(), std::pair(buildings + 1, sciences + 1)) << "no automatic upgrades while a player leads";
}

// Legions that start without funds must be able to pay their upkeep after a month. On the day of the legion war, their
// members must reach all boxes for donations and almost all boxes for activity.
TEST_F(FamilyRulesTest, ComputerControlledLegionsStaySolvent) {
    for (auto& [id, legion] : allLegions()) legion.funds = 0;
    for (int day = 0; day < 30; ++day) pass(86400);
    command("until 4 23:30");
    for (const auto& [id, legion] : allLegions()) {
        EXPECT_TRUE(legion.canSpare(0, 7)) << legion.name;
        EXPECT_GT(legion.grade, 1) << legion.name;
        // The last row of the table has the highest box for donations. For activity, the next
        // check allows 100 points less than the last box needs.
        EXPECT_GE(legion.donationScore, ContributeBoxConfig::rows().back().score) << legion.name;
        EXPECT_GE(legion.activity(), LegionTaskBoxConfig::rows().back().points - 100) << legion.name;
        for (const auto& [type, building] : legion.buildings) EXPECT_EQ(building.state(), 0) << legion.name;
    }
}

TEST_F(FamilyRulesTest, SharedShopCountsPurchasesOfAllMembers) {
    command("post 5");
    join(*legionOf(player), lordOf(other));
    for (Peer* one : {static_cast<Peer*>(&player), static_cast<Peer*>(&other)}) {
        setAttrs(*one, {{PlayerAttr::level, 60}});
        giveItems(*one, {{127, 1000000}, {Item::diamond, 1000000}});
    }
    const auto goods = get<msg::msgs12144, msg::msgc12144>("shop_type: 30").shop_item_list(0);
    msg::msgc12145 request;
    request.set_shop_type(30);
    // The purchase names the item by the order and index from the list that was just sent, so both
    // must be copied from there.
    request.set_order(static_cast<int>(goods.order()));
    request.set_index(static_cast<int>(goods.index()));
    clearReceived();
    Rules::handle(other, 12145, request.SerializeAsString());
    EXPECT_EQ(received(), std::vector<std::string>{"msgs12144"}) << "for an open shop";
    const auto left = get<msg::msgs12144, msg::msgc12144>("shop_type: 30");
    // The player hasn't bought anything. The count of one comes from the purchase of the other
    // member, because the members share this shop.
    EXPECT_EQ(left.shop_buy_times(), 1);
    EXPECT_EQ(left.shop_item_list(0).buy_times(), 1);
}

TEST_F(FamilyRulesTest, MembersReceiveNewLegionActivityWhenOneFinishesMission) {
    command("post 5");
    join(*legionOf(player), lordOf(other));
    const int activity = get<msg::msgs12128, msg::msgc12128>().group_task_num();
    const int mission = getAs<msg::msgs12128, msg::msgc12128>(other).mission_list(0);
    // The command only completes the mission. The legion gets the activity points when the reward
    // is requested by 11902 below.
    Command::run(other, "finish 8 " + std::to_string(mission));
    clearReceived();
    askAs<msg::msgc11902>(other, "type: 8 id: " + std::to_string(mission));
    EXPECT_TRUE(
        player.hasReceived("group_task_num: " + std::to_string(activity + LegionTaskConfig::find(mission)->points)));
    // Computer-controlled members are active each hour.
    pass(3600);
    const int later = legionOf(player)->activity();
    EXPECT_GT(later, activity + LegionTaskConfig::find(mission)->points);
    for (Player* one : {&player, &other}) EXPECT_TRUE(one->hasReceived("group_task_num: " + std::to_string(later)));
}

TEST_F(FamilyRulesTest, LegionRankingIsRewardedOnSeventhDay) {
    command("post 5");
    command("prestige 9000000");
    // Joins the contents of all mails received since the lists were cleared. It depends on `names`
    // and `texts` growing together, so that the same index belongs to the same message.
    const auto letters = [this] {
        std::string all;
        for (size_t i = 0; i < received().size(); ++i) {
            if (received()[i] == "msgs11001") all += player.texts[i];
        }
        return all;
    };
    clearReceived();
    // Six days pass without the reward, and the seventh brings it. The rewards for the rank and
    // for the members arrive in the same collection of mails.
    for (int day = 1; day < 7; ++day) pass(86400);
    EXPECT_FALSE(has(letters(), "id: 1045 num: 2"));
    pass(86400);
    EXPECT_TRUE(has(letters(), "id: 1045 num: 2")) << "reward for the first rank";
    EXPECT_TRUE(has(letters(), "id: 151 num: 50")) << "reward for each member";
}

TEST_F(FamilyRulesTest, UnpaidUpkeepLowersMaintenanceUntilPaid) {
    command("post 2");
    LegionState& legion = *legionOf(player);
    legion.takesAtOnce = false;  // new members would donate, too
    pass(1);
    const int64_t funds = legion.funds;
    pass(3600);
    // One hour costs 2500 and three times 500, which is 4000 together.
    EXPECT_EQ(legion.funds, funds - 2500 - 3 * 500);
    legion.funds = 2500 + 3 * 500;
    payUpkeep(legion);
    EXPECT_EQ(std::pair(legion.funds, legion.buildings.at(4).state()), std::pair(int64_t{0}, 0)) << "exactly enough";
    pass(2 * 3600);
    // The upkeep fails in both hours. The message was sent with the count of the first hour, while
    // the building itself has reached two by now.
    EXPECT_TRUE(player.hasReceived("building_list { type: 4 level: 1 state: 1 deduction_time: 1 }"));
    EXPECT_EQ(legion.buildings.at(4).state(), 1);
    EXPECT_EQ(legion.buildings.at(4).deduction_time(), 2);
    legion.funds = 0;  // removes what the members have donated meanwhile
    EXPECT_EQ(ask<msg::msgc12131>("type: 4"), "err_code: 军团资金不足");
    // A single payment of 500 clears the state and sets the count back to zero, even though two
    // hours were missed.
    legion.funds = 500;
    EXPECT_EQ(ask<msg::msgc12131>("type: 4"), "building_list { type: 4 level: 1 state: 0 deduction_time: 0 }");
    EXPECT_EQ(legion.buildings.at(4).state(), 0);
    EXPECT_EQ(legion.funds, 0);
    EXPECT_EQ(ask<msg::msgc12131>("type: 4"), "err_code: 已有其他成员抢先办理");
}

// A science has two levels: the legion's, which an officer raises with funds, and the member's
// own, which he raises with contribution. The own level can't be raised above the legion's.
TEST_F(FamilyRulesTest, OwnScienceLevelIsLimitedByLegion) {
    command("post 5");
    EXPECT_EQ(ask<msg::msgc12155>("id: 101"), "err_code: 您没有这项权限");
    command("post 4");
    LegionState& legion = *legionOf(player);
    legion.sciences[101] = 4;
    const int64_t funds = legion.funds;
    Player& member = meet("赵云", 40);
    join(legion, lordOf(member));
    EXPECT_EQ(ask<msg::msgc12155>("id: 101"), "id: 101 level: 5");
    EXPECT_EQ(received(), std::vector<std::string>{"msgs12155"});
    EXPECT_TRUE(member.hasReceived("id: 101 level: 5"));
    EXPECT_EQ(legion.funds, funds - 500000);
    EXPECT_EQ(ask<msg::msgc12155>("id: 101"),
              "err_code: 尚未达到条件");  // the level of the military office allows only 5
    EXPECT_EQ(ask<msg::msgc12155>("id: 9"), "err_code: 尚未达到条件");
    const int64_t contribution = countOf(player, 127);
    // A copy of the first hero, so the changed troop type affects only the calculation below and
    // not the player's heroes.
    msg::msghero soldier = heroesOf(player)[0];
    soldier.set_force_type(1);  // the science 101 is for this troop type
    // Calculates the hero's value anew on each call, so changes of either science level show at
    // once.
    const auto defence = [&] { return heroOf(player, soldier).worth().getAttr(AttrType::kBothDefAddRatio); };
    const double before = defence();
    for (const int level : {1, 2, 3, 4, 5}) {
        EXPECT_EQ(ask<msg::msgc12156>("id: 101"), "id: 101 level: " + std::to_string(level));
        // Each own level adds 0.004, so the fifth makes 0.02 in total. Raising only the legion's
        // level to 5 has added nothing before.
        EXPECT_NEAR(defence() - before, level * 0.004, 1e-6);
    }
    EXPECT_EQ(countOf(player, 127), contribution - 750);
    EXPECT_EQ(ask<msg::msgc12156>("id: 101"), "err_code: 尚未达到条件");
    const auto all = get<msg::msgs12154, msg::msgc12154>();
    for (const auto& science : {all.group_technology(0), all.role_group_technology(0)})
        EXPECT_EQ(science.ShortDebugString(), "id: 101 main_type: 1 level: 5");
    // The lower of the two levels counts: the player keeps his own level 5, but with 2 in the
    // legion the bonus is 2 * 0.004 = 0.008.
    legion.sciences[101] = 2;
    EXPECT_NEAR(defence() - before, 2 * 0.004, 1e-6) << "after he has joined a legion with a lower level";
    // Raises the legion's limit to 6, so that the lord's level is the only reason left for the
    // next refusal.
    legion.sciences[101] = 6;
    setAttrs(player, {{PlayerAttr::level, 14}});
    EXPECT_EQ(ask<msg::msgc12156>("id: 101"), "err_code: 尚未达到条件") << "the sixth level requires lord level 15";
    setAttrs(player, {{PlayerAttr::level, 15}});
    EXPECT_EQ(ask<msg::msgc12156>("id: 101"), "id: 101 level: 6");
}

TEST_F(FamilyRulesTest, WarInvitationIsNotSentAfterWar) {
    command("post 5");
    const auto calls = [this] { return letters("军团集结").size(); };
    command("until 3 12:00");
    const size_t before = calls();
    // A single step from noon on day 3 to noon on day 5, which skips the whole day of the war. An
    // invitation sent afterwards would come too late.
    pass(2 * 86400);  // the server was off on the day of the war
    EXPECT_EQ(calls(), before);
    command("until 3 12:00");
    // Ends at noon on the day of the war, when the invitation is still useful. Exactly one letter
    // must arrive.
    pass(86400);
    EXPECT_EQ(calls(), before + 1);
}
