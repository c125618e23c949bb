#include "WarMap/GameMapManager.h"

#include <algorithm>

#include "Home/MenuScene.h"
#include "LegionWar/LegionMapManager.h"
#include "Player/GamePlayer.h"
#include "RescueWar/RescueMapManager.h"
#include "Util/FindIn.h"
#include "World/WorldMapManager.h"

GameMapManager::GameMapManager()
    : m_maps{{GameMapType::kLegionMap, &LegionMapManager::instance()},
             {GameMapType::kEmperorMap, &WorldMapManager::instance()},
             {GameMapType::kRescueMap, &RescueMapManager::instance()}} {}

GameMap* GameMapManager::getMap(GameMapType type) const { return findIn(m_maps, type); }

GameMapType GameMapManager::getMapType() const {
    if (GamePlayer::instance().isInKingMap()) return GameMapType::kEmperorMap;
    const auto map = std::ranges::find_if(m_maps, [](const auto& entry) { return entry.second->isInit(); });
    return map == m_maps.end() ? GameMapType::kNone : map->first;
}

void GameMapManager::enter(GameMapType type) const {
    if (GameMap* map = getMap(type)) map->enter();
}

void GameMapManager::enterMap(int64_t mapId) const {
    const auto map = std::ranges::find_if(
        m_maps, [mapId](const auto& entry) { return mapId > 0 && entry.second->getId() == mapId; });
    if (map == m_maps.end()) return switchScene<MenuScene>();
    map->second->enter(true);
}

WarMap& warMap(GameMapType type) {
    WarMap* map = dynamic_cast<WarMap*>(GameMapManager::instance().getMap(type));
    return map ? *map : LegionMapManager::instance();
}
