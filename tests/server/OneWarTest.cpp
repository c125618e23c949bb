/*
 * Runs wars between three players and checks that what one of them does reaches the others:
 * formations, shops, fights, points, standings and mails. A test starts a war by command, lets
 * players open its map and moves the clock on until they can fight. `attack` then sets up a battle
 * through direct access to the war. Where the result matters, `endAlone` carries the war past its
 * end, and `expectPlaces` compares the mails with the final ranking, which has to be read in
 * between.
 */
#include <algorithm>

#include "Commands.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "legion/Legions.h"
#include "proto/Activity1.pb.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/LegionMap1.pb.h"
#include "proto/RescueMap.pb.h"
#include "shared/war/EntrantTables.h"
#include "shared/war/LegionMapTables.h"
#include "shared/war/LegionMapUtil.h"
#include "shared/war/RescueTables.h"
#include "war/LegionWarRules.h"
#include "war/RescueWar.h"

// Two friends are in one legion and a rival is in another one. All three belong to the same war.

namespace {

class OneWarTest : public ServerTest {
protected:
    // GoogleTest calls this after the members below have been constructed, so `other`, `rival` and
    // `all` are ready for use.
    void SetUp() override {
        command("post 1");
        join(*legionOf(player), lordOf(other));
        join(allLegions().at(2), lordOf(rival));
        for (Player* one : all) Command::run(*one, "heroes 60 5");
    }
    // A player attacks a city of the rival from the city `home`.
    template <class March, class War>
    void attack(War& war, Player& one, int home, int goal, const std::string& muster) {
        // Both cities are assigned directly, so no earlier conquest is needed. The rival musters
        // in `goal` to be the defender, and the attacker in `home` before his march is requested
        // from there. `muster` must end with a space, as the city number is appended: "war_muster
        // " becomes "war_muster 60". The request type is a template parameter because the two wars
        // use different ones.
        const std::string from = std::to_string(home), to = std::to_string(goal);
        war.giveCity(home, legionOf(one)->id);
        war.giveCity(goal, legionOf(rival)->id);
        Command::run(rival, muster + to);
        Command::run(one, muster + from);
        EXPECT_FALSE(has(askAs<March>(one, "index: 1 res_type: 1 from_city: " + from + " to_city: " + to), "err_code"));
    }
    // The war ends while the other two players are offline.
    void endAlone(double seconds) {
        // Looked up before leaving, because enter() needs them to bring the same lords back.
        const auto friendly = findRole(other.role().id), hostile = findRole(rival.role().id);
        other.leave();
        rival.leave();
        pass(seconds);
        // The result is ignored. The call is made for its effect on the messages so far, before
        // the logins add new ones.
        for (Player* one : all) one->hasReceived("");
        other.enter(friendly);
        rival.enter(hostile);
        for (Player* one : {&other, &rival}) RoleRule::runLogin(*one);
    }
    // Checks that each player has a mail with this title. Its text is `text`, his rank and `end`. It contains what the
    // first of the rows for his rank gives.
    template <class Row, class Roles>
    void expectPlaces(const Roles& ranking, const std::string& title, const std::string& text,
                      const std::string& end = "名") {
        for (Player* one : all) {
            one->hasReceived("");
            RoleRule::runLogin(*one);
            const auto own = std::ranges::find(ranking, one->role().id, [](const auto& role) { return role.id(); });
            // If the player isn't ranked, ASSERT leaves this function before the iterator is used,
            // but the calling test goes on.
            ASSERT_NE(own, ranking.end());
            const auto letters = lettersOf(*one, title);
            ASSERT_FALSE(letters.empty()) << one->role().info.name();
            // For rank 2 and the default ending, "军团战个人第" becomes "军团战个人第2名".
            EXPECT_EQ(letters.front().text(), text + std::to_string(own->rank()) + end);
            // Searches the results of isFor for the value true, which finds the first row that
            // covers this rank.
            const auto row = findIn(Row::rows(), true, [&](const Row& reward) { return reward.isFor(own->rank()); });
            ASSERT_TRUE(row);
            // The sizes have to agree before entry 0 is read. Of that entry just the amount is
            // compared, not the item.
            ASSERT_EQ(letters.front().reward_list_size(), std::ssize(row->reward_list));
            EXPECT_EQ(letters.front().reward_list(0).num(), row->reward_list.front().second);
        }
    }

    // Returns two neighbouring cities that aren't main cities and have no fights or approaching marches.
    static std::pair<int, int> quietNeighbours(const msg::legionmap& map) {
        const auto isQuiet = [&](int id) {
            const auto& city = *findIn(map.city_list(), id, &msg::legioncity::city_id);
            return city.attack_troop_list().empty() && !findIn(map.march_list(), id, &msg::legionmarch::to_city) &&
                   !findIn(map.group_list(), id, &msg::legiongroup::main_city);
        };
        for (const RescueEmperorCityConfig& home : RescueEmperorCityConfig::rows()) {
            // `goal` becomes end() when no neighbour is quiet, and the loop goes on to the next
            // home.
            const auto goal = std::ranges::find_if(home.neighborhood, isQuiet);
            if (isQuiet(home.id) && goal != home.neighborhood.end()) return {home.id, *goal};
        }
        // An empty pair, {0, 0}, means that no such neighbours were found.
        return {};
    }

