/*
 * Tests how the client keeps its record of the player's legion and shows it in dialogs:
 * membership, join requests, join conditions and donations. Most tests start with enterFamily(),
 * play the server with push and reply, and then check the model, the tips or the next message
 * sent. msgs12109 announces membership: with a group_id the player, whose id is 7, is in a legion,
 * and without one he is out. In answers to join requests, agree: 1 accepts and 2 refuses; in join
 * conditions, auto: 1 switches automatic joining on and 2 switches it off.
 */
#include <nlohmann/json.hpp>

#include "FamilyTest.h"
#include "Legion/FamilyAdminisPanel.h"
#include "Legion/FamilyDonatePanel.h"
#include "Legion/FamilyPanel.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Recharge/SystemManager.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Application.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "proto/Chat.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Rank.pb.h"

// The requests don't lock touches. Joining again after leaving works the same way.
TEST_F(FamilyTest, EnteringLegionRequestsItsDataWithoutLockingTouches) {
    for (int i = 0; i < 2; ++i) {
        // This message brings nothing but the id, so the client itself asks for the points, the
        // buildings and the legion's record.
        push<msg::msgs12109>("group_id: 3");
        for (const char* load : {"msgc12128", "msgc12119", "msgc12102"}) EXPECT_SENT(load, "");
        EXPECT_NOTHING_SENT();
        EXPECT_FALSE(Socket::instance().isMasked());
        // The dividend is requested when the record has arrived, not together with the other three
        // requests.
        reply<msg::msgs12102>("group_info { " + recordOf(5) + "}");
        EXPECT_SENT("msgc12130", "");
        forgetSent();
        EXPECT_EQ(families().getMyFamilyName(), "桃园");
        push<msg::msgs12109>("group_id: 3");  // the same message again
        EXPECT_NOTHING_SENT();
        // Leaving must clear the old id. Otherwise the second round's first message would look
        // like a repetition and load nothing.
        push<msg::msgs12109>("");
        EXPECT_FALSE(families().hasFamily());
        forgetSent();
    }
}

TEST_F(FamilyTest, LegionNewsDuringRequestCausesOneMoreRequest) {
    enterFamily();
    // News of the legion arrives as chat in channel 6 from role 0. Even the text 'a' is enough to
    // make the client load the record again.
    const auto happen = [this] { push<msg::msgs10800>("chat { channel: 6 from_role { id: 0 } content: 'a' }"); };
    happen();
    EXPECT_SENT("msgc12102", "");
    // Two more pieces of news come while the first request is unanswered. They send nothing yet,
    // but the answer may be older than they are, so its arrival sets off one request for both.
    happen();
    happen();
    EXPECT_NOTHING_SENT();
    reply<msg::msgs12102>("group_info { " + recordOf(1) + "}");
    EXPECT_SENT("msgc12102", "");
    reply<msg::msgs12102>("group_info { " + recordOf(1) + "}");
    forgetSent();
    EventDispatcher::instance().dispatcher(day_passed_delay_31s);
    bool hasAsked = false;
    // The day's change may send other messages too, so the whole queue is searched, whatever the
    // order.
    for (std::string sent = nextSent(); !sent.empty(); sent = nextSent()) hasAsked |= sent == "msgc12102 {}";
    EXPECT_TRUE(hasAsked);
    // After a new connection, replies to the old requests no longer arrive.
    EventDispatcher::instance().dispatcher(init_role_info);
    // The request caused by the day's change was never answered. If it still counted as pending,
    // this call would not send msgc12102.
    families().onGetMyFamilyInfoRequest();
    EXPECT_SENT("msgc12109", "");
    EXPECT_SENT("msgc12102", "");
}

