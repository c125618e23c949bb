/*
 * Checks the boss fights of a legion over one day: the opening of the chapter, the fights, the
 * rankings and the reward. The tests set the server time, push the soldiers left in each stage,
 * and compare the state of the manager, the panels and the requests. Time drives much of this,
 * since the chapter runs from 12:00 to 14:00 and rewards are paid after that. Stages 1 and 3 are
 * the vanguards, and stage 2 is the main enemy, who gets weaker when both have fallen.
 */
#include "LegionBoss/FamilyBossManager.h"

#include "Figures/Moment.h"
#include "Home/MenuScene.h"
#include "Legion/FamilyPanel.h"
#include "LegionBoss/BossChapterPanel.h"
#include "LegionBoss/BossEmbattlePanel.h"
#include "Player/DayEvents.h"
#include "UI/ConfirmPanel.h"
#include "client/legion/FamilyTest.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Fight.pb.h"
#include "proto/Friend.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Hero.pb.h"

namespace {

// The player is in a legion. It is Monday, the day of the first chapter with the stages 1, 2 and 3.
class FamilyBossTest : public FamilyTest {
protected:
    // Times are in seconds and days begin at midnight in UTC+8. The chapter runs for 7200 seconds,
    // from 12:00 to 14:00.
    static constexpr int64_t kMonday = 1699804800, kNoon = kMonday + 43200, kEnd = kMonday + 50400;
    void SetUp() override {
        FamilyTest::SetUp();
        // The time is set before the player enters the legion, so that its data arrives while the
        // chapter is running.
        setTime(kNoon + 60);
        enterFamily();
    }
    FamilyBossManager& bosses() { return FamilyBossManager::instance(); }
    const FamilyBossChapter& chapter(int id = 1) { return *bosses().getChapter(id); }
    const FamilyBossStage& stage(int id) { return *chapter().getStage(id); }
    // Returns the requests for the legion's boss since the last call.
    std::vector<std::string> asked() {
        // Empties the whole queue and drops the messages of other features. The prefix "msgc1211"
        // covers the requests 12110 to 12119.
        std::vector<std::string> requests;
        for (std::string sent = nextSent(); !sent.empty(); sent = nextSent()) {
            if (sent.starts_with("msgc1211") || sent.starts_with("msgc12125") || sent.starts_with("msgc12159"))
                requests.push_back(sent);
        }
        return requests;
    }
    void goTo(int64_t time) {
        // Discards what the jump in time itself has caused, then waits for the client's next tick.
        // A call of asked() after this returns just the requests from that tick.
        setTime(time);
        asked();
        wait(1.1f);
    }
    // Sends how many of 100 soldiers each stage has left. A member is fighting in the stage `fought`; his report has
    // the id 50.
    void tell(std::vector<int> left, int fought = 0, const std::string& more = "") {
        std::string info = "chapter_id: 1 group_boss { boss_state: 1 ";
        for (int id = 1; id <= 3; ++id)
            info += "stage_list { stage_id: " + std::to_string(id) +
                    " init_force_num: 100 force_num: " + std::to_string(left[static_cast<size_t>(id) - 1]) +
                    (id == fought ? " fight_state: 1 report_id: 50 } " : " } ");
        push<msg::msgs12117>(info + "} " + more);
    }
    static std::string ranks(int type, const std::string& rows) {
        return "chapter_id: 1 type: " + std::to_string(type) + " " + rows;
    }
    // Returns the report of a fight that lasts 60 seconds.
    static std::string report(int id) {
        const int64_t now = GamePlayer::instance().getServerTime();
        const std::string end = std::to_string(now + 60);
        return "report { id: " + std::to_string(id) + " state: 2 start_time: " + std::to_string(now) +
               " end_time: " + end +
               " fight { round: 1 action_list { card_type: 10001 owner_id: 7 skill_id: 1 time: " + end +
               "000 } } attack { id: 7 force_num_init: 100 card_list { card_type: 10001 init_pos: 1 force_num: "
               "100 owner_id: 7 star_level: 10 } } defence { id: 2 name: '曹操' force_num_init: 5000 force_num_result: "
               "3800 "
               "card_list { card_type: 10052 init_pos: 1 force_num: 1000 owner_id: 2 } "
               "card_list { card_type: 10051 init_pos: 4 force_num: 4000 owner_id: 2 } } }";
    }
};

}  // namespace

