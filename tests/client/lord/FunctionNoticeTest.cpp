/*
 * Checks how game features become available: the conditions that open them, the announcement of
 * the next one, the reward for each and the guides that missions start. The tests shape the player
 * through pushed server messages or setters on GamePlayer, then read the result from
 * FunctionNoticeManager, from a dialog or from the messages sent. The player singleton is the
 * state that ties these together, so each test sets its level before it asks a question that
 * depends on it.
 */
#include "Unlocks/FunctionNoticeManager.h"

#include <nlohmann/json.hpp>

#include "Player/GamePlayer.h"
#include "Unlocks/FunctionMainPanel.h"
#include "Unlocks/FunctionNotOpenPanel.h"
#include "Unlocks/GuideManager.h"
#include "proto/Building.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

namespace {

FunctionNoticeManager& notices() { return FunctionNoticeManager::instance(); }
// The table must have a row with this condition, because the search result is dereferenced at
// once. The first match in table order is used.
const FunctionNoticeConfig& rowWith(FunctionNoticeConfig::Condition condition) {
    return *std::ranges::find(FunctionNoticeConfig::rows(), condition, &FunctionNoticeConfig::open_condition);
}

}  // namespace

TEST_F(GameTest, FeatureOpensWhenItsConditionIsMet) {
    using Condition = FunctionNoticeConfig::Condition;
    const auto reach = [this](Condition condition, int value) {
        const std::string number = std::to_string(value);
        GamePlayer& player = GamePlayer::instance();
        if (condition == Condition::kLordLevel) player.setLevel(value);
        if (condition == Condition::kMainHall)
            push<msg::msgs11500>("building_list { id: 1 type: 1 index: 1 level: " + number + " }");
        // The day of creation counts as day 1, so day 3 needs a role that was created 2 * 86400
        // seconds ago.
        if (condition == Condition::kRoleDay) player.setRoleCreateTime(player.getServerTime() - (value - 1) * 86400);
    };
    const std::pair<Condition, const char*> cases[] = {{Condition::kLordLevel, "10级开启"},
                                                       {Condition::kMainHall, "官府5级开启"},
                                                       {Condition::kRoleDay, "第3天或太守Ⅱ开启"}};
    push<msg::msgs10200>("id: 1 level: 1");
    for (const auto& [condition, tips] : cases) {
        SCOPED_TRACE(tips);
        const FunctionNoticeConfig& row = rowWith(condition);
        EXPECT_EQ(notices().getOpenTips(row.id), tips);
        // Tests both sides of the limit: at lord level 9 the feature is still closed, at 10 it is
        // open.
        reach(condition, row.open_level - 1);
        EXPECT_FALSE(notices().checkOpen(row.id));
        reach(condition, row.open_level);
        EXPECT_TRUE(notices().checkOpen(row.id));
    }
    // An unknown id gives 0 instead of failing.
    EXPECT_EQ(notices().getOpenLevel(999), 0);
}

TEST_F(GameTest, NextFeatureIsAnnouncedWithItsLevel) {
    push<msg::msgs10200>("id: 1 level: 19");
    const FunctionNoticeConfig* next = notices().getFunctionNoticeForHomeUI();
    ASSERT_NE(next, nullptr);
    EXPECT_EQ(next->id, static_cast<int>(FunctionOpenId::kMingWang));
    auto& panel = scene().openDialog<FunctionNotOpenPanel>({.id = next->id});
    EXPECT_EQ(textOf(panel, "name"), "名望");
    EXPECT_EQ(textOf(panel, "tips"), "20级开启");
    // At the highest level nothing is left to announce, so callers must expect a null pointer.
    GamePlayer::instance().setLevel(GamePlayer::kMaxLevel);
    EXPECT_EQ(notices().getFunctionNoticeForHomeUI(), nullptr);
}

TEST_F(GameTest, FeatureRewardIsTakenOnlyAfterServerConfirms) {
    notices().onGetRewardRequest(4);
    EXPECT_SENT("msgc10216", "id: 4");
    // The refusal carries the id too, so the handler must look at err_code before it stores the
    // reward.
    reply<msg::msgs10216>("err_code: 3 id: 4");
    EXPECT_TRUE(GamePlayer::instance().getSystemOpenReward().empty());
    reply<msg::msgs10216>("id: 4");
    EXPECT_EQ(GamePlayer::instance().getSystemOpenReward(), std::vector{4});
}

TEST_F(GameTest, FeatureListGivesRewardAndMovesFeatureDown) {
    std::string taken;
    // With these rewards marked as taken, feature 4 is the first in the list that still offers
    // one.
    for (const int id : {2, 3, 12, 16, 17, 18}) taken += " system_open_reward: " + std::to_string(id);
    push<msg::msgs10200>("id: 1 level: 20" + taken);
    EXPECT_SENT("msgc12109", "");  // requests the player's legion
    auto& panel = scene().openDialog<FunctionMainPanel>({.tab = 2});
    wait(1);
    const std::string first = "notices.list.updateItem1.";
    EXPECT_EQ(textOf(panel, first + "name"), "名望");
    tap(panel, first + "claim");
    EXPECT_SENT("msgc10216", "id: 4");
    reply<msg::msgs10216>("id: 4");
    // The feature that opens next has moved up.
    EXPECT_NE(textOf(panel, first + "name"), "名望");
    EXPECT_FALSE(isShown(panel, first + "claim") || isShown(panel, first + "go"));
}

// A tap on a mission's button closes the dialog, so the player must see something else instead.
TEST_F(GameTest, MissionGuideOpensMatchOrShowsTip) {
    push<msg::msgs10200>("id: 1 level: 30");
    for (const char* guide : {R"({"id": 2})", R"({"id": 8, "toScene": "WorldScene"})"}) {
        SCOPED_TRACE(guide);
        GuideManager::instance().triggerAncGuider(nlohmann::json::parse(guide));
        EXPECT_NE(scene().getDialog("MatchPanel"), nullptr);
        // The second guide must open the panel by itself, so the one from the first guide has to
        // go.
        scene().closeAllDialog();
        wait(1);
    }
    for (const char* guide : {R"({"id": 5})", "{}"}) {
        SCOPED_TRACE(guide);
        GuideManager::instance().triggerAncGuider(nlohmann::json::parse(guide));
        EXPECT_EQ(tips(), std::vector<std::string>{"功能尚未开放"});
        // Lets the tip disappear, since the next round expects exactly one.
        wait(3);
    }
}
