#include <algorithm>
#include <optional>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "legion/Legions.h"
#include "shared/legion/FamilyTables.h"
#include "shared/legion/FamilyTypes.h"

namespace {

using namespace LegionError;
constexpr int kNormal = 0, kLow = 1;

Found<LegionBuildingConfig> rowOf(const msg::msggroupbuild& building, int level) {
    return LegionBuildingConfig::of(static_cast<FamilyBuildType>(building.type()), level);
}

int64_t fundsOf(const FamilyPairs& costs) {
    int64_t funds = 0;
    for (const auto& [item, count] : costs) funds += count;
    return funds;
}

// Returns the funds that a building costs per hour, or 0 if the table has no such building.
int64_t upkeepOf(const msg::msggroupbuild& building) {
    const auto row = rowOf(building, building.level());
    return row ? fundsOf(row->maintaincost) : 0;
}

// ---------------------------------------------------------------- construction and levels

// Returns the funds for the building's next level. Returns nothing if there is no next level or its conditions aren't
// met.
std::optional<int64_t> priceOf(const LegionState& legion, const msg::msggroupbuild& building) {
    const auto row = rowOf(building, building.level());
    if (!row || !rowOf(building, building.level() + 1)) return std::nullopt;
    const auto isMet = [&](const auto& condition) {
        return legion.buildings.at(condition.first).level() >= condition.second;
    };
    if (!std::ranges::all_of(building.level() == 0 ? row->unlocking : row->upcondition, isMet)) return std::nullopt;
    return fundsOf(row->upcost);
}

const msg::msggroupbuild& raise(Peer& peer, int type, int FamilyPowerConfig::* power) {
    refuseIf(checkPower(peer, power));
    LegionState& legion = ownLegion(peer);
    msg::msggroupbuild* building = findIn(legion.buildings, type);
    const auto price = building ? priceOf(legion, *building) : std::nullopt;
    if (!price) refuse(kConditionNotMet);
    if (legion.funds < *price) refuse(kNoFunds);
    legion.funds -= *price;
    building->set_level(building->level() + 1);
    sendBuilding(legion, *building);
    return *building;
}

const Rule raising([](Peer& peer, const msg::msgc12120& request, msg::msgs12120& reply) {
    *reply.add_building_list() = raise(peer, request.type(), &FamilyPowerConfig::up_building);
});
// The level of the legion is the level of its hall.
const Rule growing([](Peer& peer, const msg::msgc12111&, msg::msgs12111&) {
    raise(peer, 1, &FamilyPowerConfig::level_up);
});
const Rule unlocking([](Peer& peer, const msg::msgc12121& request, msg::msgs12121& reply) {
    *reply.add_building_list() = raise(peer, request.type(), &FamilyPowerConfig::lock_building);
});

const Rule relieving([](Peer& peer, const msg::msgc12131& request, msg::msgs12131& reply) {
    refuseIf(checkPower(peer, &FamilyPowerConfig::relieve));
    LegionState& legion = ownLegion(peer);
    const auto building = legion.buildings.find(request.type());
    if (building == legion.buildings.end() || building->second.state() != kLow) refuse(kDoneByOther);
    const int64_t cost = upkeepOf(building->second);
    if (legion.funds < cost) refuse(kNoFunds);
    legion.funds -= cost;
    building->second.set_state(kNormal);
    building->second.set_deduction_time(0);
    sendBuilding(legion, building->second);
    *reply.add_building_list() = building->second;
});

// Sets this week's activity points of the lord's legion.
const Command vitality("vitality", [](Peer& peer, int amount) { ownLegion(peer).weekActivity = amount; });

// Sets the funds of the lord's legion.
const Command funds("funds", [](Peer& peer, int64_t amount) {
    if (LegionState* legion = legionOf(peer)) legion->funds = amount;
});

}  // namespace

// Takes the upkeep of an hour. If the legion can't pay for a building, the building may lose effects until an officer
// pays for it.
void payUpkeep(LegionState& legion) {
    for (auto& [type, building] : legion.buildings) {
        const int64_t upkeep = upkeepOf(building);
        if (building.state() == kNormal && legion.funds >= upkeep) {
            legion.funds -= upkeep;
            continue;
        }
        building.set_deduction_time(building.deduction_time() + 1);
        if (building.state() == kLow) continue;
        building.set_state(kLow);
        sendBuilding(legion, building);
    }
}

bool LegionState::canSpare(int64_t price, int days) const {
    constexpr int kHours = 24;
    int64_t upkeep = 0;
    for (const auto& [type, building] : buildings) upkeep += upkeepOf(building);
    return funds - price >= upkeep * kHours * days;
}
