/*
 * Checks the player's state on the client: values pushed by the server, the clock derived from
 * server time, day changes and server merges, price confirmations and looks that expire. Most
 * tests push or answer a protobuf message, let simulated time pass and compare what a Diary has
 * recorded with the expected lines. A Diary records observer calls and global events in one list,
 * so the order between the two is tested as well. Tests that depend on timers call enterGame()
 * first, which itself uses up 1.5 seconds; the limits in their waits include that.
 */
#include "Player/GamePlayer.h"

#include <tuple>

#include "Match/MatchBattleEndPanel.h"
#include "Player/DayEvents.h"
#include "Questions/CostConfirmPanel.h"
#include "Questions/TerrCommonConfirmPanel.h"
#include "Rewards/RewardPanel.h"
#include "Setting.h"
#include "platform/Clock.h"
#include "proto/Achievement.pb.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "shared/lord/PlayerAttr.h"
#include "support/GameTest.h"
#include "support/OwnFiles.h"

namespace {

constexpr int64_t kMidnight = 1'699'977'600;  // 00:00 of a server day, 16:00 UTC

// Records the calls of observers and the events.
struct Diary final : PlayerObserver, Listener {
    // Holds the calls in the order of arrival. The prefix "bus" marks the attribute event, while a
    // line such as "4: 3 > 4" is the observer call for the same change.
    std::vector<std::string> lines;

    Diary() {
        GamePlayer::instance().addObserver(*this);
        listen(player_attr_changed, [this](const PlayerAttrChange& change) {
            lines.push_back("bus " + std::to_string(static_cast<int>(change.attrId)));
        });
        listen(day_passed_withoutnet, [this] { lines.push_back("day_passed_withoutnet"); });
        listen(day_passed, [this] { lines.push_back("day_passed"); });
        listen(day_passed_delay_31s, [this] { lines.push_back("31s"); });
        listen(day_passed_delay_31s_next, [this] { lines.push_back("next"); });
        listen(merge_server, [this] { lines.push_back("merge"); });
    }
    // GamePlayer is a singleton that outlives the diary. Without this line it would go on
    // notifying a destroyed object.
    ~Diary() { GamePlayer::instance().removeObserver(*this); }

    void onPlayerAttrChanged(PlayerAttr attrId, int64_t old, int64_t value) override {
        lines.push_back(std::to_string(static_cast<int>(attrId)) + ": " + std::to_string(old) + " > " +
                        std::to_string(value));
    }
    void onPlayerLevelChanged(int level) override { lines.push_back("level " + std::to_string(level)); }
    void onCodeSubmit() override { lines.push_back("code"); }
    void onGetMingWangUp() override { lines.push_back("prestige"); }
    void onGetVipReward(int giftId) override { lines.push_back("gift " + std::to_string(giftId)); }
    void onDayPassed() override { lines.push_back("day"); }
    void onMergeServer() override { lines.push_back("merged"); }
    void onRefreshGamePlayerEffect() override { lines.push_back("wardrobe"); }
    void onCheckSkinLeftTime() override { lines.push_back("skins"); }
    void onModifyGamePlayerSkin(PlayerEffectType type, int id) override {
        lines.push_back("wears " + std::to_string(static_cast<int>(type)) + "/" + std::to_string(id));
    }

    // Empties the list as it returns it, so each expectation covers only what happened since the
    // previous one.
    std::vector<std::string> take() { return std::exchange(lines, {}); }
};
using Lines = std::vector<std::string>;

class GamePlayerTest : public GameTest {
protected:
    GamePlayer& player() { return GamePlayer::instance(); }
    // The message carries the current time in milliseconds but the merge time in seconds, so only
    // the first is multiplied.
    void setServerTime(int64_t seconds, int64_t mergeTime = 0) {
        push<msg::msgs10202>("cur_time: " + std::to_string(seconds * 1000) +
                             " merge_server_time: " + std::to_string(mergeTime));
    }
    // Reports the initial data as loaded, then waits for the home screen. Time moves on by 0.1 +
    // 1.4 seconds, so a server time set before this call is 1.5 seconds older afterwards.
    void enterGame() {
        player().onGameDataLoadFinishNotify();
        goHome();
    }
    // Waits until the home screen is complete. This needs the missions from the server.
    void goHome() {
        wait(0.1f);
        push<msg::msgs11900>();
        wait(1.4f);
    }
};

}  // namespace

// ---------------------------------------------------------------- values