TEST_F(FamilyTest, DonationLinkOpensLegionListWithoutLegion) {
    // The round without a legion must come first. The second one enters the legion without closing
    // the dialog opened by the first.
    for (const bool isMember : {false, true}) {
        if (isMember) enterFamily();
        ViewUtil::jumpToPanel("Family.FamilyDonatePanel", nullptr);
        wait(1);
        EXPECT_TRUE(scene().getDialog<FamilyPanel>());
        EXPECT_EQ(scene().getDialog<FamilyDonatePanel>() != nullptr, isMember);
    }
    ViewUtil::jumpToPanel("Family.FamilyDonatePanel", nullptr);
    EXPECT_NE(needDialog<FamilyPanel>().find("FamilyTaskNode"), nullptr)
        << "the page with the legion's tasks must be open";
}

TEST_F(FamilyTest, LegionRankIsShownAfterVisitToDonations) {
    enterFamily();
    scene().openDialog<FamilyPanel>({.tab = "active"});
    wait(1);
    // The detour opens the donations while the legion's dialog is already there. Afterwards its
    // member page must still accept the rank.
    ViewUtil::jumpToPanel("Family.FamilyDonatePanel", nullptr);
    wait(1);
    needDialog<FamilyDonatePanel>().close();
    wait(1);
    auto& panel = needDialog<FamilyPanel>();
    tap(panel, "member");
    // The rank comes in a message of its own, requested for the member page, and self_rank is what
    // the header shows.
    reply<msg::msgs11600>("type: 4 start_index: 1 self_rank: 16");
    EXPECT_EQ(textOf(panel, "header.rank"), "16");
}

TEST_F(FamilyTest, LeadersNameInHeaderOpensHisCard) {
    // An ordinary member isn't the leader himself, so the card requested below must belong to lord
    // 8 and not to the player, who is 7.
    constexpr int kMember = 5;
    enterFamily(kMember);
    auto& panel = scene().openDialog<FamilyPanel>({.tab = "member"});
    wait(1);
    forgetSent();
    tap(panel, "header.leader");
    EXPECT_SENT("msgc10907", "role_id: 8");
}

TEST_F(FamilyTest, LeavingLegionShowsNoTipAboutExpulsion) {
    const std::string lost = Serialize::text("family_Manager_5_c");
    enterFamily();
    // The player hasn't asked to leave, so the loss of his legion has to be explained to him.
    push<msg::msgs12109>("");
    EXPECT_EQ(tips(), std::vector{lost});
    wait(3);
    enterFamily();
    // Leaving uses the same request as expelling a member, with the player's own id as the target.
    families().onMemberKickOffRequest(7);
    EXPECT_SENT("msgc12106", "target_id: 7");
    // The membership message overtakes the reply here, so msgs12106 must cope with a legion that
    // is already gone.
    push<msg::msgs12109>("");
    EXPECT_FALSE(families().hasFamily());
    reply<msg::msgs12106>("target_id: 7");
    EXPECT_TRUE(tips().empty());
    // The memory of his own departure must not outlast it: a later loss without a request shows
    // the tip again.
    enterFamily();
    push<msg::msgs12109>("");
    EXPECT_EQ(tips(), std::vector{lost});
}

TEST_F(FamilyTest, TipAboutExpelledMemberEscapesHisName) {
    // A name can look like markup. It is escaped before it is joined to the tip, so that <A1>
    // appears as part of the name and doesn't act as a tag.
    enterFamily(1, "member_list { id: 11 name: '<A1>甲' title: 5 }");
    reply<msg::msgs12106>("target_id: 11");
    EXPECT_EQ(tips(), std::vector{Label::escape("<A1>甲") + "不再是本军团的成员"});
    EXPECT_EQ(family().getMember(11), nullptr);
}

