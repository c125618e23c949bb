/*
 * Runs the cities of a war: their garrisons, their buildings and the work of upgrading them.
 * Requests from players check ownership first and take payment just before the change, so whoever
 * is refused has paid nothing. An upgrade is opened by beginWork, gets its helpers through
 * addHelper and is carried on by tickCities, which books each finished share and calls raiseCity
 * once the level's work is done. The city's jianshedu holds the work already booked and its
 * troop_list the helpers still at it; missingWork weighs both against the level's need.
 */
#include <algorithm>
#include <cmath>

#include "Hero/HeroTables.h"
#include "Tables.h"
#include "activities/Missions.h"
#include "war/War.h"

// Buildings, their technologies and garrisons.

namespace {

constexpr int kPlaces = 6;  // of those who work on a building

bool isUpgrading(const msg::legioncity& city) {
    return city.tech_state() == static_cast<int>(LegionBuildState::kUpgrading);
}
// The row is dereferenced unchecked, so the table needs one for each pair of type and level a city
// can have. That includes cities without a building, since letComradesBuild asks this of them too.
const LegionChangeLevelConfig& levelOf(const msg::legioncity& city) {
    return *LegionChangeLevelConfig::of(static_cast<LegionBuildType>(city.build_type()),
                                        static_cast<int>(city.level()));
}
int64_t workOf(const msg::techspeedtroop& helper) {
    return LegionTechnologyBuildConfig::find(static_cast<int>(helper.add_speed_id()))->value;
}

}  // namespace

// --- the garrison

bool War::hasFullGarrison(const City& land) const {
    // techOf gives 0 where the city lacks this technology, so such a city counts as full from the
    // start and gets no garrison.
    return land.cf_list_size() >=
           techOf(land, LegionTechType::kAddWallSoilderSolt, LegionTechAttrType::kChengFangSoltMaxLimit);
}

void War::addGarrison(City& land) {
    constexpr int kQuality = 1;
    // Set before the check for room, so a full city also waits a whole interval until tickCities
    // tries it again, and not just until the next tick.
    change(land).set_cf_next_time(now() + argOf("legion_war_city_npc_time"));
    if (hasFullGarrison(land)) return;
    msg::chengfang& unit = *land.add_cf_list();
    unit.set_troop_id(makeTroop(LegionTroopType::kChengFang, 0, land.city_id()));
    trainTo(unit, kQuality);
}

// Its men are those of the table's row.
void War::trainTo(msg::chengfang& unit, int quality) {
    const LegionDefenseNpcConfig* row = LegionDefenseNpcConfig::of(room(), quality);
    unit.set_config_id(row->id);
    unit.set_quality(quality);
    Troop& troop = change(m_troops.at(unit.troop_id()));
    // Training replaces the men and keeps the troop: its id stays, while the cards are made anew
    // with new ids and full hp. Without the clearing, each training would add another team to the
    // old one.
    troop.clear_card_list();
    for (const auto& [npc, leader] : row->hero) {
        const HeroNpcConfig* soldiers = HeroNpcConfig::find(npc);
        msg::legioncard& card = *troop.add_card_list();
        card.set_id(nextId());
        card.set_card_type(BehaviorConfig::find(leader)->hero_id);
        card.set_star(5);
        card.set_level(soldiers->level);
        // The size already includes the card just added, so positions begin at 1.
        card.set_pos(troop.card_list_size());
        card.set_hp(static_cast<int64_t>(soldiers->kMaxHp));
        card.set_max_hp(card.hp());
        card.set_fight_power(card.hp() * 2);
    }
}

// Positions count from 1, the list from 0: pos 1 is entry 0. Anything outside the list gives null,
// which the caller has to check.
msg::chengfang* War::garrison(City& land, int64_t pos) {
    return pos >= 1 && pos <= land.cf_list_size() ? land.mutable_cf_list(static_cast<int>(pos) - 1) : nullptr;
}