TEST_F(GamePlayerTest, PushedValuesNotifyOnlyWhenChanged) {
    push<msg::msgs10200>("id: 7 level: 3 gold: 100 bt_gift_list: 5");
    Diary diary;
    // Types and values are paired by index. Type 9 already has the value 100, so it is silent, and
    // 777 has no partner in the shorter value list, so it is skipped.
    push<msg::msgs10201>("type: [9, 10, 4, 777] value: [100, 6, 4]");
    // For each change the observers are called before the event goes out. A level that arrives
    // this way is reported as an attribute only; there is no "level 4" line.
    EXPECT_EQ(diary.take(), (Lines{"10: 0 > 6", "bus 10", "4: 3 > 4", "bus 4"}));
    push<msg::msgs10201>("type: [777, 3, 42] value: [1, 9, 9]");  // an unknown value, a name and a list
    // Only the unknown type is stored, starting from 0. A number can't replace the name (3) or the
    // gift list (42), which still holds 5 afterwards.
    EXPECT_EQ(diary.take(), (Lines{"777: 0 > 1", "bus 777"}));
    EXPECT_EQ(player().getVipRewardState(), std::vector<int>{5});

    // setLevel() notifies the observers even if the level is the same, but sends no event. setPowBuyTime() does
    // neither.
    player().setLevel(4);
    EXPECT_EQ(diary.take(), (Lines{"4: 4 > 4", "level 4"}));
    player().setPowBuyTime(3);
    EXPECT_EQ(diary.take(), Lines{});

    // msgs10200 replaces all values. The observers aren't notified, and player_attr_changed isn't sent.
    push<msg::msgs10200>("id: 7");
    EXPECT_EQ(diary.take(), Lines{});
    // Gold was 100, diamonds 6 and the level 4. Fields that the message lacks must fall back to 0
    // and not keep their old value.
    EXPECT_EQ(player().getGold() + player().getDiamond() + player().getLevel(), 0);
}

TEST_F(GamePlayerTest, MapTypeTellsWhichWarPlayerIsIn) {
    // A map type counts only together with a map id: type 100 alone means no war, type 100 on map
    // 5 is the king's war. The legion war is recognised by its own map id.
    const std::tuple<const char*, bool, bool, bool> cases[] = {
        {"map_type: 100", false, false, false},
        {"map_id: 5 map_type: 3", true, false, false},
        {"map_id: 5 map_type: 100", false, true, false},
        {"group_war_map_id: 2", false, false, true},
    };
    for (const auto& [info, match, king, legion] : cases) {
        push<msg::msgs10200>(info);
        EXPECT_EQ(std::tuple(player().isInMatchMap(), player().isInKingMap(), player().isInLegionMap()),
                  std::tuple(match, king, legion))
            << info;
    }
}

TEST_F(GamePlayerTest, GiftCodeIgnoresRewardsWithoutCount) {
    Diary diary;
    player().onSubmitCodeRequest("");
    // An empty code is refused on the client, before a message is sent.
    EXPECT_EQ(tips(), std::vector<std::string>{"兑换码无效"});
    EXPECT_NOTHING_SENT();
    player().onSubmitCodeRequest("GIFT");
    EXPECT_SENT("msgc10212", "code: \"GIFT\"");
    // Both counts are 0, so there is nothing to show and the reward panel must stay closed.
    reply<msg::msgs10212>("item_id_list: [101, 102] item_num_list: [0, 0]");
    EXPECT_EQ(scene().getDialog<RewardPanel>(), nullptr);
    // The lists differ in length, with five items and six counts, and one item id is 0. The panel
    // must still open for the rest.
    reply<msg::msgs10212>("item_id_list: [101, 102, 107, 0, 110] item_num_list: [5, 6, 7, 8, 9, 10]");
    EXPECT_NE(scene().getDialog<RewardPanel>(), nullptr);
    // Each accepted code notifies the observers, even the one that gave no visible reward. The
    // error below notifies nobody.
    EXPECT_EQ(diary.take(), (Lines{"code", "code"}));
    reply<msg::msgs10212>("err_code: 77");
    EXPECT_EQ(diary.take(), Lines{});
}

TEST_F(GamePlayerTest, OnlyTwoVipGiftsAreStored) {
    Diary diary;
    for (const int id : {1, 2, 3}) {
        reply<msg::msgs10218>("id: " + std::to_string(id));
        // The gift is the last thing reported for a reply. This holds for the third gift too,
        // although it isn't stored.
        EXPECT_EQ(diary.take().back(), "gift " + std::to_string(id));
    }
    EXPECT_EQ(player().getVipRewardState(), (std::vector<int>{1, 2}));
}

