#include <algorithm>
#include <cmath>

#include "Missions.h"
#include "Tables.h"
#include "war/War.h"

// Buildings, their technologies and garrisons.

namespace {

bool isUpgrading(const msg::legioncity& city) {
    return city.tech_state() == static_cast<int>(LegionBuildState::kUpgrading);
}
nlohmann::json levelOf(const msg::legioncity& city) {
    return rowOf("LegionChangeLevelConfig", "id", static_cast<int>(city.build_type() * 100 + city.level()));
}

}  // namespace

// --- the garrison

void War::addGarrison(City& land) {
    constexpr int kQuality = 1;
    const auto most =
        static_cast<int>(techOf(land, LegionTechType::kAddWallSoilderSolt, LegionTechAttrType::kChengFangSoltMaxLimit));
    change(land).set_cf_next_time(now() + argOf("legion_war_city_npc_time"));
    if (land.cf_list_size() >= most) return;
    msg::chengfang& unit = *land.add_cf_list();
    unit.set_troop_id(makeTroop(LegionTroopType::kChengFang, 0, land.city_id(), 0));
    trainTo(unit, kQuality);
}

// Its men are those of the table's row.
void War::trainTo(msg::chengfang& unit, int quality) {
    const int id = m_room["id"].get<int>() / 1000 * 10000 + m_room["map_level"].get<int>() * 100 + quality * 10 + 1;
    const nlohmann::json row = rowOf("LegionDefenseNpcConfig", "id", id);
    unit.set_config_id(id);
    unit.set_quality(quality);
    Troop& troop = change(m_troops.at(unit.troop_id()));
    troop.clear_card_list();
    for (const auto& pair : row["hero"]) {
        const nlohmann::json soldiers = rowOf("HeroNpcConfig", "id", pair[0]);
        msg::legioncard& card = *troop.add_card_list();
        card.set_id(nextId());
        card.set_card_type(rowOf("BehaviorConfig", "id", pair[1])["hero_id"]);
        card.set_star(5);
        card.set_level(soldiers["level"]);
        card.set_pos(troop.card_list_size());
        card.set_hp(soldiers["kMaxHp"]);
        card.set_max_hp(card.hp());
        card.set_fight_power(card.hp() * 2);
    }
}

msg::chengfang* War::garrison(City& land, int64_t pos) {
    return pos >= 1 && pos <= land.cf_list_size() ? land.mutable_cf_list(static_cast<int>(pos) - 1) : nullptr;
}

void War::ask(const msg::msgc13013& request) {
    constexpr int kBest = 5;
    if (!isOurs(request.city_id())) return refuse<msg::msgs13013>(kNotOurCity);
    msg::chengfang* unit = garrison(city(request.city_id()), request.pos());
    if (!unit || unit->quality() >= kBest) return refuse<msg::msgs13013>(kUsedUp);
    const int price = rowOf("LegionDefenseNpcConfig", "id", static_cast<int>(unit->config_id()))["cost"];
    if (const int error = m_office.pay(Item::diamond, price)) return refuse<msg::msgs13013>(error);
    trainTo(*unit, static_cast<int>(unit->quality()) + 1);
    msg::msgs13013 reply;
    reply.set_city_id(request.city_id());
    reply.set_pos(request.pos());
    answer(reply);
}

void War::ask(const msg::msgc13014& request) {
    if (!isOurs(request.city_id())) return refuse<msg::msgs13014>(kNotOurCity);
    City& land = city(request.city_id());
    const double left = static_cast<double>(std::max<int64_t>(0, land.cf_next_time() - now()));
    const auto price = static_cast<int64_t>(std::ceil(left * numberOf("legion_war_city_npc_coefficient")));
    if (const int error = m_office.pay(Item::diamond, price)) return refuse<msg::msgs13014>(error);
    addGarrison(land);
    msg::msgs13014 reply;
    reply.set_city_id(request.city_id());
    answer(reply);
}

void War::ask(const msg::msgc13015& request) {
    if (!isOurs(request.city_id())) return refuse<msg::msgs13015>(kNotOurCity);
    const int quality = argOf("legion_war_city_npc_train_quality");
    auto& units = *city(request.city_id()).mutable_cf_list();
    const auto below = std::ranges::count_if(units, [&](const auto& unit) { return unit.quality() < quality; });
    if (below == 0) return refuse<msg::msgs13015>(kUsedUp);
    if (const int error = m_office.pay(Item::diamond, below * argOf("legion_war_city_npc_train_cost")))
        return refuse<msg::msgs13015>(error);
    for (msg::chengfang& unit : units) {
        if (unit.quality() < quality) trainTo(unit, quality);
    }
    msg::msgs13015 reply;
    reply.set_city_id(request.city_id());
    answer(reply);
}

// --- buildings

void War::ask(const msg::msgc13017& request) {
    if (!isOurs(request.city_id())) return refuse<msg::msgs13017>(kNotOurCity);
    City& land = city(request.city_id());
    const bool isChoice = request.build_type() >= static_cast<int>(LegionBuildType::kBarracks) &&
                          request.build_type() <= static_cast<int>(LegionBuildType::kMarket);
    const nlohmann::json row = rowOf("LegionCityConfig", "city_id", static_cast<int>(land.city_id()));
    if (!isChoice || land.build_type() != 0 || row["if_change"] != 1) return refuse<msg::msgs13017>(kNotOurCity);
    if (const int error = checkPost({1, 2, 3})) return refuse<msg::msgs13017>(error);
    const int type = static_cast<int>(request.build_type());
    const int64_t price = rowOf("LegionChangeLevelConfig", "id", type * 100 + 1)["change_cost"];
    if (const int error = takeStore(LegionMapResType::kOre, price)) return refuse<msg::msgs13017>(error);
    setBuilding(land, type, m_room["initial_city_level"]);
    m_office.count(Deed::kCityConverted, type, 1);
    msg::msgs13017 reply;
    reply.set_city_id(request.city_id());
    reply.set_build_type(request.build_type());
    answer(reply);
}

