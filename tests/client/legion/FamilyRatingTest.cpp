/*
 * Checks the grades of a legion and what depends on them: rewards, military ranks, the pledge and
 * the dialogs that show them. Server messages change the data of FamilyRatingManager, and the
 * tests read the outcome from that data, from a hero, from the texts and buttons of an open
 * dialog, or from the requests that the client sends. enterFamily drops the requests that entering
 * a legion causes, and forgetSent does the same later on, so that a check sees just the requests
 * of the steps before it. Dialogs need some time after opening before they are tapped.
 */
#include "Grades/FamilyRatingManager.h"

#include "FamilyTest.h"
#include "Grades/FamilyRatingRewardPanel.h"
#include "Hero/HeroManager.h"
#include "Legion/FamilyPanel.h"
#include "Legion/MemberControlPanel.h"
#include "Player/DayEvents.h"
#include "Rewards/FamilyRatingWeeklyRewardPanel.h"
#include "Serialize.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Hero.pb.h"
#include "shared/legion/RatingTables.h"

namespace {

using Kind = FamilyRatingRewardType;

class FamilyRatingTest : public FamilyTest {
protected:
    FamilyRatingManager& ratings() { return FamilyRatingManager::instance(); }
    // Fetches the data anew on each call, so that no test keeps a reference to it across messages.
    const GameRatingData& rating() { return *ratings().getRatingData(); }
    // Writes each reward as its id and one character, which the number of its state picks from the
    // literal: 0 gives '-', 1 gives 'L' and 2 gives '+'. A further state would need a further
    // character.
    std::string statesOf(Kind kind) {
        std::string states;
        for (const RewardBox& box : rating().getSeasonOrPersonalRewards(kind))
            states += std::to_string(box.id) + "-L+"[static_cast<int>(box.state)] + " ";
        return states;
    }
};

}  // namespace

// The client requests the sciences whenever it receives the legion's data. It requests the grade and the pledge at
// first, and again after midnight.
TEST_F(FamilyRatingTest, EnteringLegionRequestsGradeSciencesAndPledge) {
    // The legion's id arrives first and what it triggers is dropped, so the checks below cover the
    // requests that the record itself causes.
    push<msg::msgs12109>("group_id: 3");
    forgetSent();
    reply<msg::msgs12102>("group_info { " + recordOf(5) + "}");
    EXPECT_SENT("msgc12130", "");
    for (const char* load : {"msgc12154", "msgc12146", "msgc12150"}) EXPECT_SENT(load, "");
    EXPECT_SENT("msgc11900", "type: 11");
    EXPECT_SENT("msgc12160", "");
    // The same record again. Data that is loaded once must not be requested with every record,
    // which EXPECT_NOTHING_SENT makes sure of.
    reply<msg::msgs12102>("group_info { " + recordOf(5) + "}");
    EXPECT_SENT("msgc12130", "");
    EXPECT_SENT("msgc12154", "");
    EXPECT_NOTHING_SENT();
    EventDispatcher::instance().dispatcher(day_passed_delay_31s);
    // Whatever the event itself sends is dropped, so that the requests below come from the next
    // record.
    forgetSent();
    reply<msg::msgs12102>("group_info { " + recordOf(5) + "}");
    for (const char* load : {"msgc12130", "msgc12154", "msgc12146"}) EXPECT_SENT(load, "");
}

// The legion's header shows the character on a disc like that of a round button, which replaces characters by emblems.
TEST_F(FamilyRatingTest, NoGradeHasCharacterOfRoundButton) {
    // An empty result means that no emblem would replace the character.
    for (const LegionRankScoreConfig& row : LegionRankScoreConfig::rows())
        EXPECT_EQ(Art::listed("entries", row.character()), "") << row.name;
}

