/*
 * Tests the territory on the client: how server messages become building levels, states,
 * production and queues, and how dialogs and signs present them. The first part checks the model
 * through the manager and through small subclasses that replace single virtual methods, and the
 * later parts tap dialogs and views in a scene. Most tests start with pushTerritory(), which sends
 * a hall of level 5, houses of level 3 and one open queue, and then add an upgrade with
 * upgrading(). Time is simulated with wait(), so the seconds in the messages and in the waits must
 * be changed together. An upgrade becomes free when less than five minutes remain, which explains
 * values such as 200, 302 and 900.
 */
#include <nlohmann/json.hpp>

#include "Buildings/TerrBuildConfirmPanel.h"
#include "Buildings/TerrBuildQueueUnlockPanel.h"
#include "Buildings/TerrBuildQueueView.h"
#include "Buildings/TerrBuildUpgradePanel.h"
#include "Buildings/TerrBuildView.h"
#include "Buildings/TerrOfflineIncomePanel.h"
#include "UI/HelpPanel.h"
#include "Unlocks/GuideManager.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Building.pb.h"
#include "shared/territory/TerrPatrolConfig.h"
#include "shared/territory/TerrTechnConfig.h"
#include "support/HeroTest.h"

namespace {

// These are ids of buildings, not types. The houses have id 4 but type 3, and messages contain
// both.
constexpr int kHall = 1, kHouses = 4, kAcademy = 9;

// Gives a test an object that can subscribe to events without any behavior of its own.
struct BuildEar : Listener {};

// A building whose conditions are set by the test, while the rest of TerrBuild runs unchanged.
// Changing `conditions` has no effect on the state until updateState() is called.
struct Probe : TerrBuild {
    using TerrBuild::TerrBuild;
    std::vector<TerrCondition> conditions;
    std::vector<TerrCondition> getConditions() const override { return conditions; }
};
// SetUp() gives the player level 12, so 12 is just met and 13 is just not met. Changing the level
// there changes the meaning of both constants.
constexpr TerrCondition kMet{TerrConditionType::kPlayerLev, 12}, kConditionNotMet{TerrConditionType::kPlayerLev, 13};

class TerritoryTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        push<msg::msgs10200>("id: 1 name: '刘备' level: 12 gold: 1000000 diamond: 500");
        clearSent();
    }
    TerrBuildManager& manager() { return TerrBuildManager::instance(); }
    // Dereferences the result without a check, so the id must be one that the manager knows.
    TerrBuild& build(int id) { return *manager().getBuildBy(id); }
    static std::string at(int64_t seconds) { return std::to_string(GamePlayer::instance().getServerTime() + seconds); }
    // Sends a hall, houses and the queue that is always open.
    void pushTerritory(const std::string& houses = "", const std::string& queues = "") {
        // `houses` is inserted into the record of the houses, and `queues` is appended after the
        // first queue. The houses come before the hall on purpose, since a test relies on that
        // order. Times of -1 mean that the queue has no rental period.
        push<msg::msgs11500>("building_list { id: 4 type: 3 index: 1 level: 3 " + houses +
                             " } building_list { id: 1 type: 1 index: 1 level: 5 }"
                             "queue_list { index: 1 start_time: -1 end_time: -1 } " +
                             queues);
    }
    // Returns the first build queue while it upgrades the houses of pushTerritory().
    std::string upgrading(int64_t seconds) {
        // Returns only the content of a queue, so callers wrap it in "queue { }". Start and end
        // are computed at the time of the call, so the upgrade has its full duration left when the
        // message is delivered at once.
        return "index: 1 start_time: -1 end_time: -1 building_list { id: 4 type: 3 index: 1 level: 3 state: 1 "
               "start_time: " +
               at(0) + " end_time: " + at(seconds) + " }";
    }
};

}  // namespace

// The houses depend on the level of the hall but come first in the message. If the records were
// applied simply in order, the houses would be judged by the old hall and stay locked.
TEST_F(TerritoryTest, MainHallIsReadBeforeOtherBuildings) {
    pushTerritory();
    EXPECT_EQ(manager().getBuildLevel(), 5);
    EXPECT_EQ(build(kHouses).getLevel(), 3);
    EXPECT_TRUE(build(kHouses).isOpening());  // the next level of the houses needs a hall of level 4
    // When the hall appears twice, the first record counts, so the level is 3 and not 9. That is
    // below the 4 that the houses need.
    push<msg::msgs11500>("building_list { id: 1 type: 1 level: 3 } building_list { id: 1 type: 1 level: 9 }");
    EXPECT_EQ(manager().getBuildLevel(), 3);
    build(kHouses).updateState();
    EXPECT_TRUE(build(kHouses).isLocked());
}

TEST_F(TerritoryTest, LevelRisesOnlyWhenServerReportsEndOfUpgrade) {
    pushTerritory();
    // The return value is false although the request is sent, so it must not be read as a failure.
    EXPECT_FALSE(build(kHouses).requestUpgrade(TerrUpType::kNormal, scene()));
    EXPECT_SENT("msgc11501", "type: 3 index: 1 id: 4");
    reply<msg::msgs11501>("queue { " + upgrading(10) + " }");
    EXPECT_TRUE(build(kHouses).isUpgrading());
    EXPECT_EQ(build(kHouses).getQueueId(), 1);
    // The only open queue is now in use, so the answer is no longer a free queue but the
    // suggestion to add one.
    EXPECT_EQ(manager().hasEmptyBuildQueue().mode, TerrAccelerateMode::kAddQueue);
    wait(5);
    EXPECT_NEAR(build(kHouses).getProgress(), 0.5, 0.1);
    // Together with the first wait, 11.5 seconds have passed, which is more than the 10 of the
    // upgrade. The queue is released by the client's clock, but the level stays 3 until the server
    // reports the new one.
    wait(6.5f);
    EXPECT_FALSE(build(kHouses).isUpgrading());
    EXPECT_EQ(build(kHouses).getLevel(), 3);
    EXPECT_TRUE(manager().hasEmptyBuildQueue().isFound());
    push<msg::msgs11506>("building { id: 4 type: 3 index: 1 level: 4 }");
    EXPECT_EQ(build(kHouses).getLevel(), 4);
}