void War::trainGuard(WarFighter& self, const msg::msgc13013& request, msg::msgs13013&) {
    constexpr int kBest = 5;
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    msg::chengfang* unit = garrison(city(request.city_id()), request.pos());
    if (!unit || unit->quality() >= kBest) refuse(kUsedUp);
    // The price is that of the quality the unit has now, so it must be read before trainTo puts in
    // the next row.
    const int price = LegionDefenseNpcConfig::find(unit->config_id())->cost;
    refuseIf(self.pay(Item::diamond, price));
    trainTo(*unit, static_cast<int>(unit->quality()) + 1);
}

void War::hireGuard(WarFighter& self, const msg::msgc13014& request, msg::msgs13014&) {
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    City& land = city(request.city_id());
    if (hasFullGarrison(land)) refuse(kUsedUp);
    // The price falls with the time left until the next unit would come by itself. With 101
    // seconds left and a coefficient of 0.25 it is 25.25, rounded up to 26; once the time has
    // passed it is 0.
    const double left = static_cast<double>(std::max<int64_t>(0, land.cf_next_time() - now()));
    const auto price = static_cast<int64_t>(std::ceil(left * numberOf("legion_war_city_npc_coefficient")));
    refuseIf(self.pay(Item::diamond, price));
    // This also starts the interval anew, so the next unit that comes by itself is a full interval
    // away from the hiring.
    addGarrison(land);
}

void War::trainGuards(WarFighter& self, const msg::msgc13015& request, msg::msgs13015&) {
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    const int quality = argOf("legion_war_city_npc_train_quality");
    auto& units = *city(request.city_id()).mutable_cf_list();
    // Only units below the target are counted, paid for and trained: with three of five below it,
    // the price is three times the cost, and the other two keep their men and their quality.
    const auto below = std::ranges::count_if(units, [&](const auto& unit) { return unit.quality() < quality; });
    if (below == 0) refuse(kUsedUp);
    refuseIf(self.pay(Item::diamond, below * argOf("legion_war_city_npc_train_cost")));
    for (msg::chengfang& unit : units) {
        if (unit.quality() < quality) trainTo(unit, quality);
    }
}

// --- buildings

void War::convertCity(WarFighter& self, const msg::msgc13017& request, msg::msgs13017&) {
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    City& land = city(request.city_id());
    // The number comes from the request and is cast to a building type further down, so it has to
    // lie between barracks and market first.
    const bool isChoice = request.build_type() >= static_cast<int>(LegionBuildType::kBarracks) &&
                          request.build_type() <= static_cast<int>(LegionBuildType::kMarket);
    const LegionCityConfig* row = LegionCityConfig::find(land.city_id());
    if (!isChoice || land.build_type() != 0 || !row->if_change) refuse(kNotOurCity);
    refuseIf(checkPost(self, {1, 2, 3}));
    const auto type = static_cast<LegionBuildType>(request.build_type());
    const int64_t price = LegionChangeLevelConfig::of(type, 1)->change_cost;
    refuseIf(takeStore(self, LegionMapResType::kOre, price));
    setBuilding(land, type, room().initial_city_level);
}

void War::clearCity(WarFighter& self, const msg::msgc13018& request, msg::msgs13018&) {
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    refuseIf(checkPost(self, {1, 2, 3}));
    City& land = city(request.city_id());
    // Besides the main city and the mintage, a city with work or filling troops under way can't be
    // cleared, as those troops count on the building. Clearing goes through setBuilding, so its
    // ore, soldiers and technologies go with it.
    const bool isFixed = land.build_type() == static_cast<int>(LegionBuildType::kMainCity) ||
                         land.build_type() == static_cast<int>(LegionBuildType::kMintage);
    if (isFixed || isUpgrading(land) || land.fill_force_troop_list_size() > 0) refuse(kTroopBusy);
    setBuilding(land, LegionBuildType::kNone, room().initial_city_level);
}

void War::upgradeCity(WarFighter& self, const msg::msgc13020& request, msg::msgs13020&) {
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    refuseIf(checkPost(self, {1, 2, 3, 4}));
    City& land = city(request.city_id());
    const int64_t price = levelOf(land).levelup_cost;
    // A price of 0 marks a level the table lets nobody rise from; the room sets a limit of its own
    // on top.
    if (isUpgrading(land) || price == 0 || land.level() >= room().city_max_level) refuse(kUsedUp);
    refuseIf(takeStore(self, LegionMapResType::kOre, price));
    beginWork(land);
}