TEST_F(FamilyRatingTest, PromotionNeedsPrestigeOfNextGrade) {
    enterFamily();
    // The prestige has to reach the threshold: at grade 3, 20999 is one short and 21000 is enough.
    // Grade 0 needs none. Grade 21 is the last one, so even a huge prestige doesn't help there.
    const struct {
        int grade;
        int64_t prestige;
        bool canUp;
    } cases[] = {{0, 0, true}, {1, 5999, false}, {3, 20999, false}, {3, 21000, true}, {21, 999999999, false}};
    for (const auto& [grade, prestige, canUp] : cases) {
        GameRankScore rank;
        rank.init(grade);
        EXPECT_EQ(rank.checkCanUp(prestige), canUp) << grade;
    }
}

// Rewards that have been taken aren't available, and neither are grades without a reward.
TEST_F(FamilyRatingTest, GradeRewardsAreAvailableUntilTaken) {
    enterFamily(5, "rating: 8");
    // The grade alone makes nothing available; the client waits for the list of rewards.
    EXPECT_FALSE(ratings().ratingHaveReward());
    reply<msg::msgs12146>("reward_info { reward_type: 1 reward_list: 8 reward_his: 4 }");
    // For the season, reward_list holds the grade that was reached and reward_his the rewards
    // taken. With grade 8, reward 4 is taken, 7 is within reach and still there, and 10 and higher
    // are locked. Grade 8 has no reward of its own and is missing here.
    EXPECT_EQ(statesOf(Kind::kSeason), "4- 7+ 10L 13L 16L 19L ");
    EXPECT_TRUE(ratings().ratingHaveReward());
    reply<msg::msgs12149>("reward_info { reward_type: 1 reward_list: 8 reward_his: 4 reward_his: 7 }");
    EXPECT_FALSE(ratings().ratingHaveReward());
    // Nothing can be taken now, but the rewards from 10 on are still to come, so the season isn't
    // used up.
    EXPECT_FALSE(rating().getRewardState(Kind::kSeason).isUsedUp);
    reply<msg::msgs12146>("reward_info { reward_type: 3 reward_list: 7 reward_his: [1, 2, 3, 4, 5, 6, 7] }");
    EXPECT_TRUE(rating().getRewardState(Kind::kPersonal).isUsedUp);
    // For the weekly reward, reward_list holds the id of the reward and not a grade. Once it is
    // taken, the same id arrives in reward_his.
    reply<msg::msgs12146>("reward_info { reward_type: 2 reward_list: 301 }");
    EXPECT_TRUE(ratings().ratingHaveReward());
    reply<msg::msgs12149>("reward_info { reward_type: 2 reward_his: 301 }");
    EXPECT_FALSE(ratings().ratingHaveReward());
    EXPECT_TRUE(rating().getWeekRewardInfo().isTaken);
    // The contents stay known after the reward is taken.
    EXPECT_FALSE(rating().getWeekRewardInfo().rewards.empty());
    reply<msg::msgs12146>("reward_info { reward_type: 2 reward_list: 9 }");  // no such reward
    EXPECT_FALSE(ratings().ratingHaveReward());
}

// The first grade gives all members the lowest military rank.
TEST_F(FamilyRatingTest, MilitaryRankStrengthensHeroesImmediately) {
    push<msg::msgs10400>("hero_list { id: 7 type_id: 10005 level: 10 }");
    const Hero& hero = *HeroManager::instance().getHero(10005);
    const double before = hero.getAttr(AttrType::kMaxHpRatio);
    // Reads the attribute again on each call through the same hero, so it shows whether a message
    // has already reached him.
    const auto gain = [&] { return hero.getAttr(AttrType::kMaxHpRatio) - before; };
    enterFamily();
    reply<msg::msgs12147>("rating: 1");
    EXPECT_NEAR(gain(), 0.01, 1e-9);
    EXPECT_EQ(family().getMember(9)->getMilitary(), 9);
    // Member 7 is the player. His better rank doubles the bonus from 0.01 to 0.02.
    reply<msg::msgs12148>("role_id: 7 military_id: 7");
    EXPECT_NEAR(gain(), 0.02, 1e-9);
    // The rank of another member must leave the player's heroes as they are.
    reply<msg::msgs12148>("role_id: 9 military_id: 1");
    EXPECT_NEAR(gain(), 0.02, 1e-9);
    // A push without group_id ends the membership, and the bonus has to go with it.
    push<msg::msgs12109>("");
    EXPECT_NEAR(gain(), 0, 1e-9);
}

