/*
 * The tests play a match through client requests, move the clock with pass so that marches, fights
 * and building work can finish, and then read the map again. SetUp enters the match, march and
 * marchTo send heroes, and commands such as world_fight, world_town and world_attack bring about a
 * situation without playing up to it. Some tests also call defeat on the realm itself, to remove a
 * lord at a chosen moment. Cities and armies held in variables are snapshots, so a test has to
 * call town() or map() again to see a change.
 */
#include <algorithm>
#include <cmath>

#include "People.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "proto/Fight.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "proto/Monster.pb.h"
#include "proto/Shop.pb.h"
#include "proto/hero2.pb.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/items/PlanTables.h"
#include "war/OwnRealm.h"

// The match on the world map (争霸赛). The player's main town is 33. Towns 40 and 34 are next to it.

namespace {

class RealmRulesTest : public ServerTest {
protected:
    void SetUp() override {
        ask<msg::msgc11204>();
        // Entering the match sends messages too. They are dropped here so that a test counts only
        // what follows.
        clearReceived();
    }
    msg::msgs11100 map() { return get<msg::msgs11100, msg::msgc11100>(); }
    // Fetches the whole map for each call and returns a copy, because the map is a local variable.
    // The id must be on the map, since the result of the search is not checked.
    msg::msgcity town(int id) {
        const msg::msgs11100 now = map();
        return *std::ranges::find(now.city_list(), id, &msg::msgcity::city_id);
    }
    // Each army keeps the position it had in its snapshot. The reply contains "object {" if the
    // march has begun and an err_code line if it was refused, so callers can compare the string
    // directly.
    std::string march(const std::vector<msg::msgarmy>& armies, int from, int to) {
        msg::msgc11107 request;
        request.set_from_city_id(from);
        request.set_to_city_id(to);
        for (const msg::msgarmy& army : armies) {
            request.add_army_id_list(army.id());
            request.add_pos_list(army.pos());
        }
        return ask<msg::msgc11107>(request.ShortDebugString());
    }
    // Sends all heroes of a town to another town.
    std::string marchTo(int town, int from = 33) {
        // The parameter town hides the method of the same name, so the call needs this->.
        const msg::msgcity home = this->town(from);
        return march({home.army_list().begin(), home.army_list().end()}, from, town);
    }
};

}  // namespace

TEST_F(RealmRulesTest, ConqueredTownCanBeBuiltUpAndGivesIncome) {
    EXPECT_EQ(marchTo(40), "err_code: 保护时间内不能攻城");  // the towns are still protected
    command("world_fight");
    EXPECT_EQ(marchTo(1), "err_code: 只能前往相邻的城池");  // too far away
    const std::string army = "army_id_list: " + std::to_string(town(33).army_list(0).id());
    EXPECT_EQ(ask<msg::msgc11107>("from_city_id: 33 to_city_id: 40 pos_list: 1 pos_list: 2 " + army + " " + army),
              "err_code: 没有足够的兵力")
        << "the same army must not be sent twice";
    // The map doesn't show the garrison of a foreign town. The reply to the scout below does
    // contain it.
    EXPECT_TRUE(town(40).army_list().empty());
    const auto scouted = get<msg::msgs11101, msg::msgc11101>("city_id: 40");
    EXPECT_GT(scouted.city().army_list_size(), 0);
    // The scout rests for 10 seconds after each use. The map carries the same time and the scouted
    // town, and a request for another town before then is refused.
    EXPECT_EQ(scouted.search_time(), now() + 10);
    EXPECT_EQ(std::pair(map().search_time(), map().search_city_list(0)), std::pair(now() + 10, 40));
    EXPECT_EQ(ask<msg::msgc11101>("city_id: 41"), "err_code: 斥候正在休息") << "he has to wait";
    const int64_t food = map().food();
    EXPECT_TRUE(has(marchTo(40), "object { id:"));
    EXPECT_LT(map().food(), food);
    EXPECT_EQ(marchTo(40), "err_code: 没有足够的兵力");  // no hero is left in the town
    // After 61 seconds the heroes have arrived and the siege is going on. The next 200 seconds are
    // enough to win it.
    pass(61);
    EXPECT_EQ(town(40).fighting_state(), 1);
    pass(200);
    EXPECT_EQ(town(40).owner_id(), player.role().id);
    EXPECT_EQ(town(40).army_list_size(), 6);
    for (const ProgressType type : {ProgressType::kCityAttacked, ProgressType::kCityTaken, ProgressType::kCityHeld})
        EXPECT_EQ(timesDone(player, type), 1) << static_cast<int>(type);

    EXPECT_EQ(ask<msg::msgc11103>("city_id: 40 pos: 11 building_type: 1"), "err_code: 这里不能建造");
    const int64_t coins = map().coin();
    EXPECT_TRUE(has(ask<msg::msgc11103>("city_id: 40 pos: 4 building_type: 2"), "building_type: 2"));
    // Building costs 1000 and the first upgrade 2500, so 3500 coins are gone after both. A town
    // can upgrade only one building at a time, which is why the next request fails.
    EXPECT_EQ(map().coin(), coins - 1000);
    EXPECT_TRUE(has(ask<msg::msgc11102>("city_id: 40 pos: 4"), "level_up_state: 1"));
    EXPECT_EQ(map().coin(), coins - 1000 - 2500);
    EXPECT_EQ(ask<msg::msgc11102>("city_id: 40 pos: 4"), "err_code: 城中已有建筑在升级");
    const int64_t before = map().food();
    // These 50 seconds complete the upgrade to level 2. The next refusal is therefore about the
    // mansion's level and no longer about work in progress.
    pass(50);
    EXPECT_GT(map().food(), before);
    // No building can have a higher level than the mansion.
    EXPECT_EQ(ask<msg::msgc11102>("city_id: 40 pos: 4"), "err_code: 建筑等级不能超过太守府");
    const int level = town(40).level();
    EXPECT_TRUE(has(ask<msg::msgc11104>("city_id: 40"), "level_up_state: 1"));
    ask<msg::msgc11303>("index: 6 item_num: 1 gold: 1 arg_list: 40");  // finishes the work
    // The finished work takes effect when time moves on, so one second has to pass before the
    // level is read.
    pass(1);
    EXPECT_EQ(town(40).level(), level + 1);
    ask<msg::msgc11303>("index: 1 item_num: 5 gold: 1");  // copper for the next level
    EXPECT_TRUE(has(ask<msg::msgc11102>("city_id: 40 pos: 4"), "level_up_state: 1"));
    ask<msg::msgc11303>("index: 5 item_num: 1 gold: 1 arg_list: 40");  // halves the 80 seconds
    const auto farm = [this] {
        const msg::msgcity at = town(40);
        return findIn(at.building_list(), 4, &msg::msgbuilding::pos)->level();
    };
    // Half of 80 seconds is 40. After 39 the farm must still have level 2, and one second later
    // level 3.
    pass(39);
    EXPECT_EQ(farm(), 2);
    pass(1);
    EXPECT_EQ(farm(), 3);
}

