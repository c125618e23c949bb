/*
 * Changes, upgrades and garrisons the cities of the war. An upgrade sets a city to kUpgrading,
 * helpers are added to its troop list with an end time, and tick() later credits their work and
 * raises the level once there is enough. A legion without players skips the helpers and adds work
 * directly. The garrison runs on its own clock, cf_next_time, which tick() and hireGuard() both
 * restart through addGuard(). In the requests, checks and table lookups come before the payment,
 * and the city changes after it.
 */
#include "war/LegionWarBuildings.h"

#include <algorithm>
#include <iterator>

#include "Tables.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "platform/Log.h"
#include "shared/heroes/HeroTables.h"
#include "shared/war/LegionWarCosts.h"
#include "war/LegionWarRules.h"

namespace {

constexpr int kPlaces = 6;   // for troops that help to upgrade a building
constexpr int kRecruit = 1;  // quality of a new unit of the garrison

bool isUpgrading(const msg::legioncity& city) {
    return city.tech_state() == static_cast<int>(LegionBuildState::kUpgrading);
}
Found<LegionChangeLevelConfig> levelOf(const msg::legioncity& city, int more = 0) {
    return LegionChangeLevelConfig::of(static_cast<LegionBuildType>(city.build_type()),
                                       static_cast<int>(city.level()) + more);
}
// The next level needs a row of its own, and the limit of the room may be lower than the last
// level in the table.
bool canRise(const msg::legioncity& city) {
    const auto row = levelOf(city);
    return row && row->levelup_cost > 0 && levelOf(city, 1) && city.level() < LegionWar::roomConfig().city_max_level;
}
int64_t workOf(const msg::techspeedtroop& helper) {
    return LegionTechnologyBuildConfig::find(helper.add_speed_id())->value;
}
// Returns `wanted` if this place for a helper is free, otherwise the next free place; 0 if there is none.
int64_t freePlace(const msg::legioncity& city, int64_t wanted) {
    // The search wraps around: if 5 is wanted, the places are tried in the order 5, 6, 1, 2, 3, 4.
    // `wanted` must be at least 1, which help() checks first.
    for (int64_t i = 0; i < kPlaces; ++i) {
        const int64_t place = (wanted - 1 + i) % kPlaces + 1;
        if (std::ranges::count(city.troop_list(), place, &msg::techspeedtroop::pos) == 0) return place;
    }
    return 0;
}
// Returns how much work remains after the first `helpers` troops have finished theirs.
int64_t missingWork(const msg::legioncity& city, int helpers) {
    // For example, if 100 work is needed, 30 is done and two helpers bring 40 each, this gives 70
    // for no helpers, 30 for the first one and 0 for both.
    int64_t missing = levelOf(city)->degree_num - city.jianshedu();
    for (int i = 0; i < helpers; ++i) missing -= workOf(city.troop_list(i));
    return std::max<int64_t>(missing, 0);
}

void raise(msg::legioncity& city) {
    // set() gives the building its first stock of ore and soldiers again, so the present amounts
    // are kept here and put back. Work beyond what the level needed is dropped, not carried over
    // to the next level.
    const int64_t ore = city.ore_num(), soldiers = city.force_num();
    LegionWarBuildings::set(city, static_cast<LegionBuildType>(city.build_type()), static_cast<int>(city.level()) + 1);
    city.set_ore_num(ore);
    city.set_force_num(soldiers);
    city.set_jianshedu(0);
    city.set_tech_state(static_cast<int>(LegionBuildState::kNormal));
}

// The limit is a technology of the building. Without it techOf() returns 0, so such a city counts
// as full even when it has no units.
bool hasFullGarrison(const msg::legioncity& city) {
    return city.cf_list_size() >=
           techOf(city, LegionTechType::kAddWallSoilderSolt, LegionTechAttrType::kChengFangSoltMaxLimit);
}

// Returns the heroes that LegionDefenseNpcConfig lists for a unit of this quality.
std::vector<msg::legioncard> heroesOfUnit(int quality) {
    // The heroes have full health but no ids yet. trainTo() gives them ids, so one list can serve
    // several units.
    std::vector<msg::legioncard> cards;
    for (const auto& [npc, leader] : LegionDefenseNpcConfig::of(LegionWar::roomConfig(), quality)->hero) {
        const auto soldiers = HeroNpcConfig::find(npc);
        msg::legioncard& card = cards.emplace_back();
        card.set_card_type(nearestHeroes({BehaviorConfig::find(leader)->hero_id}).front());
        card.set_star(5);
        card.set_level(soldiers->level);
        card.set_pos(std::ssize(cards));
        card.set_hp(static_cast<int64_t>(soldiers->kMaxHp));
        card.set_max_hp(card.hp());
        card.set_fight_power(card.hp() * 2);
    }
    return cards;
}

// Returns null if the city has no such unit.
msg::chengfang* unitOf(msg::legioncity& city, int64_t pos) {
    // Positions count from 1, so position 1 is entry 0 of the list.
    return pos >= 1 && pos <= city.cf_list_size() ? city.mutable_cf_list(static_cast<int>(pos) - 1) : nullptr;
}

}  // namespace

