/*
 * Finds a war map by its type and opens it, with the current connection or a local simulation, or
 * opens the cell editor for it.
 */
#include "Tools/GameMapUtil.h"

#include "Net/Socket.h"
#include "Tools/LegionEditScene.h"
#include "Tools/LegionTestManager.h"
#include "WarMap/GameMapManager.h"
#include "platform/Log.h"

void GameMapUtil::getTestor(GameMapType type, bool forceEnter) {
    // There is no simulation of the emperor war, so the legion war is used.
    GameMap* map = GameMapManager::instance().getMap(type == GameMapType::kEmperorMap ? GameMapType::kLegionMap : type);
    if (!map) return logLine("没找到地图");
    auto server = std::make_unique<LegionTestManager>(type);
    // The socket takes the ownership, so this reference is needed to reach the simulation
    // afterwards.
    LegionTestManager& war = *server;
    Socket::instance().setLink(std::move(server));
    if (!forceEnter) return;
    // The simulation answers map requests from the data that createMap() fills, so this comes
    // before entering.
    war.createMap();
    map->enter();
}

void GameMapUtil::enterMap(GameMapType type) {
    GameMap* map = GameMapManager::instance().getMap(type);
    if (!map) return logLine("没找到地图");
    map->enter();
}

void GameMapUtil::getEditor(GameMapType type) {
    if (GameMapManager::instance().getMap(type)) switchScene<LegionEditScene>({type});
}