// The client computes the shown income with this bonus.
TEST_F(RealmRulesTest, BonusOfTierCountsForAllBuildings) {
    command("world_end 1");
    command("tier 20");
    ask<msg::msgc11204>();
    // Called for its side effect: the reply lands in player.texts, which the loop searches for the
    // bonus of each building type.
    map();
    for (const char* building : {"1", "2", "3", "4"})
        EXPECT_TRUE(std::ranges::any_of(player.texts, [building](const std::string& text) {
            return has(text, "building_type: " + std::string(building) + " percent: 38");
        })) << building;
}

TEST_F(RealmRulesTest, BeastTakesPartInFightsOnWorldMap) {
    command("level 80");
    command("beast 100001 10 0");
    ask<msg::msgc14303>("type_id: 100001 pos: 1");
    command("world_fight");
    ask<msg::msgc11101>("city_id: 40");
    EXPECT_TRUE(has(marchTo(40), "object { id:"));
    pass(61);
    // The last entry of the reports is the newest fight. The player is the attacker there, so the
    // beast must appear on the attacking side.
    EXPECT_TRUE(has(fightReports().rbegin()->second.attack().ShortDebugString(), "card_type: 100001"));
}

TEST_F(RealmRulesTest, LossOfMainTownEndsMatch) {
    // A force_num of 0 takes a hero out of the garrison. Naming every army this way leaves the
    // main town without defenders, so the attack below is sure to take it.
    ask<msg::msgc11106>("city_id: 33 " + [this] {
        std::string all;
        const msg::msgcity home = town(33);
        for (const msg::msgarmy& army : home.army_list())
            all += "card_id: " + std::to_string(army.id()) + " force_num: 0 ";
        return all;
    }());
    EXPECT_TRUE(town(33).army_list().empty());
    command("world_attack");
    clearReceived();
    pass(62);
    EXPECT_EQ(std::ranges::count(received(), "msgs11132"), 1);
    EXPECT_TRUE(wasAnnounced("攻占了主城"));
    // The loss of the town and the end of the match are separate steps: msgs11132 comes with the
    // conquest and msgs11207 one second later. After that, requests for the map are refused.
    pass(1);
    EXPECT_EQ(std::ranges::count(received(), "msgs11207"), 1);
    ASSERT_EQ(letters("奖励补发").size(), 1u) << "the mail should contain the unopened reward box";
    EXPECT_GT(letters("奖励补发").front().reward_list_size(), 0);
    EXPECT_EQ(ask<msg::msgc11107>(), "err_code: 您不在争霸赛的地图上");
}

