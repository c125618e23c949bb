/*
 * Carries out the player's orders in his towns (scouting, building, moving men) and lets buildings
 * and stores grow with time. Orders begin with ownTown, except for scouting, and refuse by
 * throwing, which is why checks stand before payment. Men move between an army's cur_hp and the
 * town's entry in m_reserves, a fraction that tickIncome feeds and fill hands out. A work is paid
 * in beginWork and ended by endWorks, which may start the next by goOnBuilding. Changed stores are
 * flagged in m_isStoreNew for tellChanges to send.
 */
#include <algorithm>

#include "ServerTables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "items/Pool.h"
#include "war/Realm.h"

// What the player does in his towns, and what they yield.

void Realm::scout(const msg::msgc11101& request, msg::msgs11101& reply) {
    if (m_searchTime > now()) refuse(kScoutRests);
    const Town& at = town(request.city_id());
    // The town must be entered before seen is called, which otherwise strips the garrison from the
    // reply.
    m_searched.insert(at.city_id());
    m_searchTime = now() + WorldRules::numberOf("match_search_pause");
    *reply.mutable_city() = seen(at);
    reply.set_search_time(m_searchTime);
}

// ---------------------------------------------------------------- buildings

msg::msgbuilding* Realm::buildingAt(Town& at, int pos) {
    return findIn(*at.mutable_building_list(), pos, &msg::msgbuilding::pos);
}

void Realm::payCopper(int64_t amount) {
    if (m_copper < static_cast<double>(amount)) refuse(kNoCoins);
    m_copper -= static_cast<double>(amount);
    m_isStoreNew = true;
}

// One at a time in each town; the mansion leads.
void Realm::beginWork(Town& at, msg::msgbuilding& building) {
    const MapBuildingConfig* next = nextOf(building);
    // In a town of level 3 a building may rise from 2 to 3 but no further until the mansion
    // reaches 4. The mansion itself is bound only by the table's last level.
    if (!next || (building.pos() != kMainBuild && building.level() >= at.level())) refuse(kTopLevel);
    if (std::ranges::any_of(at.building_list(), isWorkedOn)) refuse(kTownBuilds);
    // Payment is the last step that can refuse, so a refusal leaves both copper and building
    // untouched.
    payCopper(next->cost);
    building.set_level_up_state(1);
    building.set_level_up_start_time(now());
}

void Realm::raise(const msg::msgc11102& request, msg::msgs11102& reply) {
    Town& at = ownTown(request.city_id());
    msg::msgbuilding* building = buildingAt(at, request.pos());
    if (!building) refuse(kPlotTaken);
    beginWork(at, *building);
    *reply.mutable_building_list() = at.building_list();
    reply.set_auto_times(at.auto_times());
}

void Realm::raiseTown(const msg::msgc11104& request, msg::msgs11104& reply) {
    Town& at = ownTown(request.city_id());
    // The mansion is there in every town, because makeTown puts it first.
    beginWork(at, *buildingAt(at, kMainBuild));
    *reply.mutable_city() = seen(at);
}

void Realm::build(const msg::msgc11103& request, msg::msgs11103& reply) {
    Town& at = ownTown(request.city_id());
    const auto type = static_cast<BuildType>(request.building_type());
    const MapBuildingConfig* first = MapBuildingConfig::of(type, 1);
    const bool isPlot = request.pos() >= kBuild1 && request.pos() <= kBuild10;
    // A second mansion can't be built, and a plot that already holds a building must be raised
    // instead.
    if (!isPlot || !first || type == BuildType::kGovernment || buildingAt(at, request.pos())) refuse(kPlotTaken);
    payCopper(first->cost);
    msg::msgbuilding& building = *at.add_building_list();
    building.set_pos(request.pos());
    // A new building stands at level 1 at once, without a time of work, so it can be placed while
    // another is being raised.
    building.set_level(1);
    building.set_building_type(request.building_type());
    countBuilding(building, at.level());
    *reply.mutable_building_list() = at.building_list();
}

