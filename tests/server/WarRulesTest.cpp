/*
 * Plays the legion war through the server's own requests: formations are filled, march, besiege
 * cities, carry ore and help with buildings, while computer-controlled legions act at the same
 * time. A test usually sends a request, lets time pass and reads the map again, because a map that
 * was received earlier is only a snapshot. Developers' commands and giveCity() bring about
 * situations that would take long to play. Tests on the plain ServerTest fixture start the war
 * themselves, since WarRulesTest enters it before the test begins. Many waits are chosen to the
 * second, as the next stage of a march or siege follows shortly after.
 */
#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "ServerTest.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "platform/Files.h"
#include "platform/Random.h"
#include "proto/Achievement.pb.h"
#include "proto/Hero.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/LegionMap1.pb.h"
#include "proto/Mail.pb.h"
#include "shared/war/LegionMapTables.h"
#include "support/OwnFiles.h"
#include "war/LegionWarRules.h"

// The rules of the legion war. The player's legion begins with the main city 1, the barracks 153 and the warehouse 2.

namespace {

// Shows the factors for the strength of troops.
struct OpenWar : LegionWar {
    using LegionWar::legionOf;
    using LegionWar::LegionWar;
    using LegionWar::m_troops;
    using LegionWar::vigourOf;
};

// Puts each test into a running war and offers short views of it. The helpers that read the map
// request it anew, so their results show the moment of the call. Most of them use what they find
// without a check: the city, troop or march must exist, or the test reads past the end of a list.
class WarRulesTest : public ServerTest {
protected:
    // Requesting the map enters the war. The messages that this causes are dropped, so that a test
    // finds only those that it has caused itself.
    void SetUp() override {
        command("post 1");
        command("war 1 4");
        map();
        clearReceived();
    }
    // The map as it is now.
    msg::legionmap map() { return get<msg::msgs13000, msg::msgc13000>().map(); }
    // Returns a copy, because the map in which the city was found ends with this method. The local
    // name now hides the function now(), so the time can't be read in the same scope.
    msg::legioncity city(int id) {
        const msg::legionmap now = map();
        return *std::ranges::find(now.city_list(), id, &msg::legioncity::city_id);
    }
    // The first formation of the player. It is at index 0 here, but requests call it index 1.
    msg::legiontroop team() {
        const msg::legionmap now = map();
        return *std::ranges::find(now.troop_list(), now.geren().biandui_list(0).troop_id(), &msg::legiontroop::id);
    }
    int64_t ours() { return map().geren().group_id(); }
    // The war itself, for changes that no request offers, such as giveCity() and eliminate(). The
    // player's legion must be in a war, since the pointer isn't checked.
    LegionWar& war() { return *legionWars().find(player); }
    // One hp is one soldier, so this sum can be compared with the store of a city (force_num) and
    // the size of a march (res_num).
    static int64_t soldiersOf(const msg::legiontroop& troop) {
        int64_t sum = 0;
        for (const auto& card : troop.card_list()) sum += card.hp();
        return sum;
    }
    // Hides the method of the base class and drops older messages first. So received() and
    // wasTold() speak only of the latest step, and a test that waits in several steps must collect
    // what it has seen after each of them.
    void pass(double seconds) {
        clearReceived();
        ServerTest::pass(seconds);
    }
    // Takes only the first march to the city. Further marches to the same place aren't added, and
    // there must be at least one.
    int64_t menOnTheWayTo(int cityId) {
        const msg::legionmap now = map();
        return std::ranges::find(now.march_list(), cityId, &msg::legionmarch::to_city)->res_num();
    }
    // The soldiers of each troop that is marching to a city, and of each troop that besieges it.
    std::vector<int64_t> attackersOf(int cityId) {
        std::vector<int64_t> soldiers;
        const msg::legionmap now = map();
        for (const auto& march : now.march_list()) {
            if (march.to_city() == cityId) soldiers.push_back(march.res_num());
        }
        return soldiers;
    }
    // Empty as long as nobody besieges the city. Tests compare the result place by place with
    // attackersOf(), so both lists must name the troops in the same order.
    std::vector<int64_t> besiegersOf(int cityId) {
        std::vector<int64_t> soldiers;
        const auto siege = get<msg::msgs13022, msg::msgc13022>("city_id: " + std::to_string(cityId));
        for (const auto& attacker : siege.attack_troop_list()) soldiers.push_back(soldiersOf(attacker.troop()));
        return soldiers;
    }
    // The stock from which strategies are paid. It belongs to the whole legion, not to the player.
    int64_t bagsOfOurs() {
        const msg::legionmap now = map();
        return findIn(now.group_list(), now.geren().group_id(), &msg::legiongroup::group_id)->trick_value();
    }
    bool wasTold(const std::string& name) const { return std::ranges::count(received(), name) > 0; }

    // The fields of a request for the first formation, with the six heroes that it requires. Hero
    // 7004 is missing because he is a deputy at first; tests that need him must free him before.
    static constexpr const char* kHeroes =
        "index: 1 name: '先锋' card_list: 7001 card_list: 7002 card_list: 7003 card_list: 7006 card_list: 7005 "
        "card_list: 7008";
};

}  // namespace

// The parts of the war are saved in the same record. A name that occurs twice would lose a value.
TEST_F(WarRulesTest, SavedFieldsHaveDifferentNames) {
    std::map<std::string, int> names;
    // Only the names matter. The second parameter is generic, because the fields have values of
    // different types.
    const auto count = [&names](const std::string& name, const auto&) { ++names[name]; };
    war().eachField(count);
    // Without this, the loop below would also pass if eachField() had visited nothing.
    EXPECT_TRUE(names.contains("m_refills"));
    for (const auto& [name, times] : names) EXPECT_EQ(times, 1) << name;
}

TEST_F(WarRulesTest, MinesAtLargeCavesGetMoreOre) {
    constexpr int kSmall = 5, kLarge = 22;
    // Read before the wait, so that only the growth counts. Half a minute brings three portions: 3
    // * 1250 = 3750 at the small cave and 3 * 1666 = 4998 at the large one.
    const int64_t small = city(kSmall).ore_num(), large = city(kLarge).ore_num();
    pass(30);
    EXPECT_EQ(city(kSmall).ore_num() - small, 3 * 1250);
    EXPECT_EQ(city(kLarge).ore_num() - large, 3 * 1666);
}

// Follows one formation through its whole life: it is formed, filled, sent out, besieges a city
// and holds it. Later steps use wanted, goal and march from earlier ones, so their order matters.
TEST_F(WarRulesTest, FormationIsRefilledAndCapturesCity) {
    randomSource().seed(1);  // with other random numbers, the attacker may lose no soldiers
    EXPECT_NE(ask<msg::msgc13004>(kHeroes).find("biandui_info { troop_id:"), std::string::npos);
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs13001", "msgs13004"}));
    // Hero 7001 is already in the first formation.
    EXPECT_EQ(ask<msg::msgc13004>("index: 2 name: 'bb' card_list: 7001"), "err_code: 部队正忙，无法执行");
    EXPECT_EQ(ask<msg::msgc13004>("index: 2 name: 'bb' card_list: 7007"), "err_code: 兵力不足") << "six are required";
    EXPECT_EQ(ask<msg::msgc13004>("index: 4 name: 'bb'"), "err_code: 兵力不足") << "there are only three formations";

    msg::msgc13005 refill;
    refill.set_index(1);
    refill.set_city_id(153);
    // What the barracks should really give. The request asks for 500 more than each hero can lead,
    // and this surplus must not be taken from the store.
    int64_t wanted = 0;
    const msg::legiontroop formed = team();
    for (const auto& card : formed.card_list()) {
        refill.add_card_list(card.id());
        refill.add_hp_list(card.max_hp() + 500);  // more soldiers than the hero can lead
        wanted += card.max_hp();
    }
    // Coins and soldiers are charged at once, so both are read before the request. The formation
    // itself stays busy until the refill is over, as the refused march below shows.
    const int64_t coins = map().geren().coin(), store = city(153).force_num();
    EXPECT_EQ(ask<msg::msgc13005>(refill.ShortDebugString()), "index: 1");
    EXPECT_EQ(received().front(), "msgs13031");
    EXPECT_EQ(received().back(), "msgs13002");  // the changes of the map follow the reply to 13005
    EXPECT_EQ(store - city(153).force_num(), wanted);
    EXPECT_LT(map().geren().coin(), coins);
    EXPECT_EQ(ask<msg::msgc13009>("index: 1 res_type: 1 from_city: 153 to_city: 1"), "err_code: 部队正忙，无法执行");
    pass(190);
    EXPECT_TRUE(wasTold("msgs13008"));
    EXPECT_EQ(soldiersOf(team()), wanted);

    // A neutral city beside the legion's cities, to which nobody is marching.
    int goal = 0;
    // The goal is searched on the map instead of being fixed, because the other legions have had
    // more than three minutes to capture cities.
    const msg::legionmap around = map();
    for (const msg::legioncity& one : around.city_list()) {
        const auto& roads = LegionCityConfig::find(one.city_id())->neighborhood;
        const bool isBeside = std::ranges::any_of(roads, [&](int id) {
            return findIn(around.city_list(), id, &msg::legioncity::city_id)->group_id() == around.geren().group_id();
        });
        const bool isAimedAt = findIn(around.march_list(), one.city_id(), &msg::legionmarch::to_city) != nullptr;
        // Keeps the first city that fits. The guards matter, because the test needs a siege with
        // losses; a march of somebody else to the same city could spoil the result.
        if (goal == 0 && one.group_id() == 0 && one.guard_troop_list_size() > 0 && isBeside && !isAimedAt)
            goal = static_cast<int>(one.city_id());
    }
    ASSERT_GT(goal, 0);
    const std::string goalText = "city_id: " + std::to_string(goal);
    EXPECT_EQ(ask<msg::msgc13009>("index: 1 res_type: 1 from_city: 153 to_city: 11"), "err_code: 没有通往该城池的路线");
    const int64_t food = map().geren().food();
    EXPECT_NE(
        ask<msg::msgc13009>("index: 1 res_type: 1 from_city: 153 to_city: " + std::to_string(goal)).find("march_id"),
        std::string::npos);
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs13031", "msgs13001", "msgs13010", "msgs13002", "msgs13009"}));
    EXPECT_LT(map().geren().food(), food);
    // The march is sped up, because others could capture the city first.
    const msg::legionmap now = map();
    // The request for more speed needs the id of the march, which is found through the troop that
    // is on it.
    const int64_t march = findIn(now.march_list(), team().id(), &msg::legionmarch::troop_id)->id();
    // A march can be sped up three times. The fourth request must be refused.
    for (int time = 0; time < 3; ++time) ask<msg::msgc13016>("march_id: " + std::to_string(march));
    EXPECT_EQ(gains(), "元宝 -20");
    EXPECT_EQ(ask<msg::msgc13016>("march_id: " + std::to_string(march)), "err_code: 次数已经用完");
    // Waits in steps of five seconds, at most 300 in all, so that the siege is seen soon after it
    // begins. It lasts only a minute, and one long step could miss it.
    for (int step = 0; step < 60 && team().city_id() != goal; ++step) pass(5);
    EXPECT_EQ(city(goal).state(), 1);
    EXPECT_NE(ask<msg::msgc13022>(goalText).find("attack_troop_list { role_info"), std::string::npos);
    pass(60);
    EXPECT_EQ(city(goal).group_id(), ours());
    EXPECT_EQ(city(goal).state(), 0);
    // Both bounds together show that the formation has fought and won: it has lost soldiers, but
    // not all.
    EXPECT_GT(soldiersOf(team()), 0);
    EXPECT_LT(soldiersOf(team()), wanted);
    EXPECT_EQ(team().city_id(), goal);
    EXPECT_NE(ask<msg::msgc13026>().find(goalText), std::string::npos);
    // The missions count the cities that the legion owns now, not the most that it has had.
    const auto cities = [this] {
        const msg::legionmap now = map();
        return std::ranges::count(now.city_list(), now.geren().group_id(), &msg::legioncity::group_id);
    };
    const auto counted = [this] { return ask<msg::msgc11900>("type: 9"); };
    const auto held = cities();
    // The blank after the number closes it. Without it, a count of 1 would also be found in "num:
    // 12".
    EXPECT_TRUE(has(counted(), "id: 10101 num: " + std::to_string(held) + " "));
    command("war_city 60");
    EXPECT_EQ(cities(), held + 1);
    EXPECT_TRUE(has(counted(), "id: 10101 num: " + std::to_string(held + 1) + " "));
    EXPECT_TRUE(has(counted(), "id: 10102 num: 1 "));  // barracks
    // Clears the only barracks of the legion, so the count must fall from 1 to 0.
    ask<msg::msgc13018>("city_id: 153");
    EXPECT_TRUE(has(counted(), "id: 10102 num: 0 "));
}