TEST_F(FamilyBossTest, BossStateFollowsServerTime) {
    // The moments lie on both sides of each border. The start at 12:00 is included, with 7200
    // seconds left. At 14:00 exactly the chapter has stopped but pays nothing yet; rewards run
    // from one second later until 86398, the last second but one of the day.
    const struct {
        int64_t time;
        BossTimeState state;
        bool isPaying;
        int64_t left;
    } kMoments[] = {
        {kNoon - 1, BossTimeState::kNoOpen, false, 0},     {kNoon, BossTimeState::kUpdating, false, 7200},
        {kEnd - 1, BossTimeState::kUpdating, false, 1},    {kEnd, BossTimeState::kStop, false, 0},
        {kEnd + 1, BossTimeState::kStop, true, 0},         {kMonday + 86398, BossTimeState::kStop, true, 0},
        {kMonday + 86399, BossTimeState::kStop, false, 0}, {kMonday + 86400, BossTimeState::kNoHave, false, 0}};
    for (const auto& moment : kMoments) {
        SCOPED_TRACE(moment.time - kMonday);
        setTime(moment.time);
        EXPECT_EQ(chapter().getTimeState(), moment.state);
        EXPECT_EQ(chapter().isRewardTime(), moment.isPaying);
        EXPECT_EQ(chapter().getLeftActivityTime(), moment.left);
    }
    EXPECT_EQ(bosses().getChapterWillOpenTaday(), &chapter(4)) << "the chapter of Tuesday";
    // An hour before Monday it is still Sunday, 23:00.
    setTime(kMonday - 3600);
    EXPECT_EQ(bosses().getChapterWillOpenTaday(), nullptr) << "there is no chapter on Sundays";
}

// The chapter's price is taken from the legion's funds, so the client has to load them anew when
// someone else opens it. The second message just lowers the soldiers of a chapter that is already
// open.
TEST_F(FamilyBossTest, LegionFundsAreRequestedOnceWhenAnotherMemberOpensChapter) {
    tell({100, 100, 100});
    EXPECT_SENT("msgc12102", "");
    enterFamily();
    tell({100, 90, 100});
    EXPECT_NOTHING_SENT();
}

TEST_F(FamilyBossTest, BossDataIsRequestedAtStartAndEndAndResetNextDay) {
    // Goes back to half a minute before the start, where nothing may be requested yet.
    goTo(kNoon - 30);
    EXPECT_TRUE(asked().empty());
    goTo(kNoon);
    EXPECT_EQ(asked(),
              (std::vector<std::string>{"msgc12117 {chapter_id: 1}", "msgc12125 {chapter_id: 1}",
                                        "msgc12116 {type: 1 chapter_id: 1}", "msgc12116 {type: 2 chapter_id: 1}"}));
    // The start is handled once and not with every tick.
    wait(3);
    EXPECT_TRUE(asked().empty());
    // Keeps the reference across the messages and the change of day, as panels might hold it too.
    const FamilyBossStage& main = stage(2);
    tell({0, 40, 100});
    EXPECT_EQ(main.getCurHp(), 40) << "the existing object must be updated";
    goTo(kEnd + 1);
    EXPECT_EQ(asked().size(), 4u);
    // At midnight the stage returns to full strength by itself, although 40 of 100 soldiers were
    // left and no message has come.
    goTo(kMonday + 86400);
    EXPECT_FALSE(chapter().isOpen());
    EXPECT_EQ(main.getHpRatio(), 1);
}

TEST_F(FamilyBossTest, LegionPanelShowsBossNoticeUntilPlayerDisablesIt) {
    // At 01:00 the chapter of the day is still ahead, so there is something to announce.
    setTime(kMonday + 3600);
    bosses().setTipState(false);
    // The notice appears at the second opening too: seeing it once doesn't disable it. Before the
    // third opening the player switches it off.
    for (const bool isNews : {true, true, false}) {
        if (!isNews) bosses().setTipState(true);
        scene().openDialog<FamilyPanel>();
        wait(2);
        EXPECT_EQ(scene().getDialog("FamilyBossComePanel") != nullptr, isNews);
        // Closes the dialogs from the top down, so that the next round starts with a new panel and
        // no old notice.
        while (Dialog* open = scene().getTopDialog()) {
            open->close();
            wait(1);
        }
    }
}