// The client must update the heroes and unlock other buildings, no matter which of these messages contains the new
// level.
TEST_F(TerritoryTest, EveryMessageWithNewLevelUpdatesHeroesAndConditions) {
    constexpr int kDrillGround = 8, kStrength = 3;
    push<msg::msgs10400>(card(kGuanYu));
    BuildEar ear;
    std::vector<int> told;
    ear.listen(terr_build_level_changed, [&](int id) { told.push_back(id); });
    // Each entry delivers the same text as another message, so the loop below can run the same
    // checks for all three.
    const std::function<void(const std::string&)> messages[] = {
        [this](const std::string& text) { push<msg::msgs11502>(text); },
        [this](const std::string& text) { push<msg::msgs11506>(text); },
        [this](const std::string& text) { push<msg::msgs11524>(text); },
    };
    for (const auto& raise : messages) {
        // Puts both buildings back to their old levels before each round. This message must not
        // raise the event, because `told` is expected to contain just the two changes that follow.
        push<msg::msgs11500>("building_list { id: 1 type: 1 level: 4 } building_list { id: 8 type: 7 level: 3 }");
        // The academy needs a hall of level 5, so it is locked at 4 and opens when the message
        // raises the hall.
        build(kAcademy).updateState();
        EXPECT_TRUE(build(kAcademy).isLocked());
        const double before = hero(kGuanYu).getAttr(kStrength);
        raise("building { id: 1 type: 1 index: 1 level: 5 }");
        raise("building { id: 8 type: 7 index: 1 level: 4 }");
        EXPECT_FALSE(build(kAcademy).isLocked());
        EXPECT_GT(hero(kGuanYu).getAttr(kStrength), before);
        // std::exchange() returns the list and empties it in one step, so the next round starts
        // without old entries. The order of the ids is the order of the two messages.
        EXPECT_EQ(std::exchange(told, {}), (std::vector{kHall, kDrillGround}));
    }
}

// The message about the new main hall doesn't contain the drill ground. The client unlocks it itself.
TEST_F(TerritoryTest, NewDrillGroundStrengthensHeroes) {
    push<msg::msgs10400>(card(kGuanYu));
    push<msg::msgs11500>("building_list { id: 1 type: 1 level: 1 }");
    // Read while the hall has level 1. The next message names only the hall, so a rise in power
    // must come from what the client opens at level 2.
    const int64_t before = hero(kGuanYu).getFightPower();
    push<msg::msgs11506>("building { id: 1 type: 1 index: 1 level: 2 }");
    EXPECT_GT(hero(kGuanYu).getFightPower(), before);
}

TEST_F(TerritoryTest, FirstUnmetConditionDecidesLockState) {
    // The position of the unmet condition matters. With {kMet, kConditionNotMet} the first is met
    // and the second isn't, which gives kLocked. In the opposite order another condition follows
    // the unmet one, which gives kCompleteLocked. A single unmet condition gives kLocked.
    const struct {
        std::vector<TerrCondition> conditions;
        TerrObjectState state;
    } cases[] = {
        {{}, TerrObjectState::kNormal},
        {{kMet}, TerrObjectState::kNormal},
        {{kConditionNotMet}, TerrObjectState::kLocked},
        {{kMet, kConditionNotMet}, TerrObjectState::kLocked},
        {{kConditionNotMet, kMet}, TerrObjectState::kCompleteLocked},
        {{kMet, kMet}, TerrObjectState::kNormal},
    };
    for (const auto& [conditions, state] : cases) {
        // A new probe for each case keeps the state of the previous case from influencing the
        // result.
        Probe probe(*TerrBuildTypeConfig::find(kHouses), manager());
        probe.conditions = conditions;
        probe.updateState();
        EXPECT_EQ(probe.getState(), state) << conditions.size();
        // An open building has level 1 even if the server hasn't sent a record for it. In both
        // locked states the level is 0.
        EXPECT_EQ(probe.getLevel(), state == TerrObjectState::kNormal ? 1 : 0);
    }
}

TEST_F(TerritoryTest, ProductionStartsWhenBuildingOpens) {
    Probe probe(*TerrBuildTypeConfig::find(kHouses), manager());
    probe.conditions = {kConditionNotMet};
    probe.updateState();
    wait(60);
    probe.conditions = {kMet};
    probe.updateState();
    wait(120);
    // Only the 120 seconds after opening count, and 120 / 3600 is 1/30 of the hourly amount. If
    // the 60 locked seconds counted too, the result would be 180 / 3600, or 1/20.
    EXPECT_EQ(probe.getCurProduction().count, probe.getProduction().count / 30);
}

// `Research` behaves like a technology: its level can be 0, and it doesn't notify the observers of its queue.
TEST_F(TerritoryTest, LevelZeroShowsNameOfFirstLevel) {
    // Supplies a small table in place of the real configuration. The first row is level 0, so the
    // level is also the index, and a level above 2 has no row.
    struct Research : TerrUpgradeModel {
        std::vector<TerrLevelRow> rows{
            {100, "", "none", 0, {}, {}}, {101, "I", "some", 60, {}, {}}, {102, "II", "all", 90, {}, {}}};
        Found<TerrLevelRow> getRow(int level) const override {
            return level < static_cast<int>(rows.size()) ? &rows[static_cast<size_t>(level)] : nullptr;
        }
        int getMaxLevel() const override { return 2; }
        int64_t getAccerlateCost(int64_t seconds) const override { return TerrFormula::kTechnAccSkipCost(seconds); }
        bool isNotLockedBy(const TerrCondition&) const override { return true; }
        bool hasLevelZero() const override { return true; }
        // This decides whether the queue tells its observers about the model. With false, the
        // follower below must hear nothing.
        bool isQueueModel() const override { return false; }
    } research;
    // Id and description come from the row of the current level, but name and time come from the
    // next one. At level 1 that is "some" from row 1, and "II" and 90 seconds from row 2. Level 2
    // has no next row, so the name and time of row 2 are used and the next description is empty.
    const struct {
        int level;
        const char *name, *description, *next;
        int64_t time;
        bool isMax;
    } cases[] = {
        {0, "I", "none", "some", 60, false}, {1, "II", "some", "all", 90, false}, {2, "II", "all", "", 90, true}};
    for (const auto& c : cases) {
        research.updateInfo({.id = 1, .level = c.level});
        EXPECT_EQ(research.getLevel(), c.level);
        EXPECT_EQ(research.getId(), 100 + c.level);
        EXPECT_EQ(research.getName(), c.name);
        EXPECT_EQ(research.getDescription(), c.description);
        EXPECT_EQ(research.getDescrNextLev(), c.next);
        EXPECT_EQ(research.getUpgradeTime(), c.time);
        EXPECT_EQ(research.isMaxLevel(), c.isMax);
    }

    // Both callbacks increase the same counter, so 0 at the end proves that neither was called.
    struct Follower final : TerrQueueObserver {
        int told = 0;
        void updateTime(int64_t, float) override { ++told; }
        void onUpgradeEnd(int) override { ++told; }
    } follower;
    TerrBuildQueue queue(1);
    queue.addObserver(follower);
    // The end time is set before the model joins the queue, so the queue receives it with an
    // upgrade that is already running.
    research.setEndTime(GamePlayer::instance().getServerTime() + 3);
    research.setQueue(&queue);
    EXPECT_EQ(research.getQueueId(), 1);
    wait(5);
    // The model leaves the queue by itself when its three seconds are over, even though no
    // observer is notified.
    EXPECT_EQ(research.getQueueId(), 0);
    EXPECT_EQ(follower.told, 0);
}