TEST_F(WarRulesTest, FormationsFollowGrowthOfTheirHeroes) {
    command("heroes 20 2");
    command("war_muster 153");
    const auto first = [this] { return team().card_list(0); };
    const msg::legioncard before = first();
    // The formation must be full at first. Otherwise the last check couldn't show that growth
    // raises only the limit and adds no soldiers.
    ASSERT_EQ(before.hp(), before.max_hp());
    command("heroes 60 10");
    EXPECT_EQ(first().level(), 60);
    EXPECT_GT(first().max_hp(), before.max_hp());
    EXPECT_GT(first().fight_power(), before.fight_power());
    EXPECT_EQ(first().hp(), before.hp()) << "he must pay for more soldiers";
}

TEST_F(WarRulesTest, HeroesGrowThoughAnotherHeroOfFormationIsWeaker) {
    command("heroes 20 2");
    command("war_muster 153");
    const msg::legiontroop before = team();
    // The hero in the first place drops to level 1, and the others rise to 60. In the formation he
    // keeps his old level of 20, and his weakness must not hold up the growth of the others.
    for (const auto& card : before.card_list()) findHero(player, card.id())->set_level(card.pos() == 1 ? 1 : 60);
    const msg::legiontroop after = team();
    EXPECT_EQ(after.card_list(0).level(), 20);
    EXPECT_GT(after.card_list(1).max_hp(), before.card_list(1).max_hp());
    EXPECT_EQ(soldiersOf(after), soldiersOf(before));
    const std::string grown = std::to_string(after.card_list(1).id());
    // Refills only a hero who has grown. No time passes before the sum is compared, so any
    // difference would mean that the request took soldiers from somebody.
    EXPECT_EQ(ask<msg::msgc13005>("index: 1 city_id: 153 hp_list: 500 card_list: " + grown), "index: 1");
    EXPECT_EQ(soldiersOf(team()), soldiersOf(before)) << "the refill must leave the weaker hero his soldiers";
}

// A hero is weaker for a moment while the player changes his troop type or his equipment.
TEST_F(WarRulesTest, WeakerHeroesLoseSoldiersOnlyWhenFormationIsUsed) {
    // Puts the formation to use in two ways, first by a march, then by an attack on its city. Only
    // this may cut the soldiers down to the new limit. The wait and the refused refill before it
    // must leave them alone.
    for (const bool isAttacked : {false, true}) {
        command("heroes 60 10");
        command("war_muster 153");
        const int64_t all = soldiersOf(team());
        command("heroes 1 1");
        pass(2);
        const std::string card = std::to_string(team().card_list(0).id());
        EXPECT_EQ(ask<msg::msgc13005>("index: 1 city_id: 153 hp_list: 500 card_list: " + card), "err_code: 兵力不足");
        EXPECT_EQ(soldiersOf(team()), all);
        if (isAttacked)
            command("war_enemy 153");
        else
            ask<msg::msgc13009>("index: 1 res_type: 1 from_city: 153 to_city: 1");
        // An enemy needs a minute to arrive, whereas a march uses the formation at once.
        pass(isAttacked ? 61 : 1);
        // The troop is declared in the loop's head so that it lives as long as the loop. The list
        // of a temporary result of team() would already be gone.
        for (const msg::legiontroop troop = team(); const msg::legioncard& hero : troop.card_list())
            EXPECT_EQ(hero.hp(), hero.max_hp());
        EXPECT_LT(soldiersOf(team()), all);
        pass(190);  // the formation arrives
    }
}

// The player raises his heroes while he looks at the map. He doesn't enter it again.
TEST_F(WarRulesTest, GrowthOnMapIsSentAtOnceOrAfterMarch) {
    command("heroes 20 2");
    command("war_muster 153");
    // received() has the names of the messages and player.texts their contents, both at the same
    // index. The level is searched as a piece of text, so 6 would also be found in 60; the levels
    // used here can't be confused.
    const auto wasSent = [this](int level) {
        for (size_t i = 0; i < player.texts.size(); ++i) {
            if (received()[i] == "msgs13001" && has(player.texts[i], "level: " + std::to_string(level))) return true;
        }
        return false;
    };
    // The first step may still bring what the muster has changed. pass() drops those messages, so
    // the check concerns the second step only, in which nothing has changed.
    pass(2);
    pass(1);
    EXPECT_FALSE(wasTold("msgs13001"));
    command("heroes 60 10");
    pass(1);
    pass(1);
    EXPECT_TRUE(wasSent(60));
    EXPECT_TRUE(has(ask<msg::msgc13009>("index: 1 res_type: 1 from_city: 153 to_city: 1"), "march_id"));
    // The formation is on its way now. This growth may be sent only after the march, which the
    // loop below awaits for up to 300 seconds.
    command("heroes 61 10");
    pass(1);
    pass(1);
    EXPECT_FALSE(wasSent(61));
    for (int step = 0; step < 60 && !wasSent(61); ++step) pass(5);
    EXPECT_TRUE(wasSent(61));
}

// Defeated troops stay in the lists until the siege is over.
TEST_F(WarRulesTest, DefeatedTroopsLeaveOnlyAfterSiege) {
    command("war_muster 153");
    command("war_enemy 153");
    pass(61);
    // Counts the troops of both sides, or only those without any soldiers. Adding the condition to
    // count adds one for each troop that fulfils it.
    const auto troops = [this](bool onlyFallen) {
        const auto siege = get<msg::msgs13022, msg::msgc13022>("city_id: 153");
        int count = 0;
        for (const auto* side : {&siege.attack_troop_list(), &siege.guard_troop_list()}) {
            for (const msg::fight_troop_info& info : *side) count += !onlyFallen || soldiersOf(info.troop()) == 0;
        }
        return count;
    };
    const int all = troops(false);
    EXPECT_GE(all, 2);
    EXPECT_EQ(troops(true), 0);
    // The siege begins about a minute after the command. At 82 seconds one troop has fallen but is
    // still listed; at 122 the siege, which lasts a minute, is over and the troop is gone.
    pass(21);
    EXPECT_EQ(troops(false), all);
    EXPECT_EQ(troops(true), 1);
    pass(40);
    EXPECT_LT(troops(false), all);
    EXPECT_EQ(troops(true), 0);
    EXPECT_EQ(city(153).state(), 0);
}

TEST_F(WarRulesTest, ChatReportsAttacksOnOwnCities) {
    command("heroes 90 10");
    command("war_city 3");
    EXPECT_TRUE(wasAnnounced("攻占了" + LegionCityConfig::find(3)->city_name));
    command("war_muster 153");
    // City 3 is lost as soon as the enemy arrives. City 153 has the formation as its guard, so a
    // siege of another minute follows, and the enemy is driven off.
    for (const auto& [id, isHeld] : {std::pair{3, false}, {153, true}}) {  // city 3 has no guards yet
        const std::string& name = LegionCityConfig::find(id)->city_name;
        command("war_enemy " + std::to_string(id));
        EXPECT_TRUE(wasAnnounced("军已向" + name + "进发"));
        pass(61);
        if (isHeld) pass(61);  // the siege
        EXPECT_EQ(wasAnnounced(name + "击退了"), isHeld);
        EXPECT_EQ(wasAnnounced("攻占了" + name), !isHeld);
        EXPECT_EQ(city(id).group_id() == ours(), isHeld);
    }
}

TEST_F(WarRulesTest, DismissedSoldiersReturnAndCancelledRefillIsPartlyRefunded) {
    command("war_muster 153");
    // The soldiers in the store and in the formation together. Dismissing only moves them and no
    // time passes, so the store must then hold exactly this sum.
    const int64_t all = city(153).force_num() + soldiersOf(team());
    EXPECT_EQ(ask<msg::msgc13012>("index: 1"), "index: 1");
    EXPECT_EQ(soldiersOf(team()), 0);
    EXPECT_EQ(city(153).force_num(), all);
    const std::string card = std::to_string(team().card_list(0).id());
    const int64_t coins = map().geren().coin();
    ask<msg::msgc13005>("index: 1 city_id: 153 card_list: " + card + " hp_list: 500");
    // Both are read before the refill is sped up or cancelled: the price serves to check the
    // refund, the end to check the time saved.
    const int64_t paid = coins - map().geren().coin(), end = team().endtime();
    EXPECT_EQ(ask<msg::msgc13007>("index: 1"), "index: 1");
    EXPECT_EQ(gains(), "元宝 -20");
    // Each payment halves the time that is left: with 100 seconds to go, the refill ends in 50.
    EXPECT_EQ(team().endtime(), now() + (end - now()) / 2);
    for (int time = 2; time <= 3; ++time) EXPECT_EQ(ask<msg::msgc13007>("index: 1"), "index: 1");
    EXPECT_EQ(ask<msg::msgc13007>("index: 1"), "err_code: 次数已经用完");
    EXPECT_EQ(ask<msg::msgc13006>("index: 1"), "index: 1");
    // Cancelling gives back two fifths. Of 500 soldiers 200 return, so the store lacks 300. The
    // coins follow the same share, with the fraction cut off.
    EXPECT_EQ(city(153).force_num(), all - 500 + 500 * 2 / 5);
    EXPECT_EQ(coins - map().geren().coin(), paid - paid * 2 / 5);
    EXPECT_EQ(team().state(), 1);
}

