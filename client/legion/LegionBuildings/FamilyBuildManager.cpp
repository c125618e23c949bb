/*
 * Holds the client's copy of the legion's buildings and works out their effects, costs and next
 * steps from the table row for their type and current level. Each building reply passes through
 * update(), which prices a change against the old values and then stores the new ones. Replies to
 * the player's own steps charge that price to the local funds through pay(), while the general
 * message 12119 requests the funds again. The request methods only send; levels and states change
 * when the reply arrives.
 */
#include "LegionBuildings/FamilyBuildManager.h"

#include <algorithm>

#include "Net/Socket.h"
#include "Util/Number.h"
#include "proto/Group.pb.h"

static constexpr int kLowMaintenance = 1;

// Compares the step with the stored level and state, so it must run before updateInfo(). With
// level 3 stored, a step to level 4 costs what the row of level 3 asks for an upgrade.
int FamilyBuilding::getPriceOf(const msg::msggroupbuild& step) const {
    if (Number::toCount(step.level()) > m_level) return getUpgradeCost().second;
    return isMaintaince() && step.state() != kLowMaintenance ? getMaintainceCost().second : 0;
}

void FamilyBuilding::updateInfo(const msg::msggroupbuild& info) {
    m_level = Number::toCount(info.level());
    // True means that the upkeep is unpaid: isMaintaince() follows this value and isNormal() is
    // its opposite.
    m_isMaintained = info.state() == kLowMaintenance;
    m_deductionTimes = Number::toCount(info.deduction_time());
}

// ---------------------------------------------------------------- values from the table

Found<LegionBuildingConfig> FamilyBuilding::getConfig() const { return LegionBuildingConfig::of(m_type, m_level); }

std::string FamilyBuilding::getName() const {
    const auto row = getConfig();
    return row ? row->name : "";
}

std::string FamilyBuilding::getDescription() const {
    const auto row = getConfig();
    return !row ? "" : isNormal() ? row->desp1 : row->desp2;
}

// An unbuilt building has no effect, even if the table has a row for level 0.
double FamilyBuilding::getPrerogativeValue(FamilyPrerogativeType type) const {
    const auto row = getConfig();
    return m_level == 0 || !row ? 0 : row->getPrerogative(type, isNormal());
}

// Counts from level 1 to the first level without a row, so the table's levels must have no gaps. A
// type without a row for level 1 gives 0.
int FamilyBuilding::getMaxLevel() const {
    int highest = 0;
    while (LegionBuildingConfig::of(m_type, highest + 1)) ++highest;
    return highest;
}

const FamilyPairs& FamilyBuilding::getConditions() const {
    static const FamilyPairs none;
    const auto row = getConfig();
    return !row ? none : m_level == 0 ? row->unlocking : row->upcondition;
}

std::pair<int, int> FamilyBuilding::getUpgradeCost() const {
    const auto row = getConfig();
    return row && !row->upcost.empty() ? row->upcost.front() : std::pair(0, 0);
}

std::pair<int, int> FamilyBuilding::getMaintainceCost() const {
    const auto row = getConfig();
    return row && !row->maintaincost.empty() ? row->maintaincost.front() : std::pair(0, 0);
}

// Widened before the multiplication, because the product may exceed an int: 50000 times 50000 is
// 2500000000, above the limit of 2147483647.
int64_t FamilyBuilding::getDeductionCost() const { return int64_t{m_deductionTimes} * getMaintainceCost().second; }

// ---------------------------------------------------------------- the next step

bool FamilyBuilding::isOpening() const {
    // An empty list of conditions counts as met.
    return std::ranges::all_of(getConditions(), [](const auto& condition) {
        return FamilyBuildManager::instance().getBuildingLevel(static_cast<FamilyBuildType>(condition.first)) >=
               condition.second;
    });
}

// Returns whether the legion can pay the costs. Legions have no items, so all costs must be funds.
static TerrAnswer canPay(const FamilyPairs& costs) {
    for (const auto& [item, count] : costs) {
        if (item != kFamilyFunds) return {TerrResponse::kFailByCost, "itemNotFound"};
        if (FamilyManager::instance().getMyFamilyFunds() < count) return {TerrResponse::kFailByCost, "fundsLack"};
    }
    return {};
}

// The cost is checked before the conditions, so that the answer can tell a locked building from
// one that is locked and also too expensive. In the second case the key still says which cost
// failed.
TerrAnswer FamilyBuilding::canUpgrade() const {
    const auto row = getConfig();
    if (!row || isMaxLevel()) return {TerrResponse::kFailByMaxLevel};
    const TerrAnswer cost = canPay(row->upcost);
    if (isOpening()) return cost;
    return {cost ? TerrResponse::kFailByLocked : TerrResponse::kFailByLockedAndCost, cost.key};
}

TerrAnswer FamilyBuilding::canChangeMaintaince() const {
    const auto row = getConfig();
    if (!row || !isMaintaince()) return {TerrResponse::kFailByStateErr};
    return canPay(row->maintaincost);
}

// Unpaid upkeep comes first, as in canTakeNextStep(), so that the right belongs to the step that
// is offered.
FamilyPower FamilyBuilding::getNeededPower() const {
    return isMaintaince() ? FamilyPower::kRelieve
           : m_level == 0 ? FamilyPower::kUnlockBuild
                          : FamilyPower::kUpgradeBuild;
}

