/*
 * Runs the buildings and garrisons of the cities: requests check the player's rights and the
 * city's state, take any payment after that and then change the city, while tickCities carries the
 * waiting work forward. An upgrade starts in beginWork, whether a player or the computer orders
 * it, and gathers helper troops, each with a place and an end time. The tick credits helpers whose
 * time is over, and raises the city once jianshedu reaches the amount for its level. It also adds
 * garrison units when cf_next_time has passed.
 */
#include <algorithm>

#include "Tables.h"
#include "activities/Missions.h"
#include "shared/heroes/HeroTables.h"
#include "shared/war/LegionWarCosts.h"
#include "war/LegionWar.h"

// Buildings and garrisons of the cities in the legion war.

namespace {

constexpr int kPlaces = 6;  // for troops that help to upgrade a building

bool isUpgrading(const msg::legioncity& city) {
    return city.tech_state() == static_cast<int>(LegionBuildState::kUpgrading);
}
// The table must have a row for the city's type and level, because the result is dereferenced
// unchecked. That includes type 0, since letMembersBuild also asks about cities without a
// building.
const LegionChangeLevelConfig& levelOf(const msg::legioncity& city) {
    return *LegionChangeLevelConfig::of(static_cast<LegionBuildType>(city.build_type()),
                                        static_cast<int>(city.level()));
}
int64_t workOf(const msg::techspeedtroop& helper) {
    return LegionTechnologyBuildConfig::find(static_cast<int>(helper.add_speed_id()))->value;
}
// Returns `wanted` if this place for a helper is free, otherwise the next free place; 0 if there is none.
int64_t freePlace(const msg::legioncity& city, int64_t wanted) {
    for (int64_t i = 0; i < kPlaces; ++i) {
        // Goes round the places from the wanted one. With 5 wanted and 5 and 6 taken, it tries 5,
        // 6 and then 6 % 6 + 1 = 1. `wanted` must be at least 1, which helpUpgrade checks first.
        const int64_t place = (wanted - 1 + i) % kPlaces + 1;
        if (std::ranges::count(city.troop_list(), place, &msg::techspeedtroop::pos) == 0) return place;
    }
    return 0;
}

}  // namespace

// --- the garrison

bool LegionWar::hasFullGarrison(const City& city) const {
    // Uses >= so that a garrison larger than the current limit counts as full, too.
    return city.cf_list_size() >=
           techOf(city, LegionTechType::kAddWallSoilderSolt, LegionTechAttrType::kChengFangSoltMaxLimit);
}

void LegionWar::addGarrison(City& city) {
    constexpr int kQuality = 1;
    // The time is set before the check for a full garrison. Otherwise a full city would stay
    // overdue, and tickCities would call this on each tick.
    change(city).set_cf_next_time(now() + argOf("legion_war_city_npc_time"));
    if (hasFullGarrison(city)) return;
    msg::chengfang& unit = *city.add_cf_list();
    // The id must be set before trainTo, which uses it to find the troop that gets the heroes.
    unit.set_troop_id(makeTroop(LegionTroopType::kChengFang, 0, city.city_id()));
    trainTo(unit, kQuality);
}

// The unit gets the heroes that LegionDefenseNpcConfig lists for this quality.
void LegionWar::trainTo(msg::chengfang& unit, int quality) {
    const LegionDefenseNpcConfig* row = LegionDefenseNpcConfig::of(roomConfig(), quality);
    unit.set_config_id(row->id);
    unit.set_quality(quality);
    Troop& troop = change(m_troops.at(unit.troop_id()));
    // The old heroes are replaced, not improved, so training also brings a damaged unit back to
    // full strength.
    troop.clear_card_list();
    for (const auto& [npc, leader] : row->hero) {
        const HeroNpcConfig* soldiers = HeroNpcConfig::find(npc);
        msg::legioncard& card = *troop.add_card_list();
        card.set_id(nextId());
        card.set_card_type(BehaviorConfig::find(leader)->hero_id);
        card.set_star(5);
        card.set_level(soldiers->level);
        // The card is already in the list, so its size gives positions 1, 2, 3 and so on.
        card.set_pos(troop.card_list_size());
        card.set_hp(static_cast<int64_t>(soldiers->kMaxHp));
        card.set_max_hp(card.hp());
        card.set_fight_power(card.hp() * 2);
    }
}

