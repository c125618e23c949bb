/*
 * Holds what is known of the open world: marches, cities, lords and whether attacks are barred.
 * Setters change this state first and then notify observers, so these can read the new values at
 * once. The requests about ties between lords only send a message and leave the state here as it
 * is.
 */
#include "World/WorldMapManager.h"

#include "Net/Socket.h"
#include "PlanShop/PlanShopUtil.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "platform/Files.h"
#include "proto/Map.pb.h"

void WorldMapManager::enter(bool) { switchScene("World.WorldScene"); }

void WorldMapManager::addMarchArmy(const MarchArmy& march) {
    m_marches.push_back(march);
    notifyObservers(&WorldMapObserver::onAddMarchArmy, march);
}

std::vector<MarchArmy> WorldMapManager::getEnemyMarchArmyToMyCity() const {
    const int64_t now = GamePlayer::instance().getServerTime();
    // Works on a copy, so m_marches keeps its other entries.
    auto enemies = m_marches;
    std::erase_if(enemies, [now](const MarchArmy& march) { return !march.isEnemyToMyCity || march.endTime <= now; });
    return enemies;
}

const WorldCity* WorldMapManager::getCity(int cityId) const { return findIn(m_cities, cityId); }

// ---------------------------------------------------------------- lords

const WorldRole* WorldMapManager::getRole(int64_t playerId) const { return findIn(m_roles, playerId, &WorldRole::id); }
const WorldRole* WorldMapManager::getMainRole() const { return getRole(GamePlayer::instance().getPlayerID()); }

void WorldMapManager::setRoles(std::vector<WorldRole> roles) {
    // Replaces the whole list; pointers from getRole and getMainRole must not be kept across this
    // call.
    m_roles = std::move(roles);
    notifyObservers(&WorldMapObserver::onMapRoleChanged);
}

void WorldMapManager::setProtected(bool isProtected) {
    // Notifies only on the change from true to false. Setting false twice, or turning protection
    // on, stays silent.
    if (std::exchange(m_isProtected, isProtected) && !isProtected) notifyObservers(&WorldMapObserver::onFightTimeStart);
}

void WorldMapManager::onReleationApplyRequest(int64_t playerId, MatchRelationType relation) {
    Socket::instance().sendAndLock<msg::msgc11112>([&](auto& request) {
        request.set_target_id(playerId);
        request.set_relation_type(static_cast<int>(relation));
    });
}
void WorldMapManager::onRelationResponseRequest(int64_t playerId, bool isAccepted) {
    Socket::instance().sendAndLock<msg::msgc11113>([&](auto& request) {
        request.set_target_id(playerId);
        // The answer is 1 for yes and 2 for no.
        request.set_answer(isAccepted ? 1 : 2);
    });
}
void WorldMapManager::onSurrenderRequest() { Socket::instance().sendAndLock(msg::msgc11119()); }

void WorldMapManager::saveShowNextFightTimeTipRecord(bool shows) {
    Files::saveRecord("FightTimeTip", {{"show", shows}});
}

int WorldMapManager::getValueByUsingJice(JiCeType plan) const {
    const PlanShopConfig* row = PlanShopConfig::find(static_cast<int>(plan));
    // A plan without a row brings 0.
    return row ? row->value : 0;
}
