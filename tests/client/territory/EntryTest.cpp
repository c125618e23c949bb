/*
 * Checks from which player level the territory buildings of features can be used, which tip a
 * refused request leaves, and what sign or name such a building shows. The tests feed server
 * messages in with push() and mostly ask the buildings of TerrBuildManager directly. The level
 * comes first, because a building below its threshold has level 0 and refuses requests.
 */
#include "Activity/NewActivityManager.h"
#include "Buildings/TerrBuildManager.h"
#include "Buildings/TerrRollView.h"
#include "Buildings/TerrSign.h"
#include "DrillGround/WarfareManager.h"
#include "Player/GamePlayer.h"
#include "UI/ViewUtil.h"
#include "Util/TimeText.h"
#include "proto/Activity.pb.h"
#include "proto/Competitive.pb.h"
#include "proto/DailyCopy.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

namespace {

constexpr Event<> yard_changed{"yard_changed"};

class EntryTest : public GameTest {
protected:
    static constexpr int kRecycling = 12, kArena = 13, kRelics = 17, kWarTower = 18, kRiverTower = 19;
    TerrBuild& build(int id) { return *TerrBuildManager::instance().getBuildBy(id); }
    // Updates every building itself, so the checks that follow don't depend on when the game would
    // do it.
    void setLevel(int level) {
        push<msg::msgs10200>("id: 1 level: " + std::to_string(level));
        for (const auto& build : TerrBuildManager::instance().getAllBuildings()) build->updateState();
    }
};

}  // namespace

TEST_F(EntryTest, FeatureBuildingsOpenAtTheirLevel) {
    const struct {
        int id, level;
        std::string tip;
    } cases[] = {{kRecycling, 10, "君主等级达10级开放"},
                 {kArena, 13, "君主13级开放"},
                 {kRiverTower, 22, "君主等级达22级开放"},
                 {kRelics, 38, "君主等级达38级开放"},
                 {kWarTower, 50, "君主等级达50级开放"}};
    for (const auto& [id, level, tip] : cases) {
        // One level below the threshold, the request gives null and leaves one tip. For the arena,
        // that is level 12, and at 13 the building has level 1.
        setLevel(level - 1);
        EXPECT_EQ(build(id).request(), nullptr);
        EXPECT_EQ(tips(), std::vector{tip});
        EXPECT_EQ(build(id).getLevel(), 0);
        setLevel(level);
        EXPECT_EQ(build(id).getLevel(), 1);
        // The next case expects a list with exactly one tip, so this one must be gone by then.
        wait(3);
    }
    EXPECT_NE(build(kRecycling).request(), nullptr);
}

TEST_F(EntryTest, MissionOpensArenaOnlyFromRequiredLevel) {
    setLevel(12);
    ViewUtil::jumpToPanel("Arena.ArenaPanel", nullptr);
    EXPECT_EQ(tips(), std::vector<std::string>{"君主13级开放"});
    EXPECT_EQ(scene().getDialog("ArenaPanel"), nullptr);
    setLevel(13);
    ViewUtil::jumpToPanel("Arena.ArenaPanel", nullptr);
    EXPECT_NE(scene().getDialog("ArenaPanel"), nullptr);
}

TEST_F(EntryTest, TowersCannotBeOpenedWhilePlayerIsInDrillGroundRoom) {
    setLevel(60);
    push<msg::msgs12505>("team_info { team_id: 7 copy_id: 1 }");
    EXPECT_EQ(build(kRiverTower).request(), nullptr);
    EXPECT_EQ(tips(), std::vector<std::string>{"已有组队副本队伍"});
    wait(3);
    // This message ends the team's room. The tower may still refuse for another reason, so only
    // this tip is ruled out.
    push<msg::msgs12511>("");
    build(kRiverTower).request();
    EXPECT_NE(tips(), std::vector<std::string>{"已有组队副本队伍"});
}

// A feature can show a sign (TerrSign) at its building. The sign is hidden while the building is locked.
TEST_F(EntryTest, BuildingSignIsUpdatedByEventsOfItsFeature) {
    static int calls = 0;
    const TerrSign sign("HuiShou",
                        {.text = "Warfare_challenge", .count = [] { return calls; }, .events = {yard_changed}});
    Application::instance().restart();
    frame();
    struct Ear final : TerrUpgradeObserver {
        void onInfoChanged(const TerrUpgradeModel&) override { ++told; }
        int told = 0;
    } ear;
    EXPECT_THROW(TerrSign("HuiShou", {}), std::logic_error);
    calls = 2;
    EXPECT_EQ(build(kRecycling).getHelpListCount(), 0);
    setLevel(10);
    EXPECT_EQ(build(kRecycling).getHelpListCount(), 2);
    EXPECT_EQ(build(kRecycling).getHelpListText(), "挑战");
    build(kRecycling).addObserver(ear);
    // One event must reach the observer exactly once, although the count is still 2.
    EventDispatcher::instance().dispatcher(yard_changed);
    EXPECT_EQ(ear.told, 1);
    build(kRecycling).removeObserver(ear);
    // The counter is static, so a repeated run in the same process would otherwise start with 2.
    calls = 0;
}

TEST_F(EntryTest, ClosedMerchantShowsTimeOfNextVisit) {
    constexpr int kMerchant = 16;
    setLevel(60);
    const int64_t now = GamePlayer::instance().getServerTime();
    const auto list = [this](int64_t start) {
        push<msg::msgs12009>("activity_time_list { activity_id: 103 start_time: " + std::to_string(start) +
                             " end_time: " + std::to_string(start + 3600) + " }");
    };
    // A visit that starts in 600 seconds is refused with its hour and minute in the tip. One that
    // started 5 seconds ago and lasts 3600 is open, so the sign appears.
    list(now + 600);
    EXPECT_EQ(build(kMerchant).request(), nullptr);
    EXPECT_EQ(tips(), std::vector{"今日" + formatDate("H:M", now + 600) + "开启，敬请期待"});
    EXPECT_EQ(build(kMerchant).getHelpListCount(), 0);
    list(now - 5);
    EXPECT_EQ(build(kMerchant).getHelpListCount(), 1);
    EXPECT_EQ(build(kMerchant).getHelpListText(), "开市");
}

TEST_F(EntryTest, ArenaShowsNameOfFirstPlace) {
    auto& banner = scene().add(create<TerrRollView>());
    EXPECT_FALSE(isShown(banner, "name"));
    push<msg::msgs12212>("challenge_member_list { name: '关云长' }");
    EXPECT_EQ(textOf(banner, "name"), "关云长");
}
