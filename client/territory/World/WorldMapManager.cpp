#include "World/WorldMapManager.h"

#include "PlanShop/PlanShopUtil.h"
#include "Player/GamePlayer.h"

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

int WorldMapManager::getValueByUsingJice(JiCeType plan) const {
    const PlanShopConfig* row = PlanShopConfig::find(static_cast<int>(plan));
    return row ? row->value : 0;
}