TEST_F(WarRulesTest, RefillCostsAreMultipliedByCoefficients) {
    command("war_muster 153");
    ask<msg::msgc13012>("index: 1");
    const std::string card = std::to_string(team().card_list(0).id());
    // Measures what a refill charges and cancels it again. The costs are computed before the
    // cancellation, so the refund doesn't disturb them, and the formation is free for the next
    // measurement.
    const auto costsOfRefill = [&] {
        const int64_t coins = map().geren().coin(), soldiers = city(153).force_num();
        ask<msg::msgc13005>("index: 1 city_id: 153 card_list: " + card + " hp_list: 500");
        const std::pair costs(coins - map().geren().coin(), soldiers - city(153).force_num());
        ask<msg::msgc13006>("index: 1");
        return costs;
    };
    const auto [coins, soldiers] = costsOfRefill();
    EXPECT_GT(coins, 0);
    EXPECT_EQ(soldiers, 500);
    OwnFiles files;
    // The group in the pattern keeps the text in front of the value, so only the number changes.
    // The two factors differ, 2 for coins and 3 for soldiers, so that a mix-up would be noticed.
    files.replace("tables/ArgConfig.json", R"((legion_war_mending_coin_coefficient", "arg": )\[1\])", "$1[2]");
    files.replace("tables/ArgConfig.json", R"((legion_war_mending_troops_coefficient", "arg": )\[1\])", "$1[3]");
    EXPECT_EQ(costsOfRefill(), std::pair(2 * coins, 3 * soldiers));
}

TEST_F(WarRulesTest, OreIsTransportedAndPaysForUpgrade) {
    command("war_city 5");
    command("war_muster 153");
    EXPECT_EQ(ask<msg::msgc13009>("index: 1 res_type: 2 res_list: 200 from_city: 5 to_city: 2"),
              "err_code: 部队正忙，无法执行");
    // A formation with soldiers was refused as a carrier just before. It can transport ore only
    // after it has dismissed them.
    ask<msg::msgc13012>("index: 1");
    EXPECT_EQ(ask<msg::msgc13009>("index: 1 res_type: 2 res_list: 200 from_city: 5 to_city: 1"),
              "err_code: 该城池不属于我方军团");
    // The ore leaves the mine at once but reaches the legion's stock only on arrival, so both
    // amounts are noted. On arrival, 200 ore also bring the player 20 points.
    const int64_t ore = map().geren().ore(), mined = city(5).ore_num();
    ask<msg::msgc13009>("index: 1 res_type: 2 res_list: 200 from_city: 5 to_city: 2");
    EXPECT_EQ(city(5).ore_num(), mined - 200);
    pass(160);
    EXPECT_EQ(map().geren().ore(), ore + 200);
    EXPECT_EQ(map().geren().score(), 20);

    // The upgrade of the barracks costs ore and needs helpers. Three computer-controlled members help, and the rest is
    // the work of exactly one formation.
    EXPECT_EQ(ask<msg::msgc13020>("city_id: 153 state: 1"), "city_id: 153");
    EXPECT_EQ(map().geren().ore(), ore + 200 - 3300);
    ask<msg::msgc13019>("city_id: 153 biandui_index: 1 add_speed_id: 3 pos: 1 is_rate: false");
    EXPECT_EQ(team().state(), 5);
    // The formation works for four minutes. Half of them must bring the work to 1440, the other
    // half completes it and raises the city to level 2.
    pass(120);
    EXPECT_EQ(city(153).jianshedu(), 1440);
    pass(120);
    EXPECT_EQ(city(153).level(), 2);
    EXPECT_EQ(city(153).tech_state(), 1);
    const std::string missions = ask<msg::msgc11900>("type: 10");
    EXPECT_TRUE(has(missions, "id: 10120 num: 200 "));  // ore
    EXPECT_TRUE(has(missions, "id: 10130 num: 1 "));    // help with buildings
}

TEST_F(WarRulesTest, HelpersGetPointsOnlyForMissingWork) {
    ask<msg::msgc10405>("id: 7001 pos: 1 card_id: 0");  // frees the deputy 7004, so that he can lead soldiers
    ask<msg::msgc13004>(kHeroes);
    ask<msg::msgc13004>(
        "index: 2 name: '工匠' card_list: 7004 card_list: 7007 card_list: 7009 card_list: 7010 card_list: 7011 "
        "card_list: 7012");
    // Returns the whole reply, in which the tests look for an error or for the place that was
    // given. Without payment, the field is_rate is left out.
    const auto help = [this](int index, int option, bool isPaid) {
        return ask<msg::msgc13019>("city_id: 153 biandui_index: " + std::to_string(index) + " add_speed_id: " +
                                   std::to_string(option) + " pos: 1" + (isPaid ? " is_rate: true" : ""));
    };
    const int64_t diamonds = countOf(player, Item::diamond);
    ask<msg::msgc13020>("city_id: 153 state: 1");
    EXPECT_FALSE(has(help(1, 1, false), "err_code"));  // does 240 of the 960 points of work that are left to players
    // The second formation does the rest of the work. This takes less than the usual four minutes.
    EXPECT_TRUE(has(help(2, 3, true), "pos: 2 ")) << "the first place is taken";
    // Noted so that the refused request below can be checked: somebody who comes too late must not
    // pay.
    const int64_t price = diamonds - countOf(player, Item::diamond);
    EXPECT_GT(price, 0);
    pass(61);
    // A third of the work counts as points, 240 / 3 = 80. The second formation does the other 960
    // - 240 = 720 and pays, so it gets 2 * 720 / 3 = 480, and the total is 560.
    EXPECT_EQ(map().geren().score(), 240 / 3);
    EXPECT_EQ(help(1, 1, true), "err_code: 人手已足");
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - price);
    pass(120);
    EXPECT_EQ(city(153).level(), 2);
    EXPECT_EQ(map().geren().score(), 240 / 3 + 2 * 720 / 3) << "only the work for diamonds counts twice";
}

TEST_F(WarRulesTest, ChatReportsLostOre) {
    // The second legion in the list serves as the enemy, so the player's own must not stand there.
    const int64_t enemy = map().group_list(1).group_id();
    command("war_city 5");
    command("war_muster 153");
    ask<msg::msgc13012>("index: 1");
    // Hires a guard for the warehouse. When the city is lost, he must vanish with it, and the
    // request for the siege below has to work without him.
    ask<msg::msgc13014>("city_id: 2");
    ask<msg::msgc13009>("index: 1 res_type: 2 res_list: 200 from_city: 5 to_city: 2");
    // The transport needs no more than 160 seconds. After 140 it is still on the road when the
    // city changes hands, and within the last 20 it arrives at a city of the enemy.
    pass(140);
    war().giveCity(2, enemy);
    EXPECT_FALSE(has(ask<msg::msgc13022>("city_id: 2"), "err_code")) << "the guards must be deleted, too";
    pass(20);
    EXPECT_TRUE(wasAnnounced("已失守，运去的200矿石落入敌手"));
}

TEST_F(WarRulesTest, ArrowTowerKillsSingleSoldier) {
    const int64_t enemy = map().group_list(1).group_id();
    command("war_muster 153");
    ask<msg::msgc13012>("index: 1");
    command("war_city 4");
    // The tower is built while the city is still the player's. Then the city goes to the enemy, so
    // that the tower shoots at the player's own formation.
    ask<msg::msgc13017>("city_id: 4 build_type: 4");
    war().giveCity(4, enemy);
    command("war_fight");
    // A single soldier can't survive a hit. The test needs a march that loses its last man on the
    // way: it must be reported, and the formation must be idle afterwards.
    ask<msg::msgc13005>("index: 1 city_id: 153 hp_list: 1 card_list: " + std::to_string(team().card_list(0).id()));
    pass(60);
    ask<msg::msgc13009>("index: 1 res_type: 1 from_city: 153 to_city: 4");
    EXPECT_EQ(menOnTheWayTo(4), 1);
    pass(200);
    EXPECT_TRUE(wasAnnounced("全军覆没"));
    EXPECT_EQ(team().state(), 1);
}

TEST_F(WarRulesTest, ChatReportsFormationLostDuringRefill) {
    command("war_muster 153");
    ask<msg::msgc13012>("index: 1");
    ask<msg::msgc13005>("index: 1 city_id: 153 hp_list: 500 card_list: " + std::to_string(team().card_list(0).id()));
    // The city is lost without any time passing, so the announcement has to come from giveCity()
    // itself. Earlier messages are dropped to make sure of that.
    clearReceived();
    war().giveCity(153, map().group_list(1).group_id());
    EXPECT_TRUE(wasAnnounced("先锋在" + LegionCityConfig::find(153)->city_name + "全军覆没"));
    EXPECT_TRUE(player.hasReceived("channel: 4 type: 2 ")) << "also as a broadcast";
    EXPECT_EQ(team().state(), 1);
}

TEST_F(WarRulesTest, HelperIsIdleAfterCityIsCaptured) {
    command("war_muster 153");
    ask<msg::msgc13012>("index: 1");
    ask<msg::msgc13020>("city_id: 153 state: 1");
    ask<msg::msgc13019>("city_id: 153 biandui_index: 1 add_speed_id: 3 pos: 1 is_rate: false");
    ASSERT_EQ(team().state(), 5);
    // The barracks can't be cleared while they are being upgraded. The main city gives the same
    // answer at any time.
    EXPECT_EQ(ask<msg::msgc13018>("city_id: 153"), "err_code: 部队正忙，无法执行");
    EXPECT_EQ(ask<msg::msgc13018>("city_id: 1"), "err_code: 部队正忙，无法执行") << "the main city can't be cleared";
    // The change of the city ends the work on it. The helping formation must be released, or the
    // request to form it anew would still be answered with an error.
    command("war_city 153");
    EXPECT_EQ(city(153).troop_list_size(), 0);
    EXPECT_EQ(team().state(), 1);
    EXPECT_EQ(ask<msg::msgc13004>("index: 1 name: 'aa'").find("err_code"), std::string::npos);
}

TEST_F(WarRulesTest, StrategiesCostBagsAndCannotBeRepeatedWhileActive) {
    // 3001 is refused this early in the war, while 3008 can be used from the start.
    EXPECT_EQ(ask<msg::msgc13028>("city_id: 1 type: 3001"), "err_code: 尚未到可以开战的时间");
    EXPECT_EQ(ask<msg::msgc13028>("city_id: 1 type: 3008"), "city_id: 1 type: 3008");
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs13067", "msgs13032", "msgs13027", "msgs13028"}));
    EXPECT_TRUE(player.hasReceived("use_count: 1 count: 9 ")) << "the strategy can be used nine times more";
    EXPECT_EQ(map().junce_list_size(), 1);
    // 3008 works for the whole legion, so another city makes no difference while it is active.
    // 3003 belongs to one city: below, it is used at 1 and 2 one after the other, and only the
    // repetition at 1 is refused.
    EXPECT_EQ(ask<msg::msgc13028>("city_id: 2 type: 3008"), "err_code: 该计策仍在生效")
        << "the strategy already affects the whole legion";
    EXPECT_EQ(bagsOfOurs(), 1000 - 200);
    // The effect is over after two minutes, and then the same strategy may be used again.
    pass(121);
    EXPECT_TRUE(wasTold("msgs13027"));
    EXPECT_EQ(ask<msg::msgc13028>("city_id: 2 type: 3008"), "city_id: 2 type: 3008");
    for (const char* city : {"1", "2"}) ask<msg::msgc13028>(std::string("type: 3003 city_id: ") + city);
    EXPECT_EQ(ask<msg::msgc13028>("city_id: 1 type: 3003"), "err_code: 该计策仍在生效")
        << "marches to this city are already delayed";
    pass(121);
    ask<msg::msgc13028>("city_id: 1 type: 3003");
    EXPECT_EQ(ask<msg::msgc13028>("city_id: 2 type: 3003"), "err_code: 锦囊不足");
}