// The progress of all pledges can arrive before the chosen pledge.
TEST_F(FamilyRatingTest, PledgeShowsProgressThatArrivedBeforeIt) {
    enterFamily();
    // Type 11 carries the progress of pledges. The next message uses the same id 6 under another
    // type, and its 9 must not replace the 2.
    reply<msg::msgs11900>("achievement { type: 11 progress_list { id: 6 num: 2 } progress_list { id: 102 num: 1 } }");
    reply<msg::msgs11900>("achievement { type: 1 progress_list { id: 6 num: 9 } }");
    // Progress for 6 and 102 is stored, but without a chosen pledge there is nothing to show.
    EXPECT_EQ(ratings().getCastNameProgress(), 0);
    // Choosing pledge 6 finds the 2 stored before. The tasks arrive as 9, 2, 6 and are kept in
    // ascending order.
    reply<msg::msgs12150>("id: 6 reward_state: 1 task_list: [9, 2, 6] task_list2: [105, 101, 112]");
    EXPECT_EQ(ratings().getCastNameProgress(), 2);
    EXPECT_EQ(rating().getTaskIdList(GameMapType::kLegionMap), (std::vector{2, 6, 9}));
    EXPECT_TRUE(ratings().hasCastRed(GameMapType::kLegionMap));
    EXPECT_FALSE(ratings().hasCastRed(GameMapType::kEmperorMap));
    // The pledge decides which map is marked: 6 marks the legion's map and 102 the emperor's. This
    // reply brings no reward state, so the mark moves because of the id alone.
    reply<msg::msgs12151>("id: 102");
    EXPECT_EQ(ratings().getCastNameProgress(), 1);
    EXPECT_FALSE(ratings().hasCastRed(GameMapType::kLegionMap));
    EXPECT_TRUE(ratings().hasCastRed(GameMapType::kEmperorMap));
    reply<msg::msgs12152>("reward_state: 3");
    EXPECT_FALSE(ratings().hasCastRed(GameMapType::kEmperorMap));
}

// The page shows the legion's own grade. If the player has selected another grade, the page keeps showing it until the
// legion's grade changes.
TEST_F(FamilyRatingTest, GradePageKeepsSelectionUntilPromotion) {
    // The player leads, and 21000 is exactly what grade 3 needs, so the promotion is possible.
    enterFamily(1, "rating: 3 junwei: 21000");
    auto& panel = scene().openDialog<FamilyPanel>();
    wait(0.5f);
    tap(panel, "junxian");
    const std::string name = "FamilyGradeNode.grade.name", promote = "FamilyGradeNode.grade.promote";
    EXPECT_EQ(textOf(panel, name), "布衣军团I");
    tap(panel, "FamilyGradeNode.grade.right");
    tap(panel, "FamilyGradeNode.grade.right");
    // The grade in this record is still 3, so the page stays at grade 5, two steps to the right.
    reply<msg::msgs12102>("group_info { " + recordOf(1) + "rating: 3 junwei: 21000 }");
    EXPECT_EQ(textOf(panel, name), "先锋军团II");
    forgetSent();
    // The promotion concerns the legion's grade 3, although the page shows grade 5. The request
    // names no grade.
    tap(panel, promote);
    EXPECT_SENT("msgc12147", "");
    reply<msg::msgs12147>("rating: 4");
    // The legion's grade has changed, so the page drops the selection and goes back from grade 5
    // to grade 4.
    EXPECT_EQ(textOf(panel, name), "先锋军团III");
    tap(panel, promote);
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector{Serialize::text("family_GradeNode_lack")});
    wait(3);
    reply<msg::msgs12102>("group_info { " + recordOf(5) + "rating: 21 junwei: 900000 }");
    // An ordinary member sees the button at lower grades, as the next test shows, so it is the
    // last grade that hides it.
    EXPECT_FALSE(isShown(panel, promote));
    EXPECT_FALSE(isShown(panel, "FamilyGradeNode.grade.right"));
    EXPECT_EQ(textOf(panel, "FamilyGradeNode.grade.score"), "900000/999999999");
    // A grade that only a newer version of the game has.
    reply<msg::msgs12102>("group_info { " + recordOf(5) + "rating: 22 }");
    // The unknown grade 22 appears under the name of a known one.
    EXPECT_EQ(textOf(panel, name), "战神军团I");
}