TEST_F(TerritoryTest, InvalidBuildingRecordsAreCorrected) {
    // A level above the maximum is lowered to it (99 becomes 50), and level 0 is raised to 1. The
    // record with id 77 belongs to no known building and must not disturb the others.
    push<msg::msgs11500>(
        "building_list { id: 1 type: 1 level: 99 } building_list { id: 4 type: 3 level: 0 }"
        "building_list { id: 77 level: 2 }");
    EXPECT_EQ(build(kHall).getLevel(), 50);
    EXPECT_EQ(build(kHouses).getLevel(), 1);
    // The state decides, not the time: with state 0 the building isn't being upgraded, even if the
    // end lies 100 seconds ahead.
    push<msg::msgs11500>("building_list { id: 4 type: 3 level: 2 state: 0 end_time: " + at(100) + " }");
    EXPECT_FALSE(build(kHouses).isUpgrading());
    // Without a queue in the reply, the index would be read as 0. The manager must not create a
    // queue under that number.
    push<msg::msgs11501>();  // a reply without a queue
    EXPECT_EQ(manager().getBuildQueueBy(0), nullptr);
}

// The server can omit the time when production started, which doesn't change it, or send 0, which clears it.
TEST_F(TerritoryTest, ProductionIsEstimatedFromStartTime) {
    // Production started 1800 seconds ago, so half of the hourly amount is ready. The houses
    // produce 7200 per hour at level 3, which makes 3600.
    pushTerritory("last_auto_time: " + at(-1800));
    const int64_t perHour = build(kHouses).getProduction().count;
    EXPECT_EQ(build(kHouses).getCurProduction().count, perHour / 2);
    pushTerritory();
    EXPECT_EQ(build(kHouses).getCurProduction().count, perHour / 2);
    // An amount stated by the server replaces the estimate. It counts only for the item that the
    // houses produce, so 70 of item 101 is taken and 70 of item 102 gives 0.
    pushTerritory("reward_item_id: 101 reward_item_num: 70");
    EXPECT_EQ(build(kHouses).getCurProduction().count, 70);
    pushTerritory("reward_item_id: 102 reward_item_num: 70");
    EXPECT_EQ(build(kHouses).getCurProduction().count, 0);
    pushTerritory("last_auto_time: 0");
    EXPECT_EQ(build(kHouses).getCurProduction().count, 0);
    // The record of a queue also contains the building. The production time in it must be ignored.
    pushTerritory("last_auto_time: " + at(-1800));
    push<msg::msgs11506>(
        "queue { index: 1 start_time: -1 end_time: -1 building_list { id: 4 level: 3 last_auto_time: 0 } }");
    EXPECT_EQ(build(kHouses).getCurProduction().count, perHour / 2);
}

TEST_F(TerritoryTest, RentedQueueClosesWhenTimeIsOver) {
    // The rental lasts five seconds, so the same test can see the second queue open and closed.
    // Queue 1 is then filled with a long upgrade, which leaves only the rented one.
    pushTerritory("", "queue_list { index: 2 start_time: " + at(0) + " end_time: " + at(5) + " }");
    TerrBuildQueue& rented = *manager().getBuildQueueBy(2);
    EXPECT_TRUE(rented.isUpdating());
    push<msg::msgs11501>("queue { " + upgrading(100) + " }");
    EXPECT_EQ(manager().hasEmptyBuildQueue().queueId, 2);
    EXPECT_TRUE(manager().hasEmptyBuildQueue().isFound());
    // With `true`, the manager names the queue for members, even though the rented one is free.
    EXPECT_EQ(manager().hasEmptyBuildQueue(true).queueId, kTerrVipBuildQueueId);
    wait(7);
    const auto answer = manager().hasEmptyBuildQueue();  // the rental has ended
    EXPECT_EQ(answer.mode, TerrAccelerateMode::kAddQueue);
    EXPECT_EQ(answer.queueId, 2);  // not the queue for members, which can't be rented
    // Only the offered periods have a price. Seven days cost 300, and three days aren't offered,
    // so the cost is 0.
    EXPECT_EQ(rented.getBuyCost(7), 300);
    EXPECT_EQ(rented.getBuyCost(3), 0);
}

TEST_F(TerritoryTest, LowestUpgradableBuildingIsRecommended) {
    pushTerritory();
    const TerrBuild* next = manager().getRecommendUpgradeBuild();
    ASSERT_NE(next, nullptr);
    for (const auto& other : manager().getAllBuildings()) {
        if (!other->isEntry() && other->getLevel() > 0 && other->canUpgrade()) {
            // Pairs are compared by their first values and then by their second. A lower level
            // therefore wins, and between equal levels the smaller configuration id wins.
            EXPECT_LE(std::pair(next->getLevel(), next->getConfigId()),
                      std::pair(other->getLevel(), other->getConfigId()));
        }
    }
    // Without gold no building can be upgraded, so there is no recommendation at all. The result
    // of canUpgrade() works as a condition and also carries the key of the reason.
    GamePlayer::instance().setGold(0);
    EXPECT_EQ(manager().getRecommendUpgradeBuild(), nullptr);
    EXPECT_EQ(build(kHouses).canUpgrade().key, "goldLack");
}

// For example, patrols use queues that open when their conditions are met.
TEST_F(TerritoryTest, QueueWithoutPeriodOpensByConditions) {
    // A queue that has conditions but no rental period. isNotLockedBy() accepts just kMet and
    // doesn't look at the player, so the cases depend on nothing else.
    struct Slot : TerrQueue {
        using TerrQueue::TerrQueue;
        bool isEmpty() const override { return true; }
        void removeAllObjects() override {}
        std::vector<TerrCondition> getConditions() const override { return conditions; }
        bool isNotLockedBy(const TerrCondition& condition) const override { return condition == kMet; }
        TerrObjectState defalutState() const override { return TerrObjectState::kNormal; }
        // Called with the state before the update. It counts only real changes, so an update that
        // keeps the state adds nothing.
        void updateObjects(TerrObjectState oldState) override { changes += oldState != getState(); }
        std::vector<TerrCondition> conditions;
        int changes = 0;
    } slot(1);
    const std::pair<std::vector<TerrCondition>, bool> cases[] = {{{}, true},
                                                                 {{kMet}, true},
                                                                 {{kConditionNotMet}, false},
                                                                 {{kMet, kConditionNotMet}, false},
                                                                 {{kMet, kMet}, true}};
    for (const auto& [conditions, isOpen] : cases) {
        slot.conditions = conditions;
        slot.updateState();
        EXPECT_EQ(slot.isOpening(), isOpen) << conditions.size();
        EXPECT_EQ(slot.isLocked(), !isOpen);
    }
    // The five cases are open, open, locked, locked, open. The first opening counts as a change
    // too, followed by the locking and the second opening, which makes 3.
    EXPECT_EQ(slot.changes, 3);
    slot.conditions = {kConditionNotMet};
    // A period that is still running takes precedence over the conditions. The queue works
    // although its only condition isn't met.
    slot.setPeriod(0, GamePlayer::instance().getServerTime() + 5);
    EXPECT_TRUE(slot.isUpdating());
}

