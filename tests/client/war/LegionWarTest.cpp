/*
 * Tests the weekly legion war from its calendar to the screen. EntrantManager derives the phase
 * and its end from the clock, and LegionWarData adds what the server says about sign-up and
 * result. The panel and the home button combine both. setTime() moves the clock, reply() and
 * push() deliver messages, and wait() gives the interface time to react. The fixture starts five
 * seconds into the sign-up phase, so a test that sets no time runs there.
 */
#include "Home/MenuScene.h"
#include "LegionWar/LegionWarData.h"
#include "LegionWar/LegionWarPanel.h"
#include "Util/NodeUtil.h"
#include "WarWeek/EntrantBtn.h"
#include "WarWeek/EntrantManager.h"
#include "client/war/ResponseWarTest.h"
#include "platform/Layout.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/LegionMap.pb.h"
#include "shared/lord/PlayerTables.h"
#include "shared/war/PlayTypeConfig.h"

namespace {

// Counted from the start of Monday, the preview begins on Tuesday at 17:00, the sign-up on
// Wednesday and the preparation on Thursday at the same hour. The fighting lasts from 19:00 to
// 21:00 on Thursday, and the war is gone on Friday at 17:00. Some names also exist in
// KingWarBtnState, so a test that imports that enum must write ::kSignUp for the time.
enum Time : int64_t {  // when the phases of the legion war begin
    kPreview = kMonday + kDaySeconds + 17 * kHour,
    kSignUp = kPreview + kDaySeconds,
    kPrepare = kSignUp + kDaySeconds,
    kFight = kPrepare + 2 * kHour,
    kEnd = kFight + 2 * kHour,
    kGone = kMonday + 4 * kDaySeconds + 17 * kHour
};

class LegionWarTest : public ResponseWarTest {
protected:
    LegionWarTest() : ResponseWarTest(kSignUp + 5) {}
    static LegionWarData& war() { return EntrantManager::instance().getLegionWarData(); }
};

}  // namespace

// ---------------------------------------------------------------- the week

TEST_F(LegionWarTest, PhaseLastsUntilNextPhaseBegins) {
    using enum KingWarBtnState;
    // Each row has a time, the expected state and the expected end. A phase includes its first
    // second but not its end, so one second before kPreview is still kNotStart. Note the spelling:
    // kPreview is the time, kPreView the state. From kGone on, the end lies in the next week.
    const std::tuple<int64_t, KingWarBtnState, int64_t> cases[] = {
        {kMonday, kNotStart, kPreview},
        {kPreview - 1, kNotStart, kPreview},
        {kPreview, kPreView, ::kSignUp},
        {::kSignUp, KingWarBtnState::kSignUp, ::kPrepare},
        {::kPrepare, KingWarBtnState::kPrepare, ::kFight},
        {::kFight, KingWarBtnState::kFight, ::kEnd},
        {::kEnd, KingWarBtnState::kEnd, kGone},
        {kGone, kNotStart, kPreview + kWeek},
        {kMonday + kWeek, kNotStart, kPreview + kWeek},
    };
    for (const auto& [time, state, end] : cases) {
        setTime(time);
        const EntrantManager::ButtonInfo info = EntrantManager::getButtonInfo(1);
        EXPECT_EQ(std::tuple(info.state, info.endTime), std::tuple(state, end)) << time - kMonday;
    }
}

TEST_F(LegionWarTest, FirstWarBeginsOnlyAfterOpenDay) {
    // This is a copy, so that open_day can be changed without touching the shared table.
    WarWeek week = *PlayTypeConfig::find(1);
    week.open_day = 2;
    const auto endsAt = [&](int64_t opened, int64_t now) { return WarCalendar::phaseOf(week, opened, now).endTime; };
    EXPECT_EQ(endsAt(0, kPreview), 0) << "the opening time is unknown";
    // A server opened on Sunday at 0:00 has run for 65 hours when the preview begins, which is
    // enough for an open_day of 2. In the next case it opened on Monday at 1:00 and has run for
    // only 40, so its first war is a week later.
    EXPECT_EQ(endsAt(kMonday - kDaySeconds, kMonday - kHour), kPreview);
    EXPECT_EQ(endsAt(kMonday + kHour, kPreview + kHour), kPreview + kWeek)
        << "the server had not been open long enough";
    EXPECT_EQ(endsAt(kMonday + kHour, kMonday + kWeek), kPreview + kWeek);

    // The event book announces the first war in the week before its preview.
    GamePlayer::instance().setOpenServerTime(kMonday + 3 * kDaySeconds);
    // The second time is weeks after the first war. The result must stay the same, because it
    // describes the first war and not the next one.
    for (const int64_t now : {kMonday + 3 * kDaySeconds, kMonday + 5 * kWeek}) {
        setTime(now);
        EXPECT_EQ(EntrantManager::getEventBookPreviewTime(GameMapType::kLegionMap),
                  std::pair(int64_t{kPreview}, kPreview + kWeek));
    }
}