TEST_F(WarRulesTest, GuardsAreHiredAndTrainedForDiamonds) {
    giveItems(player, {{Item::diamond, 100000}});
    // The seven requests want different things and all get the same answer: whose city it is
    // decides before any other condition.
    for (const std::string& answer :
         {ask<msg::msgc13013>("city_id: 3 pos: 1"), ask<msg::msgc13014>("city_id: 3"),
          ask<msg::msgc13015>("city_id: 3"), ask<msg::msgc13017>("city_id: 3 build_type: 4"),
          ask<msg::msgc13018>("city_id: 3"), ask<msg::msgc13019>("city_id: 3 biandui_index: 1"),
          ask<msg::msgc13020>("city_id: 3 state: 1")})
        EXPECT_EQ(answer, "err_code: 该城池不属于我方军团") << "a neutral city";
    for (int unit = 0; unit < 2; ++unit) ask<msg::msgc13014>("city_id: 1");
    EXPECT_EQ(gains(), "元宝 -36") << "the city would have got this unit in three minutes";
    ask<msg::msgc13013>("city_id: 1 pos: 1");
    EXPECT_EQ(gains(), "元宝 -150");
    EXPECT_EQ(city(1).cf_list(0).quality(), 2);
    // The price of training all guards depends on their number, which is read before. Three units
    // would cost 3 * 6000 = 18,000.
    const auto units = city(1).cf_list_size();
    ask<msg::msgc13015>("city_id: 1");
    EXPECT_EQ(gains(), "元宝 -" + std::to_string(6000 * units));
    EXPECT_EQ(city(1).cf_list(1).quality(), 4);
    // All units have the highest quality that this request gives, so a repetition is refused.
    EXPECT_EQ(ask<msg::msgc13015>("city_id: 1"), "err_code: 尚未达到条件");
}

// The client shows the same way: through 1 and 4, not through 3, which is neutral.
TEST_F(WarRulesTest, StrategyMarchUsesCheapestWay) {
    // The length of the way through the player's own cities, in units of distance. Food is this
    // length times the coefficient times the soldiers, rounded up.
    constexpr double kLength = 3.5;
    const double foodEach = numberOf("legion_war_plan_food_coefficient");
    command("war_fight");
    pass(1801);
    // Fixes the owners of the cities around, because others may have captured them in the half
    // hour before. 4 and 5 belong to the player, 3 and 6 to nobody.
    for (const int own : {4, 5}) command("war_city " + std::to_string(own));
    for (const int nobodys : {3, 6}) war().giveCity(nobodys, 0);
    command("war_muster 2");
    EXPECT_EQ(ask<msg::msgc13028>("city_id: 6 type: 3002"), "city_id: 6 type: 3002");
    const int64_t food = map().geren().food(), soldiers = soldiersOf(team());
    ask<msg::msgc13009>("index: 1 res_type: 1 from_city: 2 to_city: 6");
    EXPECT_EQ(static_cast<double>(food - map().geren().food()),
              std::ceil(kLength * foodEach * static_cast<double>(soldiers)));
    const msg::legionmap now = map();
    const auto* march = findIn(now.march_list(), team().id(), &msg::legionmarch::troop_id);
    ASSERT_TRUE(march);
    // 3.5 * 30 / 2 = 52.5, rounded up to 53 seconds.
    EXPECT_EQ(march->endtime() - march->starttime(), std::ceil(kLength * 30 / 2))
        << "30 seconds for each unit of distance, and half of it in the decisive phase";
}

// 暗度陈仓
TEST_F(WarRulesTest, StrategyOpensCityThreeStepsAway) {
    constexpr int kThreeSteps = 11, kFourSteps = 14;
    command("war_fight");
    pass(1801);
    // The loop goes through this snapshot, so that the changes of owners don't disturb it.
    const msg::legionmap now = map();
    for (const msg::legioncity& one : now.city_list()) {
        const bool isAtStart = std::set<int64_t>{1, 2, 153}.contains(one.city_id());
        // Reduces the legion to the cities 1, 2 and 153, from which the distances of the two goals
        // are counted. These three are given back in case an enemy has taken one; the others
        // become neutral.
        if (one.group_id() == ours() || isAtStart)
            war().giveCity(static_cast<int>(one.city_id()), isAtStart ? ours() : 0);
    }
    EXPECT_EQ(ask<msg::msgc13028>("city_id: " + std::to_string(kFourSteps) + " type: 3002"),
              "err_code: 该城池无法使用该计策");
    EXPECT_FALSE(has(ask<msg::msgc13028>("city_id: " + std::to_string(kThreeSteps) + " type: 3002"), "err_code"));
}

TEST_F(WarRulesTest, HiringGuardForFullGarrisonCostsNothing) {
    std::string answer;
    int64_t diamonds = 0;
    // Hires until a request is refused. The diamonds are noted before each request, so they
    // finally show the state before the refused one. The limit of 50 only keeps the loop from
    // running forever.
    for (int unit = 0; unit < 50 && answer.find("err_code") == std::string::npos; ++unit) {
        diamonds = countOf(player, Item::diamond);
        answer = ask<msg::msgc13014>("city_id: 1");
    }
    EXPECT_EQ(answer, "err_code: 尚未达到条件");
    EXPECT_EQ(countOf(player, Item::diamond), diamonds);
}

TEST_F(WarRulesTest, StrategiesHarmOnlyEnemies) {
    // An enemy normally arrives within 61 seconds. After 65 he must still be missing because of
    // the delay, and after 75 he must be there.
    ask<msg::msgc13028>("city_id: 153 type: 3003");
    command("war_enemy 153");
    pass(65);
    EXPECT_EQ(city(153).attack_troop_list_size(), 0);  // the enemy is delayed
    pass(10);
    EXPECT_GT(city(153).attack_troop_list_size(), 0);

    command("war_fight");
    pass(1801);
    command("war_city 153");  // an enemy may have captured the city
    command("war_muster 153");
    command("war_enemy 153");
    pass(61);
    // The strategy needs somebody to harm, so the test stops here if no enemy has arrived.
    ASSERT_GT(city(153).attack_troop_list_size(), 0);
    EXPECT_EQ(ask<msg::msgc13028>("city_id: 153 type: 3001"), "city_id: 153 type: 3001");
    // A siege lasts a minute. If the attackers are gone after half of it, they were destroyed by
    // the strategy and not by the end of the siege.
    pass(31);
    EXPECT_EQ(city(153).attack_troop_list_size(), 0);
    EXPECT_EQ(team().state(), 4);  // the player's formation is still fighting
}

TEST_F(WarRulesTest, FireIsRefusedInNeutralCity) {
    command("war_fight");
    pass(1801);
    const msg::legionmap now = map();
    // The city needs guards, because otherwise it would fall as soon as the enemy arrives and
    // would no longer be neutral. Nobody may besiege it yet, so that the attack below starts the
    // siege.
    const auto neutral = std::ranges::find_if(now.city_list(), [](const msg::legioncity& one) {
        return one.group_id() == 0 && one.guard_troop_list_size() > 0 && one.attack_troop_list_size() == 0;
    });
    ASSERT_NE(neutral, now.city_list().end());
    const auto id = static_cast<int>(neutral->city_id());
    command("war_enemy " + std::to_string(id));
    pass(61);
    // These two are conditions of the test, not its result: the refusal means something only if
    // the city is still neutral and under siege.
    ASSERT_EQ(city(id).group_id(), 0);
    ASSERT_EQ(city(id).state(), 1);  // besieged
    EXPECT_EQ(ask<msg::msgc13028>("type: 3001 city_id: " + std::to_string(id)), "err_code: 该城池无法使用该计策");
}

// The fire destroys the attacker's troops before the siege is over, but the reports must still name him.
TEST_F(WarRulesTest, BurntAttackerIsNamedInReports) {
    command("war_fight");
    pass(1801);
    command("war_city 153");
    command("war_muster 153");
    command("war_enemy 153");
    pass(61);
    const msg::legionmap now = map();
    // The name of the legion must be found now. The way leads from the troop to its lord and on to
    // the legion with that member, and the troop vanishes with the fire.
    const int64_t besieger = city(153).attack_troop_list(0);
    const int64_t role = findIn(now.troop_list(), besieger, &msg::legiontroop::id)->role_id();
    std::string legion;
    for (const msg::legiongroup& group : now.group_list()) {
        for (const msg::legionrole& member : group.role_list()) {
            if (member.base().id() == role) legion = group.group_name();
        }
    }
    ASSERT_FALSE(legion.empty());
    ask<msg::msgc13028>("city_id: 153 type: 3001");
    // The attackers are gone after 21 seconds, but the siege runs its full minute. The
    // announcement and the report come only after the other 40.
    pass(21);
    EXPECT_EQ(city(153).attack_troop_list_size(), 0);
    pass(40);
    EXPECT_TRUE(wasAnnounced("击退了" + legion + "军"));
    // The outer parentheses are necessary: the comma between the template arguments would
    // otherwise split the arguments of the macro.
    EXPECT_EQ((get<msg::msgs13026, msg::msgc13026>().report_list(0).origin_group()), legion);
}

TEST_F(WarRulesTest, LegionsBeginWithSamePointsAndDifferentMembers) {
    std::set<int64_t> known;
    const msg::legionmap now = map();
    for (const msg::legiongroup& legion : now.group_list()) {
        EXPECT_NEAR(static_cast<double>(legion.group_jifen()), 10000, 100)
            << "some members have points for construction";
        for (const msg::legionrole& member : legion.role_list())
            EXPECT_TRUE(known.insert(member.base().id()).second) << member.base().name();
    }
}