TEST_F(FamilyBossTest, MainEnemyIsStrengthenedUntilBothVanguardsAreDefeated) {
    EXPECT_TRUE(stage(1).isInFrantic()) << "before the chapter has been opened";
    EXPECT_FALSE(stage(2).isPassed());
    // Five soldiers left in one vanguard are enough to keep the main enemy strong.
    tell({0, 100, 5});
    EXPECT_FALSE(stage(1).isInFrantic());
    EXPECT_TRUE(stage(2).isInFrantic());
    tell({0, 100, 0});
    EXPECT_FALSE(stage(2).isInFrantic());
    // The chapter is passed when the main enemy has fallen as well; the vanguards alone don't
    // suffice.
    EXPECT_FALSE(chapter().isPassed());
    tell({0, 0, 0});
    EXPECT_TRUE(chapter().isPassed());
}

// The panel's own choice goes through the vanguards first: 1, then 3, then the main enemy 2. A tap
// ends this automatic choice.
TEST_F(FamilyBossTest, BossPanelSelectsUndefeatedEnemyUntilPlayerSelectsOne) {
    tell({100, 100, 100});
    auto& panel = scene().openDialog<BossChapterPanel>({.chapterId = 1});
    EXPECT_TRUE(isShown(panel, "boss1.enter"));
    tell({0, 100, 100});
    EXPECT_TRUE(isShown(panel, "boss3.enter"));
    tell({0, 100, 0});
    EXPECT_TRUE(isShown(panel, "boss2.enter"));
    tell({0, 100, 100});
    tap(panel, "boss3.image");
    EXPECT_TRUE(isShown(panel, "boss3.enter"));
    // This enemy has no soldiers left. The panel respects the player's choice but offers no fight
    // with anyone.
    tap(panel, "boss1.image");
    for (const char* boss : {"boss1.enter", "boss2.enter", "boss3.enter"}) EXPECT_FALSE(isShown(panel, boss));
}

TEST_F(FamilyBossTest, OpeningBossChapterNeedsPostAndFunds) {
    auto& panel = scene().openDialog<BossChapterPanel>({.chapterId = 1});
    EXPECT_TRUE(isShown(panel, "challenge"));
    EXPECT_FALSE(isShown(panel, "reward"));
    tap(panel, "challenge");
    // Drops earlier requests, so that the check below sees just what the confirmation sends.
    asked();
    tap(needDialog<ConfirmPanel>(), "ok");
    EXPECT_EQ(tips(), std::vector<std::string>{"军团资金不足，无法开启"}) << "the legion has only 50,000";
    EXPECT_TRUE(asked().empty());

    std::string rich = recordOf(1);
    // The 12 characters are the length of "money: 50000". A different amount in the record would
    // need a different length here, or digits would be left over.
    rich.replace(rich.find("money: "), 12, "money: 900000");
    reply<msg::msgs12102>("group_info { " + rich + " }");
    wait(1);
    asked();
    tap(panel, "challenge");
    tap(needDialog<ConfirmPanel>(), "ok");
    EXPECT_EQ(asked(), std::vector<std::string>{"msgc12114 {chapter_id: 1}"});
    // The reply names just the chapter, so the client subtracts the price from the funds by
    // itself.
    const int64_t funds = FamilyManager::instance().getMyFamilyFunds();
    reply<msg::msgs12114>("chapter_id: 1");
    EXPECT_EQ(FamilyManager::instance().getMyFamilyFunds(), funds - chapter().getConfig().funds);
    EXPECT_EQ(asked().size(), 2u) << "requests the soldiers of the enemies";
    EXPECT_FALSE(isShown(panel, "challenge"));
    EXPECT_FALSE(isShown(panel, "chenggong")) << "no enemy has been defeated yet";
    // At 12:01:00 there are 01:59:00 left, and two seconds have passed since then.
    EXPECT_EQ(textOf(panel, "countdown.time"), "倒计时:01:58:58");

    // The message without a boss closes the chapter again, so it is the player's post that hides
    // the button now.
    enterFamily(5);
    push<msg::msgs12117>("chapter_id: 1");
    EXPECT_FALSE(isShown(panel, "challenge")) << "an ordinary member can't open the chapter";
    EXPECT_TRUE(isShown(panel, "shoudong"));
}