TEST_F(LegionWarTest, CurrentOrNextRescueWarOfWeekIsSelected) {
    // The week has two rescue wars, with play types 3 and 4. Tuesday 20:00 still belongs to 3 and
    // Thursday 0:00 already to 4. On the next Monday, the choice returns to 3.
    const std::pair<int64_t, int> cases[] = {{kMonday, 3},
                                             {kMonday + kDaySeconds + 20 * kHour, 3},
                                             {kMonday + 3 * kDaySeconds, 4},
                                             {kMonday + 6 * kDaySeconds + 20 * kHour, 4},
                                             {kMonday + kWeek, 3}};
    for (const auto& [time, playType] : cases) {
        setTime(time);
        EXPECT_EQ(EntrantManager::selectPlayType(GameMapType::kRescueMap), playType) << time - kMonday;
    }
    setTime(kMonday + 6 * kDaySeconds);
    EXPECT_EQ(EntrantManager::getFightTime(GameMapType::kRescueMap), kMonday + 6 * kDaySeconds + 20 * kHour);

    // One minute after the fighting, getFightTime() with kFinish returns the end of the next war. Without kFinish, it
    // still returns the beginning of this week's fighting.
    const auto fightEnd = [] { return EntrantManager::getFightTime(GameMapType::kLegionMap, EntrantState::kFinish); };
    setTime(kEnd + 59);
    EXPECT_EQ(fightEnd(), kEnd);
    setTime(kEnd + 60);
    EXPECT_EQ(fightEnd(), kEnd + kWeek);
    EXPECT_EQ(EntrantManager::getFightTime(GameMapType::kLegionMap), kFight);
}

// ---------------------------------------------------------------- messages of the server

TEST_F(LegionWarTest, LegionIsSignedUpAfterEnoughResponses) {
    reply<msg::msgs13517>("fight_flag: 2");
    EXPECT_FALSE(war().isSignedUp());
    reply<msg::msgs13517>("fight_flag: 1");
    EXPECT_TRUE(war().isSignedUp()) << "without the number of responses";
    // Once the number of responses is known, it decides instead of the flag. 4 is less than the 5
    // that are needed, so the earlier sign-up no longer counts.
    reply<msg::msgs13518>("times: 4 signupflag: 1");
    EXPECT_FALSE(war().isSignedUp());
    EXPECT_TRUE(war().getIsResponse());
    // signupflag is left out and so is 0. The player's own response follows the latest reply and
    // isn't remembered from the one before.
    reply<msg::msgs13518>("times: 5");
    EXPECT_TRUE(war().isSignedUp() && !war().getIsResponse());

    forgetSent();
    // An error reply carries no number of responses. The 5 must not be overwritten with 0.
    reply<msg::msgs13518>("err_code: 13529");
    EXPECT_EQ(tips(), std::vector<std::string>{"现在不是报名时间"});
    EXPECT_SENT("msgc13517", "");
    EXPECT_EQ(war().getCurResponse(), 5);
}

TEST_F(LegionWarTest, ResultIsClearedBeforeNextWar) {
    setTime(kEnd + 5);
    reply<msg::msgs13517>("fight_flag: 1");
    // A missing rank is 0 and means unranked. Group 9 is therefore in the group list but not in
    // the ranking, and role 5 is dropped from the role ranking. Both are sorted by rank, not by
    // the order in the message. Role 7 is the player.
    reply<msg::msgs13519>(
        "can_fight: 4 group_list { group_id: 8 rank: 2 } group_list { group_id: 3 rank: 1 } group_list { group_id: 9 } "
        "role_rank_info { role_list { id: 9 rank: 2 } role_list { id: 5 } role_list { id: 7 rank: 1 value: 40 } }");
    EXPECT_EQ(war().getGroupList().size(), 3u);
    EXPECT_EQ(war().getGroupRank()[0].id, 3);
    EXPECT_EQ(war().getGroupRank().size(), 2u);
    EXPECT_EQ(war().getRoleRank().size(), 2u);
    ASSERT_NE(war().getMyRank(), nullptr);
    EXPECT_EQ(war().getMyRank()->value, 40);

    // The result belongs to one week and has to vanish through the clock alone. Otherwise the old
    // result would appear during the new fighting.
    setTime(kFight + kWeek + 5);  // no message has arrived since
    EXPECT_FALSE(war().getFightFlag() || war().isOut());
    EXPECT_TRUE(war().getGroupList().empty() && war().getRoleRank().empty());
    EXPECT_EQ(war().getMyRank(), nullptr);
}