TEST_F(WarRulesTest, ShopPurchasesFillStoresOfWar) {
    const auto shop = get<msg::msgs13060, msg::msgc13060>();
    EXPECT_EQ(shop.shop_key(), 1011);
    EXPECT_EQ(shop.over_time(), map().fight_time() - 120) << "the shop closes two minutes before it gets new goods";
    const int64_t food = map().geren().food(), diamonds = countOf(player, Item::diamond);
    // The purchase must also count as a shopping mission, and only once, so the counter is read
    // before.
    const int64_t purchases = timesDone(player, ProgressType::kShopping);
    EXPECT_EQ(ask<msg::msgc13061>("solt: 1 item_id: 249 city_id: 3"), "err_code: 该城池不属于我方军团");
    EXPECT_EQ(ask<msg::msgc13061>("solt: 1 item_id: 250 city_id: 153"), "err_code: 该城池不属于我方军团")
        << "not in this slot";
    EXPECT_EQ(ask<msg::msgc13061>("solt: 1 item_id: 249 city_id: 153"),
              "reward { id: 249 num: 100000 } role_solt_list { solt: 1 num: 1 }");
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 240);
    EXPECT_EQ(map().geren().food(), food + 100000);
    EXPECT_EQ(timesDone(player, ProgressType::kShopping), purchases + 1);
    EXPECT_TRUE(has(ask<msg::msgc13061>("solt: 1 item_id: 249 city_id: 153"), "role_solt_list { solt: 1 num: 2 }"));
    // The legion pays for some of the goods in the shared part of the shop.
    const int64_t funds = legionOf(player)->funds;
    EXPECT_TRUE(has(ask<msg::msgc13062>("solt: 1 item_id: 249 city_id: 153"), "jifen: 5"));
    EXPECT_EQ(ask<msg::msgc13062>("solt: 1 item_id: 249 city_id: 153"), "err_code: 次数已经用完") << "sold out";
    EXPECT_EQ(legionOf(player)->funds, funds - 1000000);
    // Empties the funds just for the refused request. They are restored at once, because the next
    // check expects the old amount plus 5000.
    legionOf(player)->funds = 0;
    EXPECT_EQ(ask<msg::msgc13062>("solt: 2 item_id: 250 city_id: 153"), "err_code: 军团资金不足");
    legionOf(player)->funds = funds;
    giveItems(player, {{126, 5000}});  // legion funds, as a reward of missions
    EXPECT_EQ(legionOf(player)->funds, funds + 5000);
    // Bought ore may exceed the limit of the store.
    const int64_t ore = map().geren().ore();
    ask<msg::msgc13061>("solt: 5 item_id: 251 city_id: 153");
    EXPECT_EQ(map().geren().ore(), ore + 100000);
    EXPECT_GT(map().geren().ore(), map().geren().ore_max());
    command("give 102 10000");
    // Two purchases were made above, so these eight bring the total to ten, the limit of this
    // slot. gains() tells only of the last one.
    for (int time = 3; time <= 10; ++time) ask<msg::msgc13061>("solt: 1 item_id: 249 city_id: 153");
    EXPECT_EQ(gains(), "元宝 -240") << "the tenth purchase";
    EXPECT_EQ(ask<msg::msgc13061>("solt: 1 item_id: 249 city_id: 153"), "err_code: 次数已经用完");
    // The goods change after 1800 seconds, and the shop closes 120 seconds earlier. So it is
    // closed at 1700, and over_time now means the moment when it opens again.
    pass(1700);  // the shop closes shortly before it gets new goods
    const auto closed = get<msg::msgs13060, msg::msgc13060>();
    EXPECT_EQ(closed.shop_key(), 0);
    EXPECT_EQ(closed.over_time(), map().fight_time()) << "the shop opens again";
    EXPECT_EQ(ask<msg::msgc13061>("solt: 2 item_id: 249 city_id: 153"), "err_code: 该城池不属于我方军团");
    // 3700 seconds after the beginning, the third set of goods is on sale. The war ends 1800 +
    // 5400 = 7200 seconds after its beginning, and this shop closes with it.
    pass(2000);
    const auto last = get<msg::msgs13060, msg::msgc13060>();
    EXPECT_EQ(last.shop_key(), 1013);
    EXPECT_EQ(last.over_time(), map().fight_time() + 5400) << "the shop closes when the war ends";
}

TEST_F(WarRulesTest, UnopenedShopBoxesAreGivenWhenGoodsChange) {
    command("give 102 100000");
    // For each slot, the item and how often it is bought. Together, the purchases leave the legion
    // just below 180 points, so that one more from slot 10 reaches the second box exactly.
    const std::map<int, std::pair<int, int>> goods{{4, {249, 20}}, {5, {249, 20}}, {6, {249, 3}},  {7, {250, 20}},
                                                   {8, {250, 20}}, {9, {250, 3}},  {10, {251, 9}}, {12, {251, 3}}};
    for (const auto& [solt, wanted] : goods) {
        const std::string request =
            "city_id: 153 solt: " + std::to_string(solt) + " item_id: " + std::to_string(wanted.first);
        for (int i = 0; i < wanted.second; ++i) ask<msg::msgc13062>(request);
    }
    EXPECT_EQ(ask<msg::msgc13063>("id: 102"), "err_code: 尚未达到领取条件") << "needs 180 points";
    EXPECT_TRUE(has(ask<msg::msgc13062>("city_id: 153 solt: 10 item_id: 251"), "jifen: 180"));
    // Read before the box is opened. The second box brings 50,000 ore now, and the first one,
    // which nobody opens, must bring the same when the goods change.
    const int64_t ore = map().geren().ore();
    EXPECT_EQ(ask<msg::msgc13063>("id: 102"),
              "reward { id: 250 num: 100000 } reward { id: 249 num: 50000 } reward { id: 251 num: 50000 } "
              "role_jifen_rewarded { id: 101 is_get: false } role_jifen_rewarded { id: 102 is_get: true } "
              "role_jifen_rewarded { id: 103 is_get: false }");
    EXPECT_EQ(map().geren().ore(), ore + 50000);
    EXPECT_EQ(ask<msg::msgc13063>("id: 102"), "err_code: 尚未达到领取条件");
    pass(1800);
    EXPECT_TRUE(wasAnnounced("未领取的积分宝箱"));
    EXPECT_EQ(map().geren().ore(), ore + 2 * 50000) << "the contents of the first box";
    const std::string renewed = ask<msg::msgc13060>();
    EXPECT_TRUE(has(renewed, "jifen: 0 shop_key: 1012 role_jifen_rewarded { id: 201 is_get: false }"))
        << "without purchases";
}

TEST_F(WarRulesTest, RankingContainsOnlyLordsWithPoints) {
    // The first ranking comes before the player has any points, so it must not contain a line with
    // the value 0.
    pass(31);
    ASSERT_TRUE(wasTold("msgs13069"));
    EXPECT_FALSE(player.hasReceived("value: 0"));
    command("war_points 10");
    pass(3000);
    // The ranking is sent again and again, so the last one is searched from the end. The distance
    // to rend() is its position counted from 1, hence the - 1 for the index: the last of five
    // messages has the distance 5 and the index 4.
    const auto push = std::find(received().rbegin(), received().rend(), "msgs13069");
    ASSERT_NE(push, received().rend());
    msg::msgs13069 ranking;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(
        player.texts.at(static_cast<size_t>(received().rend() - push) - 1), &ranking));
    const auto& roles = ranking.rank_info().list();
    EXPECT_GT(roles.size(), 3);
    // Sorted from the highest value down; equal values may stand in any order.
    EXPECT_TRUE(std::ranges::is_sorted(roles, std::greater(), &msg::legionrankrole::value));
    const auto* own = findIn(roles, player.role().id, &msg::legionrankrole::roleid);
    ASSERT_TRUE(own);
    EXPECT_EQ(std::pair(own->value(), own->group_name()), std::pair(int64_t{10}, legionOf(player)->name));
}

TEST_F(WarRulesTest, WarEndsForLegionThatIsOutAndLaterForAll) {
    map();
    pass(3600);  // the server must also run the war during one long step
    EXPECT_TRUE(wasTold("msgs13069"));
    command("war_out");
    EXPECT_TRUE(wasTold("msgs13024"));
    EXPECT_EQ(ask<msg::msgc13000>(), "err_code: 军团已经退出本次军团战");
    // The legion that is out stays locked out only until a new war begins. Then the map can be
    // requested again.
    command("war 1 4");
    EXPECT_GT(map().city_list_size(), 0);  // the war of the next week
    pass(7200);
    EXPECT_EQ(std::ranges::count(received(), "msgs13024"), 4);
}

TEST_F(WarRulesTest, PlayerReachesAboutSixOfNineBoxes) {
    command("newcomer 8");
    command("war 1 4");
    map();
    command("war_points 8000");
    pass(7100);
    // Counts the boxes that open for the legion. The number isn't fixed, because
    // computer-controlled members earn points, too, so the test accepts five to seven.
    int boxes = 0;
    for (const auto& box : LegionWarLegionIntegralConfig::rows())
        boxes += !has(ask<msg::msgc13065>("reward_id: " + std::to_string(box.id)), "err_code");
    EXPECT_GE(boxes, 5);
    EXPECT_LE(boxes, 7);
}

TEST_F(WarRulesTest, WarSendsRewardsOnceAndOnlyToFighters) {
    map();
    command("war_fight");
    command("war_points 12000");
    const int64_t bags = map().group_list(0).trick_value();
    // Cut to 32 bits, this number would be 10101, the id of a box that can be opened. It must be
    // refused before the real box is taken.
    EXPECT_EQ(ask<msg::msgc13065>("reward_id: 4294977397"), "err_code: 尚未达到领取条件") << "2^32 + 10101";
    EXPECT_EQ(ask<msg::msgc13065>("reward_id: 10101"), "reward_id: 10101");
    EXPECT_EQ(gains(), "贡献币 +200, 军功 +20");
    EXPECT_TRUE(wasTold("msgs13067"));
    EXPECT_EQ(ask<msg::msgc13065>("reward_id: 10201"), "err_code: 尚未达到领取条件") << "a box of another map";
    EXPECT_EQ(map().group_list(0).trick_value(), bags + 10);
    pass(31);
    EXPECT_TRUE(wasTold("msgs13003")) << "other members earn points, too";

    // Read before the war ends. The comparisons below use "at least", since other members may add
    // to the points of the legion.
    const int64_t prestige = legionOf(player)->prestige, score = legionOf(player)->members.at(player.role().id).score;
    pass(5400);
    EXPECT_TRUE(wasTold("msgs13071"));
    for (const char* title : {"军团战结算", "军团排名奖励", "个人排名奖励", "积分累计奖励"})
        EXPECT_EQ(letters(title).size(), 1u) << title;
    // Two seals for each full thousand, but for no more than ten of them: 12,000 points bring 20
    // seals and not 24.
    EXPECT_EQ(lettersBrought("积分累计奖励", 265), 10 * 2) << "only for the first 10,000 points";
    EXPECT_TRUE(player.hasReceived("my_rank_list"));
    EXPECT_GE(legionOf(player)->prestige, prestige + 12000);
    EXPECT_GE(legionOf(player)->members.at(player.role().id).score, score + 12000);
    // Two more minutes, each checked alone, because pass() forgets the messages of the step
    // before.
    pass(60);
    EXPECT_FALSE(wasTold("msgs13071"));
    EXPECT_EQ(ask<msg::msgc13066>(), "err_code: 军团已经退出本次军团战") << "the war is over";
    pass(60);
    EXPECT_FALSE(wasTold("msgs13071")) << "the result is sent only once";

    command("war 1 4");  // next week, the player only watches
    map();
    // A whole war in one step. The player earns nothing in it, so the number of result letters
    // must still be one afterwards.
    pass(7300);
    EXPECT_TRUE(wasTold("msgs13071"));
    EXPECT_EQ(letters("军团战结算").size(), 1u);
    const msg::msgmail left = letters("奖励补发").back();
    // The newest letter must be later than the result of the first war. Otherwise it could be one
    // that was left from that war.
    EXPECT_GT(left.time(), letters("军团战结算").back().time());
    EXPECT_TRUE(has(left.ShortDebugString(), "reward_list { id: 102 num: 200 }"))
        << "the reward for the legion's special task";
    EXPECT_FALSE(player.hasReceived("my_rank_list")) << "players who only watch have no rank";
}

