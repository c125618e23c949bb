#include "World/WorldMapManager.h"

#include "Player/GamePlayer.h"
#include "Scene.h"

void WorldMapManager::enter(bool) { switchScene("World.WorldScene"); }

void WorldMapManager::addMarchArmy(const MarchArmy& march) {
    m_marches.push_back(march);
    notifyObservers(&WorldMapObserver::onAddMarchArmy, march);
}

std::vector<MarchArmy> WorldMapManager::getEnemyMarchArmyToMyCity() const {
    const int64_t now = GamePlayer::instance().getServerTime();
    auto enemies = m_marches;
    std::erase_if(enemies, [now](const MarchArmy& march) { return !march.isEnemyToMyCity || march.endTime <= now; });
    return enemies;
}

const WorldCity* WorldMapManager::getCity(int cityId) const {
    const auto city = m_cities.find(cityId);
    return city == m_cities.end() ? nullptr : &city->second;
}