double techOf(const msg::legioncity& city, LegionTechType type, LegionTechAttrType attr) {
    for (const msg::legiontech& tech : city.tech_list()) {
        if (tech.tech_type() != static_cast<int>(type)) continue;
        const auto row = LegionTechnologyConfig::of(static_cast<LegionBuildType>(city.build_type()), type,
                                                    static_cast<int>(tech.level()));
        // A technology whose level has no row is logged and passed over. The result is then 0,
        // unless a later entry of the list has the value.
        if (!row) {
            logOnce(row.getFault());
            continue;
        }
        for (const auto& [kind, value] : row->arg) {
            if (kind == attr) return value;
        }
    }
    return 0;
}

// Only legions that have a player at this moment get the delay. For another legion,
// letMembersBuild() creates an entry of 0 when it first looks, so this clock does not hold the
// computer back.
void LegionWarBuildings::begin() {
    // In the first minute, only players decide what is built.
    for (const auto& [id, player] : m_war.players()) m_nextBuild[player.legion()] = m_war.startTime() + 60;
}

void LegionWarBuildings::tick() {
    for (const auto& [id, legion] : m_war.legions()) {
        if (m_war.hasPlayer(id)) runGuarded([&] { letMembersBuild(id); });
    }
    for (const auto& entry : m_war.cities()) runGuarded([&] { tick(entry.second); });
}

void LegionWarBuildings::tick(const msg::legioncity& city) {
    const auto& helpers = city.troop_list();
    // The loop runs backwards so that the earlier indices stay valid if disband() takes a helper
    // out of the list.
    for (int i = helpers.size() - 1; i >= 0; --i) {
        if (helpers[i].endtime() > now()) continue;
        // A helper is credited only with what the helpers before it leave over. If 100 is missing
        // and two helpers with 60 each end together, the second gets 40 and then the first gets
        // 60, which makes exactly 100. The points follow the same amounts.
        const int64_t work = std::min(workOf(helpers[i]), missingWork(city, i));
        m_war.change(city).set_jianshedu(city.jianshedu() + work);
        const msg::legiontroop& troop = m_war.troop(helpers[i].troop_id());
        // Players who have paid diamonds get twice as many points.
        m_war.points.add(troop.role_id(), LegionIntegralType::kLegionBuild, helpers[i].is_rate() ? 2 * work : work);
        if (const WarFighter* player = m_war.playerOf(troop)) player->count(ProgressType::kWarCityHelped, 0, 1);
        // The points and the mission above still need the troop and its entry in the list, so it
        // is disbanded last.
        m_war.disband(troop);
    }
    // This completes upgrades by helpers as well as those of buildWithoutPlayers(), which only
    // adds work.
    if (isUpgrading(city) && levelOf(city, 1) && city.jianshedu() >= levelOf(city)->degree_num)
        raise(m_war.change(city));
    // Cities that belong to none of the legions get no new units.
    if (m_war.legions().contains(city.group_id()) && city.cf_next_time() <= now())
        addGuard(city, heroesOfUnit(kRecruit));
}