// Half of the places are taken by comrades at once. What they leave to do is the players'.
void War::beginWork(City& land) {
    // This is the id of a row in the table, not a number of minutes to reckon with.
    constexpr int kTwoMinutes = 2;
    change(land).set_tech_state(static_cast<int>(LegionBuildState::kUpgrading));
    // Has to be 0 before the first addHelper, which measures the missing work from it.
    land.set_jianshedu(0);
    std::vector<int64_t> comrades;
    std::ranges::sample(comradesOf(land.group_id()), std::back_inserter(comrades), kPlaces / 2, m_random);
    // Comrades fill the places from the top: three of them take 6, 5 and 4 and leave 1 to 3 to the
    // players. With fewer comrades more places stay open.
    int pos = kPlaces;
    for (const int64_t comrade : comrades)
        addHelper(land, m_troops.at(makeTroop(LegionTroopType::kRoleTroop, comrade, land.city_id())), pos--,
                  *LegionTechnologyBuildConfig::find(kTwoMinutes));
}

// Who is the last to be needed stays only as long as there is something to do.
msg::techspeedtroop& War::addHelper(City& land, Troop& troop, int64_t pos, const LegionTechnologyBuildConfig& row) {
    // Measured before the new entry is added, or the helper would count against himself. His time
    // shrinks with his share: for a row of 100 work in 120 seconds with 40 missing, he does 40 and
    // is done after 120 * 40 / 100 = 48 seconds.
    const int64_t work = std::min<int64_t>(row.value, missingWork(land, land.troop_list_size()));
    setState(change(troop), LegionTroopState::kTechAddSpeed);
    troop.set_city_id(land.city_id());
    msg::techspeedtroop& helper = *land.add_troop_list();
    helper.set_troop_id(troop.id());
    helper.set_pos(pos);
    helper.set_add_speed_id(row.id);
    helper.set_endtime(now() + row.time * work / row.value);
    return helper;
}

// What is left once the first so many of those who are there have done theirs.
int64_t War::missingWork(const City& land, int helpers) {
    // Helpers count with their row's full value, also where their real share was smaller, hence
    // the floor at 0. With 300 needed, 50 booked and two helpers of 100 each, 50 are left.
    int64_t missing = levelOf(land).degree_num - land.jianshedu();
    for (int i = 0; i < helpers; ++i) missing -= workOf(land.troop_list(i));
    return std::max<int64_t>(missing, 0);
}

void War::helpUpgrade(WarFighter& self, const msg::msgc13019& request, msg::msgs13019&) {
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    City& land = city(request.city_id());
    Troop* troop = team(self, request.biandui_index());
    const LegionTechnologyBuildConfig* row = LegionTechnologyBuildConfig::find(request.add_speed_id());
    const bool isTaken = std::ranges::count(land.troop_list(), request.pos(), &msg::techspeedtroop::pos) > 0;
    if (!troop || !isIn(*troop, LegionTroopState::kIdle) || !row || isTaken || request.pos() < 1 ||
        request.pos() > kPlaces || !isUpgrading(land))
        refuse(kTroopBusy);
    // Checked before paying: with nothing missing, his share and his time would both be 0.
    if (missingWork(land, land.troop_list_size()) == 0) refuse(kEnoughHelp);
    if (request.is_rate()) refuseIf(self.pay(Item::diamond, row->cost));
    // The mark stays with the helper until tickCities pays him out, as it decides there how much
    // he earns.
    addHelper(land, *troop, request.pos(), *row).set_is_rate(request.is_rate());
}

void War::raiseCity(City& land) {
    // setBuilding resets ore and soldiers for the new level, so they are kept aside here and put
    // back after it.
    const int64_t ore = land.ore_num(), soldiers = land.force_num();
    setBuilding(land, static_cast<LegionBuildType>(land.build_type()), static_cast<int>(land.level()) + 1);
    land.set_ore_num(ore);
    land.set_force_num(soldiers);
    land.set_jianshedu(0);
    land.set_tech_state(static_cast<int>(LegionBuildState::kNormal));
}