TEST_F(RealmRulesTest, LostTownIsAnnouncedWithItsConqueror) {
    command("world_fight");
    for (const bool isGuarded : {false, true}) {
        command("world_town 34");
        if (isGuarded) {
            march({town(33).army_list(0)}, 33, 34);
            pass(WorldRules::marchTime(true));
            // The town gets a single soldier as its guard, so there is a real fight but the town
            // still falls. The first round covers a town without any guard.
            ask<msg::msgc11106>("city_id: 34 card_id: " + std::to_string(town(34).army_list(0).id()) + " force_num: 1");
        }
        command("world_attack 34");
        clearReceived();
        // The exact duration of the attack doesn't matter here. The loop steps by single seconds
        // and gives up after 400.
        for (int step = 0; step < 400 && !wasAnnounced("失守，被"); ++step) pass(1);
        EXPECT_NE(town(34).owner_id(), player.role().id);
    }
}

// The other lords continue while the server is off or the player is offline.
TEST_F(RealmRulesTest, ComputerLordsContinueWhilePlayerIsOffline) {
    const auto towns = [this] {
        const msg::msgs11100 now = map();
        int sum = 0;
        for (const msg::msgmaprole& lord : now.role_list()) sum += lord.city_list_size();
        return sum;
    };
    command("world_fight");
    const int before = towns();
    const auto role = World::instance().accounts.begin()->second.roles.front();
    player.leave();
    World::instance().pass(900);
    // The order matters: the world runs on for 900 seconds without the player, the due rules are
    // carried out, and only then does he enter. Messages are cleared between enter and runLogin,
    // so the count covers the login alone.
    World::instance().runDueRules();  // each login calls this function before the player enters
    player.enter(role);
    clearReceived();
    RoleRule::runLogin(player);
    EXPECT_EQ(std::ranges::count(received(), "msgs11117"), 0)
        << "after the login he gets the current map, not the marches that he missed";
    EXPECT_GT(towns(), before);
}

// A defeated lord also loses a town that is under siege at that moment, but only after the fight. The heroes of his
// allies then leave the town.
TEST_F(RealmRulesTest, DefeatedLordAlsoLosesBesiegedTown) {
    // Index 0 of the role list is the player, so 1 and 2 are two different computer lords.
    const msg::msgs11100 now = map();
    const int64_t ally = now.role_list(1).id(), victor = now.role_list(2).id();
    // Relation type 3 is an alliance and 2 makes the other lord a vassal. The lord answers after
    // some seconds, so time has to pass before the town is handed to him and the player's heroes
    // may enter it as friends.
    ask<msg::msgc11112>("target_id: " + std::to_string(ally) + " relation_type: 3");
    pass(5);
    command("world_town 34 " + std::to_string(ally));
    marchTo(34);
    pass(WorldRules::marchTime(true));
    ASSERT_EQ(town(34).army_list_size(), 6);
    command("world_attack 34");
    for (int step = 0; step < 60 && town(34).fighting_state() == 0; ++step) pass(5);
    ASSERT_GT(town(34).fighting_state(), 0);
    // The defeat has to happen while the siege is running, which the check before it makes
    // certain. Without a fight the town would not show the delayed change of owner.
    realmOf(player)->defeat(ally, victor);
    ASSERT_EQ(town(34).owner_id(), ally) << "the town changes its owner only after the fight";
    for (int step = 0; step < 60 && town(34).fighting_state() > 0; ++step) pass(5);
    EXPECT_NE(town(34).owner_id(), ally);
    const msg::msgcity left = town(34);
    EXPECT_EQ(std::ranges::count(left.army_list(), player.role().id, &msg::msgarmy::owner_id), 0);
}

TEST_F(RealmRulesTest, TownsOfDefeatedLordCountForMissions) {
    constexpr int kCapital = 2;
    const int64_t beaten = map().role_list(1).id();
    command("world_fight");
    // Both towns go to the lord who is about to be beaten. Town 2 counts as a capital and 60
    // doesn't, so the defeat below adds two held towns but only one capital.
    for (const int town : {kCapital, 60}) command("world_town " + std::to_string(town) + " " + std::to_string(beaten));
    const int64_t held = timesDone(player, ProgressType::kCityHeld), coins = map().coin();
    realmOf(player)->defeat(beaten, player.role().id);
    constexpr double kShare = 0.4;  // for a player of tier 5
    // The reward grows by a tenth for each level of the beaten lord. At level 5 it would be 4000 *
    // 1.5 * 0.4 = 2400 coins.
    EXPECT_EQ(map().coin(), coins + std::lround(4000 * (1 + map().role_list(1).level() / 10.0) * kShare));
    ASSERT_EQ(town(kCapital).owner_id(), player.role().id);
    EXPECT_EQ(timesDone(player, ProgressType::kCityHeld), held + 2);
    EXPECT_EQ(timesDone(player, ProgressType::kCapitalTaken), 1);
}