// Replaces the building and all that follows from its type and level: soldiers, ore, technologies
// and damage. The state and progress of an upgrade are not touched, so raise() resets them itself.
// The row is read before the first field changes.
void LegionWarBuildings::set(msg::legioncity& city, LegionBuildType type, int level) {
    constexpr int64_t kFirstOre = 20000;
    const LegionChangeLevelConfig& row = *LegionChangeLevelConfig::of(type, level);
    city.set_build_type(static_cast<int>(type));
    city.set_level(level);
    city.set_force_num(type == LegionBuildType::kBarracks ? LegionWar::roomConfig().initial_arm : 0);
    city.set_ore_num(type == LegionBuildType::kMintage ? kFirstOre : 0);
    city.clear_tech_list();
    for (const auto& [tech, highest] : row.technology) {
        auto& entry = *city.add_tech_list();
        entry.set_tech_type(static_cast<int>(tech));
        entry.set_level(highest);
    }
    using enum LegionTechAttrType;
    // techOf() reads the type and the technologies set above, so this must come last. A technology
    // that the building lacks adds 0, so one sum serves both kinds of tower.
    city.set_damage(static_cast<int64_t>(techOf(city, LegionTechType::kAddArrowDamage, kAddArrowBaseDamage) +
                                         techOf(city, LegionTechType::kAddBoltDamage, kAddBoltBaseDamage)));
}

void LegionWarBuildings::convert(WarFighter& self, const msg::msgc13017& request, msg::msgs13017&) {
    if (!m_war.isOurs(self, request.city_id())) refuse(kNotOurCity);
    msg::legioncity& city = m_war.changeCity(request.city_id());
    // The type arrives as a plain number from the client, so its range is checked before it is
    // cast and used to look up a price.
    const bool isChoice = request.build_type() >= static_cast<int>(LegionBuildType::kBarracks) &&
                          request.build_type() <= static_cast<int>(LegionBuildType::kMarket);
    const auto row = LegionCityConfig::find(city.city_id());
    if (!isChoice || !row->if_change) refuse(kNotOurCity);
    if (city.build_type() != 0) refuse(kHasBuilding);
    refuseIf(m_war.checkPost(self, {1, 2, 3}));
    const auto type = static_cast<LegionBuildType>(request.build_type());
    const int64_t price = LegionChangeLevelConfig::of(type, 1)->change_cost;
    // The new building is prepared in a copy, which replaces the city only after the ore has been
    // taken. If the player cannot pay, the city stays empty.
    msg::legioncity converted = city;
    set(converted, type, LegionWar::roomConfig().initial_city_level);
    refuseIf(m_war.stores.take(self, LegionMapResType::kOre, price));
    city = converted;
}

void LegionWarBuildings::clear(WarFighter& self, const msg::msgc13018& request, msg::msgs13018&) {
    if (!m_war.isOurs(self, request.city_id())) refuse(kNotOurCity);
    refuseIf(m_war.checkPost(self, {1, 2, 3}));
    msg::legioncity& city = m_war.changeCity(request.city_id());
    const bool isFixed = city.build_type() == static_cast<int>(LegionBuildType::kMainCity) ||
                         city.build_type() == static_cast<int>(LegionBuildType::kMintage);
    // set() would change the building while helpers are still working on its level, or remove its
    // soldiers while troops are listed for a refill. Clearing has no price and no refund: the
    // level starts again, and the ore and soldiers of the building are lost.
    if (isFixed || isUpgrading(city) || city.fill_force_troop_list_size() > 0) refuse(kTroopBusy);
    set(city, LegionBuildType::kNone, LegionWar::roomConfig().initial_city_level);
}