// Where no player is there whose post lets him decide, officers do, from their own stores. Who has gone home says
// nothing: he just isn't heard of any more.
void War::letComradesBuild(int64_t legionId) {
    // The 300 seconds serve twice: as the pause between two decisions of a legion, and as the time
    // for which a player last seen still counts as there.
    constexpr int kEvery = 300, kMostBarracks = 5;
    const auto decides = [this](const WarFighter* player) {
        return now() - player->lastSeen < kEvery && checkPost(*player, {1, 2, 3}) == 0;
    };
    if (now() < m_nextBuild[legionId] || std::ranges::any_of(playersOf(legionId), decides)) return;
    // Set before anything is chosen, so a legion that finds nothing to build waits as well.
    m_nextBuild[legionId] = now() + kEvery;
    City *free = nullptr, *lowest = nullptr;
    int barracks = 0, stores = 0;
    for (auto& [id, land] : m_cities) {
        if (land.group_id() != legionId) continue;
        barracks += land.build_type() == static_cast<int>(LegionBuildType::kBarracks);
        stores += land.build_type() == static_cast<int>(LegionBuildType::kWarehouse);
        // Among several free cities the last one in the order of m_cities is taken; among equally
        // low ones below, the first.
        if (land.build_type() == 0 && LegionCityConfig::find(id)->if_change) free = &land;
        const bool canRise =
            !isUpgrading(land) && levelOf(land).levelup_cost > 0 && land.level() < room().city_max_level;
        if (canRise && (!lowest || land.level() < lowest->level())) lowest = &land;
    }
    // With three barracks and one warehouse the free city becomes a warehouse, with three and two
    // another barracks. From five barracks and two warehouses on, free cities are left alone and
    // the lowest building is raised instead.
    const bool lacksStore = barracks >= 3 && stores < 2;  // as the legion's tasks ask
    if (free && (lacksStore || barracks < kMostBarracks)) {
        setBuilding(change(*free), lacksStore ? LegionBuildType::kWarehouse : LegionBuildType::kBarracks,
                    room().initial_city_level);
        announce(legionId, cityName(free->city_id()) + (lacksStore ? "已改建为仓库" : "已改建为兵营"));
    } else if (lowest) {
        beginWork(*lowest);
        announce(legionId, cityName(lowest->city_id()) + "开始升级，求助");
    }
}

void War::tickCities() {
    for (const auto& [id, legion] : m_legions) {
        if (hasPlayer(id)) letComradesBuild(id);
    }
    for (auto& [id, land] : m_cities) {
        auto& helpers = *land.mutable_troop_list();
        // Goes from the last to the first, so that entries still to come keep their index even if
        // the current one leaves the list.
        for (int i = helpers.size() - 1; i >= 0; --i) {
            if (helpers[i].endtime() > now()) continue;
            // Those before him are counted as if they had done their part, and he gets what
            // remains. With 250 needed and three helpers of 100 all due at once, the last books 50
            // and the other two 100 each, which makes exactly 250.
            const int64_t work = std::min(workOf(helpers[i]), missingWork(land, i));
            change(land).set_jianshedu(land.jianshedu() + work);
            Troop& troop = m_troops.at(helpers[i].troop_id());
            // Who has paid earns twice as much.
            credit(troop.role_id(), LegionIntegralType::kLegionBuild, helpers[i].is_rate() ? 2 * work : work);
            if (const WarFighter* player = playerOf(troop)) player->count(Deed::kWarCityHelped, 0, 1);
            // Comes last, as both the credit and the player's count still need the troop.
            disband(troop);
        }
        // Stands after the helpers, so the city rises in the same tick in which the last share is
        // booked.
        if (isUpgrading(land) && land.jianshedu() >= levelOf(land).degree_num) raiseCity(change(land));
        // Cities that belong to no legion get no new units with time.
        if (m_legions.contains(land.group_id()) && land.cf_next_time() <= now()) addGarrison(land);
    }
}