    // Must stay above `all`, which takes their addresses, as members are initialised in the order
    // of declaration.
    Player &other = meet("赵子龙", 60), &rival = meet("吕奉先", 60);
    const std::vector<Player*> all{&player, &other, &rival};
};

}  // namespace

TEST_F(OneWarTest, PlayersShareOneRescueWar) {
    command("war 3 4");
    // The third player hasn't opened the map yet. He must still find his friend's formation on it
    // below.
    for (Player* one : {&player, &rival}) askAs<msg::msgc14000>(*one);
    command("rescue_muster 1");
    pass(1900);
    const auto map = getAs<msg::msgs14000, msg::msgc14000>(other).map();
    EXPECT_TRUE(findIn(map.troop_list(), player.role().id, &msg::legiontroop::role_id))
        << "the friend's formation must be on the same map";
    EXPECT_NE(map.city_list(1).state(), static_cast<int>(LegionCityState::kProtected))
        << "the cities aren't protected any more";

    RescueWar& war = *wars<RescueWar>().of(player.role().id);
    for (Player* one : {&player, &other}) {
        // The map is read anew for the second attack, because the first one has changed owners and
        // started a fight.
        const auto [home, goal] = quietNeighbours(getAs<msg::msgs14000, msg::msgc14000>(*one).map());
        attack<msg::msgc14009>(war, *one, home, goal, "rescue_muster ");
        pass(70);
        pass(60);
        for (Player* reader : all) {
            const auto fights =
                getAs<msg::msgs14022, msg::msgc14022>(*reader, "city_id: " + std::to_string(goal)).fight_list();
            EXPECT_TRUE(std::ranges::any_of(fights, [&](const msg::msgfightinfo& fight) {
                return fight.attack_troop().troop().role_id() == one->role().id &&
                       fight.defend_troop().troop().role_id() == rival.role().id;
            }));
        }
    }
    // Equals 10000 * (id % 7), so consecutive ids add different kills: 100001 gives 60000, 100002
    // gives 0 and 100003 gives 10000.
    for (Player* one : all) war.addKills(war.player(one->role().id), 10000 * one->role().id % 70000);
    endAlone(4000);
    WorldRule::runSecond();

    const auto standing = get<msg::msgs13516, msg::msgc13516>();
    EXPECT_EQ(standing.can_fight(), 4);
    // The three replies must be identical as text, so the standing can't hold anything personal.
    for (Player* one : all) EXPECT_EQ(askAs<msg::msgc13516>(*one), standing.ShortDebugString());
    expectPlaces<RescueEmperorRuleRewardConfig>(
        standing.role_rank_info(0).role_list(), "杀兵排名奖励", "勤王战第",
        "名。获胜军团：" + findIn(standing.group_list(), 1, &msg::msgrescuermperorgroupinfo::rank)->group_name());
    const auto hall = get<msg::msgs12057, msg::msgc12057>().rank_list(0).role_list();
    for (const auto& role : standing.role_rank_info(0).role_list()) {
        // Relies on the list being sorted by rank, since the loop stops at the first rank above 3.
        // The hall has rank 1 at index 0.
        if (role.rank() > 3) break;
        EXPECT_EQ(hall[role.rank() - 1].id(), role.id());
        EXPECT_EQ(hall[role.rank() - 1].value(), role.value());
    }
}

