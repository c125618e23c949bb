/*
 * Checks the legion's invasion, in which members fight a boss from 10:00 to 20:00 and then draw
 * prizes from a treasure until midnight. The server's clock decides what is possible, so most
 * tests first set the time, then send the state of the legion and of the player with tell, and
 * look at the data, the red dot, the dialog or the requests. goTo and tell drop the requests they
 * cause; a test that looks for such a request sets the time with setTime instead.
 */
#include "Invasion/LegionAbossManager.h"

#include "Fight/StageFailedPanel.h"
#include "Legion/FamilyPanel.h"
#include "LineUp/TerrBattleHeroPanel.h"
#include "client/legion/FamilyTest.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Hero.pb.h"

namespace {

// The player leads a legion, and his level is high enough for the invasion.
class LegionAbossTest : public FamilyTest {
protected:
    // The times are in seconds. kMidnight is midnight at UTC+8, and 36000 and 72000 seconds later
    // it is 10:00 and 20:00.
    static constexpr int64_t kMidnight = 1699804800, kOpen = kMidnight + 36000, kDraws = kMidnight + 72000;
    void SetUp() override {
        FamilyTest::SetUp();
        // One minute after the opening, so a test that sets no time of its own runs during the
        // fights.
        goTo(kOpen + 60);
        enterFamily();
        push<msg::msgs10200>("id: 7 name: '刘玄德' level: 69 diamond: 500");
        forgetSent();
    }
    const LegionAbossData& data() { return LegionAbossManager::instance().getDataModel(); }
    // Sends the state of the legion, then the player's own. Protobuf gives a field that is left
    // out its default, 0 or false, so each call has to describe the whole situation and not a
    // change.
    void tell(const std::string& info, const std::string& own = "left_free_times: 3") {
        push<msg::msgs12160>(info);
        push<msg::msgs12161>(own);
        forgetSent();
    }
    Dialog& open() {
        Dialog& panel = *scene().openDialog("LegionAboss.LegionAbossPanel");
        // Drops the requests of the opening itself, but not those that the dialog sends during the
        // wait.
        forgetSent();
        wait(1);
        return panel;
    }
    // Sets the time and waits until the client has noticed it.
    void goTo(int64_t time) {
        setTime(time);
        wait(1.1f);
        forgetSent();
    }
    // Three pieces of prize 201 and one of 202. The id 999 is unknown to the client, so tests with
    // this treasure also cover such a prize.
    static constexpr const char* kHoard =
        "jackpot { id: 201 count: 3 } jackpot { id: 999 } jackpot { id: 202 count: 1 } ";
};

}  // namespace

TEST_F(LegionAbossTest, InvasionPhaseFollowsServerTime) {
    using Phase = LegionAbossPhase;
    // The limits are exact to the second: at 20:00:00 fights are still open, and one second later
    // the free draws begin. Paid draws start 600 seconds after 20:00 within the same phase, and
    // midnight ends both.
    const struct {
        int64_t time;
        Phase phase;
        bool isPaid;
    } kMoments[] = {{kOpen - 1, Phase::kNotStart, false},
                    {kOpen, Phase::kOpen, false},
                    {kDraws, Phase::kOpen, false},
                    {kDraws + 1, Phase::kFreeLuckyDraw, false},
                    {kDraws + 600, Phase::kFreeLuckyDraw, true},
                    {kMidnight + 86400, Phase::kNotStart, false}};
    for (const auto& moment : kMoments) {
        SCOPED_TRACE(moment.time - kMidnight);
        setTime(moment.time);
        EXPECT_EQ(LegionAbossData::calculatePhase(), moment.phase);
        EXPECT_EQ(LegionAbossData::isAtMoneyLuckyDrawTime(), moment.isPaid);
    }
    EXPECT_EQ(LegionAbossData::getFreeLuckyDrawTimeTips(), "免费缴获 20:00-24:00");
}

// The number of fighters and their damage decide the level of the reward pool, so the client requests it again when the
// time for fights is over.
TEST_F(LegionAbossTest, TreasureIsRequestedWhenFightsEnd) {
    tell(std::string("isopen: true ") + kHoard);
    // The client has to notice the time of the fights first, since the request follows from the
    // change of phase.
    wait(2);
    // goTo would drop the very request that this test looks for.
    setTime(kDraws + 1);
    wait(2);
    EXPECT_SENT("msgc12160", "");
    tell("isopen: true");
    EXPECT_FALSE(LegionAbossManager::instance().isFreeDrawRedDot()) << "without fights there is no treasure";
}