TEST_F(FamilyBossTest, BossFightUsesFreshHeroesAndReturnsToSameEnemy) {
    std::string cards;
    for (int i = 1; i <= 8; ++i)
        cards +=
            "hero_list { id: " + std::to_string(100 + i) + " type_id: " + std::to_string(10000 + i) + " level: 9 } ";
    push<msg::msgs10400>(cards);
    // Hero 101 has fought today. The other seven are still available for the line-up.
    push<msg::msgs12125>("chapter_id: 1 challenge_times: 1 challenge_card_list: 101");
    tell({100, 100, 100});
    auto& panel = scene().openDialog<BossChapterPanel>({.chapterId = 1, .stageId = 3});
    tap(panel, "boss3.enter");
    auto* lineUp = scene().getDialog<BossEmbattlePanel>();
    ASSERT_NE(lineUp, nullptr);
    asked();
    tap(*lineUp, "Battlebutton");
    const auto requests = asked();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_TRUE(requests[0].starts_with("msgc12115 {chapter_id: 1 stage_id: 3 card_id_list: ")) << requests[0];
    // No other part of this request can contain "101", as the other heroes have the ids 102 to
    // 108.
    EXPECT_EQ(requests[0].find("101"), std::string::npos) << "this hero has already fought";

    reply<msg::msgs12115>("chapter_id: 1 stage_id: 3 " + report(60));
    wait(0.5f);
    ASSERT_TRUE(BattleDataManager::instance().isInBattle());
    // The order follows the positions on the enemy's side, not the order of the cards in the
    // report, where the hero comes first.
    EXPECT_EQ(Moment::fighters(true), (std::vector<int>{10051, 10052}))
        << "the boss first, then the hero in front of him";
    BattleDataManager::instance().exitBattle();
    auto* end = scene().getDialog<FamilyBossOverPanel>();
    ASSERT_NE(end, nullptr);
    wait(1);
    // The damage is the difference between the enemy's soldiers before and after: 5000 - 3800.
    EXPECT_EQ(textOf(*end, "moment.number"), "1200");
    tapAt({20, 20});
    wait(1);
    reply<msg::msgs11900>();
    wait(2);
    const auto* back = scene().getDialog<BossChapterPanel>();
    ASSERT_NE(back, nullptr);
    // All enemies have 100 soldiers, so a new panel would select the first one. The third is
    // selected because the player has come from there.
    EXPECT_TRUE(isShown(*back, "boss3.enter"));
}

TEST_F(FamilyBossTest, MemberFightAgainstBossCanBeWatchedAndLeft) {
    // Stage 2 is occupied by a member's fight, so the same button requests his report and no fight
    // of the player's own.
    tell({100, 100, 100}, 2);
    auto& panel = scene().openDialog<BossChapterPanel>({.chapterId = 1, .stageId = 2});
    EXPECT_TRUE(isShown(panel, "boss2.fighting"));
    forgetSent();
    tap(panel, "boss2.enter");
    EXPECT_SENT("msgc10302", "report_id: 50");
    // The client must compare the report's id with the one it asked for, and ignore this one.
    reply<msg::msgs10302>(report(77));
    wait(2);
    EXPECT_FALSE(BattleDataManager::instance().isInBattle()) << "this report belongs to another feature";
    reply<msg::msgs10302>(report(50));
    wait(0.5f);
    ASSERT_TRUE(BattleDataManager::instance().isInBattle());
    // Leaves the fight early. The way back is the same as after an own fight, but the panel with
    // the result must not appear.
    BattleDataManager::instance().exitBattle(true);
    wait(1);
    reply<msg::msgs11900>();
    wait(2);
    EXPECT_EQ(scene().getName(), "MenuScene");
    EXPECT_EQ(scene().getDialog<FamilyBossOverPanel>(), nullptr);
    EXPECT_NE(scene().getDialog<BossChapterPanel>(), nullptr);
}