TEST_F(FamilyRatingTest, PromotionByOrdinaryMemberShowsTip) {
    enterFamily(5);
    auto& panel = scene().openDialog<FamilyPanel>();
    wait(0.5f);
    tap(panel, "junxian");
    forgetSent();
    // The button can be tapped without the right to promote. The tip gives the reason, and no
    // request may leave the client.
    tap(panel, "FamilyGradeNode.grade.promote");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector{Serialize::text("family_GradeNode_10_c")});
}

// The request for the weekly reward contains no id.
TEST_F(FamilyRatingTest, GradeRewardPanelsSendTheirOwnRequests) {
    enterFamily(5, "rating: 5");
    reply<msg::msgs12146>(
        "junwei: 2500 reward_info { reward_type: 1 reward_list: 5 } reward_info { reward_type: 2 reward_list: 302 }");
    auto& panel = scene().openDialog<FamilyPanel>();
    wait(0.5f);
    tap(panel, "junxian");
    forgetSent();
    tap(panel, "FamilyGradeNode.reward1");
    wait(0.5f);
    auto& rewards = needDialog<FamilyRatingRewardPanel>();
    // The legion has grade 5, but the first season reward belongs to grade 4. The row shows that
    // name, and the request below carries the reward's id 4 and not the current grade.
    EXPECT_EQ(textOf(rewards, "scrollView.scrollNode0.numbercishu"), "先锋军团III");
    tap(rewards, "scrollView.scrollNode0.button");
    EXPECT_SENT("msgc12149", "op_type: 1 id: 4");
    reply<msg::msgs12149>("reward_info { reward_type: 1 reward_list: 5 reward_his: 4 }");
    rewards.close();
    wait(0.5f);
    tap(panel, "FamilyGradeNode.reward2");
    wait(0.5f);
    tap(needDialog<FamilyRatingWeeklyRewardPanel>(), "lingqu");
    EXPECT_SENT("msgc12149", "op_type: 2");
}

TEST_F(FamilyRatingTest, OpenRewardListFollowsPromotionByOtherOfficer) {
    enterFamily(5, "rating: 3");
    // The dialog opens before its rewards are known and has to follow each push. Its first row
    // belongs to grade 4, so grade 3 leaves the button grey.
    auto& panel = scene().openDialog<FamilyRatingRewardPanel>({.types = Kind::kSeason});
    for (const int grade : {3, 4}) {
        push<msg::msgs12146>("reward_info { reward_type: 1 reward_list: " + std::to_string(grade) + " }");
        EXPECT_EQ(panel.need<Button>("scrollView.scrollNode0.button").looksEnabled(), grade == 4);
    }
}

// If the reward can only be taken later, the button is grey.
TEST_F(FamilyRatingTest, RewardPreviewHidesButtonWhenTakenOrEmpty) {
    const RewardList some = {{101, 5}};
    int calls = 0;
    const auto open = [&](FamilyRatingWeeklyRewardPanel::Args args) -> Dialog& {
        // Each dialog gets a callback, so a hidden button can't be explained by a missing one.
        args.btnCallBack = [&] { ++calls; };
        auto& panel = scene().openDialog<FamilyRatingWeeklyRewardPanel>(std::move(args));
        wait(0.5f);
        return panel;
    };
    EXPECT_FALSE(isShown(open({.rewards = some, .receive = true}), "lingqu"));
    Dialog& none = open({.emptyRewardStr = "无"});
    EXPECT_FALSE(isShown(none, "lingqu"));
    EXPECT_EQ(textOf(none, "empty"), "无");
    // Grey concerns the looks only: the tap still reaches the callback, which has to deal with it.
    tap(open({.rewards = some, .isGray = true}), "lingqu");
    EXPECT_EQ(calls, 1);
}