bool checkFamilyBuilding(const FamilyBuilding& building) {
    return FamilyManager::instance().checkMySelfTitlePower(building.getNeededPower()) && building.canTakeNextStep();
}

// Unbuilt buildings don't count here; checkFamilyBuilding() alone can still be true for them.
bool checkAllFamilyBuilding() {
    return std::ranges::any_of(kFamilyBuildTypes, [](FamilyBuildType type) {
        const FamilyBuilding& building = FamilyBuildManager::instance().getBuildByType(type);
        return building.getLevel() > 0 && checkFamilyBuilding(building);
    });
}

// ---------------------------------------------------------------- all buildings

// Reads buildings from a message, either all four or those that have changed. Returns the price of the changes; 0 if
// the client already has them.
template <class Reply>
int FamilyBuildManager::update(const Reply& reply) {
    int price = 0;
    for (const msg::msggroupbuild& info : reply.building_list()) {
        const auto building =
            std::ranges::find(m_buildings, static_cast<FamilyBuildType>(info.type()), &FamilyBuilding::getType);
        if (building == m_buildings.end()) continue;
        // The price must be taken before updateInfo() overwrites the old values; afterwards it
        // would be 0 for each message.
        price += building->getPriceOf(info);
        building->updateInfo(info);
    }
    notifyObservers(&FamilyBuildObserver::onGetFamilyBuildInfo);
    EventDispatcher::instance().dispatcher(family_build_change);
    return price;
}

// Called when the player has taken a building's next step.
template <class Reply>
void FamilyBuildManager::pay(const Reply& reply) {
    // update() runs while the capture is built, so the buildings' observers are told before the
    // funds are charged. A change that the client already has costs 0 and isn't charged twice.
    FamilyManager::instance().changeFamily([price = update(reply)](FamilyModel& family) { family.costFunds(price); });
}

FamilyBuildManager::FamilyBuildManager() {
    // Gives each entry its own type, by which update() finds it; default entries all have type 0.
    cleanAllBuilding();
    FamilyManager::instance().addObserver(*this);
    listenReply<msg::msgs12119>([this](const auto& reply) {
        // If the message reports a change that the legion has paid for, the legion's funds are requested again. The
        // first message reports no changes.
        const bool isNews = getBuildingLevel(FamilyBuildType::kYiShiTing) > 0;
        // update() stands first so that it runs in any case. isNews is read earlier, because the
        // first message itself raises the level from 0.
        if (update(reply) > 0 && isNews) FamilyManager::instance().onGetMyFamilyInfoRequest();
    });
    // Serves both raising (12120) and building (12121). Observers hear of the upgrade after pay(),
    // so they can read the new level.
    const auto onUpgrade = [this](const auto& reply) {
        pay(reply);
        notifyObservers(&FamilyBuildObserver::onUpgradeFamilyBuild);
    };
    listenReply<msg::msgs12120>(onUpgrade);
    listenReply<msg::msgs12121>(onUpgrade);
    listenReply<msg::msgs12131>([this](const auto& reply) { pay(reply); });
}

void FamilyBuildManager::cleanAllBuilding() {
    std::ranges::transform(kFamilyBuildTypes, m_buildings.begin(),
                           [](FamilyBuildType type) { return FamilyBuilding(type); });
}

// Type 1 is at index 0, so kFamilyBuildTypes must list the types in the order of their values,
// starting with 1. A type outside the array makes at() throw.
const FamilyBuilding& FamilyBuildManager::getBuildByType(FamilyBuildType type) const {
    return m_buildings.at(static_cast<size_t>(type) - 1);
}

double FamilyBuildManager::getFamilyDonateAddition() const {
    return getPrerogativeValue(FamilyBuildType::kShangHui, FamilyPrerogativeType::kFamilyDonateAddition);
}

bool FamilyBuildManager::isInNormalState() const {
    return std::ranges::none_of(
        m_buildings, [](const FamilyBuilding& building) { return building.getLevel() > 0 && !building.isNormal(); });
}

int64_t FamilyBuildManager::getDeductionSum() const {
    int64_t sum = 0;
    for (const FamilyBuilding& building : m_buildings) {
        if (building.getLevel() > 0 && !building.isNormal()) sum += building.getDeductionCost();
    }
    return sum;
}

// The reset comes first, so that nothing of a former legion remains and the next message counts as
// the first one.
void FamilyBuildManager::onGetFamilyInfoChange(bool hasFamily) {
    cleanAllBuilding();
    if (hasFamily) onGetFamilyBuildInfoRequest();
}

void FamilyBuildManager::onGetFamilyBuildInfoRequest() { Socket::instance().send(msg::msgc12119()); }

void FamilyBuildManager::onUpgradeFamilyBuildRequest(FamilyBuildType type) {
    const auto setType = [type](auto& request) { request.set_type(static_cast<int>(type)); };
    if (getBuildingLevel(type) > 0)
        Socket::instance().sendAndLock<msg::msgc12120>(setType);
    else
        Socket::instance().sendAndLock<msg::msgc12121>(setType);
}

void FamilyBuildManager::onChangeStateRequest(FamilyBuildType type) {
    Socket::instance().sendAndLock<msg::msgc12131>([type](auto& request) { request.set_type(static_cast<int>(type)); });
}