// If the legion is among the best three, a player with at least 2,000 points also gets seals.
TEST_F(WarRulesTest, LegionRankRewardHasSealForActivePlayer) {
    constexpr int kSeal = 265;
    // One point on either side of the limit. 1999 points contain one full thousand and give two
    // seals, 2000 give four.
    for (const auto& [points, hasSeal] : {std::pair{1999, false}, {2000, true}}) {
        command("war 1 4");
        const int64_t own = ours();
        // Takes one enemy legion out of the war, which helps the player's legion to the place that
        // the seal requires. The choice between 1 and 2 only avoids his own.
        war().eliminate(own == 1 ? 2 : 1);
        command("war_points " + std::to_string(points));
        pass(7300);
        msg::msgs13071 end;
        const auto push = std::ranges::find(received(), "msgs13071");
        ASSERT_NE(push, received().end());
        google::protobuf::TextFormat::ParseFromString(player.texts[static_cast<size_t>(push - received().begin())],
                                                      &end);
        ASSERT_EQ(end.my_rank_list_size(), 4);
        // Places count from 1. So place - 1 is the index in the ranking, and 10140 + place is the
        // row of the rewards, for example 10141 for the first place.
        const int place = end.my_rank_list(3);
        EXPECT_EQ(end.group_rank_list(place - 1), own);
        const std::string letter = letters("军团排名奖励").back().ShortDebugString();
        for (const auto& [item, count] : LegionWarRewardConfig::find(10140 + place)->reward_list)
            EXPECT_TRUE(has(letter, "{ id: " + std::to_string(item) + " num: " + std::to_string(count) + " }"));
        EXPECT_EQ(has(letter, "{ id: " + std::to_string(kSeal) + " "), hasSeal);
        EXPECT_EQ(letters("积分累计奖励").back().reward_list(0).num(), hasSeal ? 4 : 2)
            << "two seals for each thousand points";
    }
}

TEST_F(WarRulesTest, UncollectedBoxesAreSentByMail) {
    map();
    command("war_fight");
    command("war_points 12000");
    pass(5000);
    // The reward for the special task is taken by hand, but the box that the points have opened
    // isn't. The 500 seconds that follow lead past the end of the war, which sends it by mail.
    EXPECT_EQ(ask<msg::msgc13066>(), "");
    EXPECT_EQ(gains(), "元宝 +200, 战功 +50000") << "the reward for the legion's special task";
    pass(500);
    const auto& first = LegionWarLegionIntegralConfig::find(10101)->reward_list.front();
    EXPECT_GE(lettersBrought("奖励补发", first.first), first.second);  // more if his legion has reached more boxes
}

TEST_F(WarRulesTest, LegionWithMarchesCanBeEliminated) {
    command("war_muster 153");
    // This march is still on its way when the main city falls. Losing the main city puts the
    // legion out of the war, and its marches must be removed without disturbing the server.
    ask<msg::msgc13009>("index: 1 res_type: 1 from_city: 153 to_city: 3");
    command("war_city 1");  // without guards
    command("war_enemy 1");
    pass(300);  // the enemy arrives first
    EXPECT_TRUE(wasTold("msgs13024"));
    EXPECT_EQ(ask<msg::msgc13000>(), "err_code: 军团已经退出本次军团战");
}

TEST_F(WarRulesTest, WarContinuesAfterTablesAreReloaded) {
    pass(300);
    const auto free = std::ranges::count(map().city_list(), 0, &msg::legioncity::group_id);
    // Drops the tables in the middle of the war. The war must go on with rows that are read anew,
    // which the twenty minutes after it show: legions still find and capture cities.
    Files::clearCaches();
    for (int minute = 0; minute < 20; ++minute) pass(60);
    EXPECT_LT(std::ranges::count(map().city_list(), 0, &msg::legioncity::group_id), free)
        << "neutral cities must be captured";
}

// For 50 minutes of a war, marches and cities must contain only troops that are on the map.
TEST_F(WarRulesTest, MarchesAndCitiesContainOnlyKnownTroops) {
    map();
    command("war_muster 1");
    for (int second = 0; second < 3000; second += 20) {
        pass(20);
        // second is a multiple of 20 here, so the map is examined at 0, 500, 1000 and so on up to
        // 2500, six times in all.
        if (second % 500 != 0) continue;
        const msg::legionmap now = map();
        const auto knows = [&](int64_t id) {
            // Exactly one, so an id that occurs twice among the troops is an error as well.
            return std::ranges::count(now.troop_list(), id, &msg::legiontroop::id) == 1;
        };
        for (const auto& march : now.march_list()) EXPECT_TRUE(knows(march.troop_id()));
        for (const auto& land : now.city_list()) {
            EXPECT_TRUE(std::ranges::all_of(land.guard_troop_list(), knows)) << land.city_id();
            EXPECT_TRUE(std::ranges::all_of(land.attack_troop_list(), knows)) << land.city_id();
        }
    }
    const msg::legionmap end = map();
    // Shows that the legions have really been at war. On a map without movement, the checks above
    // would prove little.
    EXPECT_GT(std::ranges::count_if(end.city_list(), [](const auto& land) { return land.group_id() > 0; }), 40);
}

// The countdown doesn't depend on when the player enters the war.
TEST_F(ServerTest, StrategyBagsArriveWhenCountdownEnds) {
    command("post 1");
    command("war 1 4");
    pass(100);
    ask<msg::msgc13000>();
    // The bags come 300 seconds after the war begins. The player enters at 100, so none may have
    // come at 295, and one delivery must have come at 301. Counted from his entry, it would be too
    // early.
    pass(195);
    EXPECT_EQ(std::ranges::count(received(), "msgs13067"), 0);
    pass(6);
    EXPECT_EQ(std::ranges::count(received(), "msgs13067"), 1);
    EXPECT_TRUE(player.hasReceived("trick_value: 1100")) << "100 more than at the beginning";
}

// One formation captures cities and is refilled in between. The other one transports ore.
TEST_F(WarRulesTest, HourOfGoodPlayReachesFirstPointBox) {
    command("war_fight");
    command("war_city 5");
    ask<msg::msgc10405>("id: 7001 pos: 1 card_id: 0");  // frees the deputy 7004, so that he can lead soldiers
    ask<msg::msgc13004>(kHeroes);
    ask<msg::msgc13004>(
        "index: 2 name: '辎重' card_list: 7004 card_list: 7007 card_list: 7009 card_list: 7010 card_list: 7011 "
        "card_list: 7012");
    // Asks for as many soldiers as each hero can lead. The reply isn't checked, because coins or
    // soldiers may be short at times.
    const auto refill = [this](const msg::legiontroop& troop) {
        std::string request = "index: 1 city_id: 153";
        for (const auto& card : troop.card_list())
            request += " card_list: " + std::to_string(card.id()) + " hp_list: " + std::to_string(card.max_hp());
        ask<msg::msgc13005>(request);
    };
    // Tries the cities in the order of the map and leaves it to the server whether a way exists.
    // The first march that is accepted ends the search.
    const auto attack = [this](const msg::legionmap& now, const msg::legiontroop& troop) {
        for (const msg::legioncity& goal : now.city_list()) {
            const std::string way = std::to_string(troop.city_id()) + " to_city: " + std::to_string(goal.city_id());
            if (goal.group_id() != now.geren().group_id() &&
                !has(ask<msg::msgc13009>("index: 1 res_type: 1 from_city: " + way), "err_code"))
                return;
        }
    };
    for (int second = 0; second < 3600; second += 60) {
        pass(60);
        const msg::legionmap now = map();
        // Unlike team(), it reads the snapshot of this minute, so that both formations are judged
        // at the same moment.
        const auto troop = [&now](int index) {
            const int64_t id = now.geren().biandui_list(index).troop_id();
            return *std::ranges::find(now.troop_list(), id, &msg::legiontroop::id);
        };
        // kTired is a number of soldiers, the others are states. Below it, the formation is
        // dismissed, and a later round finds it idle and refills it at 153.
        constexpr int kIdle = 1, kDefending = 2, kTired = 50000;
        const msg::legiontroop fighters = troop(0), carriers = troop(1);
        if (fighters.state() == kIdle) refill(fighters);
        if (fighters.state() == kDefending && soldiersOf(fighters) < kTired)
            ask<msg::msgc13012>("index: 1");
        else if (fighters.state() == kDefending)
            attack(now, fighters);
        // The carriers leave again only when they are back. Skipping the rest is harmless for the
        // fighters, who already have their orders.
        if (carriers.state() != kIdle) continue;
        std::string load;
        // Each hero carries a fiftieth of the soldiers that he could lead, with the fraction cut
        // off: 10,040 give 200.
        for (const auto& card : carriers.card_list()) load += " res_list: " + std::to_string(card.max_hp() / 50);
        ask<msg::msgc13009>("index: 2 res_type: 2 from_city: 5 to_city: 2" + load);
    }
    constexpr int64_t kFirstBox = 2000, kLastBox = 10000;
    EXPECT_GE(map().geren().score(), kFirstBox);
    // An hour of play should open the first box, but must not be enough for the last one.
    EXPECT_LT(map().geren().score(), kLastBox);
    EXPECT_EQ(ask<msg::msgc13065>("reward_id: 10101"), "reward_id: 10101");
}

TEST_F(WarRulesTest, BarracksRecruitAndArrowTowerShoots) {
    const int64_t soldiers = city(153).force_num();
    pass(10);
    EXPECT_GT(city(153).force_num(), soldiers);

    command("war_city 4");
    EXPECT_EQ(ask<msg::msgc13017>("city_id: 4 build_type: 4"), "city_id: 4 build_type: 4");  // an arrow tower
    EXPECT_EQ(city(4).damage(), 400);
    EXPECT_EQ(ask<msg::msgc13017>("city_id: 4 build_type: 4"), "err_code: 该城池已有建筑");
    command("war_muster 1");
    command("war_enemy 4");
    const int64_t all = menOnTheWayTo(4);
    pass(31);
    const int64_t left = menOnTheWayTo(4);
    // In 31 seconds the tower must take more than three times its damage of 400, that is over 1200
    // men. More than half of the army must still get through.
    EXPECT_LT(left, all - 3 * 400);
    EXPECT_GT(left, all / 2);
}

