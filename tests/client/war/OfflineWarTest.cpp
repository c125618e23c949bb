/*
 * Plays whole wars in which the client answers its own requests. start() sets the global setting
 * and enters the login scene, from which the war scene opens within five seconds. The tests then
 * send requests through the map manager, let time pass with wait() and read the result from the
 * same manager. server() additionally causes events that no request of the player asks for, such
 * as an enemy's march.
 */
#include "Hero/HeroManager.h"
#include "Legion/FamilyManager.h"
#include "LegionWar/LegionMapManager.h"
#include "RescueWar/RescueMapManager.h"
#include "Setting.h"
#include "Tools/GameMapUtil.h"
#include "Tools/LegionTestManager.h"
#include "support/GameTest.h"

// Wars without a server: LegionTestManager replies to the requests inside the client.

namespace {

class OfflineWarTest : public GameTest {
protected:
    // The setting is global and would otherwise still hold the map type when the next test begins.
    void TearDown() override {
        g_setting.isWarTest = 0;
        GameTest::TearDown();
    }
    // Starts a war with the developer's setting isWarTest.
    void start(GameMapType map) {
        // Must be set before the scene is switched, because the login scene leads to the war of
        // this map type.
        g_setting.isWarTest = static_cast<int>(map);
        switchScene("Login.AntiAddictScene");
        wait(5);
    }
    // Dereferences the running server, so it may be called only after start().
    static LegionTestManager& server() { return *LegionTestManager::running(); }
    // Returns fewer ids than asked for if the player has fewer heroes.
    static std::vector<int64_t> heroes(size_t count) {
        std::vector<int64_t> uids;
        for (const Hero* hero : HeroManager::instance().getAllHeroGotWithSort()) {
            if (uids.size() < count) uids.push_back(hero->getUid());
        }
        return uids;
    }
    static bool guards(const WarMap& war, int city, int64_t troop) {
        return std::ranges::count(war.getCity(city)->getGuardTroops(), troop, &LegionTroop::getId) > 0;
    }
};

}  // namespace

TEST_F(OfflineWarTest, OfflineServerRefillsAndMovesFormations) {
    start(GameMapType::kEmperorMap);
    LegionMapManager& war = LegionMapManager::instance();
    ASSERT_EQ(scene().getName(), "LegionScene");
    ASSERT_FALSE(scene().isLoading());
    // Starting with kEmperorMap leads to the same scene and map type as the legion war.
    EXPECT_EQ(war.getMapType(), GameMapType::kLegionMap);
    const int home = war.getMyLegionCityId();
    EXPECT_EQ(war.getCity(home)->getBuildType(), LegionBuildType::kMainCity);
    EXPECT_TRUE(war.getCity(118)->isOur());
    EXPECT_EQ(war.getLegion(war.getCity(119)->getLegionId())->getName(), "group2");

    const std::vector<int64_t> uids = heroes(2);
    war.onUpdateBianDuiRequest(2, uids, "先锋");  // the first formation stays empty
    // Fetches the troop anew at each use, so that no check reads an object kept from before a
    // reply. The id below ties the checks to one troop.
    const auto troop = [&]() -> const LegionTroop& { return *war.getBianDui(2)->getTroop(); };
    const int64_t id = troop().getId();
    EXPECT_GT(troop().getTotalMaxHp(), 0);
    war.onAddBianDuiResRequest(2, {300, 0}, home);
    war.onAddHpSpeedTroopRequest(2);
    // The two waits enclose the end of the refill: it still runs after 299 seconds and is over
    // after 302, with all 300 soldiers added.
    wait(299);
    EXPECT_EQ(troop().getState(), LegionTroopState::kAddHp);
    wait(3);
    EXPECT_EQ(troop().getState(), LegionTroopState::kDefensive);
    EXPECT_EQ(troop().getTotalHp(), 300);
    EXPECT_TRUE(guards(war, home, id));

    war.onCreateMarchRequest({.biandui = 2, .resList = {300}, .fromCity = home, .toCity = 118});
    // The troop leaves the guards as soon as the march is created, not when it arrives.
    EXPECT_FALSE(guards(war, home, id));
    const int64_t march = troop().getMarchId();
    war.onMarchAddSpeedRequest(march);
    war.onMarchAddSpeedRequest(march);
    EXPECT_EQ(war.getMarch(march)->getLeftTime(), 75);
    // Two seconds more than the 75 that are left, so the march is surely over and removed.
    wait(77);
    EXPECT_EQ(war.getMarch(march), nullptr);
    EXPECT_TRUE(guards(war, 118, id));
}

TEST_F(OfflineWarTest, OfflineServerConvertsAndGarrisonsCities) {
    start(GameMapType::kLegionMap);
    // A const reference is enough for reading; requests change the manager and therefore go
    // through instance(), which is the same object.
    const LegionMapManager& war = LegionMapManager::instance();
    LegionMapManager::instance().onRebuildCityRequest(118, LegionBuildType::kWarehouse);
    EXPECT_EQ(war.getCity(118)->getBuildType(), LegionBuildType::kWarehouse);
    LegionMapManager::instance().onClearChengFangCreateTimeRequest(118);
    // Has to stop the test on failure, because front() of an empty list is undefined.
    ASSERT_EQ(war.getCity(118)->getChengFangList().size(), 1U);
    LegionMapManager::instance().onTrainChengFangOnceKeyRequest(118);
    EXPECT_EQ(war.getCity(118)->getChengFangList().front().getQuality(), 4);
    // Requests without a reply must not block touches.
    LegionMapManager::instance().onUpgradeCityRequest(118);
    LegionMapManager::instance().onGetCityBattleReportRequest(118);
    EXPECT_FALSE(scene().isTouchLocked());

    server().createEnemyMarch({.fromCity = 119, .toCity = 118, .resNum = 500});
    EXPECT_EQ(war.getEnemyMarchArmyToMyCity().size(), 1U);
    // The city goes to the legion named here, which isn't the player's, so isOur() becomes false.
    server().changeCityToOur(118, "group3");
    EXPECT_FALSE(war.getCity(118)->isOur());
    server().changeCityToMy(118);
    EXPECT_TRUE(war.getCity(118)->isOur());
}

TEST_F(OfflineWarTest, OfflineServerStationsFormationsInRescueWar) {
    start(GameMapType::kRescueMap);
    RescueMapManager& war = RescueMapManager::instance();
    ASSERT_EQ(scene().getName(), "RescueEmperorScene");
    EXPECT_EQ(FamilyManager::instance().getMyFamilyId(), 22345);
    EXPECT_EQ(war.getMyLegionId(), 22345);
    EXPECT_EQ(war.getMapLevel(), 1);
    EXPECT_TRUE(war.getCity(8)->isOur());
    war.onGarrisonRequest(1, 8);  // ignored, because the formation is still empty
    war.onUpdateBianDuiRequest(1, heroes(6), "先锋");
    war.onGarrisonRequest(1, 8);
    const LegionTroop& troop = *war.getBianDui(1)->getTroop();
    // Garrisoning fills the formation completely; no refill is requested here, unlike in the
    // legion war.
    EXPECT_EQ(troop.getTotalHp(), troop.getTotalMaxHp());
    EXPECT_TRUE(guards(war, 8, troop.getId()));
    war.onCreateMarchRequest({.biandui = 1, .resList = {300}, .fromCity = 8, .toCity = 5});
    EXPECT_EQ(troop.getState(), LegionTroopState::kMarch);
    EXPECT_FALSE(scene().isTouchLocked());
}