TEST_F(FamilyTest, DecidedJoinRequestDisappears) {
    enterFamily(1, "request_list { id: 20 name: '甲' } request_list { id: 21 name: '乙' } request_list { id: 22 }");
    // Acceptance turns the applicant into a member at once, without waiting for a new record of
    // the legion.
    reply<msg::msgs12105>("request_role_id: 20 agree: 1");
    EXPECT_EQ(family().getMember(20)->getTitle(), FamilyTitle::kChengYuan);
    forgetSent();
    // A lord who has joined another legion is refused automatically, so that his request disappears.
    reply<msg::msgs12105>("err_code: 12208 request_role_id: 21 agree: 1");
    EXPECT_SENT("msgc12105", "request_role_id: 21 agree: 2");
    EXPECT_EQ(family().getMember(21), nullptr);
    // Lords 20 and 21 have been dealt with, so 22 must remain. The ASSERT ends the test on a wrong
    // count, because front() of an empty list is undefined.
    ASSERT_EQ(family().getAllRequestInfo().size(), 1u);
    EXPECT_EQ(family().getAllRequestInfo().front().getId(), 22);
    reply<msg::msgs12105>("request_role_id: 22 agree: 2");
    EXPECT_EQ(family().getMember(22), nullptr);
    EXPECT_TRUE(family().getAllRequestInfo().empty());
}

// Otherwise, the officer's next tap could decide about another lord.
TEST_F(FamilyTest, NewJoinRequestIsAddedBelowOthers) {
    enterFamily(1, "request_list { id: 21 name: '乙' }");
    // The server now lists the newcomer 20 first, but the client keeps 21 in its place and puts 20
    // after it.
    enterFamily(1, "request_list { id: 20 name: '甲' } request_list { id: 21 name: '乙' }");
    ASSERT_EQ(family().getAllRequestInfo().size(), 2u);
    EXPECT_EQ(family().getAllRequestInfo().front().getId(), 21);
}

TEST_F(FamilyTest, SlowSecondClickOnManageDoesNotRefuseApplicant) {
    enterFamily(1, "request_list { id: 20 name: '甲' }");
    auto& legion = scene().openDialog<FamilyPanel>();
    tap(legion, "header.manage");
    // By now the management dialog is open, and clickAgain() hits the spot where header.manage was
    // tapped. A dialog that has just opened must ignore this click, or it would refuse lord 20.
    wait(0.6f);
    forgetSent();
    clickAgain();
    EXPECT_NOTHING_SENT();
    EXPECT_TRUE(isShown(needDialog<FamilyAdminisPanel>(), "apply.tray.list.updateItem1.refuse"));
}

TEST_F(FamilyTest, SlowSecondClickDoesNotRefuseNextApplicant) {
    enterFamily(1, "request_list { id: 20 name: '甲' } request_list { id: 21 name: '乙' }");
    auto& management = scene().openDialog<FamilyAdminisPanel>();
    forgetSent();
    tap(management, "apply.tray.list.updateItem1.refuse");
    EXPECT_SENT("msgc12105", "request_role_id: 20 agree: 2");
    // The reply removes lord 20, so lord 21 moves up into updateItem1, right under the pointer.
    reply<msg::msgs12105>("request_role_id: 20 agree: 2");
    wait(0.5f);
    clickAgain();
    EXPECT_NOTHING_SENT();
    // The protection is temporary: 1.5 seconds after the reply, the same click counts and refuses
    // lord 21.
    wait(1);
    clickAgain();
    EXPECT_SENT("msgc12105", "request_role_id: 21 agree: 2");
}

