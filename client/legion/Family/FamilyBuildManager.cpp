/*
 * Keeps the level and upkeep state of the legion's buildings and answers what they grant. A change
 * of legion resets them and requests the list; the reply updates them one by one, then tells
 * observers and the event dispatcher. Until that reply the buildings count as not built.
 */
#include "Family/FamilyBuildManager.h"

#include <algorithm>

#include "Family/FamilyTables.h"
#include "Net/Socket.h"
#include "Util/Number.h"
#include "proto/Group.pb.h"

void FamilyBuilding::updateInfo(const msg::msggroupbuild& info) {
    m_level = Number::toCount(info.level());
    m_isMaintained = info.state() == 1;
}

const LegionBuildingConfig* FamilyBuilding::getConfig() const { return LegionBuildingConfig::of(m_type, m_level); }

double FamilyBuilding::getPrerogativeValue(FamilyPrerogativeType type) const {
    const LegionBuildingConfig* row = getConfig();
    // Level 0 has to stop here: before updateInfo() has run, isNormal() is false too, and the loop
    // would take the low maintenance list.
    if (m_level == 0 || !row) return 0;
    double sum = 0;
    for (const auto& [granted, value] : isNormal() ? row->routine_prerogative : row->maintain_prerogative) {
        // Entries of the same type add up: 5 and 3 give 8.
        if (granted == static_cast<int>(type)) sum += value;
    }
    return sum;
}

FamilyBuildManager::FamilyBuildManager() {
    cleanAllBuilding();
    FamilyManager::instance().addObserver(*this);
    listenReply(&FamilyBuildManager::onGetFamilyBuildInfoReply);
}

void FamilyBuildManager::cleanAllBuilding() {
    std::ranges::transform(kFamilyBuildTypes, m_buildings.begin(),
                           [](FamilyBuildType type) { return FamilyBuilding(type); });
}

const FamilyBuilding& FamilyBuildManager::getBuildByType(FamilyBuildType type) const {
    // Relies on the types being numbered from 1 in the order of kFamilyBuildTypes. A type outside
    // that range makes at() throw.
    return m_buildings.at(static_cast<size_t>(type) - 1);
}

double FamilyBuildManager::getFamilyDonateAddition() const {
    return getPrerogativeValue(FamilyBuildType::kShangHui, FamilyPrerogativeType::kFamilyDonateAddition);
}

bool FamilyBuildManager::isInNormalState() const {
    return std::ranges::none_of(
        m_buildings, [](const FamilyBuilding& building) { return building.getLevel() > 0 && !building.isNormal(); });
}

void FamilyBuildManager::onGetFamilyBuildInfoRequest() { Socket::instance().send(msg::msgc12119()); }

void FamilyBuildManager::onGetFamilyInfoChange(bool hasFamily) {
    // Comes before the request, so the old legion's buildings grant nothing while the reply is
    // awaited.
    cleanAllBuilding();
    if (hasFamily) onGetFamilyBuildInfoRequest();
}

void FamilyBuildManager::onGetFamilyBuildInfoReply(const msg::msgs12119& reply) {
    for (const msg::msggroupbuild& info : reply.building_list()) {
        const auto building =
            std::ranges::find(m_buildings, static_cast<FamilyBuildType>(info.type()), &FamilyBuilding::getType);
        // Types that aren't in the array are skipped, and buildings the reply leaves out keep
        // their values.
        if (building != m_buildings.end()) building->updateInfo(info);
    }
    notifyObservers(&FamilyBuildObserver::onGetFamilyBuildInfo);
    EventDispatcher::instance().dispatcher(family_build_change);
}
