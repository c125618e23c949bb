/*
 * Plays the legion war through server requests, one order per minute, and measures what a
 * simulated lord earns by fighting, building or bringing ore. play() drives an evening: look()
 * reads the current map into m_map, act() chooses an order for a formation from it, and the
 * ranking gives the final points. The functions that choose orders do not refresh m_map
 * themselves, so look() must run before them. Equals leaves the evening out and runs single duels
 * directly on the rules of the war, against opponents with the lord's own power.
 */
#include <algorithm>

#include "ServerTest.h"
#include "Util/FindIn.h"
#include "battle/LineUps.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/LegionMap.pb.h"
#include "shared/war/LegionMapTables.h"
#include "war/LegionWarRules.h"

// The balance of the legion war, tested with simulated lords: in whole evenings and in single fights.

namespace {

constexpr int kTeams = 3, kHeroes = 6;

class WarEveningTest : public ServerTest, public testing::WithParamInterface<int> {
protected:
    void live() {
        command("newcomer " + std::to_string(GetParam()));
        World::instance().openTime = player.role().info.role_create_time();  // he began when the server opened
    }
    struct Evening {
        int64_t points = 0;
        int place = 0, lords = 0;
        int marches = 0, beaten = 0;  // of the formation with his six best heroes
        int lateAttacks = 0;          // in how many of the last 30 minutes other lords attacked
    };