// Positions count from 1, so 1 means index 0. Returns null for a position outside the list.
msg::chengfang* LegionWar::garrison(City& city, int64_t pos) {
    return pos >= 1 && pos <= city.cf_list_size() ? city.mutable_cf_list(static_cast<int>(pos) - 1) : nullptr;
}

void LegionWar::trainGuard(WarFighter& self, const msg::msgc13013& request, msg::msgs13013&) {
    constexpr int kBest = 5;
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    msg::chengfang* unit = garrison(changeCity(request.city_id()), request.pos());
    if (!unit || unit->quality() >= kBest) refuse(kUsedUp);
    // The price belongs to the unit's present quality, so it must be read before trainTo changes
    // config_id.
    const int price = LegionDefenseNpcConfig::find(unit->config_id())->cost;
    refuseIf(self.pay(Item::diamond, price));
    trainTo(*unit, static_cast<int>(unit->quality()) + 1);
}

void LegionWar::hireGuard(WarFighter& self, const msg::msgc13014& request, msg::msgs13014&) {
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    City& city = changeCity(request.city_id());
    if (hasFullGarrison(city)) refuse(kUsedUp);
    // The price depends on the seconds left until the next free unit. An overdue time counts as 0,
    // not as a negative wait. addGarrison then starts the wait again.
    const int64_t left = std::max<int64_t>(0, city.cf_next_time() - now());
    refuseIf(self.pay(Item::diamond, LegionWarCosts::guardPrice(left)));
    addGarrison(city);
}

void LegionWar::trainGuards(WarFighter& self, const msg::msgc13015& request, msg::msgs13015&) {
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    const int quality = argOf("legion_war_city_npc_train_quality");
    auto& units = *changeCity(request.city_id()).mutable_cf_list();
    // The price is per unit: three units below the target cost three times the fee. Units that
    // have reached it are neither counted nor touched, so better ones aren't trained down.
    const auto below = std::ranges::count_if(units, [&](const auto& unit) { return unit.quality() < quality; });
    if (below == 0) refuse(kUsedUp);
    refuseIf(self.pay(Item::diamond, below * argOf("legion_war_city_npc_train_cost")));
    for (msg::chengfang& unit : units) {
        if (unit.quality() < quality) trainTo(unit, quality);
    }
}

// --- buildings

void LegionWar::convertCity(WarFighter& self, const msg::msgc13017& request, msg::msgs13017&) {
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    City& city = changeCity(request.city_id());
    // The type comes from the client, so its range is checked before it is cast and used to look
    // up the price.
    const bool isChoice = request.build_type() >= static_cast<int>(LegionBuildType::kBarracks) &&
                          request.build_type() <= static_cast<int>(LegionBuildType::kMarket);
    const LegionCityConfig* row = LegionCityConfig::find(city.city_id());
    if (!isChoice || !row->if_change) refuse(kNotOurCity);
    if (city.build_type() != 0) refuse(kHasBuilding);
    refuseIf(checkPost(self, {1, 2, 3}));
    const auto type = static_cast<LegionBuildType>(request.build_type());
    // The price is that of the row for level 1, whatever level the new building starts at.
    const int64_t price = LegionChangeLevelConfig::of(type, 1)->change_cost;
    refuseIf(stores.take(self, LegionMapResType::kOre, price));
    setBuilding(city, type, roomConfig().initial_city_level);
}

void LegionWar::clearCity(WarFighter& self, const msg::msgc13018& request, msg::msgs13018&) {
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    refuseIf(checkPost(self, {1, 2, 3}));
    City& city = changeCity(request.city_id());
    const bool isFixed = city.build_type() == static_cast<int>(LegionBuildType::kMainCity) ||
                         city.build_type() == static_cast<int>(LegionBuildType::kMintage);
    // A city can't be cleared in the middle of an upgrade or while troops are in its
    // fill_force_troop_list.
    if (isFixed || isUpgrading(city) || city.fill_force_troop_list_size() > 0) refuse(kTroopBusy);
    setBuilding(city, LegionBuildType::kNone, roomConfig().initial_city_level);
}