TEST_F(TerritoryTest, QueueIsFreeWhenObserversAreNotifiedOfEnd) {
    // The queue observes itself and logs whether its state has already changed when a callback
    // arrives. A "!" in the log means that the callback came too early. An observer that starts
    // the next job at the end relies on finding the queue open.
    struct Slot : TerrQueue, TerrQueueObserver {
        Slot() : TerrQueue(1) { addObserver(*this); }
        bool isEmpty() const override { return true; }
        void removeAllObjects() override {}
        bool needBuy() const override { return false; }
        void onQueueUpdateStart(int) override { log += isUpdating() ? "+" : "!"; }
        void onQueueUpdateEnd(int) override { log += isOpening() ? "-" : "!"; }
        std::string log;
    } slot;
    slot.setPeriod(1, GamePlayer::instance().getServerTime() + 3);
    wait(5);
    EXPECT_EQ(slot.log, "+-");
}

TEST(TerrFormula, FinishingCostsOneDiamondPerStartedMinute) {
    // The price is the number of minutes rounded up: 60 seconds cost 1, and 61 seconds cost 2.
    // Zero or negative time costs nothing, so an upgrade that is already over can't produce a
    // negative price.
    const std::pair<int64_t, int64_t> cases[] = {{-5, 0}, {0, 0}, {1, 1}, {60, 1}, {61, 2}, {3600, 60}};
    for (const auto& [seconds, price] : cases) {
        EXPECT_EQ(TerrFormula::kBuildAccSkipCost(seconds), price) << seconds;
        EXPECT_EQ(TerrFormula::kTechnAccSkipCost(seconds), price) << seconds;
    }
}

// Compares the result, the number of requests, the tip and the dialog for each way of confirming.
// With 900 seconds left, 300 are free and the other 600 cost 10 diamonds, so a player with 10 can
// pay and one with 9 can't.
TEST_F(TerritoryTest, SpeedUpRequestMatchesConfirmedMode) {
    using Mode = TerrAccelerateSkipMode;
    const struct {
        Mode mode;
        // `seconds` is the remaining time of the upgrade, or 0 if there is none. `diamonds` is what the player has.
        int64_t seconds, diamonds;
        // A refusal without a tip must open a dialog instead. The check of getTopDialog() below
        // derives this from `isAllowed` and `tip`, so the table has no column for it. The previews
        // concern an immediate upgrade, which costs 11 here, so 10 diamonds are not enough.
        bool isAllowed;
        int requests;
        const char* tip;
    } cases[] = {
        {Mode::kNone, 900, 10, true, 1, ""},      {Mode::kNoTips, 900, 10, true, 2, ""},
        {Mode::kNoTips, 900, 9, false, 0, ""},  // asks whether to open the recharge shop
        {Mode::kInFreeTime, 200, 0, true, 1, ""}, {Mode::kNone, 0, 10, false, 0, "建筑状态出错"},
        {Mode::kPreView, 0, 11, true, 0, ""},     {Mode::kPreView, 0, 10, false, 0, ""},
    };
    for (const auto& c : cases) {
        // `c` is a reference into the array, so the subtraction gives the index of the case, which
        // is printed if a check fails.
        SCOPED_TRACE(&c - cases);
        // Sends the first queue without a building, which ends the upgrade of the previous case.
        // The cases with 0 seconds depend on this.
        pushTerritory();
        if (c.seconds > 0) push<msg::msgs11501>("queue { " + upgrading(c.seconds) + " }");
        GamePlayer::instance().setDiamond(c.diamonds);
        EXPECT_EQ(build(kHouses).requestAccerlate(c.mode), c.isAllowed);
        for (int i = 0; i < c.requests; ++i) EXPECT_SENT("msgc11502", "queue: 1");
        EXPECT_NOTHING_SENT();
        EXPECT_EQ(tips(), *c.tip ? std::vector<std::string>{c.tip} : std::vector<std::string>());
        EXPECT_EQ(scene().getTopDialog() != nullptr, !c.isAllowed && !*c.tip);
        // Closes the dialog of a refused case and lets some time pass, so that neither it nor an
        // old tip is counted in the next round.
        scene().closeAllDialog();
        wait(5);
    }
}

// Each level must have a higher value than the previous one, or another table must require it.
TEST_F(TerritoryTest, EveryBuildingLevelHasBenefit) {
    // Collects the highest level that other tables require for each type. Levels up to that number
    // have a purpose already and aren't compared. With 50, the comparison for this type would
    // start at level 51.
    std::map<TerrBuildType, int> asked{{TerrBuildType::kGuanfu, 50}};
    const auto ask = [&](TerrBuildType type, TerrConditionType kind, const std::vector<TerrCondition>& conditions) {
        for (const auto& [other, level] : conditions) {
            // Conditions of other kinds are ignored, and the highest level of the matching kind is
            // kept. operator[] starts with 0 for a type that wasn't asked for before.
            if (other == kind) asked[type] = std::max(asked[type], level);
        }
    };
    for (const auto& row : TerrPatrolConfig::rows())
        ask(TerrBuildType::kJiangJunFu, TerrConditionType::kTerrSelfBuildLev, row.upcondition);
    for (const auto& row : TerrTechnQueueConfig::rows())
        ask(TerrBuildType::kTaiXueYuan, TerrConditionType::kNone, row.upcondition);
    // Adds the first attribute and the first building value of a level, and counts an empty list
    // as 0. Each level up to the maximum must have a row, because the result of of() is
    // dereferenced.
    const auto worthOf = [](const TerrBuildTypeConfig& type, int level) {
        const TerrBuildConfig& row = *TerrBuildConfig::of(type.id, level);
        return (row.atrr_num.empty() ? 0 : row.atrr_num[0]) +
               (row.build_num.empty() ? 0. : static_cast<double>(row.build_num[0].second));
    };
    for (const TerrBuildTypeConfig& type : TerrBuildTypeConfig::rows()) {
        if (type.build_type >= TerrBuildType::kFirstEntry) continue;
        // Starts one level above the last required one. If a table asks for level 5, the first
        // comparison is 6 with 5. If none asks, it is 2 with 1.
        for (int level = std::max(asked[type.build_type], 1) + 1; level <= type.max_level; ++level)
            EXPECT_GT(worthOf(type, level), worthOf(type, level - 1)) << type.id << " at " << level;
    }
}