// Raising the mansion to 4 counts three deeds: a town of level 4, a raised building and a building
// of its type. A new building counts just the last.
void Realm::countBuilding(const msg::msgbuilding& building, int townLevel) {
    if (building.pos() == kMainBuild) m_office.count(Deed::kCityOfLevel, townLevel, 1);
    if (building.level() > 1) m_office.count(Deed::kCityBuildingRaised, 0, 1);
    m_office.count(Deed::kCityBuilding, building.building_type(), 1);
}

void Realm::endWorks(Town& at) {
    for (msg::msgbuilding& building : *at.mutable_building_list()) {
        if (!isWorkedOn(building)) continue;
        const MapBuildingConfig* next = nextOf(building);
        // Begun at 500 with a time of 60, the work ends in the first tick at 560 or later.
        if (next && building.level_up_start_time() + next->time > now()) continue;
        building.clear_level_up_state();
        building.clear_level_up_start_time();
        building.set_level(building.level() + 1);
        // The town's level follows the mansion and is set before countBuilding, which reports it.
        if (building.pos() == kMainBuild) at.set_level(building.level());
        m_newTowns.insert(at.city_id());
        if (at.owner_id() == player()) countBuilding(building, at.level());
    }
    // Ended works are cleared by now, so the next can begin in the same tick.
    if (at.auto_times() > 0 && at.owner_id() == player()) goOnBuilding(at);
}

void Realm::raiseBySelf(const msg::msgc11111& request, msg::msgs11111&) {
    // Thus 150 becomes 99, and zero or less stops the building.
    ownTown(request.city_id()).set_auto_times(std::clamp(request.times(), 0, 99));
}

// The lowest first. While the copper lacks it waits.
void Realm::goOnBuilding(Town& at) {
    if (std::ranges::any_of(at.building_list(), isWorkedOn)) return;
    auto& buildings = *at.mutable_building_list();
    // Among equals the first is taken, which is the mansion. With everything at level 3 it has to
    // go first, as the others would be refused until the town is at 4.
    msg::msgbuilding& lowest = *std::ranges::min_element(buildings, {}, &msg::msgbuilding::level);
    try {
        beginWork(at, lowest);
    } catch (const Refusal&) {
        // The count of works left stays as it was, and the next tick tries again.
        return;
    }
    at.set_auto_times(at.auto_times() - 1);
    m_newTowns.insert(at.city_id());
}

// ---------------------------------------------------------------- soldiers

void Realm::setSoldiers(const msg::msgc11106& request, msg::msgs11106& reply) {
    Town& at = ownTown(request.city_id());
    if (at.fighting_state() > 0) refuse(kTownFights);
    double& reserve = m_reserves[at.city_id()];
    for (int i = 0; i < std::min(request.card_id_size(), request.force_num_size()); ++i) {
        Army* army = findIn(*at.mutable_army_list(), request.card_id(i), &Army::id);
        if (!army || army->owner_id() != player()) refuse(kNoMen);
        // With 300 of 1000 men and a reserve of 500 he can have at most 800. Asking for 900 gives
        // 800 and empties the reserve; asking for 100 raises it to 700.
        const int most = std::min(army->max_hp(), army->cur_hp() + static_cast<int>(reserve));
        const int men = std::clamp(request.force_num(i), 0, most);
        // The difference must be booked before cur_hp is overwritten; men and reserve together
        // stay the same.
        reserve += army->cur_hp() - men;
        army->set_cur_hp(men);
    }
    // Who has nobody left goes home.
    eraseIf(*at.mutable_army_list(), [](const Army& army) { return army.cur_hp() == 0; });
    m_isStoreNew = true;
    *reply.mutable_army_list() = at.army_list();
}

void Realm::station(const msg::msgc11108& request, msg::msgs11108& reply) {
    Town& at = ownTown(request.city_id());
    if (at.fighting_state() > 0) refuse(kTownFights);
    const auto hero = m_office.hero(request.card_id());
    if (!hero || isBusy(request.card_id())) refuse(kHeroBusy);
    const bool isTaken = std::ranges::count(at.army_list(), request.pos(), &Army::pos) > 0;
    if (isTaken || request.pos() < 1 || request.pos() > WorldRules::kTroops) refuse(kTownFull);
    double& reserve = m_reserves[at.city_id()];
    // With room for 800 and a reserve of 500.5, 500 men go along and the half stays.
    const int men = std::min(static_cast<int>(hero->card.max_hp()), static_cast<int>(reserve));
    if (men <= 0) refuse(kNoMen);
    reserve -= men;
    addHero(at, request.pos(), request.card_id(), *hero, men);
    m_isStoreNew = true;
    *reply.mutable_army_list() = at.army_list();
}