TEST_F(RealmRulesTest, ArmiesOfDefeatedLordConquerNoTown) {
    std::string men;
    const msg::msgs11100 before = map();
    const msg::msgcity home = town(33);
    // men is empty only for the first army, so that one keeps a single soldier and the others
    // leave the garrison. Even one surviving attack would then be enough to take the town.
    for (const msg::msgarmy& army : home.army_list())
        men += " card_id: " + std::to_string(army.id()) + " force_num: " + (men.empty() ? "1" : "0");
    ask<msg::msgc11106>("city_id: 33" + men);
    for (int army = 0; army < 2; ++army) command("world_attack");
    pass(WorldRules::marchTime(false));
    ASSERT_EQ(town(33).attack_list_size(), 2);
    const int64_t enemy = town(33).attack_list(0).owner_id();
    ASSERT_EQ(town(33).attack_list(1).owner_id(), enemy);
    // The victor must be a third lord. Index 1 is used unless he is the attacker himself, in which
    // case index 2 is taken.
    realmOf(player)->defeat(enemy, before.role_list(before.role_list(1).id() == enemy ? 2 : 1).id());
    pass(300);
    // The realm would be gone if the main town had fallen, because its loss ends the match.
    EXPECT_TRUE(realmOf(player)) << "the player should still have his main town";
}

TEST_F(RealmRulesTest, CoinsBoughtBetweenMatchesAreKeptForNextMatch) {
    // Ends the current match, enters a new one and returns the coins it starts with. The first
    // call gives the amount without any purchase, to which the later ones are compared.
    const auto copper = [this] {
        endRealm(player);
        ask<msg::msgc11204>();
        return map().coin();
    };
    const int64_t first = copper();
    endRealm(player);
    ask<msg::msgc11303>("index: 1 item_num: 2 gold: 1");
    EXPECT_EQ(copper(), first + 2 * PlanShopConfig::find(1)->value);
    EXPECT_EQ(copper(), first + 2 * PlanShopConfig::find(1)->value) << "unspent coins should return after the match";
    // The building is paid from the coins of the match itself. When the match ends, the full
    // bought amount must still be there.
    ask<msg::msgc11103>("city_id: 33 pos: 4 building_type: 2");
    endRealm(player);
    EXPECT_EQ(countOf(player, kSilver), 2 * PlanShopConfig::find(1)->value) << "bought coins should be spent last";
}

// Heroes who arrive during a fight keep their soldiers. They fight when all others in the town have lost.
TEST_F(RealmRulesTest, HeroArrivingDuringFightFightsAfterTheOthers) {
    command("world_fight");
    command("world_town 34");
    march({town(33).army_list(5)}, 33, 34);
    pass(WorldRules::marchTime(true));
    ask<msg::msgc11106>("city_id: 34 card_id: " + std::to_string(town(34).army_list(0).id()) + " force_num: 1");
    command("world_attack 34");
    // The help must arrive one second after the attackers. If a march took 60 seconds to a foreign
    // town and 30 to an own one, the help would leave at 31, the fight would start at 60 and the
    // help would arrive at 61.
    pass(WorldRules::marchTime(false) - WorldRules::marchTime(true) + 1);
    const msg::msgarmy help = town(33).army_list(0);
    EXPECT_TRUE(has(march({help}, 33, 34), "object {"));
    pass(WorldRules::marchTime(true) - 1);
    EXPECT_EQ(town(34).fighting_state(), 1);
    pass(1);
    ASSERT_EQ(town(34).army_list_size(), 2);
    // Each fight has its own report id. When the id changes, the first hero has lost and the next
    // fight, against the one who arrived late, has begun.
    const int64_t first = town(34).report_id();
    while (town(34).report_id() == first) pass(1);
    EXPECT_EQ(town(34).fighting_state(), 1);
    ASSERT_EQ(town(34).army_list_size(), 1);
    EXPECT_EQ(town(34).army_list(0).id(), help.id());
    EXPECT_EQ(town(34).army_list(0).cur_hp(), help.cur_hp());
}