// ---------------------------------------------------------------- dialogs

TEST_F(TerritoryTest, FinishingIsFreeInLastMinutesAndOtherwiseSentTwice) {
    pushTerritory();
    push<msg::msgs11501>("queue { " + upgrading(900) + " }");
    Dialog* question = build(kHouses).requestAccerlate(scene());
    ASSERT_NE(question, nullptr);
    // The dialog shows the part that has to be paid for: 15 minutes minus the five free ones. At
    // one diamond per minute, that is a price of 10.
    EXPECT_EQ(textOf(*question, "mode1.text"), "升级时间:00:10:00(免费时间:00:05:00)");
    EXPECT_EQ(textOf(*question, "mode1.button2.price"), "10");
    tap(*question, "mode1.button2");
    wait(0.5f);
    tap(needDialog("CostConfirmPanel"), "ok");
    // A paid finish sends the same request twice, while the free one further below sends it once.
    EXPECT_SENT("msgc11502", "queue: 1");
    EXPECT_SENT("msgc11502", "queue: 1");
    reply<msg::msgs11502>(
        "building { id: 4 type: 3 index: 1 level: 4 } queue { index: 1 start_time: -1 end_time: -1 }");
    EXPECT_EQ(tips(), std::vector<std::string>{"民居升级成功"});

    push<msg::msgs11501>("queue { " + upgrading(200) + " }");
    // With 200 seconds left, finishing is free. The request is sent immediately and there is no
    // dialog to return.
    EXPECT_EQ(build(kHouses).requestAccerlate(scene()), nullptr);
    EXPECT_SENT("msgc11502", "queue: 1");
    EXPECT_NOTHING_SENT();
}

TEST_F(TerritoryTest, SecondClickOnFinishDoesNotConfirmPayment) {
    pushTerritory();
    push<msg::msgs11501>("queue { " + upgrading(900) + " }");
    build(kHouses).requestAccerlate(scene());
    auto& question = needDialog<TerrBuildConfirmPanel>();
    // The place of the button is stored before the tap. The "ok" of the next dialog must not
    // overlap it, or a double click would also confirm the payment.
    const Rect finish = question.need("mode1.button2").worldBox();
    tap(question, "mode1.button2");
    EXPECT_FALSE(needDialog("CostConfirmPanel").need("ok").worldBox().isIntersectRect(finish));
}

TEST_F(TerritoryTest, SpeedUpQuestionClosesWhenFinishingBecomesFree) {
    pushTerritory();
    push<msg::msgs11501>("queue { " + upgrading(303) + " }");
    build(kHouses).requestAccerlate(scene());
    // After this wait, 302 seconds remain and finishing still costs something. Four seconds later
    // 298 remain, which is less than the free 300, so the question has lost its purpose and must
    // close.
    wait(1);
    EXPECT_NE(scene().getDialog<TerrBuildConfirmPanel>(), nullptr);
    wait(4);
    EXPECT_EQ(scene().getDialog<TerrBuildConfirmPanel>(), nullptr);
}

TEST_F(TerritoryTest, FullQueueOffersSpeedUpInSameDialog) {
    pushTerritory();
    push<msg::msgs11501>("queue { " + upgrading(900) + " }");
    EXPECT_FALSE(build(kHall).requestUpgrade(TerrUpType::kNormal, scene()));
    auto* question = scene().getDialog<TerrBuildConfirmPanel>();
    ASSERT_NE(question, nullptr);
    tap(*question, "mode2.button1");  // to open another queue here, the player needs a membership card
    EXPECT_EQ(tips(), std::vector<std::string>{"激活黄金卡即可享有：会员建筑队列"});
    wait(0.5f);
    // Asks again for the hall to get a new question, because the first button has already been
    // used. The second button leads to the choice for the upgrade that occupies the queue.
    build(kHall).requestUpgrade(TerrUpType::kNormal, scene());
    tap(needDialog<TerrBuildConfirmPanel>(), "mode2.button2");
    wait(0.5f);
    // The dialog is fetched again instead of using the old pointer, which may belong to a closed
    // dialog by now.
    question = scene().getDialog<TerrBuildConfirmPanel>();
    ASSERT_NE(question, nullptr);
    EXPECT_TRUE(isShown(*question, "mode1"));
    EXPECT_NOTHING_SENT();
}

TEST_F(TerritoryTest, FullQueuesTipNamesBuildingThatCanBeFinishedForFree) {
    // Builds a queue that upgrades one building of level 3 for the given number of seconds. The
    // trailing space lets several of them be joined.
    const auto working = [](int queue, int build, int64_t seconds) {
        return "queue_list { index: " + std::to_string(queue) +
               " start_time: -1 end_time: -1 building_list { id: " + std::to_string(build) +
               " level: 3 state: 1 start_time: " + at(0) + " end_time: " + at(seconds) + " } } ";
    };
    // All three queues are in use, so no further queue can be offered. Only building 5, with 200
    // seconds left, is within the free time, and the tip names it.
    pushTerritory("", working(1, 4, 900) + working(2, 5, 200) + working(3, 8, 900));
    // Here the result is true and no dialog opens. In the test above, where another queue could
    // still be added, it is false and a question appears.
    EXPECT_TRUE(build(kHall).requestUpgrade(TerrUpType::kNormal, scene()));
    EXPECT_EQ(tips(), std::vector<std::string>{"建筑队列已满，农田可免费升级"});
    EXPECT_EQ(scene().getTopDialog(), nullptr);
}