TEST_F(FamilyTest, JoinConditionsAllowLevelsFromEightToHundred) {
    enterFamily();
    // This gives auto and desc known values, which the dialog must send back unchanged with each
    // valid level.
    reply<msg::msgs12108>("auto: 2 desc: 'a'");
    wait(3);
    // 8 and 100 are the ends of the range, and 7 and 101 lie just outside, so a wrong comparison
    // at either end is noticed.
    for (const auto& [level, isValid] : {std::pair("7", false), {"8", true}, {"100", true}, {"101", false}}) {
        SCOPED_TRACE(level);
        Dialog& panel = *scene().openDialog("Family.FamilyJoinRequestPanel");
        wait(0.5f);
        panel.need<TextInput>("level").setString(level);
        tap(panel, "tier");
        wait(0.5f);
        // The first entry becomes the condition_value: 1 expected below, and choosing it closes
        // the list.
        tap(panel, "tiers.list.scrollNode1");
        EXPECT_FALSE(isShown(panel, "tiers"));
        forgetSent();
        tap(panel, "ok");
        if (isValid) {
            // Types and values are matched by position: type 1 is the level with the typed number,
            // type 2 the tier with 1.
            EXPECT_SENT("msgc12108", "condition_type: 1 condition_type: 2 condition_value: " + std::string(level) +
                                         " condition_value: 1 auto: 2 desc: \"a\"");
            reply<msg::msgs12108>();
        } else {
            // The level is checked before anything is sent. No reply will follow, so the test
            // closes the dialog itself before the next level.
            EXPECT_NOTHING_SENT();
            EXPECT_EQ(tips(), std::vector<std::string>{"等级应为8至100的整数"});
            panel.close();
        }
        wait(3);
    }
}

TEST_F(FamilyTest, JoinConditionsOfOtherOfficerAreKeptWhenDialogIsSaved) {
    enterFamily(1, "condition_type: 1 condition_value: 30");
    Dialog& panel = *scene().openDialog("Family.FamilyJoinRequestPanel");
    wait(0.5f);
    panel.need<TextInput>("level").setString("35");
    // Another officer's change arrives while 35 is typed but not saved. On saving, 35 must win
    // over the stored 30, while tier 4 and automatic joining, which weren't touched in this
    // dialog, must come from the new record.
    reply<msg::msgs12102>("group_info { " + recordOf(1) +
                          "condition_type: [1, 2] condition_value: [30, 4] auto_join: true }");
    forgetSent();
    tap(panel, "ok");
    const std::string sent = nextSent();
    // Only the beginning is compared, since the description that follows doesn't matter here.
    EXPECT_TRUE(sent.starts_with(
        "msgc12108 {condition_type: 1 condition_type: 2 condition_value: 35 condition_value: 4 auto: 1 "))
        << sent;
}

TEST_F(FamilyTest, NewJoinConditionsReplaceOldOnes) {
    enterFamily();
    // This reply has no desc, so the old description stays and no tip appears.
    reply<msg::msgs12108>("condition_type: [1, 2] condition_value: [30, 4] auto: 1");
    EXPECT_EQ(family().getConditionValue(FamilyCondition::kLevel), 30);
    EXPECT_EQ(family().getConditionValue(FamilyCondition::kTier), 4);
    EXPECT_TRUE(family().getAutoJoin());
    EXPECT_EQ(family().getDescription(), "同心协力");
    EXPECT_TRUE(tips().empty());
    // The lists replace the old conditions as a whole. The tier is missing from them, so its value
    // falls from 4 to 0.
    reply<msg::msgs12108>("condition_type: 1 condition_value: 35 auto: 2 desc: '新'");
    EXPECT_EQ(family().getConditionValue(FamilyCondition::kLevel), 35);
    EXPECT_EQ(family().getConditionValue(FamilyCondition::kTier), 0);
    EXPECT_FALSE(family().getAutoJoin());
    EXPECT_EQ(family().getDescription(), "新");
    EXPECT_EQ(tips(), std::vector{Serialize::text("family_InfoTab_8")});
}

