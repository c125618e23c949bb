/*
 * Collects the registered war maps and finds one by type, by id or by being loaded. Registrations
 * must come before the manager is constructed, since it asks each finder for its map just once, at
 * that time.
 */
#include "WarMap/GameMapManager.h"

#include <algorithm>

#include "Home/MenuScene.h"
#include "Player/GamePlayer.h"
#include "Util/FindIn.h"
#include "WarMap/WarMap.h"

namespace {

// A static inside a function is created on first use, so static MapOfWar objects can register in
// whatever order their files are initialised.
std::map<GameMapType, MapOfWar::Find>& wars() {
    static std::map<GameMapType, MapOfWar::Find> all;
    return all;
}

}  // namespace

MapOfWar::MapOfWar(GameMapType type, Find find) { wars().emplace(type, std::move(find)); }

GameMapManager::GameMapManager() {
    for (const auto& [type, find] : wars()) m_maps.emplace(type, find());
}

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
    // Maps that aren't loaded can have the id 0, so 0 must not match.
    const auto map = std::ranges::find_if(
        m_maps, [mapId](const auto& entry) { return mapId > 0 && entry.second->getId() == mapId; });
    if (map == m_maps.end()) return switchScene<MenuScene>();
    map->second->enter(true);
}

WarMap& warMap(GameMapType type) {
    const GameMapManager& maps = GameMapManager::instance();
    WarMap* map = dynamic_cast<WarMap*>(maps.getMap(type));
    // This fallback needs a registered legion map that is a WarMap.
    return map ? *map : dynamic_cast<WarMap&>(*maps.getMap(GameMapType::kLegionMap));
}
