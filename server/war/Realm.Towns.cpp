/*
 * Handles what players request for their towns, and lets buildings, resources and garrisons
 * progress with time. A request typically checks its conditions, pays, changes the town and fills
 * the reply; a refusal is thrown as an exception. Construction starts in beginWork() and ends in
 * endWorks(), which may start the next automatic upgrade. tickIncome() adds to the owner's food
 * and copper and to m_reserves, the soldiers waiting in each town, from which fill() and the
 * garrison requests take theirs. Towns that change without a request are noted in m_newTowns.
 */
#include <algorithm>

#include "RepeatedFields.h"
#include "ServerTables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "items/Pool.h"
#include "shared/heroes/HeroTables.h"
#include "shared/war/CityConfig.h"
#include "war/Realm.h"

// What players do in their towns, and the income of the towns.

void Realm::scout(RealmPlayer& self, const msg::msgc11101& request, msg::msgs11101& reply) {
    // The pause belongs to the player, not to the town: after scouting one town, he has to wait
    // before he scouts any other.
    if (self.searchTime > now()) refuse(kScoutRests);
    const Town& at = town(request.city_id());
    self.searched.insert(at.city_id());
    self.searchTime = now() + WorldRules::numberOf("match_search_pause");
    *reply.mutable_city() = seenBy(self, at);
    reply.set_search_time(self.searchTime);
}

// ---------------------------------------------------------------- buildings

msg::msgbuilding* Realm::buildingAt(Town& at, int pos) {
    // The result is null if nothing stands at this position. raise() refuses then, while build()
    // needs exactly that.
    return findIn(*at.mutable_building_list(), pos, &msg::msgbuilding::pos);
}

void Realm::payCopper(RealmPlayer& self, int64_t amount) {
    // Refuses before anything is subtracted, so a failed payment leaves the copper as it was.
    if (self.copper < static_cast<double>(amount)) refuse(kNoCoins);
    self.copper -= static_cast<double>(amount);
    self.hasResourcesChanged = true;
}

// A town upgrades only one building at a time, and no building beyond the level of its mansion.
void Realm::beginWork(RealmPlayer& self, Town& at, msg::msgbuilding& building) {
    const auto next = nextOf(building);
    // The mansion is exempt because the town's level follows its own. In a town of level 3,
    // another building can go from 2 to 3, but at 3 it has to wait until the mansion reaches 4.
    if (!next || (building.pos() != kMainBuild && building.level() >= at.level())) refuse(kTopLevel);
    if (std::ranges::any_of(at.building_list(), isWorkedOn)) refuse(kTownBuilds);
    // Payment is the last step that can refuse. The building is marked only afterwards, so no work
    // starts unpaid.
    payCopper(self, next->cost);
    building.set_level_up_state(1);
    // The end isn't stored: endWorks() adds the duration from the table to this start. Stratagems
    // shorten the work by moving the start back.
    building.set_level_up_start_time(now());
}

void Realm::raise(RealmPlayer& self, const msg::msgc11102& request, msg::msgs11102& reply) {
    Town& at = ownTown(self, request.city_id());
    msg::msgbuilding* building = buildingAt(at, request.pos());
    if (!building) refuse(kPlotTaken);
    beginWork(self, at, *building);
    *reply.mutable_building_list() = at.building_list();
    reply.set_auto_times(at.auto_times());
}

void Realm::raiseTown(RealmPlayer& self, const msg::msgc11104& request, msg::msgs11104& reply) {
    Town& at = ownTown(self, request.city_id());
    // Relies on the town having a building at kMainBuild.
    beginWork(self, at, *buildingAt(at, kMainBuild));
    *reply.mutable_city() = seenBy(self, at);
}

void Realm::build(RealmPlayer& self, const msg::msgc11103& request, msg::msgs11103& reply) {
    Town& at = ownTown(self, request.city_id());
    const auto type = static_cast<BuildType>(request.building_type());
    const auto first = MapBuildingConfig::of(type, 1);
    const bool isPlot = request.pos() >= kBuild1 && request.pos() <= kBuild10;
    if (!isPlot || !first || type == BuildType::kGovernment || buildingAt(at, request.pos())) refuse(kPlotTaken);
    payCopper(self, first->cost);
    msg::msgbuilding& building = *at.add_building_list();
    building.set_pos(request.pos());
    // A new building is finished at once with level 1. It gets no upgrade state, so it can be
    // built while another building is being upgraded.
    building.set_level(1);
    building.set_building_type(request.building_type());
    countBuilding(self, building, at.level());
    *reply.mutable_building_list() = at.building_list();
}

void Realm::countBuilding(const RealmPlayer& self, const msg::msgbuilding& building, int townLevel) {
    if (building.pos() == kMainBuild) self.count(ProgressType::kCityOfLevel, townLevel, 1);
    // Level 1 means newly built, so only higher levels count as raised. Callers must therefore set
    // the new level before they call this.
    if (building.level() > 1) self.count(ProgressType::kCityBuildingRaised, 0, 1);
    self.count(ProgressType::kCityBuilding, building.building_type(), 1);
}