void LegionWar::upgradeCity(WarFighter& self, const msg::msgc13020& request, msg::msgs13020&) {
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    // Post 4 may order upgrades, but not convert or clear a city.
    refuseIf(checkPost(self, {1, 2, 3, 4}));
    City& city = changeCity(request.city_id());
    const int64_t price = levelOf(city).levelup_cost;
    // A price of 0 in the table means that this building can't rise from its level.
    if (isUpgrading(city) || price == 0 || city.level() >= roomConfig().city_max_level) refuse(kUsedUp);
    refuseIf(stores.take(self, LegionMapResType::kOre, price));
    beginWork(city);
}

// When an upgrade begins, computer-controlled members take up to half of the places for helpers. The rest of the work
// is left to players.
void LegionWar::beginWork(City& city) {
    constexpr int kTwoMinutes = 2;
    change(city).set_tech_state(static_cast<int>(LegionBuildState::kUpgrading));
    // Work is counted afresh for each upgrade, and it must be 0 before helpers are added, because
    // addHelper reads what is missing.
    city.set_jianshedu(0);
    std::vector<int64_t> members;
    // Takes three members at random, or all of them if there are fewer.
    std::ranges::sample(computerMembersOf(city.group_id()), std::back_inserter(members), kPlaces / 2, m_random);
    // They fill places 6, 5 and 4, which leaves 1 to 3 free. The places are given without a call
    // of freePlace, so the city should have no helpers yet.
    int pos = kPlaces;
    for (const int64_t member : members)
        addHelper(city, m_troops.at(makeTroop(LegionTroopType::kRoleTroop, member, city.city_id())), pos--,
                  *LegionTechnologyBuildConfig::find(kTwoMinutes));
}

// The last troop that is needed stays only for the rest of the work.
msg::techspeedtroop& LegionWar::addHelper(City& city, const Troop& troop, int64_t pos,
                                          const LegionTechnologyBuildConfig& row) {
    // Must be worked out before the new helper is in the list, or his own work would be subtracted
    // as well.
    const int64_t work = std::min<int64_t>(row.value, missingWork(city, city.troop_list_size()));
    setState(change(troop), LegionTroopState::kTechAddSpeed);
    change(troop).set_city_id(city.city_id());
    msg::techspeedtroop& helper = *city.add_troop_list();
    helper.set_troop_id(troop.id());
    helper.set_pos(pos);
    helper.set_add_speed_id(row.id);
    // The time shrinks with the work. For a row with value 100 and time 120, a helper who has only
    // 40 left to do stays 120 * 40 / 100 = 48 seconds. Multiplying first keeps the integer
    // division from giving 0.
    helper.set_endtime(now() + row.time * work / row.value);
    return helper;
}

// Returns how much work remains after the first `helpers` troops have finished theirs.
int64_t LegionWar::missingWork(const City& city, int helpers) {
    int64_t missing = levelOf(city).degree_num - city.jianshedu();
    for (int i = 0; i < helpers; ++i) missing -= workOf(city.troop_list(i));
    return std::max<int64_t>(missing, 0);
}

void LegionWar::helpUpgrade(WarFighter& self, const msg::msgc13019& request, msg::msgs13019& reply) {
    if (!isOurs(self, request.city_id())) refuse(kNotOurCity);
    City& city = changeCity(request.city_id());
    const Troop* troop = team(self, request.biandui_index());
    const LegionTechnologyBuildConfig* row = LegionTechnologyBuildConfig::find(request.add_speed_id());
    if (!troop || !isIn(*troop, LegionTroopState::kIdle) || !row || request.pos() < 1 || request.pos() > kPlaces)
        refuse(kTroopBusy);
    const int64_t place = freePlace(city, request.pos());
    // Help is refused as soon as the troops already there will complete the upgrade, even if
    // places are free.
    if (place == 0 || !isUpgrading(city) || missingWork(city, city.troop_list_size()) == 0) refuse(kEnoughHelp);
    if (request.is_rate()) refuseIf(self.pay(Item::diamond, row->cost));
    addHelper(city, *troop, place, *row).set_is_rate(request.is_rate());
    // The client needs the answer because the place may differ from the one it asked for.
    reply.set_pos(place);
}

void LegionWar::raiseCity(City& city) {
    // Both stocks are read before setBuilding and written back afterwards, so a higher level
    // leaves them as they were.
    const int64_t ore = city.ore_num(), soldiers = city.force_num();
    setBuilding(city, static_cast<LegionBuildType>(city.build_type()), static_cast<int>(city.level()) + 1);
    city.set_ore_num(ore);
    city.set_force_num(soldiers);
    city.set_jianshedu(0);
    city.set_tech_state(static_cast<int>(LegionBuildState::kNormal));
}