// The menu is beside the row of its member.
TEST_F(FamilyRatingTest, MembersKeepTheirRowsWhileMenuIsOpen) {
    enterFamily();
    auto& panel = scene().openDialog<FamilyPanel>();
    wait(1);
    tap(panel, "MemberListNode.list.updateItem4.row");
    wait(0.5f);
    // 赵子龙 now has the post of 张翼德 and a higher score, 80 against 50, so he belongs in row 3. While
    // the menu is open only the text of his post changes; the rows are sorted once it closes.
    reply<msg::msgs12107>("target_id: 10 title: 3");
    EXPECT_EQ(textOf(panel, "MemberListNode.list.updateItem4.name"), "赵子龙");
    EXPECT_EQ(textOf(panel, "MemberListNode.list.updateItem4.post"), "大鸿胪");
    needDialog<MemberControlPanel>().close();
    EXPECT_EQ(textOf(panel, "MemberListNode.list.updateItem3.name"), "赵子龙");
}

TEST_F(FamilyRatingTest, MemberUnderMouseKeepsHisRowWhenMenuOpens) {
    enterFamily();
    auto& panel = scene().openDialog<FamilyPanel>();
    wait(1);
    aimAt(panel, "MemberListNode.list.updateItem3.row");
    // By post and score, 赵子龙 moves to row 2, 关云长 to row 3 and 张翼德 to row 4. Since the mouse is on
    // row 3, 张翼德 has to stay there, or the tap would open the menu of another member.
    reply<msg::msgs12107>("target_id: 10 title: 2");
    EXPECT_EQ(textOf(panel, "MemberListNode.list.updateItem2.name"), "赵子龙");
    tap(panel, "MemberListNode.list.updateItem3.row");
    wait(0.5f);
    EXPECT_EQ(textOf(panel, "MemberListNode.list.updateItem3.name"), "张翼德");
    forgetSent();
    tap(needDialog<MemberControlPanel>(), "look");
    // The id 9 proves that the menu belongs to 张翼德.
    EXPECT_SENT("msgc10907", "role_id: 9");
}

// Otherwise, the leader's next tap could give the member another post.
TEST_F(FamilyRatingTest, PostsStayInPlaceWhenOtherMemberChanges) {
    enterFamily();
    auto& menu = scene().openDialog<MemberControlPanel>({.memberId = 9});
    wait(0.5f);
    tap(menu, "posts");
    auto& posts = menu.need<ScrollView>("list.posts");
    // The list must be longer than its window. Otherwise the position would be 0 without any
    // scrolling, and the last check would prove nothing.
    ASSERT_GT(posts.getLength(), posts.getContentSize().height);
    posts.scrollToBottom();
    reply<msg::msgs12107>("target_id: 10 title: 3");
    // Position 0 is the bottom, where the list was left. The menu is about member 9, so news of
    // member 10 must not move it.
    EXPECT_EQ(posts.getInnerPosition().y, 0);
}

// Each military rank has a limited number of places. A legion without a grade has none.
TEST_F(FamilyRatingTest, MilitaryRankIsRefusedWhenItsPlacesAreTaken) {
    enterFamily();
    const auto open = [this]() -> Dialog& {
        auto& menu = scene().openDialog<MemberControlPanel>({.memberId = 9});
        wait(0.5f);
        tap(menu, "ranks");
        return menu;
    };
    open();
    EXPECT_EQ(tips(), std::vector{Serialize::text("family_Manipulate_9")});
    wait(3);
    reply<msg::msgs12147>("rating: 1");
    // At grade 1 one holder fills rank 7. The first row offers this rank and is refused with a
    // tip, while the second offers rank 8 and sends the request.
    reply<msg::msgs12148>("role_id: 8 military_id: 7");
    forgetSent();
    tap(open(), "list.posts.scrollNode0");
    EXPECT_EQ(tips(), std::vector{Serialize::text("family_Manipulate_7")});
    tap(open(), "list.posts.scrollNode1");
    EXPECT_SENT("msgc12148", "military_id: 8 role_id: 9");
}