void Realm::endWorks(Town& at) {
    RealmPlayer* owner = player(at.owner_id());
    for (msg::msgbuilding& building : *at.mutable_building_list()) {
        if (!isWorkedOn(building)) continue;
        const auto next = nextOf(building);
        // Work that started at 1000 and takes 600 seconds goes on up to 1599 and is finished at
        // 1600.
        if (next && building.level_up_start_time() + next->time > now()) continue;
        building.clear_level_up_state();
        building.clear_level_up_start_time();
        building.set_level(building.level() + 1);
        // Keeps the town's level equal to that of its mansion; beginWork() uses it as the limit
        // for the other buildings. It has to be set before countBuilding() gets it.
        if (building.pos() == kMainBuild) at.set_level(building.level());
        m_newTowns.insert(at.city_id());
        if (owner) countBuilding(*owner, building, at.level());
    }
    // Comes after the loop, so that finished work no longer blocks the next upgrade.
    if (at.auto_times() > 0 && owner) goOnBuilding(*owner, at);
}

void Realm::setAutoUpgrades(RealmPlayer& self, const msg::msgc11111& request, msg::msgs11111&) {
    ownTown(self, request.city_id()).set_auto_times(std::clamp(request.times(), 0, 99));
}

// Upgrades the building with the lowest level. If there isn't enough copper, it tries again in the next second.
void Realm::goOnBuilding(RealmPlayer& self, Town& at) {
    if (std::ranges::any_of(at.building_list(), isWorkedOn)) return;
    auto& buildings = *at.mutable_building_list();
    // If several buildings share the lowest level, the first in the list is chosen: with levels 3,
    // 2, 2 it is the second.
    msg::msgbuilding& lowest = *std::ranges::min_element(buildings, {}, &msg::msgbuilding::level);
    try {
        beginWork(self, at, lowest);
    } catch (const Refusal&) {
        // beginWork() refuses before it changes anything, so a failed attempt doesn't use up one
        // of the automatic upgrades.
        return;
    }
    at.set_auto_times(at.auto_times() - 1);
    m_newTowns.insert(at.city_id());
}

// ---------------------------------------------------------------- soldiers

void Realm::setSoldiers(RealmPlayer& self, const msg::msgc11106& request, msg::msgs11106& reply) {
    Town& at = ownTown(self, request.city_id());
    if (at.fighting_state() > 0) refuse(kTownFights);
    double& reserve = m_reserves[at.city_id()];
    for (int i = 0; i < std::min(request.card_id_size(), request.force_num_size()); ++i) {
        const auto isMeant = [&](const Army& army) { return isHis(army, self, request.card_id(i)); };
        const auto army = std::ranges::find_if(*at.mutable_army_list(), isMeant);
        if (army == at.mutable_army_list()->end()) refuse(kSoldiersMissing);
        // The reserve has fractions, but only whole soldiers can join. With 400 of 1000 soldiers
        // and a reserve of 250.7, the hero can have up to 650. A request for 900 gives him 650 and
        // leaves 0.7; a request for 100 raises the reserve to 550.7. Heroes later in the request
        // can use what earlier ones gave back.
        const int max = std::min(army->max_hp(), army->cur_hp() + static_cast<int>(reserve));
        const int soldiers = std::clamp(request.force_num(i), 0, max);
        reserve += army->cur_hp() - soldiers;
        army->set_cur_hp(soldiers);
    }
    // Heroes without soldiers leave the town.
    eraseIf(*at.mutable_army_list(), [](const Army& army) { return army.cur_hp() == 0; });
    self.hasResourcesChanged = true;
    *reply.mutable_army_list() = at.army_list();
}

void Realm::station(RealmPlayer& self, const msg::msgc11108& request, msg::msgs11108& reply) {
    Town& at = ownTown(self, request.city_id());
    if (at.fighting_state() > 0) refuse(kTownFights);
    const auto hero = self.hero(request.card_id());
    if (!hero || isBusy(self, request.card_id())) refuse(kHeroBusy);
    const bool isTaken = std::ranges::count(at.army_list(), request.pos(), &Army::pos) > 0;
    if (isTaken || request.pos() < 1 || request.pos() > WorldRules::kTroops) refuse(kTownFull);
    double& reserve = m_reserves[at.city_id()];
    // The hero starts with as many soldiers as he can lead or the reserve can give: with a maximum
    // of 1000 and a reserve of 640.5, he gets 640. A reserve below 1 is refused.
    const int soldiers = std::min(static_cast<int>(hero->card.max_hp()), static_cast<int>(reserve));
    if (soldiers <= 0) refuse(kSoldiersMissing);
    reserve -= soldiers;
    addHero(at, request.pos(), self.id, *hero, soldiers);
    self.hasResourcesChanged = true;
    *reply.mutable_army_list() = at.army_list();
}