TEST_F(GamePlayerTest, NewNameAndFameLevelNotifyObservers) {
    player().onModifyPlayerNameRequest("b");
    EXPECT_SENT("msgc10210", "name: \"b\"");
    Diary diary;
    // The refusal repeats the wanted name, so the name may be taken over only after err_code has
    // been checked.
    reply<msg::msgs10210>("err_code: 10013 name: 'b'");
    EXPECT_EQ(player().getRoleName(), "");
    // The second reply brings the name the player already has and must not notify again.
    for (int i = 0; i < 2; ++i) reply<msg::msgs10210>("name: 'b'");
    EXPECT_EQ(player().getRoleName(), "b");
    reply<msg::msgs10215>("level: 3");
    EXPECT_EQ(player().getMingWangLv(), 3);
    // The name is text, so its observer call carries 0 for the old and the new value and no event
    // follows. The fame level is stored before observers hear of the rise.
    EXPECT_EQ(diary.take(), (Lines{"3: 0 > 0", "31: 0 > 3", "bus 31", "prestige"}));
}

// ---------------------------------------------------------------- the end of a ranked match

TEST_F(GamePlayerTest, MatchResultIsShownOnce) {
    push<msg::msgs11207>("map_result { map_id: 3 }");  // during the initial data: it is shown later
    EXPECT_EQ(scene().getDialog<MatchBattleEndPanel>(), nullptr);
    enterGame();
    EXPECT_EQ(scene().getName(), "MenuScene");
    ASSERT_NE(scene().getDialog<MatchBattleEndPanel>(), nullptr);
    scene().closeAllDialog();
    wait(0.5f);

    push<msg::msgs11207>("map_result { map_id: 3 }");  // a second record of the same match only opens the home screen
    goHome();
    EXPECT_EQ(scene().getDialog<MatchBattleEndPanel>(), nullptr);
    // A different map id counts as a new match. The game is already on the home screen, so the
    // result appears without the long wait.
    push<msg::msgs11207>("map_result { map_id: 4 }");
    wait(0.1f);
    EXPECT_NE(scene().getDialog<MatchBattleEndPanel>(), nullptr);
    scene().closeAllDialog();
    wait(0.5f);
    // Match 4 has taken the place of match 3 as the one already shown, so its second record is
    // silent as well.
    push<msg::msgs11207>("map_result { map_id: 4 }");
    goHome();
    EXPECT_EQ(scene().getDialog<MatchBattleEndPanel>(), nullptr);
}

// ---------------------------------------------------------------- the server's clock

TEST_F(GamePlayerTest, ClientClockFollowsServerTime) {
    // Until the server has sent its time, the device's clock is used.
    EXPECT_EQ(player().getMilliServerTime(), Clock::now());
    setServerTime(kMidnight);
    wait(2);
    // The clock runs on between two messages. The tolerance of 20 milliseconds leaves room for the
    // length of a frame.
    EXPECT_NEAR(static_cast<double>(player().getMilliServerTime()), kMidnight * 1000. + 2000, 20);
    enterGame();
    link().sent.clear();
    // The first 57 seconds come on top of the 1.5 in enterGame(), so the request for the server's
    // time falls between 58.5 and 60.5 seconds after the data was loaded.
    wait(57);
    EXPECT_NOTHING_SENT();
    wait(2);
    EXPECT_SENT("msgc10202", "");
    // The check above has consumed the one request, so this proves that it wasn't sent twice.
    EXPECT_NOTHING_SENT();
    setServerTime(kMidnight - 100);  // the server can set the clock back
    frame();
    EXPECT_EQ(player().getServerTime(), kMidnight - 100);
}

TEST_F(GamePlayerTest, ConnectionIsClosedWhenServerStopsAnswering) {
    enterGame();
    setServerTime(kMidnight);
    wait(119);
    EXPECT_TRUE(link().isConnected());
    // This answer starts the waiting period again. Without it, the next 119 seconds would add up
    // to 238 and the connection would be closed.
    setServerTime(kMidnight + 119);  // late, but the server still answers
    wait(119);
    EXPECT_TRUE(link().isConnected());
    // Now 121 seconds have passed since the last answer; 119 were still accepted.
    wait(2);
    EXPECT_FALSE(link().isConnected());
}

