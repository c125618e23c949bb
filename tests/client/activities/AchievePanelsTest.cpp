/*
 * Plays through the mission dialogs as a player would: server messages fill the managers, a dialog
 * opens, widgets are tapped by their path, and the texts, button states and sent requests are
 * compared. Numbers in a path are places on the screen, not mission ids, so after a claim the same
 * path can show another mission. Opening a dialog or tab can send requests of its own, which is
 * why many steps clear the sent queue before the tap they examine. Where a refusal is tested, it
 * comes before the accepted reply, to show that it leaves the state alone.
 */
#include <algorithm>
#include <nlohmann/json.hpp>

#include "Missions/AchieveFirstWinPanel.h"
#include "Missions/AchieveMainPanel.h"
#include "Missions/GongXunAchievePanel.h"
#include "Missions/MainLineAchievePanel.h"
#include "Missions/TianXiaAchievePanel.h"
#include "Missions/VitalityManager.h"
#include "Player/GamePlayer.h"
#include "RedDot/RedDotManager.h"
#include "Rewards/CommonBox.h"
#include "UI/ConfirmPanel.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Group.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "shared/activities/AchieveTables.h"
#include "support/GameTest.h"

namespace {

class AchievePanelsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // Level 12 is enough for the crusade tab but not for the box tab, which opens at 25. Tests
        // that depend on other levels push the player again.
        push<msg::msgs10200>("id: 1 name: '刘备' level: 12");
        link().sent.clear();
    }
    void list(const std::string& fields) { push<msg::msgs11900>("achievement { " + fields + " }"); }
};

}  // namespace

// ---------------------------------------------------------------- vitality

TEST_F(AchievePanelsTest, ClaimedVitalityMissionUnlocksBoxOfWeek) {
    auto& panel = scene().openDialog<AchieveMainPanel>();
    wait(1);
    link().sent.clear();
    // Missions 2 and 3 are finished and 1 is not, so mission 2 takes the first row although
    // mission 1 comes first in the list.
    list(
        "type: 5 week_arg { active_num: 140 mission_list: 1 mission_list: 2 mission_list: 3 } complete_list: 2 "
        "complete_list: 3 progress_list { id: 1 num: 0 } progress_list { id: 2 num: 9 } progress_list { id: 3 num: 3 "
        "}");
    wait(1);
    auto& week = panel.need<CommonBox>("page.WeeklyTabNode.week");
    EXPECT_EQ(week.getState(1), RewardState::kNotFinish);
    const std::string first = "page.WeeklyTabNode.scrollView.updateItem1.";
    EXPECT_EQ(textOf(panel, first + "num"), "<New9>5<New3>/5");  // never more than the target
    tap(panel, first + "taskfinish");
    EXPECT_SENT("msgc11902", "type: 5 id: 2");
    // Depends on the bar being the third child of the box widget. If the layout changes, at or the
    // cast throws and the test fails here instead of reading a wrong widget.
    const auto& bar = dynamic_cast<const ProgressBar&>(*week.getChildren().at(2));
    const float before = bar.getPercent();
    // The value is the new weekly total. It rises from 140 to 155 and passes the limit of the
    // first box, which must open at once even while the bar is still moving.
    reply<msg::msgs11902>("type: 5 id: 2 gongxun: 155");
    EXPECT_EQ(bar.getPercent(), before) << "the bar must rise slowly";
    EXPECT_EQ(week.getState(1), RewardState::kCanReward);
    // The list gave no points for the day, so the daily value consists of this one mission.
    EXPECT_EQ(VitalityManager::instance().getVitalityInDay(), WeekMissionConfig::find(2)->points);
    // The next mission takes the place of the claimed one.
    EXPECT_EQ(textOf(panel, first + "title"), WeekMissionConfig::find(3)->name);
    wait(1);
    tap(panel, "page.WeeklyTabNode.week.box1");
    auto* box = scene().getDialog("RewardShowPanel");
    ASSERT_NE(box, nullptr);
    tap(*box, "lingqu");
    EXPECT_SENT("msgc11906", "box_id: 1 type: 2");
    // The refusal repeats the box id and type, so the panel must not take their presence for
    // success.
    reply<msg::msgs11906>("err_code: 10712 box_id: 1 type: 2");
    EXPECT_EQ(week.getState(1), RewardState::kCanReward);
    reply<msg::msgs11906>("box_id: 1 type: 2");
    EXPECT_EQ(week.getState(1), RewardState::kHasReward);
}