TEST_F(LegionWarTest, LeavingLegionClosesPanelAndClearsSignUp) {
    reply<msg::msgs13518>("times: 5 signupflag: 1");
    scene().openDialog<LegionWarPanel>();
    wait(1);
    // Group 0 means that the player has no legion. The five responses are dropped, so that they
    // don't count for legion 4, which the player joins next.
    push<msg::msgs12109>("group_id: 0");
    wait(1);
    EXPECT_EQ(scene().getDialog("LegionWarPanel"), nullptr);
    push<msg::msgs12109>("group_id: 4");
    EXPECT_FALSE(war().isSignedUp() || war().getIsResponse()) << "these were the responses of the old legion";
}

// ---------------------------------------------------------------- the panel

TEST_F(LegionWarTest, PanelStageDependsOnPhaseAndResult) {
    const std::string in = "fight_flag: 1", groups = "group_list { group_id: 3 }";
    // Each row has a time, the sign-up reply, the result reply and the expected stage. From
    // kPrepare on, a legion that isn't signed up gets the same stage in each phase. For the others
    // can_fight matters too: 4 shows the result even while the fighting phase still runs.
    const std::tuple<int64_t, std::string, std::string, std::string> cases[] = {
        {kMonday, "", "", "LegionWarBeforeNode"},
        {kPreview, "fight_flag: 2", "", "LegionWarPreviewNode"},
        {kSignUp, in, "", "LegionWarResponseNode"},
        {kPrepare, "", "", "LegionWarNotSignUpNode"},
        {kPrepare, in, "can_fight: 1", "LegionWarGroupNode"},
        {kPrepare, in, "can_fight: 2 " + groups, "LegionWarPrepareNode"},
        {kFight, "", "", "LegionWarNotSignUpNode"},
        {kFight, in, "can_fight: 1", "LegionWarGroupNode"},
        {kFight, in, "can_fight: 3 " + groups, "LegionWarFightNode"},
        {kFight, in, "can_fight: 4 " + groups, "LegionWarResultNode"},
        {kEnd, "", "", "LegionWarNotSignUpNode"},
        {kEnd, in, "can_fight: 4 " + groups, "LegionWarResultNode"},
    };
    // One panel stays open for all rows, so the change between stages is tested as well. Both
    // replies are sent for each row, even without fields, to replace the values of the row before.
    auto& panel = scene().openDialog<LegionWarPanel>();
    for (const auto& [time, info, result, stage] : cases) {
        setTime(time + 5);
        reply<msg::msgs13517>(info);
        reply<msg::msgs13519>(result);
        EXPECT_EQ(stageOf(panel), stage) << time - kMonday << " " << info << " " << result;
    }
    reply<msg::msgs13519>("can_fight: 4 " + groups +
                          " role_rank_info { role_list { name: '冯仲宁' group_name: '虎贲' rank: 1 } }");
    EXPECT_EQ(textOf(panel, "stage.LegionWarResultNode.place1.plate.name"), "冯仲宁-虎贲");
}

TEST_F(LegionWarTest, PanelShowsFightTimeBetweenTwoWars) {
    setTime(kMonday + 5);
    auto& panel = scene().openDialog<LegionWarPanel>();
    EXPECT_EQ(textOf(panel, "stage.LegionWarBeforeNode.status"), "每周四19:00开战");
}

TEST_F(LegionWarTest, ResponseButtonSendsOnlyOnce) {
    auto& panel = scene().openDialog<LegionWarPanel>();
    wait(1);
    reply<msg::msgs13518>("times: 3");
    const std::string button = "stage.LegionWarResponseNode.respond";
    EXPECT_EQ(panel.need<Button>(button).getString(), "响应（3/5）");
    // Drops the requests sent so far, so that the next check is about the tap.
    forgetSent();
    tap(panel, button);
    EXPECT_SENT("msgc13518", "");
    reply<msg::msgs13518>("times: 4 signupflag: 1");
    EXPECT_EQ(panel.need<Button>(button).getString(), "已响应（4/5）");
    // At 4 of 5 the button is still shown, but the player has already responded, so another tap
    // must not send a second request.
    tap(panel, button);
    EXPECT_NOTHING_SENT();
    reply<msg::msgs13518>("times: 5 signupflag: 1");
    EXPECT_FALSE(isShown(panel, button));
    EXPECT_EQ(textOf(panel, "stage.LegionWarResponseNode.status"), "报名成功");
}