void Realm::dismiss(const msg::msgc11109& request, msg::msgs11109&) {
    Town& at = ownTown(request.city_id());
    if (at.fighting_state() > 0) refuse(kTownFights);
    auto& armies = *at.mutable_army_list();
    const auto army = std::ranges::find(armies, request.pos(), &Army::pos);
    if (army == armies.end()) refuse(kNoMen);
    m_reserves[at.city_id()] += army->cur_hp();
    armies.erase(army);
    m_isStoreNew = true;
}

void Realm::fillBySelf(const msg::msgc11120& request, msg::msgs11120&) {
    Town& at = ownTown(request.city_id());
    at.set_auto_change_force(request.auto_());
    fill(at);
}

void Realm::fill(Town& at) {
    if (!at.auto_change_force() || at.fighting_state() > 0) return;
    double& reserve = m_reserves[at.city_id()];
    for (Army& army : *at.mutable_army_list()) {
        // Armies are filled in list order: a reserve of 500 gives 300 to the first that lacks 300
        // and the remaining 200 to the next that lacks 400.
        const int men = std::min(army.max_hp() - army.cur_hp(), static_cast<int>(reserve));
        if (men <= 0 || army.owner_id() != player()) continue;
        reserve -= men;
        army.set_cur_hp(army.cur_hp() + men);
        m_newTowns.insert(at.city_id());
    }
}

// ---------------------------------------------------------------- income

void Realm::tickIncome() {
    constexpr int64_t kEvery = 10;
    constexpr double kHour = 3600;
    const int64_t time = now() - m_lastIncome;
    if (time < kEvery) return;
    m_lastIncome = now();
    // The whole time since the last income is paid, so a late tick loses nothing. Ten seconds at a
    // yield of 1 bring 1/360 of the hourly amounts.
    const double share = static_cast<double>(time) / kHour * m_setup.yield;
    for (auto& [id, reserve] : m_reserves) {
        Town& at = m_towns.at(id);
        for (const msg::msgbuilding& building : at.building_list()) {
            const auto* row = MapBuildingConfig::of(static_cast<BuildType>(building.building_type()), building.level());
            if (!row) continue;
            m_food += row->food * share;
            m_copper += row->copper * share;
            reserve += row->soldiers * share;
        }
        fill(at);
    }
    // The count serves openBoxes as an index into the same rows, so these must be in the order of
    // their seconds.
    const auto boxes = static_cast<size_t>(std::ranges::count_if(
        BattleBoxConfig::rows(), [this](const auto& row) { return m_startTime + row.seconds <= now(); }));
    // The message goes out only when the number has changed; the exchange stores the new one at
    // the same time.
    if (std::exchange(m_boxesGot, boxes) != boxes) {
        msg::msgs11125 push;
        push.set_city_id(lord(player())->main_city());
        push.set_box_num(static_cast<int>(m_boxesGot - m_boxesOpened));
        push.set_action_time(now());
        m_office.send(push);
    }
    m_isStoreNew = true;
}

void Realm::openBoxes(const msg::msgc11126&, msg::msgs11126& reply) {
    if (m_boxesOpened == m_boxesGot) refuse(kNoBoxes);
    ItemCounts all;
    // Moving m_boxesOpened up to m_boxesGot makes each box pay out once.
    for (; m_boxesOpened < m_boxesGot; ++m_boxesOpened)
        addItems(all, poolOf(BattleBoxConfig::rows()[m_boxesOpened].drop_id));
    m_office.give(all);
    for (const auto& [id, count] : all) {
        reply.add_item_id_list(id);
        reply.add_item_num_list(static_cast<int>(count));
    }
}