TEST_F(FamilyTest, DonationUpdatesFundsAndScoreImmediately) {
    enterFamily(1, "donation_score: 5900");
    reply<msg::msgs12119>("building_list { type: 3 level: 2 }");
    reply<msg::msgs12102>("donation_total_time: 2 group_info { " + recordOf(1) + "donation_score: 5900 }");
    forgetSent();
    families().onFamilyDonateRequest(1);  // the last of three donations
    EXPECT_SENT("msgc12118", "type: 1");
    // The reply contains the added score (5900 + 100 = 6000) but not the new funds, which the
    // client has to work out itself.
    reply<msg::msgs12118>("type: 1 total_time: 3 add_donation_score: 100");
    EXPECT_EQ(family().getFunds(), 62000);  // the chamber of commerce adds 20%
    EXPECT_EQ(family().getDonationScore(), 6000);
    EXPECT_EQ(family().getSelfMemberInfo()->getContribution(), 300);
    // total_time: 3 has used up the donations, so a fourth attempt ends in a tip.
    families().onFamilyDonateRequest(1);
    EXPECT_EQ(tips(), std::vector{Serialize::text("family_Manager_9")});
    reply<msg::msgs12153>("donation_reward_record: 1");
    EXPECT_TRUE(families().donationRewardHasReceive(1));
    EXPECT_FALSE(families().donationRewardHasReceive(2));
    // The first cost empties the funds exactly and the second exceeds them: taking 1 from 0 must
    // leave 0, not a negative or wrapped number.
    for (const int cost : {62000, 1}) {
        families().changeFamily([cost](FamilyModel& family) { family.costFunds(cost); });
        EXPECT_EQ(family().getFunds(), 0);
    }
}

TEST_F(FamilyTest, LegionPanelSwitchesToLegionWhenPlayerJoins) {
    auto& panel = scene().openDialog<FamilyPanel>();
    EXPECT_SENT("msgc12100", "start: 1 end_index: 20");
    EXPECT_NE(scene().getDialog<FamilyFirstJoinPanel>(), nullptr);
    wait(0.5f);
    tap(needDialog<FamilyFirstJoinPanel>(), "know");
    wait(0.5f);
    reply<msg::msgs12100>("group_list { group_id: 3 group_name: '桃园' level: 2 member_num: 4 }");
    wait(0.5f);
    tap(panel, "list.updateItem1.apply");
    EXPECT_SENT("msgc12103", "group_id: 3");
    // The player is in no legion yet, so this reply means that his application awaits a decision.
    reply<msg::msgs12103>("group_id: 3");
    frame();
    EXPECT_TRUE(isShown(panel, "list.updateItem1.applied"));
    wait(3);
    // Membership now comes before the same reply, which therefore means that he has joined.
    enterFamily();
    reply<msg::msgs12103>("group_id: 3");  // a legion that accepts lords without a decision
    EXPECT_EQ(tips(), std::vector<std::string>{"您已加入军团，与诸位豪杰共图大业！"});
    frame();
    EXPECT_EQ(textOf(panel, "header.name"), "桃园");
    EXPECT_EQ(textOf(panel, "header.leader"), "刘玄德");
    // Losing the legion while the panel is open must bring back the page for joining one.
    push<msg::msgs12109>("");
    frame();
    EXPECT_TRUE(isShown(panel, "join"));
    panel.close();
    wait(0.5f);
    scene().openDialog<FamilyPanel>();
    EXPECT_EQ(scene().getDialog<FamilyFirstJoinPanel>(), nullptr);  // opens only before his first legion
}

TEST_F(FamilyTest, InvitationFromChatStaysOpenForThirtySeconds) {
    push<msg::msgs10200>("id: 7 name: '刘玄德' level: 40");
    // The link's data are strings; on acceptance, the id "3" goes out as a number.
    families().openInvitePanel({{"groupId", "3"}, {"groupName", "桃园"}, {"roleName", "张翼德"}});
    // This is just short of the thirty seconds, so the invitation must still be open and its
    // button must work.
    wait(28);
    Dialog* panel = scene().getDialog("FamilyInvitePopPanel");
    ASSERT_NE(panel, nullptr);
    forgetSent();
    tap(*panel, "ok");
    EXPECT_SENT("msgc12103", "group_id: 3");
}