TEST_F(RealmRulesTest, MarchReturnsWhenTargetTownIsFull) {
    command("world_town 34");
    const msg::msgcity home = town(33);
    march({home.army_list().begin(), home.army_list().end()}, 33, 34);
    // A hero can be placed only if he isn't already in the garrison. The snapshot home was taken
    // before the march, so the six who are on their way are also ruled out.
    const auto isFree = [&home](const msg::msghero& hero) {
        return hero.primary() == 0 && !findIn(home.army_list(), hero.id(), &msg::msgarmy::id);
    };
    const int64_t late = std::ranges::find_if(heroesOf(player), isFree)->id();
    ask<msg::msgc11108>("city_id: 33 pos: 1 card_id: " + std::to_string(late));
    pass(1);
    EXPECT_EQ(std::ranges::count(received(), "msgs11110"), 1) << "the soldiers come from the reserve";
    const msg::msgcity before = town(33);
    ASSERT_EQ(before.army_list_size(), 1);
    // Free places are counted when the march starts, and the six heroes sent earlier are still on
    // the road. They arrive one second before this one, who then finds the town full and has to
    // turn round.
    EXPECT_TRUE(has(march({before.army_list(0)}, 33, 34), "object {")) << "the town is still empty";
    clearReceived();
    pass(WorldRules::marchTime(true));
    EXPECT_EQ(std::ranges::count(received(), "msgs11117"), 1) << "the client should get the march back";
    EXPECT_EQ(town(34).army_list_size(), WorldRules::kTroops);
    pass(WorldRules::marchTime(true));
    ASSERT_EQ(town(33).army_list_size(), 1);
    EXPECT_EQ(town(33).army_list(0).cur_hp(), before.army_list(0).cur_hp());
    // With six heroes actually in the town, the same march is now refused at the start.
    EXPECT_EQ(march({town(33).army_list(0)}, 33, 34), "err_code: 城中已没有空位");

    // The main town becomes full while a hero is marching back to it, and the town from which he came is lost.
    command("world_town 40");
    march({town(33).army_list(0)}, 33, 40);
    const msg::msgcity other = town(34);
    // Both marches start at the same moment, so the main town fills up just when the single hero
    // reaches town 40.
    march({other.army_list().begin(), other.army_list().end()}, 34, 33);
    pass(WorldRules::marchTime(true) - 1);
    EXPECT_TRUE(town(33).army_list().empty());
    pass(1);
    ASSERT_EQ(town(40).army_list_size(), 1);
    const msg::msgarmy last = town(33).army_list(5);
    // One hero is taken out so that the march back to the main town is accepted. He returns to his
    // place right after it, and town 40 is given away, so the marching hero can neither enter nor
    // go back.
    ask<msg::msgc11106>("city_id: 33 card_id: " + std::to_string(last.id()) + " force_num: 0");
    EXPECT_TRUE(has(march({town(40).army_list(0)}, 40, 33), "object {"));
    ask<msg::msgc11108>("city_id: 33 pos: " + std::to_string(last.pos()) + " card_id: " + std::to_string(last.id()));
    command("world_town 40 " + std::to_string(map().role_list(1).id()));
    const int64_t reserve = town(33).reserve_force_num();
    pass(WorldRules::marchTime(true));
    EXPECT_EQ(town(33).army_list_size(), WorldRules::kTroops);
    // With no place for him in either town, his march ends and his soldiers join the reserve of
    // the main town instead of being lost.
    EXPECT_GE(town(33).reserve_force_num(), reserve + before.army_list(0).cur_hp());
    EXPECT_EQ(map().object_list_size(), 0);
}

TEST_F(RealmRulesTest, ReserveCanBeMovedAndFillsGarrison) {
    command("world_town 34");
    const auto reserve = [this](int id) { return town(id).reserve_force_num(); };
    const auto armies = [this] { return town(33).army_list(); };
    const int all = reserve(33);
    const int64_t food = map().food();
    EXPECT_EQ(ask<msg::msgc11107>("from_city_id: 33 to_city_id: 34 reserve_force_num: " + std::to_string(all + 1)),
              "err_code: 没有足够的兵力");
    EXPECT_TRUE(has(ask<msg::msgc11107>("from_city_id: 33 to_city_id: 34 reserve_force_num: 1000"), "object {"));
    // Moving 1000 soldiers costs 25 food. They leave the first reserve at once and appear in the
    // second only on arrival.
    EXPECT_EQ(std::tuple(reserve(33), reserve(34), map().food()), std::tuple(all - 1000, 0, food - 25));
    pass(WorldRules::marchTime(true));
    EXPECT_GE(reserve(34), 1000);

    const int left = reserve(33), first = armies()[0].cur_hp();
    // Taking a hero out by his position returns all his soldiers to the reserve and leaves five
    // armies. The army at index 0 is a different one afterwards, so it is read again.
    ask<msg::msgc11109>("city_id: 33 pos: " + std::to_string(armies()[0].pos()));
    EXPECT_EQ(std::pair(reserve(33), armies().size()), std::pair(left + first, 5));
    const msg::msgarmy second = armies()[0];
    ask<msg::msgc11106>("city_id: 33 force_num: 1 card_id: " + std::to_string(second.id()));
    // Setting a hero to one soldier sends the rest to the reserve: of 500 soldiers, for example,
    // 499 would move. The automatic filling below takes exactly these back.
    EXPECT_EQ(reserve(33), left + first + second.cur_hp() - 1);
    ask<msg::msgc11120>("city_id: 33 auto: true");
    EXPECT_EQ(std::pair(reserve(33), armies()[0].cur_hp()), std::pair(left + first, second.cur_hp()));

    ask<msg::msgc11111>("city_id: 33 times: 2");
    pass(1);
    const msg::msgcity home = town(33);
    EXPECT_EQ(home.auto_times(), 1) << "the first of two upgrades has begun";
    EXPECT_EQ(std::ranges::count(home.building_list(), 1, &msg::msgbuilding::level_up_state), 1);
}