void LegionWarBuildings::upgrade(WarFighter& self, const msg::msgc13020& request, msg::msgs13020&) {
    if (!m_war.isOurs(self, request.city_id())) refuse(kNotOurCity);
    refuseIf(m_war.checkPost(self, {1, 2, 3, 4}));
    msg::legioncity& city = m_war.changeCity(request.city_id());
    // canRise() also makes sure that the present level has a row with a price above 0, which is
    // read next.
    if (isUpgrading(city) || !canRise(city)) refuse(kConditionNotMet);
    refuseIf(m_war.stores.take(self, LegionMapResType::kOre, levelOf(city)->levelup_cost));
    beginWork(city);
}

// When an upgrade begins, computer-controlled members take up to half of the places for helpers. The rest of the work
// is left to players.
void LegionWarBuildings::beginWork(const msg::legioncity& upgraded) {
    constexpr int kTwoMinutes = 2;  // row of LegionTechnologyBuildConfig
    msg::legioncity& city = m_war.change(upgraded);
    city.set_tech_state(static_cast<int>(LegionBuildState::kUpgrading));
    city.set_jianshedu(0);
    // Without this row the upgrade still begins, but no computer-controlled member helps.
    const auto row = LegionTechnologyBuildConfig::find(kTwoMinutes);
    if (!row) return;
    std::vector<int64_t> members;
    std::ranges::sample(m_war.computerMembersOf(city.group_id()), std::back_inserter(members), kPlaces / 2,
                        m_war.random());
    // The computer fills the places from the end, 6, 5 and 4, so that players find the first ones
    // free.
    int pos = kPlaces;
    for (const int64_t member : members)
        addHelper(city, m_war.troop(m_war.makeTroop(LegionTroopType::kRoleTroop, member, city.city_id())), pos--, *row);
}

void LegionWarBuildings::help(WarFighter& self, const msg::msgc13019& request, msg::msgs13019& reply) {
    if (!m_war.isOurs(self, request.city_id())) refuse(kNotOurCity);
    msg::legioncity& city = m_war.changeCity(request.city_id());
    const msg::legiontroop* troop = m_war.team(self, request.biandui_index());
    const auto row = LegionTechnologyBuildConfig::find(request.add_speed_id());
    if (!troop || !WarMap::isIn(*troop, LegionTroopState::kIdle) || !row || request.pos() < 1 ||
        request.pos() > kPlaces)
        refuse(kTroopBusy);
    const int64_t place = freePlace(city, request.pos());
    // If the troops already here will finish the work, another is refused, so addHelper() is left
    // with some work to give. isUpgrading() is tested before the missing work is computed.
    if (place == 0 || !isUpgrading(city) || missingWork(city, city.troop_list_size()) == 0) refuse(kEnoughHelp);
    // The diamonds double the points that tick() gives for this helper, not its work. They are
    // taken after the checks above, so a request refused there costs nothing.
    if (request.is_rate()) refuseIf(self.pay(Item::diamond, row->cost));
    addHelper(city, *troop, place, *row).set_is_rate(request.is_rate());
    // The place may differ from the requested one, so the client is told which it is.
    reply.set_pos(place);
}

// The last troop that is needed stays only for the rest of the work.
msg::techspeedtroop& LegionWarBuildings::addHelper(msg::legioncity& city, const msg::legiontroop& troop, int64_t pos,
                                                   const LegionTechnologyBuildConfig& row) {
    // This must be computed before the new entry is added, because missingWork() subtracts the
    // work of the listed helpers. The amount is not stored; tick() works it out again at the end.
    const int64_t work = std::min<int64_t>(row.value, missingWork(city, city.troop_list_size()));
    WarMap::setState(m_war.change(troop), LegionTroopState::kTechAddSpeed);
    m_war.change(troop).set_city_id(city.city_id());
    msg::techspeedtroop& helper = *city.add_troop_list();
    helper.set_troop_id(troop.id());
    helper.set_pos(pos);
    helper.set_add_speed_id(row.id);
    // The time shrinks with the work. If a row gives 100 work in 120 seconds and only 25 is
    // missing, the troop stays for 120 * 25 / 100 = 30 seconds.
    helper.set_endtime(now() + row.time * work / row.value);
    return helper;
}

