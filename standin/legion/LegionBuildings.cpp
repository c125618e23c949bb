/*
 * Runs the buildings of the legions: their hourly upkeep, the raising of their levels by players
 * or by officers of the computer, and the way out of low maintenance. Everything is paid from
 * legion.funds, and fundsOf() turns a cost list into one sum. A player's request is checked for
 * power, then for conditions, then for funds, before anything changes. World rules push their
 * changes to the members, while requests get theirs in the reply.
 */
#include <algorithm>
#include <optional>
#include <tuple>

#include "Commands.h"
#include "Legion/FamilyTables.h"
#include "Legion/FamilyTypes.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "legion/Legions.h"

namespace {

using namespace LegionError;
constexpr int kNormal = 0, kLow = 1;

const LegionBuildingConfig* rowOf(const msg::msggroupbuild& building, int level) {
    return LegionBuildingConfig::of(static_cast<FamilyBuildType>(building.type()), level);
}

// The counts are added up whatever item they name, so all of them are taken as funds.
int64_t fundsOf(const FamilyPairs& costs) {
    int64_t funds = 0;
    for (const auto& [item, count] : costs) funds += count;
    return funds;
}

// ---------------------------------------------------------------- upkeep

constexpr int64_t kHour = 3600;

// Each building pays by itself; what isn't paid is owed until somebody ends its low maintenance.
bool payUpkeep(LegionState& legion, msg::msggroupbuild& building) {
    const int64_t upkeep = fundsOf(rowOf(building, building.level())->maintaincost);
    const bool isPaid = building.state() == kNormal && legion.funds >= upkeep;
    if (isPaid)
        legion.funds -= upkeep;
    else
        building.set_deduction_time(building.deduction_time() + 1);
    const bool isNew = !isPaid && building.state() == kNormal;
    building.set_state(isPaid ? kNormal : kLow);
    return isNew;
}

const WorldRule upkeep([] {
    for (auto& [id, legion] : allLegions()) {
        msg::msgs12119 push;
        for (auto& [type, building] : legion.buildings) {
            // A building without a time starts its clock now and owes nothing for the past.
            if (building.last_deduction_time() == 0) building.set_last_deduction_time(now());
            bool isNewlyLow = false;
            while (building.last_deduction_time() + kHour <= now()) {
                // Going on by whole hours instead of jumping to now() keeps the begun hour. The
                // clock of a building at level 0 runs too, so it isn't charged later for the time
                // before it was built.
                building.set_last_deduction_time(building.last_deduction_time() + kHour);
                if (building.level() > 0) isNewlyLow |= payUpkeep(legion, building);
            }
            if (isNewlyLow) *push.add_building_list() = building;
        }
        if (push.building_list_size() > 0) tellMembers(legion, push);
    }
});

// ---------------------------------------------------------------- building and raising

// What its next level costs; nothing when the legion can't have it yet.
std::optional<int64_t> priceOf(const LegionState& legion, const msg::msggroupbuild& building) {
    // Level 0 needs a row as well, since it holds the price and the conditions of unlocking. The
    // highest level is the one without a next row.
    const LegionBuildingConfig& row = *rowOf(building, building.level());
    const auto isMet = [&](const auto& condition) {
        return legion.buildings.at(condition.first).level() >= condition.second;
    };
    const auto& conditions = building.level() == 0 ? row.unlocking : row.upcondition;
    if (!rowOf(building, building.level() + 1) || !std::ranges::all_of(conditions, isMet)) return std::nullopt;
    return fundsOf(row.upcost);
}

void raise(LegionState& legion, msg::msggroupbuild& building, int64_t price) {
    legion.funds -= price;
    building.set_level(building.level() + 1);
}

// Raising and unlocking differ only in the power they ask for; the level decides which conditions
// apply. An unknown type is refused like an unmet condition.
const msg::msggroupbuild& raise(Peer& peer, int type, int FamilyPowerConfig::*power) {
    refuseIf(lacksPower(peer, power));
    LegionState& legion = ownLegion(peer);
    msg::msggroupbuild* building = findIn(legion.buildings, type);
    const auto price = building ? priceOf(legion, *building) : std::nullopt;
    if (!price) refuse(kNotYet);
    if (legion.funds < *price) refuse(kNoFunds);
    raise(legion, *building, *price);
    return *building;
}

// Officers whom nobody plays raise a building a week, the cheapest, and keep as much for its upkeep.
const WorldRule growth(WorldRule::kWeek, [] {
    const auto mayRaise = [](int post) { return FamilyPowerConfig::find(post)->up_building > 0; };
    for (auto& [id, legion] : allLegions()) {
        msg::msggroupbuild* next = nullptr;
        // Starting at half of the funds rules out dearer buildings. With 1,000,000 and prices of
        // 300,000 and 450,000, the first is raised and 700,000 stay. Among equal prices the last
        // one wins.
        int64_t least = legion.funds / 2;
        for (auto& [type, building] : legion.buildings) {
            const auto price = priceOf(legion, building);
            if (price && *price <= least) std::tie(next, least) = std::pair(&building, *price);
        }
        // The legion waits for its player if he holds a post that may raise buildings.
        if (!next || !comradeMay(legion, mayRaise)) continue;
        raise(legion, *next, least);
        msg::msgs12119 push;
        *push.add_building_list() = *next;
        tellMembers(legion, push);
    }
});

const Rule raising([](Peer& peer, const msg::msgc12120& request, msg::msgs12120& reply) {
    *reply.add_building_list() = raise(peer, request.type(), &FamilyPowerConfig::up_building);
});
const Rule unlocking([](Peer& peer, const msg::msgc12121& request, msg::msgs12121& reply) {
    *reply.add_building_list() = raise(peer, request.type(), &FamilyPowerConfig::lock_building);
});

const Rule relieving([](Peer& peer, const msg::msgc12131& request, msg::msgs12131& reply) {
    refuseIf(lacksPower(peer, &FamilyPowerConfig::relieve));
    LegionState& legion = ownLegion(peer);
    const auto building = legion.buildings.find(request.type());
    if (building == legion.buildings.end() || building->second.state() != kLow) refuse(kNotYet);
    // This is one hour's upkeep at the present level, however many unpaid hours have been counted.
    const int64_t cost = fundsOf(rowOf(building->second, building->second.level())->maintaincost);
    if (legion.funds < cost) refuse(kNoFunds);
    legion.funds -= cost;
    building->second.set_state(kNormal);
    building->second.set_deduction_time(0);
    *reply.add_building_list() = building->second;
});

// So active have all members of the lord's legion been this week.
const Command vitality("vitality", [](Peer& peer, int amount) { ownLegion(peer).weekActivity = amount; });

// What the lord's legion owns from now on.
const Command funds("funds", [](Peer& peer, int64_t amount) {
    if (LegionState* legion = legionOf(peer)) legion->funds = amount;
});

}  // namespace