TEST_F(WarRulesTest, WallKillsSoldiersOfArrivingEnemy) {
    command("war_muster 153");
    command("war_enemy 153");
    // Counted on the road, before the wall takes its 1000. The comparison below allows a few men
    // more or less.
    const int64_t men = menOnTheWayTo(153);
    pass(61);
    const auto siege = get<msg::msgs13022, msg::msgc13022>("city_id: 153");
    ASSERT_EQ(siege.attack_troop_list_size(), 1);
    EXPECT_NEAR(static_cast<double>(soldiersOf(siege.attack_troop_list(0).troop())), static_cast<double>(men - 1000),
                6);
}

TEST_F(WarRulesTest, WallStopsShootingWhenFirstEnemiesHaveDestroyedIt) {
    command("war_muster 153");
    // Three enemies set out together and arrive together, so the wall meets them in one step.
    for (int i = 0; i < 3; ++i) command("war_enemy 153");
    const std::vector<int64_t> sent = attackersOf(153);
    pass(61);
    const std::vector<int64_t> left = besiegersOf(153);
    ASSERT_EQ(left.size(), 3u);
    // The first enemy takes the whole loss of about 1000 men and uses up the wall. The other two
    // must arrive with everyone who was sent.
    EXPECT_LT(left[0], sent[0] - 990);
    EXPECT_EQ(std::pair(left[1], left[2]), std::pair(sent[1], sent[2]));
}

TEST_F(WarRulesTest, AmbushWeakensFirstTwoEnemies) {
    command("war_fight");
    pass(1801);
    command("war_city 153");
    command("war_muster 153");
    for (int i = 0; i < 3; ++i) command("war_enemy 153");
    ask<msg::msgc13028>("city_id: 153 type: 3007");
    const std::vector<int64_t> sent = attackersOf(153);
    // Looks every second, so that the enemies are counted right after their arrival, before the
    // fighting costs them more soldiers.
    for (int second = 0; second < 60 && besiegersOf(153).empty(); ++second) pass(1);
    const std::vector<int64_t> left = besiegersOf(153);
    ASSERT_EQ(left.size(), 3u);
    for (const size_t place : {0, 1, 2}) {
        const double share = static_cast<double>(left[place]) / static_cast<double>(sent[place]);
        // The first two keep 60 percent of their men, the third keeps all: 10,000 would become
        // 6000, 6000 and 10,000.
        EXPECT_NEAR(share, place < 2 ? 0.6 : 1, 0.01) << place;
    }
}

TEST_F(WarRulesTest, GuardsOfSurroundedEnemyCityStarve) {
    command("war_fight");
    pass(3601);
    std::set<int64_t> mainCities;
    const msg::legionmap now = map();
    for (const msg::legiongroup& legion : now.group_list()) mainCities.insert(legion.main_city());
    const auto roadsOf = [](const msg::legioncity& one) { return LegionCityConfig::find(one.city_id())->neighborhood; };
    // Looks for an enemy city with guards that is at peace. Neither it nor a neighbour may be a
    // main city: all neighbours are given to the player below, and a legion that loses its main
    // city is out of the war.
    const auto prey = std::ranges::find_if(now.city_list(), [&](const msg::legioncity& one) {
        return one.group_id() != 0 && one.group_id() != ours() && one.cf_list_size() > 0 && one.state() == 0 &&
               !mainCities.contains(one.city_id()) &&
               std::ranges::none_of(roadsOf(one), [&](int next) { return mainCities.contains(next); });
    });
    ASSERT_NE(prey, now.city_list().end());
    const std::string name = "city_id: " + std::to_string(prey->city_id());
    EXPECT_EQ(ask<msg::msgc13028>(name + " type: 3010"), "err_code: 该城池无法使用该计策") << "not surrounded yet";
    // Surrounds the city, which the strategy requires. The map in now stays as it was, so prey
    // remains valid.
    for (const int next : roadsOf(*prey)) war().giveCity(next, ours());
    const auto guards = [&] {
        return static_cast<double>(soldiersOf(get<msg::msgs13022, msg::msgc13022>(name).guard_troop_list(0).troop()));
    };
    EXPECT_EQ(ask<msg::msgc13028>(name + " type: 3010"), name + " type: 3010");
    const double before = guards();
    pass(60);
    // A tenth of the guards is gone after a minute: of 5000, about 4500 are left.
    EXPECT_NEAR(guards() / before, 0.9, 0.01);
}

TEST_F(WarRulesTest, LegionStrategiesMakeMarchesFasterOrCheaper) {
    // Returns the food and the seconds that a march from 153 to 1 costs.
    const auto march = [this] {
        // Every measurement begins with a full formation in 153, so that the results can be
        // compared.
        command("war_muster 153");
        const int64_t food = map().geren().food();
        ask<msg::msgc13009>("index: 1 res_type: 1 from_city: 153 to_city: 1");
        const msg::legionmap now = map();
        const auto* sent = findIn(now.march_list(), team().id(), &msg::legionmarch::troop_id);
        const int64_t seconds = sent ? sent->endtime() - sent->starttime() : 0;
        // Lets the march arrive and the strategy, which lasts two minutes, run out. So the third
        // march has its normal duration again. The food was read from the map before this wait,
        // and supplies that come meanwhile don't matter.
        pass(121);
        return std::pair(food - now.geren().food(), seconds);
    };
    const auto [food, seconds] = march();
    ask<msg::msgc13028>("city_id: 1 type: 3008");
    // Six tenths of the time for the same food; below, six tenths of the food for the same time. A
    // march of 30 seconds would take 18.
    EXPECT_EQ(march(), std::pair(food, seconds * 6 / 10));
    ask<msg::msgc13028>("city_id: 1 type: 3009");
    EXPECT_EQ(march(), std::pair(food * 6 / 10, seconds));
}

TEST_F(WarRulesTest, CapturedWarehouseGivesItsOre) {
    constexpr int kWarehouse = 3;
    const msg::legionmap begun = map();
    // Any warehouse of another legion will do, so it is taken from the map. Its full store of
    // 50,000 is checked before the capture: nine tenths of it are 45,000.
    const auto prey = std::ranges::find_if(begun.city_list(), [&](const msg::legioncity& land) {
        return land.build_type() == kWarehouse && land.group_id() != begun.geren().group_id();
    });
    ASSERT_NE(prey, begun.city_list().end());
    EXPECT_EQ(prey->ore_num(), 50000);
    command("war_city " + std::to_string(prey->city_id()));
    EXPECT_EQ(map().geren().ore(), begun.geren().ore() + 45000);  // a technology protects a tenth

    command("war_city 2");  // without guards
    command("war_enemy 2");
    const int64_t ore = map().geren().ore();
    pass(61);
    ASSERT_NE(city(2).group_id(), ours());
    // The player has two warehouses now, and each holds half of the ore. The lost half is reduced
    // by the protected tenth: of 100,000, the enemy gets 50,000 * 9 / 10 = 45,000 and 55,000
    // remain.
    EXPECT_EQ(map().geren().ore(), ore - ore / 2 * 9 / 10) << "the other warehouse keeps its half";
    EXPECT_EQ(city(2).ore_num(), ore / 2 * 9 / 10);
}

TEST_F(WarRulesTest, StrategiesAffectMarchesOnTheirWay) {
    command("war_fight");
    pass(1801);
    command("war_muster 153");
    command("war_enemy 153");
    // Counts the marches that still lead to the city. An enemy who has arrived or turned back is
    // no longer among them.
    const auto comes = [this] {
        const msg::legionmap now = map();
        return std::ranges::count(now.march_list(), 153, &msg::legionmarch::to_city);
    };
    pass(10);
    ASSERT_EQ(comes(), 1);
    EXPECT_EQ(ask<msg::msgc13028>("city_id: 153 type: 3003"), "city_id: 153 type: 3003");
    // 65 seconds after the command the enemy would have arrived without the delay. He is still on
    // the road, so the next strategy can turn him back.
    pass(55);
    EXPECT_EQ(comes(), 1) << "the enemy is delayed";
    EXPECT_EQ(ask<msg::msgc13028>("city_id: 153 type: 3006"), "city_id: 153 type: 3006");
    pass(10);
    EXPECT_EQ(comes(), 0);
    EXPECT_EQ(city(153).attack_troop_list_size(), 0);
    const msg::legionmap now = map();
    EXPECT_EQ(std::ranges::count(now.march_list(), 153, &msg::legionmarch::from_city), 1)
        << "the enemy has turned back";
}

TEST_F(WarRulesTest, SecondAttackerFightsNewOwner) {
    command("war_muster 1");
    // The player and an enemy march to the same neutral city, so that two attackers besiege it at
    // once.
    ask<msg::msgc13009>("index: 1 res_type: 1 from_city: 1 to_city: 3");
    command("war_enemy 3");
    pass(61);
    EXPECT_EQ(city(3).attack_troop_list_size(), 2);
    pass(60);
    EXPECT_GT(city(3).group_id(), 0);
    // The first siege gives the city an owner, and one attacker is left. He must not stop fighting
    // but begin a new siege against that owner, which is over a minute later.
    EXPECT_EQ(city(3).attack_troop_list_size(), 1);
    EXPECT_EQ(city(3).state(), 1);
    EXPECT_GT(soldiersOf(team()), 0);
    pass(61);
    EXPECT_EQ(city(3).state(), 0);
}

TEST_F(WarRulesTest, HeroesGetTiredByFightsAndRecover) {
    // The list may be empty, which counts as no tiredness. Otherwise its first entry belongs to
    // the first formation.
    const auto tired = [this] {
        const msg::legionmap now = map();
        return now.geren().debuff_count_list_size() > 0 ? now.geren().debuff_count_list(0) : 0;
    };
    // Gives the formation the city for itself, lets the enemy arrive in 61 seconds and waits 21
    // more for the first fight. The count of 1 also shows that a second call begins with rested
    // heroes.
    const auto fight = [&] {
        command("war_city 153");  // without other guards
        command("war_muster 153");
        command("war_enemy 153");
        pass(61);
        pass(21);
        EXPECT_EQ(tired(), 1);
        // OpenWar only makes the method accessible. The pointer still belongs to LegionWar, so it
        // also works on this war, which isn't an OpenWar.
        EXPECT_LT((war().*&OpenWar::vigourOf)(team()), 1) << "tired heroes must be weaker";
    };
    pass(1801);  // the strategy against tiredness is available from now on
    fight();
    pass(40);
    EXPECT_EQ(tired(), 1) << "recovering takes a minute";
    pass(61);
    EXPECT_EQ(tired(), 0);
    // A strategy that is refused must not cost any bags.
    const int64_t bags = bagsOfOurs();
    EXPECT_EQ(ask<msg::msgc13028>("city_id: 1 type: 3012"), "err_code: 您的编队没有厌战");
    EXPECT_EQ(bagsOfOurs(), bags);
    fight();
    EXPECT_EQ(ask<msg::msgc13028>("city_id: 1 type: 3012"), "city_id: 1 type: 3012");
    EXPECT_EQ(tired(), 0);
}