TEST_F(LegionAbossTest, InvasionIgnoresUnknownPrizesAndNegativeCounts) {
    EXPECT_EQ(data().getRewardPoolLv(), 1);
    tell(std::string("week_challeng_times: 5 active_num: 12000 ") + kHoard, "challenge_times: 4");
    // Five of three weekly openings are used, and below four fights of one. Both remainders stop
    // at 0 instead of becoming negative.
    EXPECT_EQ(data().getLeftOpenNum(), 0);
    EXPECT_EQ(data().getMaxActive(), 12000);
    EXPECT_EQ(data().getMyLeftPlayNum(), 0);
    EXPECT_EQ(data().getRewardPoolLv(), 2);
    // The sum of 3 and 1; the unknown prize adds nothing.
    EXPECT_EQ(data().getRewardLeftNum(), 4);
    EXPECT_EQ(data().getRewardAllNum(), 54);
}

TEST_F(LegionAbossTest, CallingInvasionBossShowsWhyItIsRefused) {
    // One point below the 3000 that are needed.
    tell("active_num: 2999");
    const auto isLit = [] { return LegionAbossManager::instance().isRedDot(); };
    EXPECT_FALSE(isLit());
    Dialog& panel = open();
    EXPECT_EQ(textOf(panel, "active.value"), "2999/3000");
    // Taps the button and expects a tip with this reason and no request.
    const auto say = [&](const char* tip) {
        wait(2);
        tap(panel, "tiaozhan");
        EXPECT_EQ(tips(), std::vector<std::string>{tip});
        EXPECT_NOTHING_SENT();
    };
    say("军团活跃不足");
    push<msg::msgs12113>("member { id: 9 name: '张翼德' title: 3 active_num: 20 }");
    // The client doesn't change the legion's activity by itself when a member's value arrives, but
    // requests the state again.
    EXPECT_SENT("msgc12160", "");
    tell("active_num: 20000 week_challeng_times: 3");
    say("本周挑战次数已用完");
    // The weekly openings are still used up, but the time is named first.
    goTo(kOpen - 60);
    say("开启时间 10:00-20:00");
    EXPECT_EQ(textOf(panel, "hours"), "开启时间 10:00-20:00");
    // It is still too early, and yet the tip names the post, which comes before the time.
    enterFamily(3);
    say("只有军团长和副团长才可开启");

    goTo(kOpen + 60);
    enterFamily(2);
    tell("active_num: 3000");
    EXPECT_TRUE(isLit());
    wait(2);
    tap(panel, "tiaozhan");
    EXPECT_SENT("msgc12162", "");
    reply<msg::msgs12162>();
    // The reply carries no state, so the client asks for it.
    EXPECT_SENT("msgc12160", "");
    tell("active_num: 3000 isopen: true week_challeng_times: 1");
    // Once the invasion is open, the same button leads to the fight and shows the player's
    // remaining attempts. One of three openings is used, which leaves the 2/3 below.
    EXPECT_EQ(panel.need<Button>("tiaozhan").getString(), "挑战(1/1)");
    EXPECT_EQ(textOf(panel, "opens"), "本周开启次数：2/3");
    EXPECT_TRUE(isLit());
    tell("active_num: 3000 isopen: true week_challeng_times: 1", "challenge_times: 1");
    // The invasion is still open, but the player has used his only fight.
    EXPECT_FALSE(isLit());
    EXPECT_EQ(panel.need<Button>("tiaozhan").getString(), "挑战(0/1)");
}

TEST_F(LegionAbossTest, InvasionFightSkipsUsedHeroesAndReturnsToPanel) {
    push<msg::msgs10400>("hero_list { id: 101 type_id: 10001 level: 9 } hero_list { id: 102 type_id: 10002 level: 9 }");
    // Hero 101 has fought already, so the automatic line-up may only take 102. The request fills
    // the five other places with 0.
    tell("isopen: true", "used_card_list: 101");
    Dialog& panel = open();
    tap(panel, "tiaozhan");
    auto* lineUp = scene().getDialog<TerrBattleHeroPanel>();
    ASSERT_NE(lineUp, nullptr);
    tap(*lineUp, "automaticbutton");
    tap(*lineUp, "Battlebutton");
    forgetSent();
    tap(needDialog("ConfirmPanel"), "ok");  // fewer than six heroes
    EXPECT_SENT("msgc12163", "card_list: 102 card_list: 0 card_list: 0 card_list: 0 card_list: 0 card_list: 0");

    const std::string now = std::to_string(GamePlayer::instance().getServerTime());
    const std::string side = "{ id: 1 card_list { card_type: 10001 init_pos: 1 force_num: 100 owner_id: 1 } } ";
    // State 3 is a draw. Appending a 9 to the digits of the start makes the end about ten times as
    // large, so it lies far in the future.
    reply<msg::msgs12163>("challenge_times: 1 challenge_num: 4 all_damage: 900 report { id: 60 state: 3 start_time: " +
                          now + " end_time: " + now + "9 attack " + side + "defence " + side + "}");
    wait(2);
    BattleDataManager::instance().exitBattle(true);
    ASSERT_NE(scene().getDialog<StageFailedPanel>(), nullptr) << "a draw counts as a defeat";
    wait(1);
    tapAt({20, 20});
    wait(1);
    reply<msg::msgs11900>();
    wait(2);
    EXPECT_NE(scene().getDialog<FamilyPanel>(), nullptr);
    // The attempt from the battle's reply must show in the dialog that has come back.
    EXPECT_EQ(needDialog("LegionAbossPanel").need<Button>("tiaozhan").getString(), "挑战(0/1)");
}

