/*
 * Checks what the drill ground makes of server messages about campaigns, beasts and bandit chiefs:
 * the number on its sign, the lists for each kind of war, the reward boxes and the panel that
 * shows them. Most checks go straight to the building object, which keeps the state between
 * pushes. Several tests push twice, because it matters what a second message replaces and what
 * survives it.
 */
#include <algorithm>
#include <nlohmann/json.hpp>

#include "Buildings/TerrBuildManager.h"
#include "Buildings/TerrBuildView.h"
#include "Dialog.h"
#include "DrillGround/TerrBuildingJiaoChang.h"
#include "Player/DayEvents.h"
#include "Util/FindIn.h"
#include "platform/ScrollView.h"
#include "proto/Building.pb.h"
#include "proto/DailyCopy.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

namespace {

class DrillGroundTest : public GameTest {
protected:
    static constexpr int kOutlaws = 1, kRat = 101, kBoar = 102, kSnake = 103;
    TerrBuildingJiaoChang& ground() {
        // A cast to a reference throws std::bad_cast if the building has another type, so a wrong
        // type can't go unnoticed.
        return dynamic_cast<TerrBuildingJiaoChang&>(
            *TerrBuildManager::instance().getBuildByType(TerrBuildType::kJiaoChang));
    }
    // Keeps the order of the list, so that a comparison also checks the sorting.
    std::vector<int> warsOf(WarfareType type) {
        std::vector<int> ids;
        for (const TeamWar& war : ground().getAllWarfareList(type)) ids.push_back(war.id);
        return ids;
    }
};

}  // namespace

TEST_F(DrillGroundTest, SignCountsCampaignsWithRemainingRewards) {
    EXPECT_EQ(ground().getHelpListCount(), 0);
    const auto view = ground().createView();
    EXPECT_SENT("msgc12500", "");
    push<msg::msgs12500>("copy_progress { copy_id: 4 reward_times: 3 } copy_progress { copy_id: 1 reward_times: 2 }");
    // Counts campaigns, not rewards: 3 + 2 reward times still give 2.
    EXPECT_EQ(ground().getHelpListCount(), 2);
    // Campaign 4 isn't fought in rooms, so its entry stays.
    push<msg::msgs12500>("copy_progress { copy_id: 11 captain_reward_times: 2 }");
    // Campaign 1 is missing from the second message and no longer counts. Campaign 11 has only
    // captain_reward_times, which don't count here but appear as the fight times for beasts.
    EXPECT_EQ(ground().getHelpListCount(), 1);
    EXPECT_EQ(ground().getAnimalWarFightTime(), 2);
    // Without reward_times the field reads as 0, so the last counted campaign drops out.
    push<msg::msgs12500>("copy_progress { copy_id: 4 }");
    EXPECT_EQ(ground().getHelpListCount(), 0);
    EventDispatcher::instance().dispatcher(day_passed);
    EXPECT_TRUE(findIn(link().sent, 12500, &FakeLink::Sent::command)) << "the new day brings new rewards";
}

TEST_F(DrillGroundTest, ListOpensAtGivenCampaignAndAtTopOfOtherTabs) {
    constexpr int kCentralPlains = 7;  // the last one of its tab
    push<msg::msgs10200>("id: 1 level: 60");
    push<msg::msgs12522>("shenshu_list { id: 101 } shenshu_list { id: 102 } shenshu_list { id: 103 }");
    auto& panel = *scene().openDialog("Warfare.WarfarePanel", {{"tabIndex", 1}, {"arg", {{"id", kCentralPlains}}}});
    const auto& list = panel.need<ScrollView>("list");
    EXPECT_EQ(list.getInnerPosition().y, 0) << "at its end";
    wait(1);
    // The given campaign has also opened its own dialog, which has to go before the tab can be
    // tapped.
    needDialog("SingleStagePanel").close();
    wait(1);
    tap(panel, "teb4");
    // The inner container is placed by its lower edge. With a view 400 high and an inner height of
    // 1000, the top of the list is at 400 - 1000 = -600, and its end is at 0.
    EXPECT_EQ(list.getInnerPosition().y, list.getContentSize().height - list.getInnerSize().height);
}

TEST_F(DrillGroundTest, BoxesOpenWithPointsAndCanBeTakenOnce) {
    push<msg::msgs12500>("copy_progress { copy_id: 1 scoring: 30 reward_record: 1 }");
    // Fetches the campaign anew at each call, so a changed state is seen. The box must exist,
    // because the result of the search is dereferenced unchecked.
    const auto stateOf = [this](int box) {
        const auto war = ground().getWarfare(kOutlaws);
        return std::ranges::find(war->boxes, box, &RewardBox::id)->state;
    };
    // Box 1 is in reward_record, so it counts as taken. The 30 points are enough for box 13, but
    // not for box 4.
    EXPECT_EQ(stateOf(1), RewardBox::State::kClose);
    EXPECT_EQ(stateOf(13), RewardBox::State::kOpen);
    EXPECT_EQ(stateOf(4), RewardBox::State::kLock);
    ground().onPickupWarBoxRewardRequest(13);
    EXPECT_SENT("msgc12517", "reward_id: 13");
    reply<msg::msgs12517>("reward_id: 13");
    EXPECT_EQ(stateOf(13), RewardBox::State::kClose);
}

TEST_F(DrillGroundTest, ListShowsCurrentBeastsAndBanditChiefs) {
    push<msg::msgs12522>(
        "shenshu_list { id: 101 } shenshu_list { id: 103 is_challenge: true } shenshu_list { id: 999 }");
    // The unknown id 999 is skipped, and the order differs from that of the message.
    EXPECT_EQ(warsOf(WarfareType::kAnimal), (std::vector{kSnake, kRat}));
    push<msg::msgs12522>("shenshu_list { id: 102 }");
    EXPECT_EQ(warsOf(WarfareType::kAnimal), std::vector{kBoar});
    // The snake has left the list, but can still be looked up and keeps its record of having been
    // fought.
    EXPECT_TRUE(ground().getWarfare(kSnake)->isFought);
    EXPECT_FALSE(ground().getWarfare(999));
    push<msg::msgs11515>("boss_list { pos_id: 3 id: 1 }");
    // The id of such a war is pos_id, 3 here, while the chief's name comes from the message's id,
    // 1. Position 5 has no chief and falls back to a plain name.
    EXPECT_EQ(warsOf(WarfareType::kBoss), std::vector{3});
    EXPECT_EQ(ground().getBossWar(3).name, "叛军张曼成");
    EXPECT_EQ(ground().getBossWar(5).name, "boss");
}