    enum class Plan {
        kFight,
        kBuild,
        kCart,
        kAll  // the first formation fights, the others build or bring ore
    };
    // Gives one order per minute. Before the fighting begins, formations that should fight bring ore.
    Evening play(Plan plan) {
        live();
        command("war 1 4");
        ask<msg::msgc13000>();
        // The first formation has his six best heroes, and the other two have the next best.
        std::vector<int64_t> heroes = strongestLineUps(player, 1).front();
        for (const std::vector<int64_t>& lineUp : strongestLineUps(player, kTeams)) {
            for (const int64_t uid : lineUp) {
                if (std::ranges::count(heroes, uid) == 0) heroes.push_back(uid);
            }
        }
        // This needs at least 18 different heroes, six for each formation: the second takes the
        // indexes 6 to 11. With fewer, at() throws.
        for (int team = 1; team <= kTeams; ++team) {
            std::string request = numbered(team) + "name: '部队' ";
            for (int i = 0; i < kHeroes; ++i)
                request +=
                    "card_list: " + std::to_string(heroes.at(static_cast<size_t>((team - 1) * kHeroes + i))) + " ";
            EXPECT_FALSE(has(ask<msg::msgc13004>(request), "err_code"));
        }
        Evening evening;
        bool isOnTheWay = false;  // the first formation is marching to a city or fighting there
        // The time passes in the loop header, so that a minute also goes by when look() finds no
        // war for him and the body is skipped.
        for (int minute = 0; minute < 125; ++minute, pass(60)) {
            if (!look()) continue;
            evening.lateAttacks += minute >= 90 && isSomebodyAttacking();
            const LegionTroopState first = stateOf(1);
            // A march is over once the formation neither marches nor fights, and idle then means
            // that it was beaten. A dismissal by fight() is not counted, because it needs
            // kDefensive, and that state has already set isOnTheWay to false.
            if (isOnTheWay && first != LegionTroopState::kMarch && first != LegionTroopState::kBattle) {
                isOnTheWay = false;
                evening.beaten += first == LegionTroopState::kIdle;
            }
            for (int i = 0; i < kTeams; ++i) {
                // The first turn rotates, because one accepted order ends the minute: minute 0
                // tries 1, 2, 3 and minute 1 tries 2, 3, 1. In a fixed order, the first formation
                // could use up the turns of the others.
                const int team = (minute + i) % kTeams + 1;
                if (!act(team, plan)) continue;
                // act() also returns true for a dismissal. Only a formation that stood in a city
                // before the order and marches or fights on a newly read map has begun an attack.
                if (team == 1 && first == LegionTroopState::kDefensive && isMarching()) {
                    isOnTheWay = true;
                    ++evening.marches;
                }
                break;
            }
        }
        const auto ranking = get<msg::msgs13519, msg::msgc13519>().role_rank_info().role_list();
        const auto* self = findIn(ranking, player.role().id, &std::decay_t<decltype(ranking[0])>::id);
        EXPECT_NE(self, nullptr);
        if (!self) return evening;
        evening.points = self->value();
        evening.lords = ranking.size();
        // Lords with the same points share the better place: with 900, 700 and 700 points, the
        // last two are both second.
        evening.place = 1 + static_cast<int>(std::ranges::count_if(
                                ranking, [&](const auto& one) { return one.value() > self->value(); }));
        return evening;
    }

private:
    static std::string numbered(int team) { return "index: " + std::to_string(team) + " "; }
    static std::string way(int64_t from, int64_t to) {
        return "from_city: " + std::to_string(from) + " to_city: " + std::to_string(to) + " ";
    }
    // The result points into m_map, so it must not be used after the next look(). It is null if
    // the lord has no such formation or the map does not list its troop.
    const msg::legiontroop* troopOf(int team) const {
        const auto* entry = findIn(m_map.geren().biandui_list(), team, &msg::biandui::pos);
        return entry ? findIn(m_map.troop_list(), entry->troop_id(), &msg::legiontroop::id) : nullptr;
    }
    LegionTroopState stateOf(int team) const {
        const msg::legiontroop* troop = troopOf(team);
        return troop ? static_cast<LegionTroopState>(troop->state()) : LegionTroopState::kIdle;
    }
    // Reads the map from the server's data, because ask() would convert the whole map to text.
    bool look() {
        LegionWar* war = legionWars().find(player);
        if (!war || war->isOut(war->player(player.role().id))) return false;
        msg::msgs13000 reply;
        war->enter(war->player(player.role().id), {}, reply);
        // Takes the map out of the reply without copying it. When look() returns false, it does
        // not get here, and m_map keeps its previous content.
        m_map.Swap(reply.mutable_map());
        return true;
    }
    bool isMarching() {
        // The order has just changed the server's data, so the map must be read again.
        look();
        return stateOf(1) == LegionTroopState::kMarch || stateOf(1) == LegionTroopState::kBattle;
    }
    // Only a march to a city of another legion is an attack, so transports between a legion's own
    // cities do not count. Attacks by other members of his own legion do.
    bool isSomebodyAttacking() {
        return std::ranges::any_of(m_map.march_list(), [this](const msg::legionmarch& march) {
            const auto& goal = *findIn(m_map.city_list(), march.to_city(), &msg::legioncity::city_id);
            const auto& troop = *findIn(m_map.troop_list(), march.troop_id(), &msg::legiontroop::id);
            return goal.group_id() != march.group_id() && troop.role_id() != player.role().id;
        });
    }
    // Returns the city of his legion with the largest `amount`, among those with a building of this type.
    const msg::legioncity* own(LegionBuildType type, int64_t (msg::legioncity::*amount)() const) const {
        const msg::legioncity* best = nullptr;
        for (const msg::legioncity& city : m_map.city_list()) {
            const bool isIt =
                city.group_id() == m_map.geren().group_id() && city.build_type() == static_cast<int>(type);
            if (isIt && (!best || (city.*amount)() > (best->*amount)())) best = &city;
        }
        return best;
    }
    bool bringOre(int team) {
        constexpr int64_t kLoad = 2000;
        const int64_t legion = m_map.geren().group_id();
        const auto* mint =
            findIn(m_map.city_list(), true, [=](const msg::legioncity& city) {  // the first mint with enough ore
                return city.group_id() == legion && city.build_type() == static_cast<int>(LegionBuildType::kMintage) &&
                       city.ore_num() >= kLoad;
            });
        const auto* store = own(LegionBuildType::kWarehouse, &msg::legioncity::ore_num);
        if (!mint || !store || stateOf(team) != LegionTroopState::kIdle) return false;
        std::string request = numbered(team) + "res_type: 2 " + way(mint->city_id(), store->city_id());
        // Divides all the ore of the mint among six heroes and rounds down: of 2000, each takes
        // 333, and 2 are not requested.
        for (int i = 0; i < kHeroes; ++i) request += "res_list: " + std::to_string(mint->ore_num() / kHeroes) + " ";
        return !has(ask<msg::msgc13009>(request), "err_code");
    }
    bool refill(int team, const msg::legiontroop& troop) {
        const auto* barracks = own(LegionBuildType::kBarracks, &msg::legioncity::force_num);
        if (!barracks) return false;
        std::string request = numbered(team) + "city_id: " + std::to_string(barracks->city_id()) + " ";
        // Each hero asks for at most a sixth of the soldiers in the barracks, so that six heroes
        // together never ask for more than there are. With 6000 soldiers, a hero with room for
        // 1500 asks for 1000.
        for (const auto& card : troop.card_list())
            request += "card_list: " + std::to_string(card.id()) +
                       " hp_list: " + std::to_string(std::min(card.max_hp(), barracks->force_num() / kHeroes)) + " ";
        return !has(ask<msg::msgc13005>(request), "err_code");
    }
    // A city holds only the ids of its troops. Their soldiers are in the map's troop list, which
    // must contain each of these ids.
    int64_t guardsOf(const msg::legioncity& city) const {
        int64_t soldiers = 0;
        for (const int64_t id : city.guard_troop_list())
            soldiers += menOf(*findIn(m_map.troop_list(), id, &msg::legiontroop::id));
        for (const auto& unit : city.cf_list())
            soldiers += menOf(*findIn(m_map.troop_list(), unit.troop_id(), &msg::legiontroop::id));
        return soldiers;
    }
    static int64_t menOf(const msg::legiontroop& troop) {
        int64_t soldiers = 0;
        for (const auto& card : troop.card_list()) soldiers += card.hp();
        return soldiers;
    }
    bool build(int team) {
        constexpr int kPlaces = 6;
        if (stateOf(team) != LegionTroopState::kIdle) return false;
        return std::ranges::any_of(m_map.city_list(), [&](const msg::legioncity& city) {
            // Finds the lowest free place: if 1, 2 and 4 are occupied, it is 3. If all six are, it
            // is 7, and the city is left out without a request.
            int pos = 1;
            while (findIn(city.troop_list(), pos, &msg::techspeedtroop::pos)) ++pos;
            const bool isOpen = city.group_id() == m_map.geren().group_id() && pos <= kPlaces &&
                                city.tech_state() == static_cast<int>(LegionBuildState::kUpgrading);
            return isOpen && !has(ask<msg::msgc13019>("city_id: " + std::to_string(city.city_id()) +
                                                      " biandui_index: " + std::to_string(team) +
                                                      " add_speed_id: 3 pos: " + std::to_string(pos)),
                                  "err_code");
        });
    }
    bool act(int team, Plan plan) {
        if (plan == Plan::kFight || (plan == Plan::kAll && team == 1))
            return now() >= m_map.fight_time() ? fight(team) : bringOre(team);
        // kBuild only builds and kCart only brings ore, while kAll brings ore if no building
        // accepts the formation.
        return (plan != Plan::kCart && build(team)) || (plan != Plan::kBuild && bringOre(team));
    }
    // Attacks the city with the fewest soldiers beside the legion's territory. Leaves out cities to which a formation
    // of the legion is already marching. A formation that has lost more than half of its soldiers is dismissed instead,
    // to be filled up again.
    bool fight(int team) {
        const msg::legiontroop* troop = troopOf(team);
        if (!troop) return false;
        if (stateOf(team) == LegionTroopState::kIdle) return refill(team, *troop);
        if (stateOf(team) != LegionTroopState::kDefensive) return false;
        int64_t max = 0;
        for (const auto& card : troop->card_list()) max += card.max_hp();
        // With six heroes of up to 1000 soldiers each, 2999 lead to a dismissal and 3000 still
        // attack. A dismissed formation is idle, so a later turn refills it.
        if (2 * menOf(*troop) < max) return !has(ask<msg::msgc13012>(numbered(team)), "err_code");
        const int64_t legion = m_map.geren().group_id();
        const auto isOurs = [&](int id) {
            return findIn(m_map.city_list(), id, &msg::legioncity::city_id)->group_id() == legion;
        };
        const auto isChosen = [&](int64_t id) {
            return std::ranges::any_of(m_map.march_list(), [=](const msg::legionmarch& march) {
                return march.to_city() == id && march.group_id() == legion;
            });
        };
        std::vector<std::pair<int64_t, int64_t>> goals;  // soldiers and id of each city
        for (const msg::legioncity& city : m_map.city_list()) {
            const auto& roads = LegionCityConfig::find(city.city_id())->neighborhood;
            if (city.group_id() != legion && std::ranges::any_of(roads, isOurs) && !isChosen(city.city_id()))
                goals.emplace_back(guardsOf(city), city.city_id());
        }
        // Pairs are compared by soldiers first and then by id, so the weakest city comes first. If
        // the server refuses an attack, the next city is tried.
        std::ranges::sort(goals);
        return std::ranges::any_of(goals, [&](const auto& goal) {
            const std::string request = numbered(team) + "res_type: 1 " + way(troop->city_id(), goal.second);
            return !has(ask<msg::msgc13009>(request), "err_code");
        });
    }
    msg::legionmap m_map;
};

// Lets the six best heroes of a lord fight against other lords with the same fight power.
class Equals : public LegionWar {
public:
    explicit Equals(const WarMember& self) : LegionWar(::now(), {{.id = kLegion, .name = "本军", .members = {self}}}) {}
    // The opponents are copies of the lord with the ids 1 to `fights`. Everything but the id stays
    // the same, and armiesOf() builds an army for each of them.
    int victories(Lord equal, const std::vector<int64_t>& heroes, int fights) {
        WarFighter& self = player(equal.id);
        saveTeam(self, 1, {heroes.begin(), heroes.end()}, "部队");
        const auto city = static_cast<int>(m_legions.at(kLegion).main_city());
        int victories = 0;
        for (equal.id = 1; equal.id <= fights; ++equal.id) {
            m_army = armiesOf(equal).front();
            placeFormation(self, 1, city);
            self.own.clear_debuff_card_type_list();  // without the disadvantages from earlier fights
            self.own.clear_debuff_count_list();
            Troop& other = m_troops.at(makeTroop(LegionTroopType::kNpc, 0, city));
            duel(change(*team(self, 1)), other, m_cities.at(city));
            victories += soldiersOf(other) == 0;
        }
        return victories;
    }

private:
    static constexpr int64_t kLegion = 1;
    // Returns the same army whichever troop is asked for, so m_army must be set before the
    // opponent's troop is made and fights.
    std::optional<FightSide> armyOf(const Troop&) const override { return m_army; }
    FightSide m_army;
};

}  // namespace

