/*
 * Takes the server's list of bandits and chiefs, keyed by place, and tells the observers.
 */
#include "Territory/TerritoryManager.h"

#include "proto/Building.pb.h"

TerritoryManager::TerritoryManager() { listen(&TerritoryManager::onGetRobbersReply); }

void TerritoryManager::onGetRobbersReply(const msg::msgs11515& reply) {
    // Each reply replaces both lists, and observers are told after both are filled.
    m_robbers.clear();
    m_bossRobbers.clear();
    for (const auto& robber : reply.zeikou()) m_robbers[robber.pos_id()] = {robber.pos_id(), robber.id(), false};
    for (const auto& boss : reply.boss_list()) m_bossRobbers[boss.pos_id()] = {boss.pos_id(), boss.id(), true};
    notifyObservers(&TerritoryObserver::onGetRobbersInfo);
}
