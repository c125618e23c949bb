#include "RescueWar/RescuCity.h"

#include <algorithm>

#include "Metadatas/ArgConfig.h"
#include "proto/legiontype.pb.h"

namespace {

// True if a legion begins the war with this city as its main city.
bool isMainCity(int id) {
    const auto row = ArgConfig::find("rescue_emperor_city_distribution");
    return row &&
           std::ranges::any_of(row->arg, [id](const auto& cities) { return std::ranges::count(cities, id) > 0; });
}

}  // namespace

std::string RescuCity::getImage() const {
    return getBuildType() == LegionBuildType::kMainCity ? "GameScene/city1.png" : "GameScene/town1.png";
}
std::string RescuCity::getBuildName() const { return "ID:" + std::to_string(getId()); }

void RescuCity::reset() {
    LegionCity::reset();
    m_buildType = isMainCity(getId()) ? LegionBuildType::kMainCity : LegionBuildType::kNone;
    m_state = LegionCityState::kNormal;
    m_investigation = {};
}

void RescuCity::updateInfo(const msg::legioncity& info) {
    const LegionBuildType building = m_buildType;
    LegionCity::updateInfo(info);
    // If a message doesn't contain the building, the city keeps it.
    if (info.build_type() <= 0) m_buildType = building;
    m_state = static_cast<LegionCityState>(info.state());
    m_investigation = {};
}