TEST_F(LegionAbossTest, PaidDrawIsGreyWhileTreasureIsEmpty) {
    // At 20:11 paid draws are allowed, so only the empty treasure can make the button grey.
    goTo(kDraws + 660);
    tell("isopen: false");
    Dialog& panel = open();
    const auto isLit = [&] { return panel.need<Button>("zhuanpan.button2").looksEnabled(); };
    EXPECT_FALSE(isLit());
    tell(std::string("isopen: true ") + kHoard);
    EXPECT_TRUE(isLit());
}

TEST_F(LegionAbossTest, DrumMarksPrizesThatAreGone) {
    // Prize 201 comes without a count, which means 0 left, and 202 has one left.
    tell("isopen: true jackpot { id: 201 } jackpot { id: 202 count: 1 }");
    Dialog& panel = open();
    EXPECT_TRUE(isShown(panel, "zhuanpan.drum.pot1.gone"));
    EXPECT_FALSE(isShown(panel, "zhuanpan.drum.pot2.gone"));
}

TEST_F(LegionAbossTest, DrawnPrizeIsShownAfterAnimationOrWhenPanelCloses) {
    // At 20:01 free draws are possible, but paid ones are not until 20:10.
    goTo(kDraws + 60);
    tell(std::string("isopen: true ") + kHoard);
    Dialog& panel = open();
    tap(panel, "zhuanpan.button2");
    EXPECT_EQ(tips(), std::vector<std::string>{"元宝缴获 20:10-24:00"});
    EXPECT_FALSE(panel.need<Button>("zhuanpan.button2").looksEnabled());
    EXPECT_TRUE(panel.need<Button>("zhuanpan.button1").looksEnabled());
    tap(panel, "zhuanpan.button1");
    EXPECT_SENT("msgc12164", "type: 1");
    // A shown prize adds a child to the scene, so the number of children tells whether it has
    // appeared.
    const auto shown = [this] { return scene().getChildren().size(); };
    wait(2);
    const size_t before = shown();
    reply<msg::msgs12164>(std::string("left_free_times: 2 jackpot_id: 202 ") + kHoard);
    wait(0.5f);
    EXPECT_EQ(shown(), before);
    // The text from before the push is kept for comparison, because the number may only change
    // together with the prize.
    const std::string left = textOf(panel, "left");
    tell("isopen: true jackpot { id: 201 count: 3 } jackpot { id: 202 }");
    EXPECT_EQ(textOf(panel, "left"), left) << "the new state reveals the prize";
    tap(panel, "zhuanpan.jilu");
    EXPECT_EQ(scene().getDialog("LegionAbossRecordPanel"), nullptr) << "the records reveal the prize";
    tap(panel, "zhuanpan.button1");
    // During the animation a second tap must not start another draw.
    EXPECT_NOTHING_SENT();
    wait(3.5f);
    EXPECT_GT(shown(), before) << "the animation must continue after the push";
    EXPECT_NE(textOf(panel, "left"), left);
    wait(3);

    // If the player closes the dialog during the animation, the prize is shown at once.
    tap(panel, "zhuanpan.button1");
    reply<msg::msgs12164>(std::string("left_free_times: 1 jackpot_id: 201 ") + kHoard);
    wait(0.5f);
    // Counted during the animation, before the prize is added.
    const size_t running = shown();
    panel.close();
    // A single frame is too short for the animation to end by itself, so the prize must come from
    // closing the dialog.
    frame();
    EXPECT_GT(shown(), running);
}