void War::ask(const msg::msgc13018& request) {
    if (!isOurs(request.city_id())) return refuse<msg::msgs13018>(kNotOurCity);
    if (const int error = checkPost({1, 2, 3})) return refuse<msg::msgs13018>(error);
    City& land = city(request.city_id());
    const bool isFixed = land.build_type() == static_cast<int>(LegionBuildType::kMainCity) ||
                         land.build_type() == static_cast<int>(LegionBuildType::kMintage);
    if (isFixed || isUpgrading(land) || land.fill_force_troop_list_size() > 0)
        return refuse<msg::msgs13018>(kTroopBusy);
    setBuilding(land, 0, m_room["initial_city_level"]);
    msg::msgs13018 reply;
    reply.set_city_id(request.city_id());
    answer(reply);
}

void War::ask(const msg::msgc13020& request) {
    if (!isOurs(request.city_id())) return refuse<msg::msgs13020>(kNotOurCity);
    if (const int error = checkPost({1, 2, 3, 4})) return refuse<msg::msgs13020>(error);
    City& land = city(request.city_id());
    const int64_t price = levelOf(land)["levelup_cost"];
    if (isUpgrading(land) || price == 0 || land.level() >= m_room["city_max_level"].get<int64_t>())
        return refuse<msg::msgs13020>(kUsedUp);
    if (const int error = takeStore(LegionMapResType::kOre, price)) return refuse<msg::msgs13020>(error);
    land.set_tech_state(static_cast<int>(LegionBuildState::kUpgrading));
    land.set_jianshedu(0);
    msg::msgs13020 reply;
    reply.set_city_id(request.city_id());
    answer(reply);
}

void War::ask(const msg::msgc13019& request) {
    constexpr int kPlaces = 6;
    if (!isOurs(request.city_id())) return refuse<msg::msgs13019>(kNotOurCity);
    City& land = city(request.city_id());
    Troop* troop = team(request.biandui_index());
    const nlohmann::json row = rowOf("LegionTechnologyBuildConfig", "solt", static_cast<int>(request.add_speed_id()));
    const bool isTaken = std::ranges::count(land.troop_list(), request.pos(), &msg::techspeedtroop::pos) > 0;
    if (!troop || troop->state() != static_cast<int>(LegionTroopState::kIdle) || row.is_null() || isTaken ||
        request.pos() < 1 || request.pos() > kPlaces || !isUpgrading(land))
        return refuse<msg::msgs13019>(kTroopBusy);
    if (request.is_rate()) {
        if (const int error = m_office.pay(Item::diamond, row["cost"])) return refuse<msg::msgs13019>(error);
    }
    change(*troop).set_state(static_cast<int>(LegionTroopState::kTechAddSpeed));
    troop->set_city_id(request.city_id());
    msg::techspeedtroop& helper = *land.add_troop_list();
    helper.set_troop_id(troop->id());
    helper.set_pos(request.pos());
    helper.set_add_speed_id(request.add_speed_id());
    helper.set_is_rate(request.is_rate());
    helper.set_endtime(now() + row["time"].get<int>());
    msg::msgs13019 reply;
    reply.set_city_id(request.city_id());
    reply.set_biandui_index(request.biandui_index());
    reply.set_add_speed_id(request.add_speed_id());
    reply.set_pos(request.pos());
    reply.set_is_rate(request.is_rate());
    answer(reply);
}

void War::raiseCity(City& land) {
    const int64_t ore = land.ore_num(), soldiers = land.force_num();
    setBuilding(land, static_cast<int>(land.build_type()), static_cast<int>(land.level()) + 1);
    land.set_ore_num(ore);
    land.set_force_num(soldiers);
    land.set_jianshedu(0);
    land.set_tech_state(static_cast<int>(LegionBuildState::kNormal));
}

void War::tickCities() {
    for (auto& [id, land] : m_cities) {
        auto& helpers = *land.mutable_troop_list();
        for (int i = helpers.size() - 1; i >= 0; --i) {
            if (helpers[i].endtime() > now()) continue;
            const int64_t value =
                rowOf("LegionTechnologyBuildConfig", "solt", static_cast<int>(helpers[i].add_speed_id()))["value"];
            const int64_t work = helpers[i].is_rate() ? 2 * value : value;
            change(land).set_jianshedu(land.jianshedu() + work);
            credit(LegionIntegralType::kLegionBuild, work);
            m_office.count(Deed::kCityBuildingRaised, 0, 1);
            disband(m_troops.at(helpers[i].troop_id()));
        }
        if (isUpgrading(land) && land.jianshedu() >= levelOf(land)["degree_num"].get<int64_t>())
            raiseCity(change(land));
        if (m_legions.contains(land.group_id()) && land.cf_next_time() <= now()) addGarrison(land);
    }
}