TEST_F(AchievePanelsTest, GotoButtonOpensOtherTabOfMissionPanel) {
    // The order of mission_list decides the rows here, so mission 7 comes before mission 1.
    list("type: 5 week_arg { mission_list: 7 mission_list: 1 } progress_list { id: 7 } progress_list { id: 1 }");
    auto& panel = scene().openDialog<AchieveMainPanel>();
    wait(1);
    const std::string rows = "page.WeeklyTabNode.scrollView.updateItem";
    tap(panel, rows + "1.help");  // the login mission opens no screen, it only has an explanation
    needDialog("ConfirmPanel").close();
    wait(0.5f);
    tap(panel, rows + "2.goto");
    wait(1);
    // The jump leads to a dialog of the same class, so it is looked up again and the old reference
    // isn't used any more.
    const auto* next = scene().getDialog<AchieveMainPanel>();
    ASSERT_NE(next, nullptr);
    EXPECT_EQ(next->getCurSelectTab(), "daily");
}

TEST_F(AchievePanelsTest, LegionMissionsAreRequestedAfterLegionVitality) {
    VitalityManager& vitality = VitalityManager::instance();
    // Two steps that must keep their order: the reply to the first request names the legion's
    // missions, and only then is their progress requested. The list below is filtered by those
    // names, so mission 9 is dropped and two remain.
    vitality.onGetFamilyTaskInfoRequest();
    EXPECT_SENT("msgc12128", "");
    reply<msg::msgs12128>(
        "mission_list: 1 mission_list: 4 reward_list: 1 group_reward_list: 3 personal_task_num: 60 group_task_num: "
        "1000");
    EXPECT_SENT("msgc11900", "type: 8");
    list("type: 8 progress_list { id: 1 num: 1 } progress_list { id: 4 } progress_list { id: 9 } complete_list: 1");
    EXPECT_EQ(vitality.getAllAchieves(AchieveType::kFamilyActive).size(), 2u);
    EXPECT_TRUE(vitality.isFamilyBoxReward(3));
    EXPECT_FALSE(vitality.isFamilyBoxReward(2));
    // The reply brings only the legion's new total of 1010. The player's own value has to be
    // raised by the client, from 60 to 70, by the same 10 points.
    reply<msg::msgs11902>("type: 8 id: 1 group_active_num: 1010");
    EXPECT_EQ(std::pair(vitality.getVitalityInFamily(), vitality.getVitalityInFamilyMember()), std::pair(1010, 70));
    // The tab 活动 of the legion dialog has no red dot when no reward is left to take.
    const auto isLit = [] {
        // The result of find is used without a check, so the table must contain this node.
        return std::ranges::find(RedDot::rows(), "FamilyPanel.active", &RedDotConfig::node)->check();
    };
    struct Ear : Listener {
        explicit Ear(std::vector<bool>& dots, std::function<bool()> isLit) {
            // The vector is captured by reference and has to be declared before the listener, so
            // that it is destroyed after it. The dot is read inside the event, which proves that
            // the manager changes its state before it announces the change.
            listen(family_achieve_changed, [&dots, isLit] { dots.push_back(isLit()); });
        }
    };
    std::vector<bool> dots;
    const Ear ear(dots, isLit);
    // Takes every box in the table. The dot may still be lit after the early ones, so only the
    // last recorded value counts.
    for (const auto& box : LegionTaskBoxConfig::rows()) reply<msg::msgs12129>("box_id: " + std::to_string(box.id));
    // Stops the test if no event came, because back is undefined on an empty vector.
    ASSERT_FALSE(dots.empty());
    EXPECT_FALSE(dots.back());
    vitality.cleanAllFamilyAchieves();
    EXPECT_TRUE(vitality.getAllAchieves(AchieveType::kFamilyActive).empty());
    EXPECT_FALSE(vitality.isFamilyBoxReward(3));
}