TEST_F(RealmRulesTest, HeroesInTownOfAllyCanMarchBack) {
    const int64_t ally = map().role_list(1).id();
    ask<msg::msgc11112>("target_id: " + std::to_string(ally) + " relation_type: 3");
    pass(5);
    command("world_town 34 " + std::to_string(ally));
    const msg::msgarmy help = town(33).army_list(0);
    march({help}, 33, 34);
    pass(WorldRules::marchTime(true));
    ASSERT_EQ(town(34).army_list_size(), 1);
    // Being allies doesn't give the player a right to the reserve of that town. His own heroes may
    // still leave it.
    EXPECT_EQ(ask<msg::msgc11107>("from_city_id: 34 to_city_id: 33 reserve_force_num: 1"), "err_code: 没有足够的兵力");
    EXPECT_TRUE(has(march({help}, 34, 33), "object {"));
    pass(WorldRules::marchTime(true));
    EXPECT_EQ(town(33).army_list_size(), 6);
    EXPECT_EQ(map().object_list_size(), 0);
}

TEST_F(RealmRulesTest, StratagemsChangeMapAndHaveCooldown) {
    // 奇门八卦 (8) can't be used on the player's own towns, such as 33.
    EXPECT_EQ(ask<msg::msgc11303>("index: 8 item_num: 1 gold: 150 arg_list: 33"), "err_code: 此处不能使用该计策");
    const int64_t reserve = town(33).reserve_force_num();
    EXPECT_TRUE(has(ask<msg::msgc11303>("index: 3 item_num: 2 arg_list: 33"), "item_id: 2003"));
    EXPECT_GE(town(33).reserve_force_num(), reserve + 6000);
    EXPECT_EQ(ask<msg::msgc11303>("index: 3 item_num: 1 arg_list: 33"), "err_code: 计策尚在冷却");
    clearReceived();
    map();  // opening the map sends the last use of the stratagem again
    EXPECT_EQ(std::ranges::count(received(), "msgs11128"), 1);
    ask<msg::msgc11304>("index: 3");
    EXPECT_EQ(gains(), "元宝 -300");  // 100 for each two minutes
    // The paid request has ended the cooldown, so the stratagem works again without waiting.
    EXPECT_TRUE(has(ask<msg::msgc11303>("index: 3 item_num: 1 arg_list: 33"), "item_id: 2003"));
    // A town with the stratagem 汉帝手谕 (11) can't be attacked.
    command("world_fight");
    ask<msg::msgc11303>("index: 11 item_num: 1 gold: 200 arg_list: 40");
    EXPECT_EQ(marchTo(40), "err_code: 这座城池受到计策庇护");
    // A march can be accelerated three times.
    marchTo(34);
    const std::string faster = "index: 4 item_num: 1 arg_list: " + std::to_string(map().object_list(0).id());
    int64_t left = WorldRules::marchTime(false);
    for (int i = 0; i < 3; ++i) {
        EXPECT_TRUE(has(ask<msg::msgc11303>(faster), "item_id: 2004"));
        // The remaining time is halved with integer division, so an odd second stays: 61 becomes
        // 31, then 16, then 8. No time passes in the loop, so the server's end time must match
        // exactly.
        left -= left / 2;
        EXPECT_EQ(map().object_list(0).end_time() - now(), left);
    }
    EXPECT_EQ(ask<msg::msgc11303>(faster), "err_code: 此处不能使用该计策");
    // The town has to belong to the player before the stratagem with index 7 can make it his main
    // town.
    command("world_town 40");
    ask<msg::msgc11303>("index: 7 item_num: 1 gold: 1 arg_list: 40");
    EXPECT_EQ(map().main_city(), 40);
}

