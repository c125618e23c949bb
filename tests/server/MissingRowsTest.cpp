/*
 * Plays the game on tables that lack rows, and expects that a request is refused without cost or
 * that everything else goes on. The fixture's remove() puts a shortened copy of a table in place
 * through OwnFiles, and files.clear() brings the full tables back. Several tests first build up a
 * state with full tables, then remove rows, and then call reload() on the states of the role or
 * the world, so that saved data meets tables that no longer fit it. The order of these steps is
 * what each of them tests.
 */
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>

#include "People.h"
#include "ServerTest.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "items/WarBoxes.h"
#include "legion/Legions.h"
#include "platform/Files.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Activity2.pb.h"
#include "proto/Building.pb.h"
#include "proto/Copy.pb.h"
#include "proto/Fabao.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/LegionMap1.pb.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "proto/Monster.pb.h"
#include "proto/Quest.pb.h"
#include "proto/Recruit.pb.h"
#include "proto/Shop.pb.h"
#include "proto/Towermaster.pb.h"
#include "proto/Vip.pb.h"
#include "proto/type2.pb.h"
#include "shared/activities/AchieveTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/territory/TerrTypes.h"
#include "support/OwnFiles.h"
#include "territory/Buildings.h"
#include "war/LegionWarRules.h"

namespace {
// The offer below reads this flag at each call, so a test can switch the failure on and off
// although the mission line exists for the whole run of the program.
bool g_isBroken = false;
// Missions that can't be counted while g_isBroken is true.
const MissionLine broken({.type = static_cast<AchieveType>(999),
                          .table = missionsOf<RoleMissionConfig>,
                          .offer = [](Peer&) -> std::vector<int> {
                              // Without the flag, the list is empty, so this line adds no mission
                              // to the other tests.
                              if (g_isBroken) throw std::runtime_error("a mission without its row");
                              return {};
                          }});
}  // namespace

// Tables can lack rows that the code, other tables or a saved world name. Everything that doesn't need such a row must
// still work.
class MissingRowsTest : public ServerTest {
protected:
    // Removes the rows with these values in a column.
    void remove(const std::string& table, const char* column, const std::set<int>& values) {
        const std::string file = "tables/" + table + ".json";
        const nlohmann::json all = nlohmann::json::parse(*Files::read(file));
        nlohmann::json rows = nlohmann::json::array();
        for (const nlohmann::json& row : all.at("rows")) {
            // at() throws if a row doesn't have the column, so a misspelt column fails the test
            // instead of removing nothing. A value that no row has is ignored. For example, {2, 9}
            // turns the rows 1, 2, 3 into 1, 3.
            if (!values.contains(row.at(column))) rows.push_back(row);
        }
        // The new file holds nothing but the rows. Any other key at the top of the table's file is
        // left out.
        files.write(file, nlohmann::json{{"rows", rows}}.dump());
    }
    // Tests call this after they have removed rows, as a sign that ordinary play still works.
    void expectVictory() { EXPECT_TRUE(has(ask<msg::msgc10701>("copy_id: 1"), "win: true")); }

    OwnFiles files;
};

TEST_F(MissingRowsTest, ActivityWithoutRowIsClosed) {
    // The space after the 9 keeps this text from matching a longer id such as 90.
    EXPECT_TRUE(has(ask<msg::msgc12009>(), "activity_id: 9 "));
    remove("ActivityTypeConfig", "id", {9, 70, 71, 115, 116});
    EXPECT_FALSE(has(ask<msg::msgc12009>(), "activity_id: 9 "));
    expectVictory();
    pass(8 * 86400);
}

TEST_F(MissingRowsTest, BrokenMissionDoesNotEndFight) {
    g_isBroken = true;
    // The offer throws while the victory is counted for missions. The fight must still take its
    // cost and pay its reward, and the two checks below look for one of each.
    expectVictory();
    EXPECT_TRUE(has(gains(), "军令 -"));
    EXPECT_TRUE(has(gains(), "金币 +"));
    // The flag is global and outlives this test, so it must be reset before other tests run.
    g_isBroken = false;
    // The victory happened while the flag was set, so this count shows that the broken line didn't
    // stop the counting either.
    EXPECT_EQ(timesDone(player, ProgressType::kStageWon), 1);
}