TEST_F(AchievePanelsTest, MissionTabsAreLockedBelowTheirLevel) {
    push<msg::msgs10200>("id: 1 level: 9");
    // The requested tab is locked at level 9, so the panel falls back to the weekly tab and says
    // why.
    auto& panel = scene().openDialog<AchieveMainPanel>({.tab = "box"});
    EXPECT_EQ(panel.getCurSelectTab(), "weekly");
    EXPECT_EQ(tips(), std::vector<std::string>{"君主等级达到25级开启"});
    EXPECT_TRUE(isShown(panel, "crusade.suo"));
    wait(3);
    tap(panel, "crusade");
    EXPECT_EQ(tips().back(), "君主等级达到12级开启");
    EXPECT_EQ(panel.getCurSelectTab(), "weekly");
    // The panel stays open while the level rises, so the lock must be checked at the tap and not
    // only when the panel is built. Level 12 itself is enough.
    GamePlayer::instance().setLevel(12);
    tap(panel, "crusade");
    EXPECT_EQ(panel.getCurSelectTab(), "crusade");
}

TEST_F(AchievePanelsTest, WarBoxTabRequestsBoxesEachTimeItOpens) {
    push<msg::msgs10200>("id: 1 level: 25");
    auto& panel = scene().openDialog<AchieveMainPanel>();
    wait(1);
    for (int visit = 0; visit < 2; ++visit) {
        link().sent.clear();
        tap(panel, "box");
        EXPECT_SENT("msgc11212", "");
        // A tap on the tab that is already open must not repeat the request. Changing to the daily
        // tab afterwards makes the next round a real visit again.
        tap(panel, "box");
        EXPECT_NOTHING_SENT();
        tap(panel, "daily");
    }
}

// ---------------------------------------------------------------- the main line

TEST_F(AchievePanelsTest, MainLinePanelClaimsRewardsAndOpensMissionScreen) {
    list(
        "type: 1 progress_list { id: 1 state: 2 } progress_list { id: 101 num: 0 state: 2 } "
        "progress_list { id: 102 num: 3 state: 1 } progress_list { id: 104 state: 2 }");
    auto& panel = scene().openDialog<MainLineAchievePanel>();
    EXPECT_EQ(textOf(panel, "details.name"), "初战涿县");  // finished missions come first
    EXPECT_TRUE(isShown(panel, "taskfinish"));
    tap(panel, "taskfinish");
    EXPECT_SENT("msgc11902", "type: 1 id: 102");
    // The push with the new state arrives before the reply.
    push<msg::msgs11901>("progress_list { type: 1 id: 102 num: 3 state: 3 }");
    EXPECT_EQ(textOf(panel, "details.name"), "招贤纳士");
    reply<msg::msgs11902>("type: 1 id: 102");
    // After the claim only the steps 101 and 104 are left, so the third place is empty and the
    // second shows 104. Place 6 belongs to the chapter itself.
    EXPECT_FALSE(isShown(panel, "task3.MainAchieveView"));
    tap(panel, "task6.MainAchieveView.bg22");
    EXPECT_TRUE(panel.isMainAchieveSelected());
    tap(panel, "task2.MainAchieveView.bg22");
    EXPECT_EQ(textOf(panel, "details.name"), "兴修封地");
    tap(panel, "goto");
    wait(1);
    EXPECT_EQ(scene().getDialog("MainLineAchievePanel"), nullptr);
    EXPECT_NE(scene().getDialog("TerrBuildUpgradePanel"), nullptr);
}

TEST_F(AchievePanelsTest, GotoButtonOfChapterSelectsFirstStep) {
    list("type: 1 progress_list { id: 3 state: 2 } progress_list { id: 303 state: 2 }");
    auto& panel = scene().openDialog<MainLineAchievePanel>();
    tap(panel, "task6.MainAchieveView.bg22");
    tap(panel, "goto");
    wait(1);
    // The chapter has no screen of its own. Its button leads back to this panel with step 303
    // selected.
    auto& next = needDialog<MainLineAchievePanel>();
    EXPECT_FALSE(next.isMainAchieveSelected());
    EXPECT_EQ(textOf(next, "details.name"), RoleMissionConfig::find(303)->name);
}

TEST_F(AchievePanelsTest, GotoButtonReactsSoonAfterClaimButNotToDoubleClick) {
    list(
        "type: 1 progress_list { id: 1 state: 2 } progress_list { id: 101 num: 0 state: 2 } "
        "progress_list { id: 102 num: 3 state: 1 }");
    auto& panel = scene().openDialog<MainLineAchievePanel>();
    tap(panel, "taskfinish");
    push<msg::msgs11901>("progress_list { type: 1 id: 102 num: 3 state: 3 }");
    reply<msg::msgs11902>("type: 1 id: 102");
    EXPECT_TRUE(isShown(panel, "goto"));
    // The claim has just turned the button into a goto button. A second click right away belongs
    // to the claim and must not leave the panel, but one that comes 0.3 seconds later counts.
    clickAgain();
    EXPECT_EQ(scene().getTopDialog(), &panel);
    wait(0.3f);
    clickAgain();
    EXPECT_NE(scene().getTopDialog(), &panel);
}