TEST_F(WarRulesTest, CapitalMakesTroopsOfItsLegionStronger) {
    const auto isOwn = [this](const LegionState& legion) { return &legion == legionOf(player); };
    const auto legions = groupLegions(isOwn, [](int64_t) { return false; }).at(0);
    // A war apart from the one on the server. No time passes in it, so the capital is the only
    // difference between the two legions.
    OpenWar war(now(), legions);
    const auto vigourOf = [&war](const WarLegion& legion) {
        // The first troop of the legion stands for all. There must be one, since the result of the
        // search isn't checked.
        const auto isIts = [&](const auto& troop) { return war.legionOf(troop.second) == legion.id; };
        return war.vigourOf(std::ranges::find_if(war.m_troops, isIts)->second);
    };
    EXPECT_EQ(vigourOf(legions[0]), vigourOf(legions[1]));
    war.giveCity(149, legions[0].id);
    EXPECT_GT(vigourOf(legions[0]), vigourOf(legions[1]));
}

TEST_F(WarRulesTest, CapitalHasNoOwnerAfterItsLegionIsOut) {
    std::vector<int64_t> enemies;
    for (const msg::legionmap now = map(); const msg::legiongroup& legion : now.group_list()) {
        if (legion.group_id() != now.geren().group_id()) enemies.push_back(legion.group_id());
    }
    ASSERT_GE(enemies.size(), 2u);
    const int64_t owner = enemies[0], other = enemies[1];
    war().giveCity(149, owner);
    // First another legion leaves, which must not change the owner of the capital. Only when the
    // owner himself is out may the capital become free.
    war().eliminate(other);
    EXPECT_EQ(map().luoyang_owner_id(), owner);
    war().eliminate(owner);
    EXPECT_EQ(map().luoyang_owner_id(), 0);
}

TEST_F(WarRulesTest, WarBoxIsSentByMail) {
    // The box is announced at 2990 seconds and names its cities at 3010. It is decided ten minutes
    // after it opens, so 591 more seconds lead just past that moment.
    pass(2990);
    EXPECT_EQ(ask<msg::msgc13064>(), "box_id: 1011") << "the box is only announced";
    pass(20);
    const auto box = get<msg::msgs13064, msg::msgc13064>();
    ASSERT_EQ(box.city_list_size(), 3);
    command("war_city " + std::to_string(box.city_list(1)));
    command("war_muster " + std::to_string(box.city_list(1)));
    pass(591);
    // The variable hides the method of the same name even inside its own initializer, hence
    // this->.
    const auto ours = std::ranges::count_if(
        box.city_list(), [this](int64_t id) { return city(static_cast<int>(id)).group_id() == this->ours(); });
    ServerTest::pass(1);
    RoleRule::runLogin(player);
    EXPECT_GT(ours, 0);
    // One letter with 200 items for each of these cities that the legion holds, so the result
    // doesn't depend on how many the others have taken.
    EXPECT_EQ(std::ssize(letters("战场宝匣")), ours);
    EXPECT_EQ(lettersBrought("战场宝匣", 260), 200 * ours);
}

// A leader whose client sends no requests for the war isn't active, even if he is still online.
TEST_F(ServerTest, OfficersBuildWhenNoLeaderIsActive) {
    command("post 1");
    command("war 1 4");
    command("war_city 3");
    // Lets minutes pass one by one and remembers whether a building was begun in any of them. The
    // request after each minute is what keeps a leader active.
    const auto isBuilding = [this](int minutes, bool isThere) {
        clearReceived();
        bool is = false;
        for (int minute = 0; minute < minutes; ++minute) {
            pass(60);
            is = is || wasAnnounced("已改建为兵营") || wasAnnounced("开始升级");
            if (isThere) ask<msg::msgc13026>();
        }
        return is;
    };
    // An active leader decides himself, so nothing is built in twelve minutes. With post 5 the
    // same requests don't hold the officers back.
    EXPECT_FALSE(isBuilding(12, true));
    command("post 5");
    EXPECT_TRUE(isBuilding(6, true));
    command("post 1");
    // Without requests, the leader still counts as active for the first four minutes. The officers
    // must begin at some time in the twelve after that.
    EXPECT_FALSE(isBuilding(4, false));
    EXPECT_TRUE(isBuilding(12, false));
}
// The player is an ordinary member and can't convert cities. So computer-controlled officers must build what the tasks
// of the legion require.
TEST_F(ServerTest, OfficersBuildForLegionTasks) {
    command("post 5");
    command("war 1 4");
    // Cities that the officers can convert. Without them, the tasks for barracks and warehouses
    // couldn't be finished.
    for (int city : {3, 4, 6, 7}) command("war_city " + std::to_string(city));
    for (int minute = 0; minute < 20; ++minute) pass(60);
    constexpr int kFinished = 1;
    const auto tasks = get<msg::msgs11900, msg::msgc11900>("type: 9").achievement();
    for (const int id : {10102, 10103})  // barracks, warehouses
        EXPECT_EQ(findIn(tasks.progress_list(), id, &msg::msgprogress::id)->state(), kFinished) << id;
}
TEST_F(ServerTest, LegionTasksCountForPlayerWhoNeverEntersWar) {
    constexpr int kMint = 5, kCapital = 149;
    command("post 5");
    command("war 1 4");
    // The cities are handed over through the war itself. The map is never requested in this test,
    // since that would already enter the war.
    for (const int city : {kMint, kCapital}) legionWars().find(player)->giveCity(city, legionOf(player)->id);
    pass(2400);
    const auto missions = get<msg::msgs11900, msg::msgc11900>("type: 9").achievement().progress_list();
    const auto count = [&](int id) { return findIn(missions, id, &msg::msgprogress::id)->num(); };
    constexpr int kBarracks = 10102, kOre = 10104, kBeaten = 10105, kLuoyang = 10106;
    // The amounts depend on what the other members do, so only the fact that each task has counted
    // something is certain.
    for (const int id : {kBarracks, kOre, kBeaten, kLuoyang}) EXPECT_GT(count(id), 0) << id;
}

// What computer-controlled members achieve counts for the tasks of the legion, but not for the player's own missions. A
// task that was finished in time stays finished.
TEST_F(WarRulesTest, ComputerMembersCountOnlyForLegionTasks) {
    // One line of the missions: type 9 has the tasks of the legion, type 10 the player's own. The
    // id must exist in that list.
    const auto line = [this](int type, int id) {
        const msg::msgachievement all =
            get<msg::msgs11900, msg::msgc11900>("type: " + std::to_string(type)).achievement();
        return *std::ranges::find(all.progress_list(), id, &msg::msgprogress::id);
    };
    constexpr int kFinished = 1, kRunning = 2, kLegion = 9, kOwn = 10;
    constexpr int kCities = 10101, kOre = 10104, kOwnOre = 10120;
    command("war_city 5");  // a mine
    for (int city : {3, 4, 6, 7}) command("war_city " + std::to_string(city));
    for (int minute = 0; minute < 10; ++minute) pass(60);
    EXPECT_GT(line(kLegion, kOre).num(), 0);
    EXPECT_EQ(line(kOwn, kOwnOre).num(), 0);
    const msg::legionmap now = map();
    // Some other member must have earned points by now. Otherwise the player's zero above would
    // prove nothing.
    EXPECT_TRUE(std::ranges::any_of(now.group_list(), [&](const msg::legiongroup& legion) {
        return legion.group_id() == ours() && std::ranges::any_of(legion.role_list(), [this](const auto& role) {
                   return role.base().id() != player.role().id && role.score() > 0;
               });
    }));

    ASSERT_EQ(line(kLegion, kCities).state(), kFinished);
    // Takes the cities away again. The number of cities falls, but the finished task must stay
    // finished.
    for (int city : {3, 4, 6, 7}) {
        const int64_t enemy = ours() == 1 ? 2 : 1;
        war().giveCity(city, enemy);
    }
    pass(1);
    EXPECT_EQ(line(kLegion, kCities).state(), kFinished);

    constexpr int64_t kOreTime = 2400;
    command("war_fight");
    pass(kOreTime);
    const int brought = line(kLegion, kOre).num();
    // The task must still be unfinished at this point. Then the number can stand still only
    // because the time is over, and not because the goal has been reached.
    ASSERT_EQ(line(kLegion, kOre).state(), kRunning);
    pass(600);
    EXPECT_EQ(line(kLegion, kOre).num(), brought) << "the time for this task is over";
}

// An enemy uses a legion strategy on one of the player's cities or on a city beside them. The player ends it with the
// opposite strategy or by capturing the city.
TEST_F(WarRulesTest, EnemyStrategyCanBeEnded) {
    constexpr int kBaGua = 3010;
    command("war_muster 153");
    command("war_fight");
    pass(1801);
    // Each pass() drops the earlier messages, so the announcement is looked for after every step
    // and remembered.
    bool isTold = wasAnnounced("施用");
    // The list also contains the strategies of the player's own legion, which must be left out.
    const auto plansOfOthers = [this] {
        std::vector<msg::legionjunce> plans;
        const msg::legionmap now = map();
        for (const msg::legionjunce& one : now.junce_list()) {
            if (one.group_id() != ours()) plans.push_back(one);
        }
        return plans;
    };
    // An enemy must own a city beside the player's.
    war().giveCity(3, ours() == 1 ? 2 : 1);
    std::vector<msg::legionjunce> plans;
    for (int i = 0; i < 60 && plans.empty(); ++i) {
        pass(60);
        isTold = isTold || wasAnnounced("施用");
        plans = plansOfOthers();
    }
    ASSERT_FALSE(plans.empty());
    EXPECT_TRUE(isTold);
    const msg::legionjunce plan = plans.front();
    // 3010 is ended by its opposite, 3011, at the same city. Any other strategy ends when the
    // player's legion captures the city that it was used on.
    if (plan.type() == kBaGua)
        ask<msg::msgc13028>("city_id: " + std::to_string(plan.city_id()) + " type: 3011");
    else
        war().giveCity(static_cast<int>(plan.city_id()), ours());
    EXPECT_TRUE(plansOfOthers().empty());
}

TEST_F(WarRulesTest, PlayerWhoLeavesLegionFightsAsOrdinaryMember) {
    command("war_city 3");
    EXPECT_EQ(ask<msg::msgc13018>("city_id: 3"), "city_id: 3");
    // The player leaves his legion, but the war goes on with him in it. So the rights of his post
    // must end at once: the request that worked a moment ago is refused now.
    ask<msg::msgc12106>("target_id: 100001");
    ASSERT_EQ(legionOf(player), nullptr);
    EXPECT_EQ(ask<msg::msgc13018>("city_id: 3"), "err_code: 权限不足");
    command("give 102 10000");
    pass(1800);
    // Slot 1 needs a post in the legion, while slot 4 is open to everybody. The same item is
    // wanted in both, so only the slot makes the difference.
    EXPECT_EQ(ask<msg::msgc13062>("city_id: 3 solt: 1 item_id: 249"), "err_code: 权限不足");
    EXPECT_TRUE(has(ask<msg::msgc13062>("city_id: 3 solt: 4 item_id: 249"), "reward"))
        << "every member may buy this item";
}