TEST_F(RealmRulesTest, SiegeEndsWhenAttackerBecomesAlly) {
    const msg::msgcity home = town(33);
    std::string request = "city_id: 33 card_id: " + std::to_string(home.army_list(0).id()) + " force_num: 1";
    for (int i = 1; i < home.army_list_size(); ++i)
        request += " card_id: " + std::to_string(home.army_list(i).id()) + " force_num: 0";
    ask<msg::msgc11106>(request);
    command("world_attack");
    // One second more than the march takes, so that the siege has started. An alliance made
    // earlier would not test how a running fight is ended.
    pass(WorldRules::marchTime(false) + 1);
    ASSERT_EQ(town(33).fighting_state(), 1);
    const int64_t foe = town(33).attack_list(0).owner_id();
    // Makes the attacking lord ask for a treaty, which the player then accepts with answer 1.
    command("world_ask");
    EXPECT_EQ(ask<msg::msgc11113>("target_id: " + std::to_string(foe) + " answer: 1"), "");
    EXPECT_EQ(town(33).fighting_state(), 0);
    EXPECT_EQ(town(33).attack_list_size(), 0);
    EXPECT_EQ(town(33).army_list_size(), 1) << "only heroes of the player should be in the town";
    // No part of the siege may go on after the treaty, so the town must still be the player's 300
    // seconds later.
    pass(300);
    EXPECT_EQ(town(33).owner_id(), player.role().id);
}

TEST_F(RealmRulesTest, VassalsAndAlliesCanBeAskedOnlyBeforeFighting) {
    const int64_t other = map().role_list(1).id(), third = map().role_list(2).id();
    const auto ask12 = [this](int64_t lord, int relation) {
        return ask<msg::msgc11112>("target_id: " + std::to_string(lord) +
                                   " relation_type: " + std::to_string(relation));
    };
    EXPECT_EQ(ask12(player.role().id, 2), "err_code: 现在不能与这位君主缔约") << "a lord can't become his own vassal";
    // An empty reply means that the request was accepted for delivery. The lord himself answers
    // about five seconds later.
    EXPECT_EQ(ask12(other, 2), "");
    pass(5);
    EXPECT_EQ(map().role_list(0).colleague_list(0), other);
    EXPECT_EQ(ask12(third, 3), "err_code: 现在不能与这位君主缔约");  // a lord with vassals can't have an ally
    EXPECT_EQ(ask12(third, 2), "");
    // The third lord has been waiting for 3 seconds when the fourth is asked. After 2 more he
    // accepts and becomes the second vassal, while the fourth hasn't answered yet and his request
    // is dropped.
    pass(3);
    const int64_t fourth = map().role_list(3).id();
    EXPECT_EQ(ask12(fourth, 2), "") << "with fewer than two vassals he can ask further lords";
    pass(2);
    EXPECT_EQ(map().role_list(0).colleague_list_size(), 2);
    EXPECT_TRUE(map().role_list(0).send_list().empty()) << "the open request should end with the second vassal";
    command("world_fight");
    EXPECT_EQ(ask12(fourth, 2), "err_code: 现在不能与这位君主缔约");
}

TEST_F(RealmRulesTest, EachAllianceRequestGetsItsOwnAnswer) {
    const auto ask12 = [this](int lord, int relation) {
        ask<msg::msgc11112>("target_id: " + std::to_string(map().role_list(lord).id()) +
                            " relation_type: " + std::to_string(relation));
    };
    // The requests go out at 0 and 2 seconds. At 5 seconds only the first has its answer, and at 7
    // both do, so each one must keep its own time.
    ask12(1, 2);
    pass(2);
    ask12(2, 2);
    pass(3);
    EXPECT_EQ(map().role_list(0).colleague_list_size(), 1);
    EXPECT_EQ(map().role_list(0).send_list_size(), 1) << "the second lord should not have answered yet";
    pass(2);
    EXPECT_EQ(map().role_list(0).colleague_list_size(), 2);

    // A lord with vassals can't have an ally, so the last part needs a new match.
    endRealm(player);
    ask<msg::msgc11204>();
    const msg::msgmaprole lord = map().role_list(1);
    // Here the lord gets town 34 before he is asked and not afterwards. His answer carries
    // relation type 0, and the player remains without an ally.
    command("world_town 34 " + std::to_string(lord.id()));
    ask12(1, 3);
    clearReceived();
    pass(5);
    EXPECT_TRUE(player.hasReceived("target_id: " + std::to_string(lord.id()) + " relation_type: 0"));
    EXPECT_EQ(map().role_list(0).ally(), 0);
}