TEST_F(AchievePanelsTest, ChapterAnnouncementClosesByItself) {
    scene().openDialog("Achieve.ChapterOpenPanel", {{"id", 2}});
    wait(1.5f);
    const Dialog* scroll = scene().getDialog("ChapterOpenPanel");
    ASSERT_NE(scroll, nullptr);
    std::string title;
    // The title is spread over four labels with one character each, so it is joined before the
    // comparison.
    for (int i = 1; i <= 4; ++i) title += textOf(*scroll, "content.char" + std::to_string(i));
    EXPECT_EQ(title, RoleMissionConfig::find(2)->des_title);
    // By now 4.5 seconds have passed without a tap.
    wait(3);
    EXPECT_EQ(scene().getDialog("ChapterOpenPanel"), nullptr);
}

// ---------------------------------------------------------------- merit

TEST_F(AchievePanelsTest, MeritTabShowsOneMissionOfEachChain) {
    // The two chains fill two rows. Mission 99998 has the same type but belongs to no row here, so
    // a third one must not exist.
    list(
        "type: 7 gongxun_arg { gongxun: 50 } progress_list { id: 10001 state: 2 } progress_list { id: 11001 state: 2 } "
        "progress_list { id: 99998 state: 2 }");
    auto& panel = scene().openDialog<GongXunAchievePanel>();
    wait(1);
    const std::string rows = "page.GongXunTabNode.scrollView.updateItem";
    EXPECT_EQ(textOf(panel, rows + "2.title"), "征战四方");
    EXPECT_FALSE(panel.find(rows + "3"));
    EXPECT_EQ(panel.need<CommonBox>("page.GongXunTabNode.box").getState(1), RewardState::kCanReward);
    // With 200 points the maximum is reached. The tip replaces the missions, even though 10001
    // could still be claimed.
    list("type: 7 gongxun_arg { gongxun: 200 } progress_list { id: 10001 state: 1 }");
    wait(0.5f);
    EXPECT_FALSE(isShown(panel, rows + "1"));
    EXPECT_TRUE(isShown(panel, "page.GongXunTabNode.tip"));
}

// ---------------------------------------------------------------- political record

TEST_F(AchievePanelsTest, WarBoxTabClaimsMissionsAndOpensBoxes) {
    push<msg::msgs10200>("id: 1 level: 24");  // the tab normally opens at level 25
    // At level 24 and without any boxes, the page of the tab must not be created.
    EXPECT_EQ(scene().openDialog<AchieveMainPanel>({.tab = "box"}).find("page.TaskContendBoxPanel"), nullptr);
    needDialog("AchieveMainPanel").close();
    wait(1);
    link().sent.clear();
    // Taken before the waits below, so the 101 seconds later on surely pass this moment.
    const std::string later = std::to_string(GamePlayer::instance().getServerTime() + 100);
    const auto boxes = [this](const std::string& more) {
        std::string all;
        for (int slot = 1; slot <= 6; ++slot)
            all += "box_list { box_index: " + std::to_string(slot) + (slot < 6 ? " box_id: 1 " : " ") + more + "} ";
        push<msg::msgs11212>(all);
    };
    list(
        "type: 12 zhengji_arg { mission_list: 101 mission_list: 202 mission_list: 301 } progress_list { id: 101 state: "
        "3 } "
        "progress_list { id: 202 num: 1 state: 1 } progress_list { id: 301 state: 2 }");
    // Slot 6 is empty, although the server sends a record for it. If the player has boxes, the tab opens at any level.
    boxes("");
    auto& panel = scene().openDialog<AchieveMainPanel>({.tab = "box"});
    wait(1);
    link().sent.clear();
    const std::string page = "page.TaskContendBoxPanel.";
    EXPECT_TRUE(isShown(panel, page + "boxList.box1.jiesuo"));
    EXPECT_TRUE(isShown(panel, page + "boxList.box6.weizi"));
    tap(panel, page + "scrollView1.updateItem1.lingqu");
    EXPECT_SENT("msgc11902", "type: 12 id: 202");
    reply<msg::msgs11902>("type: 12 id: 202");
    // The claim reply doesn't describe the boxes, so the client asks for them again. The claimed
    // mission also leaves the first row to another one.
    EXPECT_SENT("msgc11212", "");
    EXPECT_EQ(textOf(panel, page + "scrollView1.updateItem1.title"), "占领城池");
    // The player can pay to open a box before its countdown ends.
    push<msg::msgs11213>("box_index: 1 end_time: " + later);
    EXPECT_TRUE(isShown(panel, page + "boxList.box1.countdown"));
    EXPECT_TRUE(isShown(panel, page + "boxList.box2.weijiesuo"));
    tap(panel, page + "boxList.box1.box");
    auto* dialog = scene().getDialog("TaskContendBoxItemInfoPanel");
    ASSERT_NE(dialog, nullptr);
    tap(*dialog, "button2");
    ASSERT_NE(scene().getDialog("CostConfirmPanel"), nullptr);
    // The countdown ends while the question about the price is still open. Agreeing now must send
    // nothing, or the player would pay for a box that is already free.
    wait(101);
    link().sent.clear();
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_NOTHING_SENT();
    wait(0.5f);
    tap(*dialog, "button2");  // the countdown is over, so the box opens for free
    EXPECT_SENT("msgc11211", "box_index: 1");
}