TEST_F(GamePlayerTest, NewDayIsReportedOnce) {
    // After enterGame() the clock stands 8.5 seconds before midnight. The wait of 7 seconds ends
    // 1.5 seconds before it, the wait of 3 ends 1.5 seconds after it.
    setServerTime(kMidnight - 10);
    enterGame();
    Diary diary;
    // The order matters: the observers hear of the new day before the two events are sent.
    const Lines newDay{"day", "day_passed", "day_passed_withoutnet"};
    wait(7);
    EXPECT_EQ(diary.take(), Lines{});
    wait(3);
    EXPECT_EQ(diary.take(), newDay);
    setServerTime(kMidnight - 5);  // the day doesn't begin again after the clock was set back
    wait(10);
    EXPECT_EQ(diary.take(), Lines{});
    // The delayed events count from the first midnight in elapsed time. About 1.5 + 10 + 25 = 36.5
    // seconds have passed since then, although the clock that was set back shows only 30 seconds
    // after midnight.
    wait(25);
    EXPECT_EQ(diary.take(), (Lines{"31s", "next"}));

    // If the device slept for several days, one new day is reported.
    Clock::advance(3 * kDaySeconds);
    wait(1.1f);
    EXPECT_EQ(diary.take(), newDay);
}

TEST_F(GamePlayerTest, ServerDaysCountFromDayOfOpening) {
    // Each case gives the opening time, the current time and the expected day. The opening day is
    // day 1 and calendar days count, not full 24 hours: in the last case only two seconds lie
    // between the times, but midnight is among them.
    const std::tuple<int64_t, int64_t, int> cases[] = {
        {kMidnight + 10, kMidnight + 20, 1},
        {kMidnight + 10, kMidnight + kDaySeconds, 1},  // midnight itself belongs to the old day
        {kMidnight + 10, kMidnight + kDaySeconds + 1, 2},
        {kMidnight - 1, kMidnight + 1, 2},
    };
    for (const auto& [event, now, days] : cases) {
        setServerTime(now);
        player().setOpenServerTime(event);
        EXPECT_EQ(player().getOpenServerDays(), days) << event << " " << now;
    }
}

TEST_F(GamePlayerTest, ServerMergeIsReportedOnceWhenItsTimeHasPassed) {
    // Without a merge time the count of days is 0.
    EXPECT_EQ(player().getServMergeDays(), 0);
    setServerTime(kMidnight, kMidnight + 5);
    enterGame();
    Diary diary;
    EXPECT_FALSE(player().isMergeServerStart());
    wait(2);
    EXPECT_EQ(diary.take(), Lines{});
    // The merge is due 5 seconds after midnight. Up to the previous check 1.5 + 2 = 3.5 seconds
    // had passed, now it is 7.5.
    wait(4);
    EXPECT_EQ(diary.take(), (Lines{"merged", "merge"}));
    EXPECT_TRUE(player().isMergeServerStart());
    wait(4);
    EXPECT_EQ(diary.take(), Lines{});
}

// ---------------------------------------------------------------- costs

TEST_F(GamePlayerTest, BalanceIsCheckedAgainWhenPlayerConfirmsPrice) {
    int bought = 0;
    player().setDiamond(100);
    player().costDiamond({.cost = 80, .okHandler = [&] { ++bought; }});
    // The handler only counts and takes no diamonds, so the balance stays 100 and the second
    // purchase can open its dialog too.
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_EQ(bought, 1);
    player().costDiamond({.cost = 80, .okHandler = [&] { ++bought; }});
    // The balance falls below the price while the dialog is open. The button must compare again
    // and offer the way to the shop instead of calling the handler.
    player().setDiamond(79);
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_EQ(bought, 1);
    EXPECT_EQ(textOf(needDialog<TerrCommonConfirmPanel>(), "text"), "元宝不足，请前往商城。");
}

TEST_F(GamePlayerTest, ConfirmedPurchaseIsCancelledIfOfferIsGone) {
    int left = 1, bought = 0;
    player().setDiamond(100);
    // The check captures `left` by reference, so it sees a change made while the dialog is open.
    // It has to run again on confirmation: the balance of 100 would still be enough.
    player().costDiamond({.cost = 80, .okHandler = [&] { ++bought; }, .check = [&] { return left > 0; }});
    left = 0;
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_EQ(bought, 0);
}

TEST_F(GamePlayerTest, MissingGoldLeadsToExchangeIfItIsOpen) {
    player().setGold(50);
    // A balance equal to the price is enough; 51 is the first price that fails.
    EXPECT_TRUE(player().checkGold({.cost = 50}));
    EXPECT_FALSE(player().checkGold({.cost = 51}));
    EXPECT_EQ(tips(), std::vector<std::string>{"金币不足，15级开启封地钱庄"});
    wait(2);
    // With nowarming the tip drops the part about missing gold and keeps only the hint about the
    // level.
    EXPECT_FALSE(player().checkGold({.cost = 51, .nowarming = true}));
    EXPECT_EQ(tips(), std::vector<std::string>{"15级开启封地钱庄"});
    // From level 15 the bank is open, so the player is asked whether to go there instead of being
    // told the level.
    player().setLevel(15);
    scene().handleErrorCode(4);  // the server's error code for missing gold
    EXPECT_EQ(textOf(needDialog<TerrCommonConfirmPanel>(), "text"), "金币不足，是否前往钱庄强征?");
}