TEST_F(TerritoryTest, UpgradePanelShowsUnmetConditions) {
    pushTerritory();
    auto& panel = scene().openDialog<TerrBuildUpgradePanel>({.buildId = kHouses});
    EXPECT_EQ(textOf(panel, "levelText"), "等级3");
    // The first number is the current production per hour, and the second is what the next level
    // adds.
    EXPECT_EQ(textOf(panel, "describe2"), "<A5>金币每小时产出   <A0>7200<A1>+2400");
    EXPECT_FALSE(isShown(panel, "open.goto2"));
    // The panel is already open, so it must react to the change of gold itself and show the way to
    // get more.
    GamePlayer::instance().setGold(0);
    EXPECT_TRUE(isShown(panel, "open.goto2"));
    tap(panel, "open.levelup");
    EXPECT_NOTHING_SENT();
    GamePlayer::instance().setGold(1000000);
    scene().closeAllDialog();
    wait(0.5f);

    auto& again = scene().openDialog<TerrBuildUpgradePanel>({.buildId = kHouses});
    tap(again, "open.levelup");
    EXPECT_SENT("msgc11501", "type: 3 index: 1 id: 4");
    // The reply contains both an error and a queue. The error takes precedence: the queue is
    // ignored, and the panel stays open so that the player can try again.
    reply<msg::msgs11501>("err_code: 11501 queue { " + upgrading(100) + " }");
    wait(0.5f);
    EXPECT_FALSE(again.isClosing());
    EXPECT_FALSE(build(kHouses).isUpgrading());
    tap(again, "open.levelup");
    reply<msg::msgs11501>("queue { " + upgrading(100) + " }");
    wait(0.5f);
    EXPECT_EQ(scene().getDialog<TerrBuildUpgradePanel>(), nullptr);

    auto& raised = scene().openDialog<TerrBuildUpgradePanel>({.buildId = kHouses});
    // While the upgrade runs, the same button speeds it up, and its text must say so.
    EXPECT_EQ(raised.need<Button>("open.levelup").getString(), "加速");
}

TEST_F(TerritoryTest, UpgradePanelHidesUnavailableActions) {
    push<msg::msgs11500>("building_list { id: 1 type: 1 level: 4 } building_list { id: 4 type: 3 level: 50 }");
    auto& sign = scene().add(createWith<TerrBuildView>({.buildId = kHouses}));
    // Nothing is left to upgrade at level 50, so the sign offers to view the building instead.
    EXPECT_EQ(sign.need<Button>("m_csNode.GongNeng.bg1").getString(), "查看");
    auto& highest = scene().openDialog<TerrBuildUpgradePanel>({.buildId = kHouses});
    EXPECT_TRUE(isShown(highest, "full"));
    // There is no next level, so the part with the increase is absent. The amount matches 2400 per
    // level, as 50 * 2400 is 120000.
    EXPECT_EQ(textOf(highest, "describe2"), "<A5>金币每小时产出   <A0>120000");
    for (const char* gone : {"open", "locked", "condition1", "goto1", "jiantou", "nextLevel"})
        EXPECT_FALSE(isShown(highest, gone)) << gone;
    auto& locked = scene().openDialog<TerrBuildUpgradePanel>({.buildId = kAcademy});
    EXPECT_EQ(textOf(locked, "locked.condition"), "需要官府等级5级");
    for (const char* gone : {"open", "full"}) EXPECT_FALSE(isShown(locked, gone)) << gone;
    // The next level of the hall needs a lord of a higher level. No dialog can raise it, so the button opens the help.
    push<msg::msgs11500>("building_list { id: 1 type: 1 level: 12 }");
    auto& hall = scene().openDialog<TerrBuildUpgradePanel>({.buildId = kHall});
    tap(hall, "open.levelup");
    EXPECT_EQ(tips(), std::vector<std::string>{"没达到升级条件"});
    tap(hall, "goto1");
    EXPECT_NE(hall.getDialog<HelpPanel>(), nullptr);
}

TEST_F(TerritoryTest, LockedBuildingOpensWhenMainHallIsUpgraded) {
    push<msg::msgs11500>("building_list { id: 1 type: 1 level: 4 }");
    auto& sign = scene().add(createWith<TerrBuildView>({.buildId = kAcademy}));
    EXPECT_TRUE(isShown(sign, "title.lock"));
    push<msg::msgs11501>(
        "queue { index: 1 start_time: -1 end_time: -1 building_list { id: 1 type: 1 level: 4 state: 1 "
        "start_time: " +
        at(0) + " end_time: " + at(900) + " } }");
    auto& panel = scene().openDialog<TerrBuildUpgradePanel>({.buildId = kAcademy});
    EXPECT_TRUE(isShown(panel, "leveluptext"));
    // The academy waits for the hall, which is already being upgraded. The button therefore leads
    // to the question about speeding up the hall.
    tap(panel, "goto1");
    EXPECT_NE(panel.getDialog<TerrBuildConfirmPanel>(), nullptr);
    // One message must update both the open panel and the sign, without opening either again.
    push<msg::msgs11506>("building { id: 1 type: 1 level: 5 }");
    EXPECT_FALSE(isShown(panel, "locked"));
    EXPECT_FALSE(isShown(sign, "title.lock"));
}

TEST_F(TerritoryTest, BuildingSignsDependOnLevelAndGold) {
    constexpr int kTrader = 16;
    pushTerritory();
    auto& trader = scene().add(createWith<TerrBuildView>({.buildId = kTrader}));
    auto& houses = scene().add(createWith<TerrBuildView>({.buildId = kHouses}));
    EXPECT_TRUE(isShown(trader, "title.lock"));
    // The trader depends on the level of the player and not on the hall. It is locked at 12 and
    // open at 20.
    GamePlayer::instance().setLevel(20);
    EXPECT_FALSE(isShown(trader, "title.lock"));
    // Runs a frame first, because the sign is brought up to date there and not at the moment when
    // gold or queues change.
    const auto up = [&] {
        frame();
        return isShown(houses, "title.up");
    };
    EXPECT_TRUE(up());
    GamePlayer::instance().setGold(0);
    EXPECT_FALSE(up());
    GamePlayer::instance().setGold(1000000);
    EXPECT_TRUE(up());
    push<msg::msgs11506>("queue { " + upgrading(600) + " }");  // the only open queue is in use
    EXPECT_FALSE(up());
}

TEST_F(TerritoryTest, OnlyRecommendedBuildingHasAdviceSign) {
    pushTerritory();
    // Adds the fields without removing the hall and the houses sent before, so the three signs
    // have levels 5, 3 and 2.
    push<msg::msgs11500>("building_list { id: 5 type: 4 index: 1 level: 2 }");
    std::vector<TerrBuildView*> signs;
    for (const int id : {kHall, kHouses, 5}) signs.push_back(&scene().add(createWith<TerrBuildView>({.buildId = id})));
    const auto advised = [&] {
        frame();
        std::vector<int> ids;
        for (TerrBuildView* sign : signs) {
            if (isShown(*sign, "title.advice")) ids.push_back(sign->getBuildId());
        }
        return ids;
    };
    EXPECT_EQ(advised(), std::vector{5});
    // The fields now have level 4, so the houses with level 3 are the lowest, and the advice moves
    // to them. Only one sign may show it at a time.
    push<msg::msgs11506>("building { id: 5 type: 4 index: 1 level: 4 }");
    EXPECT_EQ(advised(), std::vector{kHouses});
}