TEST_F(LegionWarTest, RefusedEntryShowsReasonAndRequestsState) {
    setTime(kFight + 5);
    reply<msg::msgs13517>("fight_flag: 1");
    auto& panel = scene().openDialog<LegionWarPanel>();
    wait(1);
    // Error 13079 leads to two different texts. Before any result has arrived, the tip speaks of
    // the legion. With can_fight 3, it says that the player is eliminated.
    const auto enter = [&] {
        forgetSent();
        tap(panel, "stage.LegionWarFightNode.enter");
        EXPECT_SENT("msgc13000", "");
        reply<msg::msgs13000>("err_code: 13079");
        EXPECT_SENT("msgc13517", "") << "requests the current state";
        const std::vector<std::string> told = tips();
        wait(3);
        return told;
    };
    EXPECT_EQ(enter(), std::vector<std::string>{"您的军团现在不能进入战场"});
    reply<msg::msgs13519>("can_fight: 3");
    EXPECT_EQ(enter(), std::vector<std::string>{"您已被淘汰"});
}

// ---------------------------------------------------------------- the button on the home screen

TEST_F(LegionWarTest, HomeButtonShowsCurrentPhase) {
    switchScene<MenuScene>();
    wait(0.2f);
    // The home scene needs this message, so the button is looked up after it.
    push<msg::msgs11900>();
    wait(1);
    Node& strip = scene().need("sceneUI.huodong.juntuanzhan");
    wait(1);
    EXPECT_EQ(textOf(strip, "text"), "军团战报名");
    EXPECT_TRUE(isShown(strip, "time"));
    setTime(kFight);
    wait(2);
    EXPECT_EQ(textOf(strip, "text"), "军团战战斗");
    EXPECT_TRUE(isShown(strip, "fire"));
    // The clock is still in the fighting phase, but the server's result takes precedence and
    // removes the fire and the remaining time.
    reply<msg::msgs13519>("can_fight: 4");
    wait(1);
    EXPECT_FALSE(isShown(strip, "fire") || isShown(strip, "time")) << "the war is over";
    setTime(kGone);
    wait(2);
    // Name and time are joined to check both at once. Between two wars, the button shows the
    // weekday and hour of the next fight instead of a countdown.
    EXPECT_EQ(textOf(strip, "text") + textOf(strip, "time"), "军团战周四19:00") << "the next war";
    tap(strip, "");
    EXPECT_NE(scene().getDialog("LegionWarPanel"), nullptr);
}

TEST_F(LegionWarTest, RedDotStaysAtHomeButtonThatShrinks) {
    auto& strip = scene().add(Layout::load("MenuScene/NodeUI/WarStrip"));
    refreshRedDot(strip, true);
    // The dot already exists when the size changes, so it has to move along. At a fixed position
    // it could end up outside the strip.
    strip.setContentSize({46, 46});
    EXPECT_LT(strip.need("hongdian").worldBox().x, strip.worldBox().getMaxX());
}

TEST_F(LegionWarTest, AutoCloseButtonIsHiddenBetweenTwoWars) {
    OpenLevelConfig row;
    row.name = "huodong.juntuanzhan";
    row.reddot = 1;
    row.open_level = 41;
    auto& strip = scene().add(Layout::load("MenuScene/NodeUI/WarStrip"));
    auto button = create<EntrantBtn>(EntrantBtn::Args{.playType = 1, .autoClose = true});
    button->setConfig(row);
    strip.addChild(button);
    EXPECT_FALSE(strip.isVisible()) << "the player has level 40";
    // The war has begun its preparation, so the phase would allow the button. The required level
    // of 41 still hides it.
    setTime(kPrepare);
    wait(2);
    EXPECT_FALSE(strip.isVisible());
    // The button follows this change without another setConfig(), so it must read the row it was
    // given rather than a level stored earlier.
    row.open_level = 40;
    setTime(kFight);
    wait(2);
    EXPECT_TRUE(strip.isVisible());
    tap(strip);
    ASSERT_NE(scene().getDialog("LegionWarPanel"), nullptr);
    // The end of the war hides the button and also closes the open panel.
    setTime(kGone);
    wait(2);
    EXPECT_FALSE(strip.isVisible());
    EXPECT_EQ(scene().getDialog("LegionWarPanel"), nullptr);
}