TEST_F(OneWarTest, PlayersShareOneLegionWar) {
    constexpr int kHome = 60;
    const int goal = LegionCityConfig::find(kHome)->neighborhood.front();
    command("war 1 4");
    for (Player* one : {&player, &rival}) askAs<msg::msgc13000>(*one);
    command("war_muster 1");
    pass(1900);
    const auto map = getAs<msg::msgs13000, msg::msgc13000>(other).map();
    EXPECT_TRUE(findIn(map.troop_list(), player.role().id, &msg::legiontroop::role_id))
        << "the friend's formation must be on the same map";
    EXPECT_LT(map.fight_time(), now());
    command("give 102 1000");
    const auto* legion = findIn(map.group_list(), legionOf(player)->id, &msg::legiongroup::group_id);
    const std::string goods = " item_id: 249 city_id: " + std::to_string(legion->main_city());
    // The first purchase goes to the buyer's own list, the second to the list that his legion
    // shares.
    EXPECT_FALSE(has(ask<msg::msgc13061>("solt: 1" + goods), "err_code"));
    EXPECT_FALSE(has(ask<msg::msgc13062>("solt: 4" + goods), "err_code"));
    EXPECT_TRUE(other.hasReceived("share_solt_list { solt: 4 num: 1 }")) << "for an open shop";
    EXPECT_FALSE(rival.hasReceived("share_solt_list"));
    for (Player* one : all) {
        const auto shop = getAs<msg::msgs13060, msg::msgc13060>(*one);
        // The comparisons count as 1 or 0: the buyer has to see (1, 1, 1), his friend (0, 1, 1)
        // and the rival (0, 0, 0).
        EXPECT_EQ(std::tuple(shop.role_solt_list_size(), shop.share_solt_list_size(), shop.jifen()),
                  std::tuple(one == &player, one != &rival, one != &rival))
            << one->role().info.name();
    }

    LegionWar& war = *legionWars().find(player);
    for (Player* one : {&player, &other}) {
        attack<msg::msgc13009>(war, *one, kHome, goal, "war_muster ");
        pass(400);
        // The rival defends in both battles, so his reports must name first one friend and then
        // the other as the attacker.
        const auto reports = getAs<msg::msgs13026, msg::msgc13026>(rival).report_list();
        const auto met = std::ranges::any_of(reports, [&](const msg::legionbattle& battle) {
            return battle.city_id() == goal && std::ranges::any_of(battle.report_list(), [&](const auto& fight) {
                       return fight.attack().id() == one->role().id && fight.defence().id() == rival.role().id;
                   });
        });
        EXPECT_TRUE(met);
    }
    // Ids with different last digits add different points: 100001 gives 12300 and 100002 gives
    // 12600.
    for (Player* one : all) war.points.addPoints(one->role().id, 12000 + one->role().id % 10 * 300);
    endAlone(5400);
    // The count must be exactly one, so a result that arrives twice also fails.
    EXPECT_TRUE(std::ranges::count(other.names, "msgs13071") == 1 && std::ranges::count(rival.names, "msgs13071") == 1)
        << "both get the result at login";

    const auto standing = get<msg::msgs13519, msg::msgc13519>();
    EXPECT_EQ(standing.can_fight(), 4);
    for (Player* one : all) EXPECT_EQ(askAs<msg::msgc13519>(*one), standing.ShortDebugString());
    expectPlaces<LegionMapPersonRuleRewardConfig>(standing.role_rank_info().role_list(), "个人排名奖励",
                                                  "军团战个人第");
}

TEST_F(OneWarTest, PlayersInOneCityShareFightsAndPoints) {
    constexpr int kHome = 60;
    const int goal = LegionCityConfig::find(kHome)->neighborhood.front();
    command("war 1 4");
    for (Player* one : {&player, &other}) askAs<msg::msgc13000>(*one);
    command("war_fight");
    for (Player* one : {&player, &other}) Command::run(*one, "heroes 90 10");
    LegionWar& war = *legionWars().find(player);
    const auto killsOf = [this](Player& one) {
        // A copy, because the reply is a temporary and `kills` points into this object.
        const msg::legiongeren own = getAs<msg::msgs13000, msg::msgc13000>(one).map().geren();
        const auto* kills = findIn(own.score_detail_list(), static_cast<int>(LegionIntegralType::kLegionKill),
                                   &msg::score_detail::type);
        return kills ? kills->score() : 0;
    };
    war.giveCity(kHome, legionOf(player)->id);
    for (Player* one : {&player, &other}) Command::run(*one, "war_muster " + std::to_string(kHome));
    for (int i = 0; i < 4; ++i) command("war_enemy " + std::to_string(kHome));
    pass(60);
    pass(61);
    std::map<Player*, int64_t> kills;
    for (Player* one : {&player, &other}) {
        // Stores the kills so far as the base for the comparison after the march.
        EXPECT_GT(kills[one] = killsOf(*one), 0);
        EXPECT_FALSE(has(askAs<msg::msgc13009>(*one, "index: 1 res_type: 1 from_city: " + std::to_string(kHome) +
                                                         " to_city: " + std::to_string(goal)),
                         "err_code"));
    }
    pass(400);
    constexpr int kHalfOfTownsmen = 130;
    // If the townsmen were split between the two friends, they couldn't both get more than half of
    // them. So the kills of the shared fight must count for both.
    for (Player* one : {&player, &other}) EXPECT_GT(killsOf(*one), kills[one] + kHalfOfTownsmen);
}

TEST_F(OneWarTest, WarContinuesWhenRespondingMembersLeaveLegion) {
    command("war 1 4");
    askAs<msg::msgc13000>(player);
    command("comrades 0");  // as if the members who have responded had left the legion
    // The war must still answer, and its standing must still list four groups.
    EXPECT_FALSE(has(askAs<msg::msgc13000>(player), "err_code"));
    const auto standing = getAs<msg::msgs13519, msg::msgc13519>(player);
    EXPECT_EQ(standing.group_list_size(), 4);
}