TEST_F(RealmRulesTest, SoldierLimitFollowsHeroLevelExceptInFights) {
    const msg::msgarmy before = town(33).army_list(0);
    const int64_t own = findHero(player, before.id())->level();
    // Changes the level in the server's data directly, without any message. The garrison has to
    // notice the new limit by itself as time passes.
    const auto become = [&](int64_t level) { findHero(player, before.id())->set_level(level); };
    const auto now = [this] { return town(33).army_list(0); };
    become(own + 10);
    clearReceived();
    pass(10);
    EXPECT_TRUE(player.hasReceived("max_hp: " + std::to_string(now().max_hp())));
    EXPECT_GT(now().max_hp(), before.max_hp());
    // A higher limit adds no soldiers. They have to be assigned from the reserve, as the next
    // request does.
    EXPECT_EQ(now().cur_hp(), before.cur_hp());
    const std::string fill = "city_id: 33 card_id: " + std::to_string(before.id()) + " force_num: ";
    ask<msg::msgc11106>(fill + std::to_string(now().max_hp()));
    const int64_t all = now().cur_hp() + town(33).reserve_force_num();
    become(own);
    pass(10);
    // Back at the old level, the hero keeps as many soldiers as the old limit allows. The surplus
    // goes to the reserve, so the sum must not become smaller.
    EXPECT_EQ(now().cur_hp(), before.max_hp());
    EXPECT_GE(now().cur_hp() + town(33).reserve_force_num(), all);

    command("world_attack");
    for (int step = 0; step < 90 && town(33).fighting_state() == 0; ++step) {
        // The level switches between own and own + 1 every second while the attackers approach, so
        // the limit keeps changing right up to the start of the fight.
        become(own + step % 2);
        pass(1);
    }
    const int there = now().max_hp();
    // Even 20 more levels must not change the limit now, because the fight is still running, as
    // the check below confirms.
    become(own + 20);
    pass(10);
    ASSERT_EQ(town(33).fighting_state(), 1);
    EXPECT_EQ(now().max_hp(), there);
}

// During a match, a hero can change his troop type only once, and only while he is free. The client sets a hero to
// "free" when it receives his data. So the server sends his state again after it.
TEST_F(RealmRulesTest, OnlyFreeHeroesCanChangeTroopType) {
    const auto stateOf = [this](int64_t hero) {
        const auto all = get<msg::msgs11116, msg::msgc11116>();
        return findIn(all.chagne_list(), hero, &msg::msgcardstate::id)->state();
    };
    command("building 2 50");
    command("building 3 50");
    const int64_t uid = town(33).army_list(0).id();
    const std::string who = "card_id: " + std::to_string(uid);
    // Picks a type that differs from the current one: 2 for a hero of type 1, otherwise 1. Further
    // down, 3 - other gives the remaining one of the two, so that the second request is again a
    // real change.
    const int64_t other = findHero(player, uid)->force_type() == 1 ? 2 : 1;
    const std::string change = who + " type: " + std::to_string(other);
    EXPECT_EQ(stateOf(uid), static_cast<int>(HeroState::kInGarrison));
    EXPECT_EQ(ask<msg::msgc10413>(change), "err_code: 这名武将另有任务");
    clearReceived();
    pass(1);
    EXPECT_EQ(std::ranges::count(received(), "msgs11116"), 1);

    // With no soldiers the hero leaves the garrison and becomes free, which makes the same request
    // succeed.
    ask<msg::msgc11106>("city_id: 33 card_id: " + std::to_string(uid) + " force_num: 0");
    EXPECT_EQ(stateOf(uid), static_cast<int>(HeroState::kInFree));
    EXPECT_TRUE(has(ask<msg::msgc10413>(change), "type: " + std::to_string(other)));
    EXPECT_EQ(ask<msg::msgc10413>(who + " type: " + std::to_string(3 - other)),
              "err_code: 每个武将每轮争霸赛只可更换1次兵种");
}

TEST_F(RealmRulesTest, ComputerLordsOfferAlliances) {
    const auto self = [this] {
        const msg::msgs11100 now = map();
        return *std::ranges::find(now.role_list(), player.role().id, &msg::msgmaprole::id);
    };
    EXPECT_TRUE(self().request_list().empty());
    pass(61);
    ASSERT_EQ(self().request_list_size(), 1);
    // Offers from other lords are in request_list, while the player's own open requests are in
    // send_list. The offer names its sender as target_id, and the answer has to repeat this id.
    const int64_t lord = self().request_list(0).target_id();
    ask<msg::msgc11113>("target_id: " + std::to_string(lord) + " answer: 1");
    ASSERT_EQ(self().colleague_list_size(), 1);
    EXPECT_EQ(self().colleague_list(0), lord) << "the lord who asked should be the player's vassal";
}