// Missions open this dialog for a type of building, even while the building is being upgraded.
TEST_F(TerritoryTest, UpgradePanelOffersSpeedUpDuringUpgrade) {
    pushTerritory();
    push<msg::msgs11501>("queue { " + upgrading(900) + " }");
    GamePlayer::instance().setGold(0);
    // Opens the panel with a type instead of an id. Type 3 must lead to the building with id 4.
    Dialog& panel = *scene().openDialog("Territory.TerrBuildUpgradePanel", {{"type", 3}});
    EXPECT_EQ(textOf(panel, "title"), "民居");
    EXPECT_FALSE(isShown(panel, "open.goto2"));  // the player has already paid
    EXPECT_FALSE(isShown(panel, "goto1"));       // no condition is missing
    EXPECT_EQ(textOf(panel, "open.time.value"), "00:15:00");
    const std::string price = textOf(panel, "open.atonce.price");
    wait(300);
    EXPECT_EQ(textOf(panel, "open.time.value"), "00:10:00");
    // The prices are compared as numbers, because as text "5" would be greater than "10".
    EXPECT_LT(std::stoi(textOf(panel, "open.atonce.price")), std::stoi(price));
    tap(panel, "open.levelup");
    EXPECT_NE(panel.getDialog<TerrBuildConfirmPanel>(), nullptr);
    EXPECT_NOTHING_SENT();
}

TEST_F(TerritoryTest, SecondClickOnFinishDoesNotStartNextUpgrade) {
    pushTerritory();
    push<msg::msgs11501>("queue { " + upgrading(200) + " }");
    auto& panel = scene().openDialog<TerrBuildUpgradePanel>({.buildId = kHouses});
    tap(panel, "open.levelup");
    EXPECT_SENT("msgc11502", "queue: 1");
    reply<msg::msgs11502>(
        "building { id: 4 type: 3 index: 1 level: 4 } queue { index: 1 start_time: -1 end_time: -1 }");
    // The button now stands for the next upgrade, so clicks on it are ignored for a while. The
    // loop clicks immediately and after 0.9 seconds.
    for (const float pause : {0.f, 0.9f}) {
        wait(pause);
        clickAgain();
        EXPECT_NOTHING_SENT();
    }
    // Together, 1.5 seconds have passed since the reply, and the click counts again. The pause
    // must therefore end between 0.9 and 1.5 seconds, and the ignored clicks must not prolong it.
    wait(0.6f);
    clickAgain();
    EXPECT_SENT("msgc11501", "type: 3 index: 1 id: 4");
}

TEST_F(TerritoryTest, ImmediateUpgradeAsksForConfirmationUnlessFree) {
    pushTerritory();
    auto& panel = scene().openDialog<TerrBuildUpgradePanel>({.buildId = kHouses});
    EXPECT_EQ(textOf(panel, "open.atonce.price"), "11");  // 16 minutes minus the five free ones
    tap(panel, "open.atonce");
    wait(0.5f);
    EXPECT_NOTHING_SENT();
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc11524", "type: 3 index: 1 id: 4");
    // The reply sets the level to 1, where the next upgrade costs no diamonds. The price
    // disappears, and the following tap sends the request without a question.
    reply<msg::msgs11524>("building { id: 4 type: 3 index: 1 level: 1 }");
    wait(0.5f);
    EXPECT_EQ(textOf(panel, "levelText"), "等级1");
    EXPECT_FALSE(isShown(panel, "open.atonce.price"));
    tap(panel, "open.atonce");
    EXPECT_SENT("msgc11524", "type: 3 index: 1 id: 4");
}

TEST_F(TerritoryTest, QueueCanBeRentedForOneOrSevenDays) {
    auto& panel = scene().openDialog<TerrBuildQueueUnlockPanel>({.queueId = 2});
    EXPECT_EQ(textOf(panel, "FangShi1.price"), "50/1天");
    EXPECT_EQ(textOf(panel, "FangShi2.price"), "300/7天");
    wait(0.5f);
    tapAt(panel.need("FangShi2.price").worldBox().getCenterXY());
    EXPECT_FALSE(panel.isClosing());  // a tap inside its frame doesn't close the dialog
    tap(panel, "FangShi2.button");
    EXPECT_SENT("msgc11503", "days: 7");
    // After an error the dialog must stay open, so that the player can choose again. Only the
    // reply with the rented queue closes it. Its end time is 7 * 86400 = 604800 seconds ahead.
    reply<msg::msgs11503>("err_code: 11501");
    EXPECT_FALSE(panel.isClosing());
    reply<msg::msgs11503>("days: 7 queue { index: 2 start_time: " + at(0) + " end_time: " + at(604800) + " }");
    EXPECT_TRUE(panel.isClosing());
    EXPECT_TRUE(manager().hasEmptyBuildQueue().isFound());
}

// ---------------------------------------------------------------- views

TEST_F(TerritoryTest, QueueViewShowsUpgradeAndRemainingRental) {
    pushTerritory();
    auto& view = scene().add(createWith<TerrBuildQueueView>({.queueId = 2}));
    view.setPosition(300, 300);
    // Returns the name of the first visible mode, or an empty text if there is none. In this test
    // mode1 means no rental, mode2 a rented queue without work and mode3 an upgrade.
    const auto shown = [&] {
        for (const char* mode : {"mode1", "mode2", "mode3"}) {
            if (isShown(view, mode)) return std::string(mode);
        }
        return std::string();
    };
    EXPECT_EQ(shown(), "mode1");
    tap(view, "bg2");
    EXPECT_NE(scene().getDialog<TerrBuildQueueUnlockPanel>(), nullptr);
    // Stored as text, so the second message repeats the original end of the rental. Calling at()
    // again there would extend it.
    const std::string rental = "index: 2 start_time: " + at(0) + " end_time: " + at(10);
    reply<msg::msgs11503>("days: 1 queue { " + rental + " }");
    wait(1.5f);
    EXPECT_EQ(shown(), "mode2");
    tap(view, "bg2");
    EXPECT_TRUE(isShown(view, "mode2.bg"));  // the remaining time of the rental
    EXPECT_NE(scene().getDialog<TerrBuildUpgradePanel>(), nullptr);
    EXPECT_EQ(tips(), std::vector{textOf(view, "mode2.bg.info")})
        << "the dialog covers the strip, so a tip shows the remaining time";
    // An upgrade continues after the end of the rental.
    reply<msg::msgs11501>("queue { " + rental +
                          " building_list { id: 4 type: 3 index: 1 level: 3 state: 1 start_time: " + at(0) +
                          " end_time: " + at(15) + " } }");
    // The upgrade started with the last message and takes 15 seconds, so 12 / 15 gives 80 percent.
    // The rental ended during this wait, but the view must keep showing the upgrade.
    wait(12);
    EXPECT_EQ(shown(), "mode3");
    EXPECT_NEAR(view.need<ProgressBar>("m_csNode.mode3.jindutiao").getPercent(), 80, 10);
    clearSent();
    // A refused request must not block the button, so the second tap has to send the request
    // again.
    for (int i = 0; i < 2; ++i) {  // the server may have refused the first request
        tap(view, "bg2");
        EXPECT_SENT("msgc11502", "queue: 2");
        reply<msg::msgs11502>("err_code: 11501");
    }
    EXPECT_NOTHING_SENT();
    // The upgrade is over as well, and without a rental the view returns to the offer.
    wait(5);
    EXPECT_EQ(shown(), "mode1");
}

