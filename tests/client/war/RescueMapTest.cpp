/*
 * Tests the rescue war from its tables up to its scene. The first tests check that the map's data
 * is consistent and that pushes, orders and replies change the war and notify its observers. The
 * later ones open the scene with enter() and check how taps and further pushes change targets,
 * menus and warnings. Pushes may come before or after enter(): the scene takes over the present
 * state and then follows each change.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "RescueWar/RescueEmperorCityView.h"
#include "WarMap/GameMapManager.h"
#include "proto/LegionMap.pb.h"
#include "proto/RescueMap.pb.h"
#include "shared/war/RescueTables.h"
#include "support/RescueTest.h"
#include "support/WarTest.h"

namespace {

class RescueMapTest : public RescueTest {
protected:
    static RescueEmperorCityView& cityView(const RescueEmperorScene& map, int city) {
        return map.getCityNode(city)->need<RescueEmperorCityView>("RescueEmperorCityView");
    }
    // An enemy's troop marches to a city and needs this many seconds.
    void march(int id, int to, int seconds) {
        // The troop is pushed first because the march refers to it by its id. Several marches may
        // share troop 90.
        push<msg::msgs14001>(
            "update_troop_list { id: 90 role_id: 200 type: 1 state: 3 card_list { id: 1 pos: 1 hp: 5 } }");
        push<msg::msgs14010>("update_march_list { id: " + std::to_string(id) + " troop_id: 90 from_city: 7 to_city: " +
                             std::to_string(to) + " starttime: " + std::to_string(now()) +
                             " endtime: " + std::to_string(now() + seconds) + " }");
    }
};

}  // namespace

// Checks that roads lead both ways, that each city stands on its own land, and that no cell belongs to two cities.
TEST_F(RescueMapTest, TablesOfMapFitTogether) {
    const RescueEmperorScene& map = enter();
    std::set<int> cells;
    for (int id = 1; id <= RescueMapManager::kCitys; ++id) {
        ASSERT_NE(map.getCityNode(id), nullptr) << id;
        for (const int next : RescueEmperorCityConfig::find(id)->neighborhood)
            EXPECT_EQ(std::ranges::count(RescueEmperorCityConfig::find(next)->neighborhood, id), 1)
                << id << " " << next;
        const Vec place = map.getCityNode(id)->getBoundingBox().getCenterXY();
        // Cells are diamonds, 250 wide and 150 high. The point (1125, 600) gives 4 - 4.5 = -0.5
        // and 4.5 + 4 = 8.5, so x is -1, y is 8 and the key is -1 * 1000 + 8 = -992. Without
        // floor, the cast would round -0.5 to 0 and name a wrong cell.
        const auto x = static_cast<int>(std::floor(place.y / 150 - place.x / 250));
        const auto y = static_cast<int>(std::floor(place.x / 250 + place.y / 150));
        EXPECT_EQ(std::ranges::count(war().getCityCeils(id), x * 1000 + y), 1) << id << " isn't on its own land";
        // insert() reports false for a cell that is already in the set, whether it came from
        // another city or from this one.
        for (const int cell : war().getCityCeils(id)) EXPECT_TRUE(cells.insert(cell).second) << id << " " << cell;
    }
    // All 19 cities are reached from city 1, so the map has no separate part. Ownership doesn't
    // limit this list, unlike getMapAroundCity.
    EXPECT_EQ(MapPath::getAroundCityList(war(), 1, RescueMapManager::kCitys).size(), 19U);
}

TEST_F(RescueMapTest, CityPushKeepsBuildingAndUpdatesProtection) {
    EXPECT_EQ(&warMap(GameMapType::kRescueMap), &war());
    EXPECT_EQ(war().getCity(1)->getBuildType(), LegionBuildType::kMainCity);
    EXPECT_EQ(war().getCity(2)->getBuildType(), LegionBuildType::kNone);
    EXPECT_TRUE(war().getCity(3)->isInProtected());
    // Neither entry names a building, and city 1 must keep its own. City 3 comes without a state,
    // which ends its protection.
    push<msg::msgs14002>("city_list { city_id: 1 group_id: 7 state: 1 } city_list { city_id: 3 }");
    EXPECT_EQ(war().getCity(1)->getBuildType(), LegionBuildType::kMainCity);
    EXPECT_TRUE(war().getCity(1)->isFighting());
    EXPECT_FALSE(war().getCity(3)->isInProtected());
}

TEST_F(RescueMapTest, FormationsMarchOnlyThroughOwnCities) {
    // City 3 is protected, and city 14 isn't next to a city of the player's legion.
    EXPECT_EQ(MapPath::getMapAroundCity(war(), 1), (std::vector{2, 6, 7, 19}));
    EXPECT_TRUE(MapPath::getMapAroundCity(war(), 7).empty());
    const auto path = MapPath::getPath(war(), 1, 7, LegionTransType::kHp);
    ASSERT_TRUE(path);
    EXPECT_EQ(path->getDistance(), 2.5);  // one step into an own city, one into an enemy's
    // A distance of 2.5 costs 100, which is 40 for each unit. Food is free in this war, even for
    // 5000 soldiers.
    EXPECT_EQ(path->getCostTime(), 100);
    EXPECT_EQ(path->getCostFood(5000), 0);
    EXPECT_FALSE(MapPath::getPath(war(), 1, 14, LegionTransType::kHp));
}

TEST_F(RescueMapTest, OrdersAreSentAndRepliesNotifyObservers) {
    // Records what the observers are told. take() also empties the log, so each check sees only
    // the news since the last one.
    WarLog log(war());
    war().onGarrisonRequest(1, 2);
    EXPECT_SENT("msgc14005", "index: 1 city_id: 2");
    reply<msg::msgs14005>("index: 1 city_id: 2");
    EXPECT_EQ(log.take(), "posted 1");
    war().onInvestigateCityInfoRequest(5);
    EXPECT_SENT("msgc14026", "city_id: 5");
    reply<msg::msgs14026>("city_id: 5 troop_count: 3 total_force: 4500");
    EXPECT_EQ(log.take(), "looked at 5");
    EXPECT_EQ(war().getRescuCity(5)->getInvestigateCityInfo().soldiers, 4500);
    war().onCreateMarchRequest({.biandui = 1, .resList = {300}, .fromCity = 1, .toCity = 7});
    // The single entry of resList is filled up with zeros to six.
    EXPECT_SENT("msgc14009",
                "index: 1 res_type: 1 res_list: 300 res_list: 0 res_list: 0 res_list: 0 res_list: 0 res_list: 0 "
                "from_city: 1 to_city: 7");
    // A refused march must not be reported to the observers as a success.
    reply<msg::msgs14009>("err_code: 14009");
    EXPECT_EQ(log.take(), "");
}

TEST_F(RescueMapTest, MapIsClosedWhenLegionIsOut) {
    WarLog log(war());
    push<msg::msgs14024>(R"(group_id: 7 rank: 3 name: "桃园")");
    EXPECT_FALSE(war().isInit());
    EXPECT_EQ(log.take(), "exit 7 known, out");
    // A closed map ignores pushes, so the observers hear nothing about city 1.
    push<msg::msgs14002>("city_list { city_id: 1 group_id: 8 }");
    EXPECT_EQ(log.take(), "");
    war().enter();
    EXPECT_SENT("msgc14000", "");
    reply<msg::msgs14000>("err_code: 14000");
    EXPECT_EQ(log.take(), "refused 14000");
}

// ---------------------------------------------------------------- the scene

TEST_F(RescueMapTest, ProtectedCitiesAreNoTargets) {
    // State 2 protects city 6, which would otherwise be a target, as the push without a state
    // shows below.
    push<msg::msgs14002>("city_list { city_id: 6 group_id: 7 state: 2 }");
    RescueEmperorScene& map = enter();
    map.enterSelectMode({.biandui = 1, .resList = {300}, .fromCity = 1});
    EXPECT_EQ(map.getTargets(), (std::set{2, 7, 19}));
    push<msg::msgs14002>("city_list { city_id: 6 group_id: 7 }");  // the protection of city 6 ends
    EXPECT_EQ(map.getTargets(), (std::set{2, 6, 7, 19}));
    EXPECT_TRUE(isShown(map, "sceneUI.selectcity"));
    for (const char* group : {"player_info", "smallmap", "biandui", "goto", "kills"})
        EXPECT_FALSE(isShown(map, std::string("sceneUI.") + group)) << group;
    // City 5 isn't among the targets, so the tap gives only a tip, and the selection stays open
    // until it is closed.
    tap(cityView(map, 5), "city");
    EXPECT_EQ(tips().back(), "该城池不在路线中");
    tap(map, "sceneUI.selectcity.close");
    EXPECT_TRUE(isShown(map, "sceneUI.smallmap"));
}

TEST_F(RescueMapTest, TapOnNameOrArrowSelectsOnlyFrontCity) {
    RescueEmperorScene& map = enter();
    const auto isChosen = [this, &map](int city) { return isShown(cityView(map, city), "choose"); };
    tap(cityView(map, 2), "plate");
    EXPECT_TRUE(isChosen(2));
    wait(0.5f);
    Node &one = *map.getCityNode(1), &other = *map.getCityNode(2);
    // With equal orders it would be unclear which city is in front, and the test would prove
    // nothing.
    ASSERT_NE(one.getLocalZOrder(), other.getLocalZOrder());
    const int front = one.getLocalZOrder() > other.getLocalZOrder() ? 1 : 2;
    // Puts both name plates on the same point, so the tap on the plate of city 1 hits city 2 as
    // well. Only the one in front may react; 3 - front is the other city, as 3 - 1 = 2.
    other.setPosition(one.getPosition());
    tap(cityView(map, 1), "plate");
    EXPECT_TRUE(isChosen(front));
    EXPECT_FALSE(isChosen(3 - front));

    map.enterSelectMode({.biandui = 1, .resList = {300}, .fromCity = 1});
    wait(0.5f);
    tap(cityView(map, 7), "target");
    EXPECT_NE(scene().getDialog("RescuEmbattlePanel"), nullptr);
}

TEST_F(RescueMapTest, CityMenuOffersWatchingDuringFight) {
    RescueEmperorScene& map = enter();
    tap(cityView(map, 2), "city");
    EXPECT_TRUE(isShown(map, "troops"));
    EXPECT_FALSE(isShown(map, "guanzhan"));
    // City 2 and the main city are both fighting, so the difference in their menus comes from the
    // kind of city.
    push<msg::msgs14002>("city_list { city_id: 2 group_id: 7 state: 1 } city_list { city_id: 1 group_id: 7 state: 1 }");
    tap(cityView(map, 2), "city");
    EXPECT_FALSE(isShown(map, "troops"));
    EXPECT_TRUE(isShown(map, "guanzhan"));
    tap(cityView(map, 1), "city");
    EXPECT_TRUE(isShown(map, "troops"));  // in the main city, also during a fight
}

TEST_F(RescueMapTest, InvestigationShowsTroopsOfCity) {
    RescueEmperorScene& map = enter();
    tap(cityView(map, 7), "city");
    tap(map, "zhencha");
    EXPECT_SENT("msgc14026", "city_id: 7");
    reply<msg::msgs14026>("city_id: 7 troop_count: 3 total_force: 45000");
    EXPECT_EQ(textOf(cityView(map, 7), "armydetails"), "3队 4.5万");
    tap(cityView(map, 5), "city");
    // Choosing another city doesn't remove the result; only news about city 7 itself does.
    EXPECT_EQ(textOf(cityView(map, 7), "armydetails"), "3队 4.5万");
    push<msg::msgs14002>("city_list { city_id: 7 group_id: 8 }");
    EXPECT_FALSE(isShown(cityView(map, 7), "armydetails"));
    // Without total_force the city has no soldiers, so it counts as empty in spite of the three
    // troops.
    reply<msg::msgs14026>("city_id: 7 troop_count: 3");
    EXPECT_FALSE(isShown(cityView(map, 7), "armydetails"));
    EXPECT_EQ(tips().back(), "无任何部队");
}

TEST_F(RescueMapTest, ThreatenedCityHasOneWarningForFirstAttack) {
    // The later attack is pushed first, so the warning has to look for the earliest arrival and
    // can't take the first march in the list.
    march(70, 6, 600);
    march(71, 6, 300);
    const RescueEmperorScene& map = enter();
    const Node& warnings = map.need("sceneUI.Dangerous");
    EXPECT_EQ(warnings.getChildren().size(), 1U);
    EXPECT_EQ(textOf(warnings, "LegionMarchDangerView.number"), "×2");
    // The first attack comes after 300 seconds. Opening the scene takes some of them, so slightly
    // less than five minutes are left, and the seconds are cut off because they may vary.
    EXPECT_EQ(textOf(warnings, "LegionMarchDangerView.time").substr(0, 5), "00:04");  // without the seconds
    // The city now belongs to legion 8, so its attackers no longer concern the player.
    push<msg::msgs14002>("city_list { city_id: 6 group_id: 8 }");
    EXPECT_FALSE(isShown(map, "sceneUI.Dangerous"));
}