// The computer builds for a legion with players if no player who may convert cities has sent a request for five
// minutes. This costs the players nothing. The time of the last request is used because the client sends no message
// when a player leaves the map.
void LegionWarBuildings::letMembersBuild(int64_t legionId) {
    constexpr int kEvery = 300, kMaxBarracks = 5;
    const auto decides = [this](const WarFighter* player) {
        return now() - player->lastSeen < kEvery && m_war.checkPost(*player, {1, 2, 3}) == 0;
    };
    if (now() < m_nextBuild[legionId] || std::ranges::any_of(m_war.playersOf(legionId), decides)) return;
    // The wait starts even if nothing can be built below, so the cities of a legion are searched
    // at most once in five minutes.
    m_nextBuild[legionId] = now() + kEvery;
    const msg::legioncity *free = nullptr, *lowest = nullptr;
    int barracks = 0, warehouses = 0;
    for (const auto& [id, city] : m_war.cities()) {
        if (city.group_id() != legionId) continue;
        barracks += city.build_type() == static_cast<int>(LegionBuildType::kBarracks);
        warehouses += city.build_type() == static_cast<int>(LegionBuildType::kWarehouse);
        // Of several empty cities the last one in the loop is used. Of several cities with the
        // lowest level it is the first, because the comparison below is strict.
        if (city.build_type() == 0 && LegionCityConfig::find(id)->if_change) free = &city;
        if (!isUpgrading(city) && canRise(city) && (!lowest || city.level() < lowest->level())) lowest = &city;
    }
    // A legion that starts with neither gets three barracks, then two warehouses, then two more
    // barracks. After that its empty cities stay empty and only upgrades follow. Each round does
    // one thing, and converting a city comes before an upgrade.
    const bool lacksStore = barracks >= 3 && warehouses < 2;  // the numbers that the legion's tasks require
    if (free && (lacksStore || barracks < kMaxBarracks)) {
        set(m_war.change(*free), lacksStore ? LegionBuildType::kWarehouse : LegionBuildType::kBarracks,
            LegionWar::roomConfig().initial_city_level);
        m_war.announce(legionId, m_war.cityName(free->city_id()) + (lacksStore ? "已改建为仓库" : "已改建为兵营"));
    } else if (lowest) {
        beginWork(*lowest);
        m_war.announce(legionId, m_war.cityName(lowest->city_id()) + "开始升级，求助");
    }
}

// Upgrades the cities of a legion without players, one after another. For other legions, see letMembersBuild().
void LegionWarBuildings::buildWithoutPlayers(const msg::legiongroup& legion, int64_t member) {
    const int64_t work = LegionTechnologyBuildConfig::rows().front().value;
    const msg::legioncity* chosen = nullptr;
    for (const auto& [id, city] : m_war.cities()) {
        if (city.group_id() != legion.group_id()) continue;
        // A city that is already upgrading ends the search, so its upgrade is finished before
        // another begins. Otherwise the last city that can rise is taken.
        if (isUpgrading(city) || canRise(city)) chosen = &city;
        if (isUpgrading(city)) break;
    }
    if (!chosen) return;
    msg::legioncity& city = m_war.change(*chosen);
    // No troop is sent and no ore is taken. Each call adds the work of the first table row, and
    // tick() raises the level when the sum is high enough.
    city.set_tech_state(static_cast<int>(LegionBuildState::kUpgrading));
    city.set_jianshedu(city.jianshedu() + work);
    m_war.points.add(member, LegionIntegralType::kLegionBuild, work);
}

// --- the garrison

void LegionWarBuildings::hireGuard(WarFighter& self, const msg::msgc13014& request, msg::msgs13014&) {
    if (!m_war.isOurs(self, request.city_id())) refuse(kNotOurCity);
    msg::legioncity& city = m_war.changeCity(request.city_id());
    if (hasFullGarrison(city)) refuse(kConditionNotMet);
    // The price depends on the seconds until the next free unit. If that unit is already due, this
    // is 0 and not negative.
    const int64_t left = std::max<int64_t>(0, city.cf_next_time() - now());
    const std::vector<msg::legioncard> guards = heroesOfUnit(kRecruit);
    refuseIf(self.pay(Item::diamond, LegionWarCosts::guardPrice(left)));
    addGuard(city, guards);
}