TEST_F(TerritoryTest, OrnamentIsShownOnceAndCanBeHidden) {
    auto& place = scene().add(std::make_shared<Node>());
    // Calls the function and counts the children. Showing the same figure twice must not add a
    // second one, and an unknown name must leave the place unchanged.
    const auto shown = [&](const char* name, bool show) {
        showOrnament(show, place, name);
        return place.getChildren().size();
    };
    EXPECT_EQ(shown("XuanRen1", true), 1u);
    EXPECT_EQ(shown("XuanRen1", true), 1u);
    EXPECT_EQ(shown("NoSuchFigure", true), 1u);
    EXPECT_EQ(shown("XuanRen1", false), 0u);
}

TEST_F(TerritoryTest, BuildingShowsOnlyMostUrgentSign) {
    pushTerritory("last_auto_time: " + at(-1800));
    auto& view = scene().add(createWith<TerrBuildView>({.buildId = kHouses}));
    view.setPosition(300, 300);
    EXPECT_EQ(textOf(view, "title.level"), "3");
    tap(view, "roll.reward");
    EXPECT_SENT("msgc11507", "type: 3 index: 1 id: 4");
    reply<msg::msgs11507>("building { id: 4 type: 3 index: 1 level: 3 last_auto_time: " + at(0) +
                          " } item_id: 101 item_num: 3600");
    EXPECT_EQ(textOf(scene(), "RewardTips.count"), "X 3600");
    // Collecting sets the start of production to now, so nothing is ready and the sign disappears.
    // Its animation must stop as well. After a minute, enough has been produced to show it again.
    EXPECT_FALSE(isShown(view, "roll.reward"));
    EXPECT_FALSE(view.need("roll").hasRunningActions());
    wait(61);
    EXPECT_TRUE(isShown(view, "roll.reward"));
    push<msg::msgs11501>("queue { " + upgrading(302) + " }");
    EXPECT_FALSE(isShown(view, "roll.mianfei"));
    // Of 302 seconds, 299 remain, which is just within the free time. The sign for free finishing
    // replaces the reward, which is still waiting but is less urgent. The progress is about one
    // percent.
    wait(3);
    EXPECT_LT(view.need<ProgressBar>("m_csNode.JinDu.jindu2").getPercent(), 5);
    EXPECT_TRUE(isShown(view, "roll.mianfei"));
    EXPECT_FALSE(isShown(view, "roll.reward"));
    tap(view, "roll.mianfei");
    EXPECT_SENT("msgc11502", "queue: 1");
    reply<msg::msgs11502>(
        "building { id: 4 type: 3 index: 1 level: 4 } queue { index: 1 start_time: -1 end_time: -1 }");
    // When the player logs in again, the server sends all buildings again.
    push<msg::msgs11500>("building_list { id: 4 type: 3 index: 1 level: 7 }");
    EXPECT_EQ(textOf(view, "title.level"), "7");
    EXPECT_FALSE(isShown(view, "JinDu"));
}

TEST_F(TerritoryTest, OfflineIncomeIsLimitedAndCollectedOnce) {
    pushTerritory("last_auto_time: " + at(-36000));
    // A start time ten hours ago isn't enough to open the dialog. It needs the server's message
    // with the rewards.
    EXPECT_FALSE(manager().showOfflineReward());
    push<msg::msgs11517>("reward { id: 4 type: 3 index: 1 item_id: 101 item_num: 5000 }");
    EXPECT_TRUE(manager().showOfflineReward());
    wait(0.5f);
    auto* panel = scene().getDialog<TerrOfflineIncomePanel>();
    ASSERT_NE(panel, nullptr);
    // The first text shows the full absence of 36000 seconds, or ten hours. The second shows the
    // eight hours that were paid for.
    EXPECT_EQ(textOf(*panel, "time"), "您离线时间为：10:00:00");
    EXPECT_EQ(textOf(*panel, "timeTips"), "8时0分0秒离线收益");
    const auto& rows = panel->need<ScrollView>("list").getItems();
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(textOf(*rows[0], "number"), "5000");
    EXPECT_EQ(textOf(*rows[1], "number"), "0");  // the fields have produced nothing
    // Confirms an extension of the limit, which rises from eight to nine hours while the dialog is
    // open.
    push<msg::msgs11521>();
    EXPECT_EQ(textOf(*panel, "maxTime"), "离线收益时间上限：9小时");
    tap(*panel, "button");
    // One request is sent for the houses and none for the fields, which had nothing to collect.
    // After that the income is used up, so the dialog can't be shown a second time.
    EXPECT_SENT("msgc11507", "type: 3 index: 1 id: 4");
    EXPECT_NOTHING_SENT();
    EXPECT_FALSE(manager().showOfflineReward());
    // This time, only the fields have produced something.
    push<msg::msgs11517>("reward { id: 5 type: 4 index: 1 item_id: 109 item_num: 5000 }");
    EXPECT_TRUE(manager().showOfflineReward());
    wait(1);
    panel = scene().getDialog<TerrOfflineIncomePanel>();
    ASSERT_NE(panel, nullptr);
    // The limit is still the one that the player has bought.
    EXPECT_EQ(textOf(*panel, "maxTime"), "离线收益时间上限：9小时");
    tap(*panel, "button");
    EXPECT_SENT("msgc11507", "type: 4 index: 1 id: 5");
    EXPECT_NOTHING_SENT();
    // During the tutorial, the income is collected without opening the dialog.
    push<msg::msgs11517>("reward { id: 4 type: 3 index: 1 item_id: 101 item_num: 5000 }");
    GuideManager::instance().setGuideStep(3);
    // The result only tells whether the dialog was opened. It is false here, although the request
    // for the income has been sent.
    EXPECT_FALSE(manager().showOfflineReward());
    EXPECT_SENT("msgc11507", "type: 3 index: 1 id: 4");
}