TEST_F(MissingRowsTest, RefusedRequestsCostNothing) {
    // A large stock comes first, so that the refusal below can't come from a lack of these items.
    setItems(116, 1000);
    remove("CardRecruitConfig", "country_id", {1});
    EXPECT_TRUE(has(ask<msg::msgc11801>("country_id: 1 type: 2"), "err_code"));
    EXPECT_EQ(gains(), "");
    setItems(9181, 1000);
    remove("TargetConfig", "id", {90001});
    command("activity 9 1");
    EXPECT_TRUE(has(ask<msg::msgc12014>("activity_id: 9 id: 1"), "err_code"));
    EXPECT_EQ(gains(), "");
}

TEST_F(MissingRowsTest, DrawsWithoutPrizesCostNothing) {
    command("level 64");
    for (const char* activity : {"activity 46 1", "activity 112 1", "activity 113 1"}) command(activity);
    const int redTicket = argOf("red_hero_cost_item");
    giveItems(player, {{9001, 10}, {299, 10}, {redTicket, 10}});
    // The same three requests run twice, first without their prizes and then with full tables. The
    // second round proves that the first one failed because of the rows, and not because an
    // activity was closed or a ticket was missing.
    const std::vector draws{std::function([this] { return ask<msg::msgc12039>("activity_id: 46 draw_times: 10"); }),
                            std::function([this] { return ask<msg::msgc12053>("draw_times: 10"); }),
                            std::function([this] { return ask<msg::msgc12062>("draw_times: 10"); })};
    remove("OneArmItemConfig", "position", {2});
    // The server itself names the pool that it draws from now. It is asked before the table
    // changes, and only the rows of this pool go, so the table isn't empty unless it has no other
    // pool.
    remove("AnimalsActivityItemConfig", "reward_pool", {get<msg::msgs12056, msg::msgc12056>().pool_id()});
    remove("RedHeroActivityItemConfig", "reward_pool", {get<msg::msgs12061, msg::msgc12061>().pool_id()});
    for (const auto& draw : draws) {
        EXPECT_TRUE(has(draw(), "err_code"));
        EXPECT_EQ(gains(), "");
    }
    files.clear();
    for (const auto& draw : draws) {
        EXPECT_FALSE(has(draw(), "err_code"));
        // Now each draw must take something from the lord, which the refused draws above must not
        // do.
        EXPECT_TRUE(has(gains(), " -"));
    }
}

TEST_F(MissingRowsTest, RefiningWithoutProgressCostsNothing) {
    constexpr int kTreasure = 71001, kStone = 254;
    command("level 60");
    giveItems(player, {{kTreasure, 1}, {kStone, 100}});
    // The value stays in the table under another name, so a lookup by the old name finds nothing.
    files.replace("tables/ArgConfig.json", "one_refinery_add_progress", "other");
    EXPECT_TRUE(
        has(ask<msg::msgc10440>("cost_count: 1 item_id: " + std::to_string(uidOf(player, kTreasure))), "err_code"));
    EXPECT_EQ(gains(), "");
}

TEST_F(MissingRowsTest, GuardsWithoutHeroesCostNothing) {
    command("post 1");
    command("war 1 4");
    ask<msg::msgc13000>();
    ask<msg::msgc13014>("city_id: 1");
    remove("LegionDefenseNpcConfig", "quality", {1, 2, 4});
    for (const std::string& answer : {ask<msg::msgc13014>("city_id: 1"), ask<msg::msgc13013>("city_id: 1 pos: 1"),
                                      ask<msg::msgc13015>("city_id: 1")}) {
        EXPECT_TRUE(has(answer, "err_code"));
        EXPECT_EQ(gains(), "");
    }
}