void Realm::dismiss(RealmPlayer& self, const msg::msgc11109& request, msg::msgs11109&) {
    Town& at = ownTown(self, request.city_id());
    if (at.fighting_state() > 0) refuse(kTownFights);
    auto& armies = *at.mutable_army_list();
    const auto army = std::ranges::find(armies, request.pos(), &Army::pos);
    if (army == armies.end()) refuse(kSoldiersMissing);
    // A copy, because erasing the entry invalidates `army`, and the owner and soldiers are still
    // needed.
    const Army gone = *army;
    armies.erase(army);
    if (gone.owner_id() != self.id) {  // a hero of an ally
        if (const RealmPlayer* one = player(gone.owner_id()))
            one->announce(lord(self.id)->name() + "已让" + HeroConfig::find(gone.card_type())->name + "从" +
                          CityConfig::find(at.city_id())->name + "返回主城");
        // An ally's soldiers go to the ally's main town, not into the reserve of this town.
        return sendHome(gone.owner_id(), gone.cur_hp());
    }
    m_reserves[at.city_id()] += gone.cur_hp();
    self.hasResourcesChanged = true;
}

void Realm::setAutoFill(RealmPlayer& self, const msg::msgc11120& request, msg::msgs11120&) {
    Town& at = ownTown(self, request.city_id());
    at.set_auto_change_force(request.auto_());
    fill(at);
}

void Realm::fill(Town& at) {
    // When a fight ends, decide() sets the soldiers from the result calculated at its start.
    // Soldiers added in the meantime would be overwritten and lost.
    if (at.fighting_state() > 0) return;
    if (renewHeroes(*at.mutable_army_list())) m_newTowns.insert(at.city_id());
    if (!at.auto_change_force()) return;
    double& reserve = m_reserves[at.city_id()];
    for (Army& army : *at.mutable_army_list()) {
        const int soldiers = std::min(army.max_hp() - army.cur_hp(), static_cast<int>(reserve));
        // Heroes of allies get nothing from this reserve. If it runs short, those first in the
        // list are served first.
        if (soldiers <= 0 || army.owner_id() != at.owner_id()) continue;
        reserve -= soldiers;
        army.set_cur_hp(army.cur_hp() + soldiers);
        m_newTowns.insert(at.city_id());
    }
}

// ---------------------------------------------------------------- income

void Realm::tickIncome() {
    constexpr int64_t kEvery = 10;
    constexpr double kHour = 3600;
    // Pays for the time that has really passed, so a late tick loses nothing. After 12 seconds, a
    // building with 3600 food per hour yields 12, times the owner's yield.
    const int64_t time = now() - m_lastIncome;
    if (time < kEvery) return;
    m_lastIncome = now();
    for (auto& [id, reserve] : m_reserves) {
        Town& at = m_towns.at(id);
        // Requires that m_reserves has entries only for towns owned by players.
        RealmPlayer& owner = *player(at.owner_id());
        const double share = static_cast<double>(time) / kHour * owner.yield;
        for (const msg::msgbuilding& building : at.building_list()) {
            const auto row = MapBuildingConfig::of(static_cast<BuildType>(building.building_type()), building.level());
            if (!row) continue;
            owner.food += row->food * share;
            owner.copper += row->copper * share;
            reserve += row->soldiers * share;
        }
        fill(at);
    }
    for (auto& [id, one] : m_players) {
        // A player who enters late gets the boxes that are due by then all together, because
        // tickBoxes() counts from the start of the match.
        if (one.isHere) tickBoxes(one);
        one.hasResourcesChanged = true;
    }
}

void Realm::tickBoxes(RealmPlayer& self) const {
    const auto boxes = static_cast<size_t>(std::ranges::count_if(
        BattleBoxConfig::rows(), [this](const auto& row) { return m_startTime + row.seconds <= now(); }));
    // Stores the new number and compares it with the old one, so the push goes out only when it
    // has changed.
    if (std::exchange(self.boxesGot, boxes) == boxes) return;
    msg::msgs11125 push;
    push.set_city_id(lord(self.id)->main_city());
    push.set_box_num(static_cast<int>(self.boxesGot - self.boxesOpened));
    push.set_action_time(now());
    self.send(push);
}

ItemCounts Realm::takeBoxes(RealmPlayer& self) {
    ItemCounts all;
    // Boxes are opened in the order of the table rows. boxesOpened catches up with boxesGot, so a
    // second call without new boxes gives nothing.
    for (; self.boxesOpened < self.boxesGot; ++self.boxesOpened)
        addItems(all, poolOf(BattleBoxConfig::rows()[self.boxesOpened].drop_id));
    return all;
}

void Realm::openBoxes(RealmPlayer& self, const msg::msgc11126&, msg::msgs11126& reply) {
    if (self.boxesOpened == self.boxesGot) refuse(kNoBoxes);
    const ItemCounts all = takeBoxes(self);
    self.give(all);
    for (const auto& [id, count] : all) {
        reply.add_item_id_list(id);
        reply.add_item_num_list(static_cast<int>(count));
    }
}