TEST_P(WarEveningTest, FightingEarnsMoreThanBuildingOrTransport) {
    const Evening fighter = play(Plan::kFight), carter = play(Plan::kCart);
    EXPECT_GE(fighter.points, 5000);
    EXPECT_LE(fighter.points, 11500);
    EXPECT_LT(carter.points, fighter.points);
    // He must be in the better two thirds of the ranking: among 30 lords, at place 20 or better.
    EXPECT_LE(3 * fighter.place, 2 * fighter.lords);
    EXPECT_GE(fighter.lateAttacks, 20) << "the other lords must attack until the end of the war";
    EXPECT_GE(fighter.marches, 5);
    EXPECT_LE(2 * fighter.beaten, fighter.marches);
    constexpr int kCompared = 23;  // compares all plans for one lord only, because an evening takes long
    if (GetParam() != kCompared) return;
    EXPECT_LT(play(Plan::kBuild).points, fighter.points);
    EXPECT_GT(play(Plan::kAll).points, fighter.points);
}
TEST_P(WarEveningTest, LordsWithEqualPowerWinSimilarlyOften) {
    // The test uses several simulated lords, because the heroes of one may fit together much better than those of
    // another.
    constexpr int kLives = 3, kFights = 60, kAll = kLives * kFights;
    int victories = 0;
    for (int life = 1; life <= kLives; ++life) {
        command("luck " + std::to_string(life));
        live();
        Lord self = lordOf(player);
        // The opponents are built from this value, so it must be the fight power that the player
        // really has.
        self.power = powerOf(player);
        victories += Equals({self}).victories(self, strongestLineUps(player, 1).front(), kFights);
    }
    // These limits are 40 and 95 percent in whole numbers: of 180 fights, he must win 72 to 171.
    EXPECT_GE(20 * victories, 8 * kAll);
    EXPECT_LE(20 * victories, 19 * kAll) << victories;
}
// The values are the days that a lord has played. 23 must stay among them, because only kCompared
// tests the plans kBuild and kAll.
INSTANTIATE_TEST_SUITE_P(, WarEveningTest, testing::Values(8, 23, 60));