TEST_F(MissingRowsTest, LegionWarGoesOnWithoutLevelsOfBuildings) {
    constexpr int kWarehouse = 2, kMine = 5, kTower = 4, kBarracks = 153;
    command("post 1");
    command("war 1 4");
    const auto map = [this] { return get<msg::msgs13000, msg::msgc13000>().map(); };
    const auto city = [&map](int id) {
        // The answer is kept in a variable because the city is looked up inside its list. The
        // caller gets a copy of the city, which stays valid after this message is gone.
        const msg::legionmap now = map();
        return *findIn(now.city_list(), id, &msg::legioncity::city_id);
    };
    map();
    command("war_city 4");
    ask<msg::msgc13017>("city_id: 4 build_type: 4");
    command("war_muster 1");
    LegionWar& war = *legionWars().find(player);
    // Both buildings get the same amount of work, so the row 302 removed below makes the only
    // difference: the barracks reach level 2, and the warehouse stays at 1 until the row is back.
    for (const int id : {kWarehouse, kBarracks}) {
        ask<msg::msgc13020>("city_id: " + std::to_string(id));
        war.changeCity(id).set_jianshedu(100'000);
    }
    command("war_enemy 4");
    // The result of the search is used without a check, so a march to the tower must exist. The
    // command above has to come before the first call.
    const auto enemies = [&] {
        const msg::legionmap now = map();
        return findIn(now.march_list(), kTower, &msg::legionmarch::to_city)->res_num();
    };
    // These values are taken while the tables are still full. Later checks compare with them to
    // see what went on and what stood still.
    const int64_t food = map().geren().food(), ore = city(kMine).ore_num(), marching = enemies();
    remove("LegionChangeLevelConfig", "id", {302});
    remove("LegionTechnologyConfig", "id", {20301, 40801, 80601});  // recruits, pause between arrows, room for ore
    pass(10);
    EXPECT_EQ(city(kWarehouse).level(), 1);
    EXPECT_EQ(city(kBarracks).level(), 2);
    // The food has all its rows and must go on growing. The ore lacks the row for its room and the
    // arrows lack the row for their pause, so the ore and the marching enemies must stay exactly
    // as they were.
    EXPECT_GT(map().geren().food(), food);
    EXPECT_EQ(city(kMine).ore_num(), ore);
    EXPECT_EQ(enemies(), marching);
    files.clear();
    pass(10);
    EXPECT_EQ(city(kWarehouse).level(), 2) << "the work must not be lost";
    EXPECT_GT(city(kMine).ore_num(), ore);
}

TEST_F(MissingRowsTest, WarBoxIsReplacedByNearestOne) {
    EXPECT_TRUE(has(ask<msg::msgc11212>(), "box_id: 3"));
    remove("WarBoxConfig", "id", {2, 3});
    reload(player.role().states);
    const std::string boxes = ask<msg::msgc11212>();
    // The slot must still hold a box after the reload. Only its kind may change, and it can't be 2
    // or 3, since both rows are gone.
    EXPECT_TRUE(has(boxes, "box_index: 1 "));
    EXPECT_FALSE(has(boxes, "box_id: 3"));
    // Opening the box shows that the replacement is a real one that pays, and not just an entry in
    // the list.
    ask<msg::msgc11211>("box_index: 1");
    EXPECT_TRUE(has(gains(), "战功 +"));
}

TEST_F(MissingRowsTest, LegionsExistWithoutRowOfBuilding) {
    remove("LegionBuildingConfig", "num", {10102, 10202});
    remove("ContributeConfig", "id", {2});
    expectVictory();
    EXPECT_GT(allLegions().size(), 1u);
    // Eight days contain at least one Monday, whatever day the test begins on.
    pass(8 * 86400);  // the officers build on Mondays
}

// Otherwise, formulas that divide by the number of soldiers would give armies without end.
TEST_F(MissingRowsTest, HeroesWithoutGrowthHaveSoldiers) {
    std::set<int> rows;
    for (const QualityStarConfig& row : QualityStarConfig::rows()) rows.insert(row.id);
    // The set is sorted, so its first element is the smallest id. It is taken out of the set of
    // rows to remove, and therefore its row is the only one that stays in the table.
    rows.erase(rows.begin());
    remove("QualityStarConfig", "id", rows);
    const FightSide army = armiesOf(lords().front()).front();
    for (const FightHero& hero : army.heroes) {
        EXPECT_GT(hero.maxSoldiers(), 0) << hero.heroId;
        // A number of soldiers without any sensible limit would pass the first check, so there is
        // an upper bound too.
        EXPECT_LT(hero.maxSoldiers(), 1'000'000) << hero.heroId;
    }
}

// The player would begin in one of the missing towns, and roads lead to all of them.
TEST_F(MissingRowsTest, LordsFightForMapWithoutSomeTowns) {
    remove("CityConfig", "num", {33, 41, 50, 59, 65, 77, 92, 103});
    ask<msg::msgc11204>();
    const auto towns = [this] {
        // Adds up the towns of all lords: lords with 2, 0 and 5 towns give 7. A town that passes
        // from one lord to another doesn't change the sum, so it grows only when lords take towns
        // that nobody held.
        int sum = 0;
        const auto map = get<msg::msgs11100, msg::msgc11100>();
        for (const msg::msgmaprole& lord : map.role_list()) sum += lord.city_list_size();
        return sum;
    };
    command("world_fight");
    const int before = towns();
    pass(900);
    EXPECT_GT(towns(), before);
}

// The lord was saved with other tables.
TEST_F(MissingRowsTest, SavedLordLosesOnlyWhatBelongsToMissingRows) {
    command("level 60");
    command("vip 2");
    // This copy remembers the hero's type, because the hero himself is expected to leave the list
    // when his row is gone.
    const msg::msghero hero = heroesOf(player)[0];
    command("building 4 7");
    EXPECT_TRUE(has(ask<msg::msgc11512>(), "id: 10102 "));
    ask<msg::msgc10505>();
    ask<msg::msgc14300>();
    ask<msg::msgc11504>("card_id: 7001 index: 1 type: 1 reward_level: 3");
    // The patrol must be under way before the rows go, because the end of this test expects its
    // finds.
    EXPECT_TRUE(player.hasReceived("card_id: 7001"));

    // Among these rows are the building, the technology, the VIP level and the hero that the lord
    // has at this moment, so his saved state names things that the tables no longer know.
    remove("TerrBuildTypeConfig", "uid", {4});
    remove("TerrTechnsConfig", "id", {10102});
    remove("TerrPatrolTypeConfig", "id", {3});
    remove("CrusadeConfig", "quality", {1, 2});
    remove("MythicalAnimalsAttributeConfig", "id", {100001});
    remove("VipConfig", "id", {2});
    remove("HeroConfig", "hero_id", {static_cast<int>(hero.type_id())});
    reload(player.role().states);
    // The login comes after the reload, so its rules also have to cope with a lord whose rows are
    // missing.
    RoleRule::runLogin(player);
    expectVictory();
    EXPECT_FALSE(has(ask<msg::msgc11512>(), "id: 10102 "));
    // The neighbouring technology must still be listed. An empty list would pass the check before
    // this one.
    EXPECT_TRUE(has(ask<msg::msgc11512>(), "id: 10103 "));
    EXPECT_FALSE(has(ask<msg::msgc14300>(), "type_id: 100001 "));
    pass(86400);
    ask<msg::msgc11509>("index: 1");
    EXPECT_TRUE(has(gains(), " +")) << "the patrol returns with its finds";

    EXPECT_FALSE(has(ask<msg::msgc11700>(), "vip_list { id: 2 "));
    // The first place must now belong to another hero, so the lord needs at least two heroes at
    // the start.
    EXPECT_NE(heroesOf(player)[0].type_id(), hero.type_id());
}

TEST_F(MissingRowsTest, SwordWithoutRowIsNotAddedToWornSword) {
    constexpr int kSword = 30001;
    const int64_t worn = uidOf(player, kSword);
    // The sword counts as worn once it carries the id of a hero.
    changeItem(player, worn, [](msg::msgbagitem& item) { item.set_equip_card_id(7001); });
    // This is counted after the change above, so that the difference at the end comes from the
    // gift alone.
    const int64_t left = countOf(player, kSword);
    remove("ItemConfig", "id", {kSword});
    giveItems(player, {{kSword, 1}});
    // The new sword must get an entry of its own. A 2 here would mean that it was stacked onto the
    // one that the hero wears.
    EXPECT_EQ(findItem(player, worn)->num(), 1);
    EXPECT_EQ(countOf(player, kSword), left + 1);
}

TEST_F(MissingRowsTest, AcceptedDecreeTaskWithoutRowIsRemoved) {
    command("activity 114 1");
    const auto state = [this] { return get<msg::msgs11912, msg::msgc11912>().decreearg(); };
    // The accepted task is the first offer and stays in that list too. Once its row is gone, it
    // must leave both lists: of 5 offers, 4 would remain and none would be accepted.
    const int task = state().cur_mission(0), offers = state().cur_mission_size();
    ask<msg::msgc11915>("id: " + std::to_string(task));
    remove("DecreeTaskConfig", "id", {task});
    reload(player.role().states);
    pass(1);
    EXPECT_EQ(state().self_mission_list_size(), 0);
    EXPECT_EQ(state().cur_mission_size(), offers - 1);
}

TEST_F(MissingRowsTest, LimitRecruitReplacesMissingHeroAndKeepsFavour) {
    command("activity 111 1");
    setItems(Item::diamond, 10'000);
    ask<msg::msgc12016>();
    const auto state = [this] { return get<msg::msgs12015, msg::msgc12015>("activity_id: 111"); };
    const auto before = state();
    // Without any favour, the last check would compare zero with zero and prove nothing.
    ASSERT_GT(before.favours(), 0);
    remove("LimitRecruitConfig", "item_id", {before.show_card_id(0)});
    reload(player.role().states);
    const int hero = state().show_card_id(0);
    EXPECT_NE(hero, before.show_card_id(0));
    // The replacement must be a hero whom the lord doesn't own, and the change must not hand him
    // over as a gift.
    EXPECT_EQ(std::ranges::count(heroesOf(player), hero, &msg::msghero::type_id), 0);
    EXPECT_EQ(state().favours(), before.favours());
}

// The building loses a level without its row. The lord has already paid for the next one.
TEST_F(MissingRowsTest, UpgradeWaitsForMissingLevelOfBuilding) {
    const auto level = [this] { return buildingLevel(player, TerrBuildType::kMinJu, 1); };
    ask<msg::msgc11501>("id: 4");
    remove("TerrBuildConfig", "id", {10403});
    reload(player.role().states);
    pass(86400);
    // A day is enough for the upgrade to end, but the building stays at 2 while the row is
    // missing. The finished work must not block the queue, so the next building can start.
    EXPECT_EQ(level(), 2);
    EXPECT_TRUE(has(ask<msg::msgc11501>("id: 5"), "queue { index: 1")) << "the queue is free";
    files.clear();
    reload(player.role().states);
    // No second upgrade is requested. The reload and the login with full tables must bring the
    // level that was paid for.
    RoleRule::runLogin(player);
    EXPECT_EQ(level(), 3);
}

TEST_F(MissingRowsTest, TowerSeatIsFreeWhenItsRowIsNew) {
    remove("TowerMasterConfig", "id", {4});
    // The world sets up its seats while row 4 is missing, so the row is new to it after
    // files.clear().
    ask<msg::msgc13800>();
    files.clear();
    // The seats belong to the world and not to a lord, so the world's states are reloaded here.
    reload(World::instance().states);
    command("tower 20");
    EXPECT_TRUE(has(ask<msg::msgc13801>("level: 4 " + cards()), "new_master_log"));
}

TEST_F(MissingRowsTest, SavedPavilionFollowsItsTable) {
    command("level 60");
    command("give 101 1000000");
    command("give 102 1000000");
    EXPECT_TRUE(has(ask<msg::msgc11311>("shop_type: 24 index: 3"), "index: 3 buy_times: 1"));
    remove("JRareStoreConfig", "shopping_order", {2});
    reload(player.role().states);
    const std::string offers = ask<msg::msgc11310>("shop_type: 24");
    EXPECT_FALSE(has(offers, "index: 2 "));
    // Purchases must stay with the index of their offer and not with its place in the list.
    // Without offer 2, offer 3 moves up to the second place. If places counted, its purchase would
    // now appear at offer 4.
    EXPECT_TRUE(has(offers, "index: 3 buy_times: 1"));
    EXPECT_TRUE(has(offers, "index: 4 buy_times: 0"));
}