// ---------------------------------------------------------------- trends

TEST_F(AchievePanelsTest, LegionWarStepIsLockedOnlyUntilTimeIsOver) {
    const std::string kList =
        "type: 9 progress_list { id: 10101 state: 3 } progress_list { id: 10102 state: 1 } "
        "progress_list { id: 10103 state: 2 } "
        "group_arg { map_mission_list: 10101 map_mission_list: 10102 map_mission_list: 10103 }";
    // No war is known yet, so the states alone decide: the first step is done, the second can be
    // claimed and the third waits behind it.
    list(kList);
    auto& panel = scene().openDialog<JunTuanAchievePanel>();
    wait(1);
    const auto row = [](int number, const char* part) {
        return "scrollView.updateItem" + std::to_string(number) + "." + part;
    };
    EXPECT_TRUE(isShown(panel, row(1, "finish")));
    EXPECT_TRUE(isShown(panel, row(2, "receive")));
    EXPECT_TRUE(isShown(panel, row(3, "lock")));
    link().sent.clear();
    tap(panel, row(2, "receive"));
    EXPECT_SENT("msgc11902", "type: 9 id: 10102");
    // The refusal carries the id of the step, and its button must stay as it was.
    reply<msg::msgs11902>("err_code: 10712 type: 9 id: 10102");
    EXPECT_TRUE(isShown(panel, row(2, "receive")));
    reply<msg::msgs11902>("type: 9 id: 10102");
    EXPECT_TRUE(isShown(panel, row(2, "finish")));
    // When the time of the last step is over, no step is locked any more.
    const int64_t start = GamePlayer::instance().getServerTime() - 4000;
    reply<msg::msgs13000>("map { id: 55 map_type: 1 map_level: 1 fight_time: " + std::to_string(start) + " }");
    list(kList);
    EXPECT_FALSE(isShown(panel, row(3, "lock")));
    EXPECT_TRUE(isShown(panel, row(3, "unfinish")));
}

// ---------------------------------------------------------------- first wins

TEST_F(AchievePanelsTest, FirstWinPanelClosesWhenAllRewardsAreTaken) {
    list("type: 7 progress_list { id: 99999 state: 1 } progress_list { id: 99998 state: 2 }");
    // The order of indices decides the places: 99999 is win1 and 99998 is win2.
    auto& panel = scene().openDialog<AchieveFirstWinPanel>({.wins = {.indices = {99999, 99998}}});
    // An unfinished mission is refused by the client itself with a tip.
    tap(panel, "win2.lingqu");
    EXPECT_EQ(tips(), std::vector<std::string>{"尚未完成任务"});
    tap(panel, "win1.lingqu");
    EXPECT_SENT("msgc11902", "type: 7 id: 99999");
    reply<msg::msgs11902>("type: 7 id: 99999");
    EXPECT_TRUE(isShown(panel, "win1.yilingqu"));
    // The second reward is taken through a push and not by a tap in this panel, and the panel must
    // still notice that nothing is left and close.
    push<msg::msgs11901>("progress_list { type: 7 id: 99998 state: 3 }");
    wait(1);
    EXPECT_EQ(scene().getDialog("AchieveFirstWinPanel"), nullptr);
}