// The computer builds for a legion with players if no player who may convert cities has sent a request for five
// minutes. This costs the players nothing. The time of the last request is used because the client sends no message
// when a player leaves the map.
void LegionWar::letMembersBuild(int64_t legionId) {
    constexpr int kEvery = 300, kMaxBarracks = 5;
    // checkPost returns an error code, and 0 means that the post is sufficient.
    const auto decides = [this](const WarFighter* player) {
        return now() - player->lastSeen < kEvery && checkPost(*player, {1, 2, 3}) == 0;
    };
    if (now() < m_nextBuild[legionId] || std::ranges::any_of(playersOf(legionId), decides)) return;
    // Set before anything is chosen, so a legion with nothing to build also waits five minutes for
    // the next look.
    m_nextBuild[legionId] = now() + kEvery;
    City *free = nullptr, *lowest = nullptr;
    int barracks = 0, warehouses = 0;
    for (auto& [id, city] : m_cities) {
        if (city.group_id() != legionId) continue;
        barracks += city.build_type() == static_cast<int>(LegionBuildType::kBarracks);
        warehouses += city.build_type() == static_cast<int>(LegionBuildType::kWarehouse);
        if (city.build_type() == 0 && LegionCityConfig::find(id)->if_change) free = &city;
        const bool canRise =
            !isUpgrading(city) && levelOf(city).levelup_cost > 0 && city.level() < roomConfig().city_max_level;
        // With equal levels, the first city found is kept.
        if (canRise && (!lowest || city.level() < lowest->level())) lowest = &city;
    }
    // If enough cities are free, a legion starting from nothing gets three barracks, two
    // warehouses and two more barracks. After that, or when no city is free, the lowest building
    // is upgraded.
    const bool lacksStore = barracks >= 3 && warehouses < 2;  // the numbers that the legion's tasks require
    if (free && (lacksStore || barracks < kMaxBarracks)) {
        setBuilding(change(*free), lacksStore ? LegionBuildType::kWarehouse : LegionBuildType::kBarracks,
                    roomConfig().initial_city_level);
        announce(legionId, cityName(free->city_id()) + (lacksStore ? "已改建为仓库" : "已改建为兵营"));
    } else if (lowest) {
        beginWork(*lowest);
        announce(legionId, cityName(lowest->city_id()) + "开始升级，求助");
    }
}

void LegionWar::tickCities() {
    for (const auto& [id, legion] : m_legions) {
        if (hasPlayer(id)) letMembersBuild(id);
    }
    for (auto& [id, city] : m_cities) {
        auto& helpers = *city.mutable_troop_list();
        // Runs backwards because missingWork(city, i) assumes that the helpers before i still have
        // their work to do. If an earlier one were credited first and still listed, his work would
        // be subtracted twice.
        for (int i = helpers.size() - 1; i >= 0; --i) {
            if (helpers[i].endtime() > now()) continue;
            // With 300 needed and helpers of 200 and 150, the second is credited with min(150, 300
            // - 200) = 100. This matches the shorter time that addHelper gave him.
            const int64_t work = std::min(workOf(helpers[i]), missingWork(city, i));
            change(city).set_jianshedu(city.jianshedu() + work);
            Troop& troop = m_troops.at(helpers[i].troop_id());
            // Players who have paid diamonds get twice as many points.
            points.add(troop.role_id(), LegionIntegralType::kLegionBuild, helpers[i].is_rate() ? 2 * work : work);
            if (const WarFighter* player = playerOf(troop)) player->count(ProgressType::kWarCityHelped, 0, 1);
            // Comes last because the troop's owner is needed above. Nothing else here takes the
            // helper off the list, and an entry left there would be credited again on the next
            // tick.
            disband(troop);
        }
        // Checked after the loop, so that all helpers who finish in this tick count. The state is
        // tested too, because onCapture ends an upgrade without resetting jianshedu.
        if (isUpgrading(city) && city.jianshedu() >= levelOf(city).degree_num) raiseCity(change(city));
        // Cities whose group_id isn't a legion of this war get no new units here.
        if (m_legions.contains(city.group_id()) && city.cf_next_time() <= now()) addGarrison(city);
    }
}