TEST_F(GamePlayerTest, FeatureIsLockedUntilLordHasItsLevel) {
    player().setLevel(19);
    // The result is true when the feature is locked. An id without a limit, such as 999, counts as
    // unlocked, and no tip appears in either case.
    EXPECT_FALSE(player().checkOpenlvLimit(1, true));
    EXPECT_FALSE(player().checkOpenlvLimit(999, true));
    EXPECT_EQ(tips().size(), 0u);
    EXPECT_TRUE(player().checkOpenlvLimit(2, true));
    EXPECT_EQ(tips(), std::vector<std::string>{"君主20级开放"});
    player().setLevel(20);
    // Reaching the level exactly is enough to unlock.
    EXPECT_FALSE(player().checkOpenlvLimit(2));
}

// ---------------------------------------------------------------- appearance

class SkinTest : public GamePlayerTest {
protected:
    // Replaces both tables with small ones, so the expected bonuses don't depend on game data.
    // Look 1 gives nothing and is what a player falls back to; look 2 gives 15 of attribute 3 for
    // the city and 15 of attribute 4 for the march. GoogleTest runs the constructor before
    // SetUp().
    SkinTest() {
        m_files.write("tables/CityAppearanceConfig.json", R"({"rows": [{"id": 1}, {"id": 2, "attribute": [3, 15]}]})");
        m_files.write("tables/MarchAppearanceConfig.json", R"({"rows": [{"id": 1}, {"id": 2, "attribute": [4, 15]}]})");
    }

private:
    OwnFiles m_files;
};

TEST_F(SkinTest, SkinsGiveTheirBonusUntilTheyExpire) {
    setServerTime(kMidnight);
    enterGame();
    const std::string end = std::to_string(player().getServerTime() + 3);
    Diary diary;
    reply<msg::msgs10213>("city_list { id: 2 end_time: " + end + " } mounts_list { id: 2 end_time: " + end + " }" +
                          "icon_list { id: 4 end_time: 1 }");
    // Three lists arrive in one message, but the observers are told once. Owning a look doesn't
    // mean wearing it, so no attribute changes yet.
    EXPECT_EQ(diary.take(), Lines{"wardrobe"});
    player().onRefreshGamePlayerEffectRequest(PlayerEffectType::cityicon, 2);
    link().sent.clear();
    reply<msg::msgs10214>("type: 4 id: 2 end_time: " + end);
    reply<msg::msgs10214>("type: 5 id: 2 end_time: " + end);
    reply<msg::msgs10214>("type: 6 id: 2");               // an unknown kind of look
    reply<msg::msgs10214>("err_code: 77 type: 4 id: 3");  // the server has refused the request
    // Type 4 changes attribute 32 and type 5 changes attribute 33, each followed by its own
    // notification. The unknown type and the refused request leave no line.
    EXPECT_EQ(diary.take(), (Lines{"32: 0 > 2", "wears 4/2", "33: 0 > 2", "wears 5/2"}));
    EXPECT_EQ(player().getPlayerSkinAttr(), (AttributeMap{{3, 15}, {4, 15}}));

    // The looks end 3 seconds after they were received: at 2.5 nothing may happen, at 4.5 both are
    // gone.
    wait(2.5f);
    EXPECT_EQ(diary.take(), Lines{});
    wait(2);
    // Both attributes return to look 1 first. The observers then get a single call for the whole
    // check, so they see the final state.
    EXPECT_EQ(diary.take(), (Lines{"32: 2 > 1", "33: 2 > 1", "skins"}));
    EXPECT_TRUE(player().getPlayerSkinAttr().empty());
    EXPECT_TRUE(player().getPlayerEffectListWithType(PlayerEffectType::cityicon).empty());
    // The icon remains in its list although its end_time of 1 is long past. Only the expired city
    // and march looks were taken off.
    EXPECT_EQ(player().getPlayerEffectListWithType(PlayerEffectType::icon).size(), 1u);
}

TEST_F(GamePlayerTest, PermanentSkinDoesNotExpire) {
    setServerTime(kMidnight);
    enterGame();
    // An end_time of -1 means no end. Compared with the clock like any other time, it would count
    // as expired at once.
    reply<msg::msgs10214>("type: 4 id: 2 end_time: -1");
    wait(5);
    EXPECT_EQ(player().getPlayerAttrWithType(PlayerAttr::cityicon), 2);
}