void LegionWarBuildings::trainGuard(WarFighter& self, const msg::msgc13013& request, msg::msgs13013&) {
    constexpr int kBest = 5;
    if (!m_war.isOurs(self, request.city_id())) refuse(kNotOurCity);
    msg::chengfang* unit = unitOf(m_war.changeCity(request.city_id()), request.pos());
    if (!unit || unit->quality() >= kBest) refuse(kConditionNotMet);
    // The price is in the row of the present quality, so it is read before trainTo() replaces
    // config_id.
    const int price = LegionDefenseNpcConfig::find(unit->config_id())->cost,
              quality = static_cast<int>(unit->quality()) + 1;
    const std::vector<msg::legioncard> guards = heroesOfUnit(quality);
    refuseIf(self.pay(Item::diamond, price));
    trainTo(*unit, quality, guards);
}

void LegionWarBuildings::trainGuards(WarFighter& self, const msg::msgc13015& request, msg::msgs13015&) {
    if (!m_war.isOurs(self, request.city_id())) refuse(kNotOurCity);
    const int quality = argOf("legion_war_city_npc_train_quality");
    auto& units = *m_war.changeCity(request.city_id()).mutable_cf_list();
    // Each unit below the target costs the same, however far below it is. With a target of 4 and
    // units of quality 1, 3 and 4, two are paid for and the third is left alone.
    const auto below = std::ranges::count_if(units, [&](const auto& unit) { return unit.quality() < quality; });
    if (below == 0) refuse(kConditionNotMet);
    const std::vector<msg::legioncard> guards = heroesOfUnit(quality);
    refuseIf(self.pay(Item::diamond, below * argOf("legion_war_city_npc_train_cost")));
    for (msg::chengfang& unit : units) {
        if (unit.quality() < quality) trainTo(unit, quality, guards);
    }
}

void LegionWarBuildings::addGuard(const msg::legioncity& guarded, const std::vector<msg::legioncard>& guards) {
    msg::legioncity& city = m_war.change(guarded);
    // The clock restarts even if the garrison is full, so a place that becomes free later is
    // filled when the next unit is due. A hired unit also restarts it, so the free unit that was
    // due soon comes a whole interval later.
    city.set_cf_next_time(now() + argOf("legion_war_city_npc_time"));
    if (hasFullGarrison(city)) return;
    msg::chengfang& unit = *city.add_cf_list();
    // trainTo() finds the troop through this id, so it must be set first.
    unit.set_troop_id(m_war.makeTroop(LegionTroopType::kChengFang, 0, city.city_id()));
    trainTo(unit, kRecruit, guards);
}

void LegionWarBuildings::trainTo(msg::chengfang& unit, int quality, const std::vector<msg::legioncard>& guards) {
    unit.set_config_id(LegionDefenseNpcConfig::of(LegionWar::roomConfig(), quality)->id);
    unit.set_quality(quality);
    // The old heroes are replaced, not improved, so a unit with losses is back at full strength
    // after training.
    auto& cards = *m_war.change(m_war.troop(unit.troop_id())).mutable_card_list();
    cards.Assign(guards.begin(), guards.end());
    // Units trained together are copied from the same list, so each copy needs new ids to tell its
    // heroes apart.
    for (msg::legioncard& card : cards) card.set_id(m_war.nextId());
}

namespace {

const LegionWarAct acts[]{
    {&LegionWar::buildings, &LegionWarBuildings::convert},    {&LegionWar::buildings, &LegionWarBuildings::clear},
    {&LegionWar::buildings, &LegionWarBuildings::upgrade},    {&LegionWar::buildings, &LegionWarBuildings::help},
    {&LegionWar::buildings, &LegionWarBuildings::hireGuard},  {&LegionWar::buildings, &LegionWarBuildings::trainGuard},
    {&LegionWar::buildings, &LegionWarBuildings::trainGuards}};

}  // namespace