TEST_F(FamilyBossTest, BossRankingRewardCanBeTakenOnceAfterFights) {
    tell({0, 0, 0});
    // Type 1 ranks the members, where the player has the id 7. Type 2 ranks the legions, where his
    // own has the id 3.
    reply<msg::msgs12116>(ranks(1, "rank_list { id: 7 }"));
    EXPECT_FALSE(bosses().isHaveRank()) << "the ranking can still change";
    // Moves to 14:01, when the results are final and rewards are paid.
    goTo(kEnd + 60);
    // The rows have no field for the place, so it follows from the position: the player is second
    // and his legion third. The panel shows the legion's place first.
    reply<msg::msgs12116>(ranks(1, "rank_list { id: 8 } rank_list { id: 7 }"));
    reply<msg::msgs12116>(ranks(2, "rank_list { id: 4 } rank_list { id: 5 } rank_list { id: 3 seconds: 90 }"));
    EXPECT_TRUE(bosses().haveBossReward());
    auto& panel = *scene().openDialog("Family.FamilyBossRewardPanel");
    EXPECT_EQ(textOf(panel, "row1.bg.place"), "3");
    EXPECT_EQ(textOf(panel, "row2.bg.place"), "2");
    EXPECT_FALSE(isShown(panel, "row3.none")) << "the main enemy has been defeated";
    asked();
    tap(panel, "receive");
    EXPECT_EQ(asked(), std::vector<std::string>{"msgc12159 {chapter_id: 1}"});
    reply<msg::msgs12159>("chapter_id: 1 reward_times: 1");
    EXPECT_FALSE(bosses().haveBossReward());
    // The reward has been taken, so another tap on the same button sends nothing.
    tap(panel, "receive");
    EXPECT_TRUE(asked().empty());
    EventDispatcher::instance().dispatcher(day_passed);
    EXPECT_FALSE(bosses().isHaveRank());
}

TEST_F(FamilyBossTest, BossRankingsAreRequestedOnceAfterEachFight) {
    auto& panel = *scene().openDialog("Family.FamilyBossRankPanel", {{"chapterId", 1}});
    // Just the ranking of the open tab is requested; the members' ranking waits until its tab is
    // selected.
    EXPECT_EQ(asked(), std::vector<std::string>{"msgc12116 {type: 2 chapter_id: 1}"});
    reply<msg::msgs12116>(ranks(2, "rank_list { id: 3 name: '桃园' seconds: 125 } rank_list { id: 4 name: '虎贲' }"));
    wait(0.5f);
    EXPECT_EQ(textOf(panel, "own.name"), "桃园");
    // 125 seconds are two minutes and five seconds.
    EXPECT_EQ(textOf(panel, "own.time"), "00:02:05");
    tap(panel, "tep2");
    EXPECT_EQ(asked(), std::vector<std::string>{"msgc12116 {type: 1 chapter_id: 1}"});
    reply<msg::msgs12116>(ranks(1, "rank_list { id: 8 name: '关云长' damage: 900 }"));
    // The player isn't in this list. His row still shows his name, with a text in place of the
    // rank.
    EXPECT_EQ(textOf(panel, "own.name"), "刘玄德");
    EXPECT_EQ(textOf(panel, "own.bg.place"), "未上榜");
    wait(0.5f);
    tap(panel, "tray.list.updateItem1");
    EXPECT_SENT("msgc10907", "role_id: 8");  // opens the card of the member
    reply<msg::msgs10907>("friend_detail { id: 8 }");
    needDialog("RoleInfoPanel").close();
    wait(1);
    tap(panel, "tep1");
    wait(0.5f);
    tap(panel, "tray.list.updateItem1");
    // asked() sees just the requests for the boss. Both rankings are loaded, so going back to the
    // first tab must not request one again.
    EXPECT_TRUE(asked().empty());
    // Another member has fought. The other ranking is requested when the player selects it.
    tell({90, 100, 100});
    // The loss of soldiers makes both rankings outdated, but just the one in view is requested at
    // once.
    EXPECT_EQ(asked(), std::vector<std::string>{"msgc12116 {type: 2 chapter_id: 1}"});
    wait(0.5f);
    tap(panel, "tep2");
    EXPECT_EQ(asked(), std::vector<std::string>{"msgc12116 {type: 1 chapter_id: 1}"});
    // A chapter that hasn't begun has no ranking.
    auto& later = *scene().openDialog("Family.FamilyBossRankPanel", {{"chapterId", 4}});
    EXPECT_TRUE(asked().empty());
    EXPECT_FALSE(isShown(later, "own.name"));
}
