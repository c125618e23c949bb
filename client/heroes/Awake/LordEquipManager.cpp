/*
 * Mirrors what the lord wears, by position. The overview replaces everything and notifies the
 * observers, while the two replies about changes overwrite a single entry. The queries search all
 * positions for the uid of an item.
 */
#include "Awake/LordEquipManager.h"

#include <algorithm>

#include "Net/Socket.h"
#include "Scene.h"
#include "proto/Fuwen.pb.h"

LordEquipManager::LordEquipManager() {
    listenReply(&LordEquipManager::onGetInforReply);
    listenReply(&LordEquipManager::onModifyLordEquipReply);
    listenReply(&LordEquipManager::onModifyInscriptionReply);
}

void LordEquipManager::onGetInforRequest() { Socket::instance().send(msg::msgc10459()); }

void LordEquipManager::onGetInforReply(const msg::msgs10459& reply) {
    m_hasInfor = true;
    // Positions that the overview doesn't mention are empty, so old entries must not survive.
    m_positions.clear();
    const auto& info = reply.msg_role_equip_info();
    for (const auto& worn : info.equip_list()) m_positions[worn.pos()].equip = worn.item_uid();
    for (const auto& set : info.alabaster_list()) {
        // Slots and uids come as two parallel lists. Stopping at the shorter one keeps the pairs
        // in range: 3 slots with 2 uids give 2 inscriptions.
        for (int i = 0; i < std::min(set.index_list_size(), set.item_uid_list_size()); ++i)
            m_positions[set.pos()].inscriptions[set.index_list(i)] = set.item_uid_list(i);
    }
    notifyObservers(&LordEquipObserver::onGetInfor);
}

// A position that hasn't been used before is created here, with no inscriptions.
void LordEquipManager::onModifyLordEquipReply(const msg::msgs10448& reply) {
    m_positions[reply.pos()].equip = reply.item_id();
}

void LordEquipManager::onModifyInscriptionReply(const msg::msgs10447& reply) {
    m_positions[reply.pos()].inscriptions[reply.index()] = reply.item_id();
}

// Expects the uid of a real item: 0 stands for no equipment and would match a position that has
// only inscriptions.
bool LordEquipManager::isWorn(int64_t uid) const {
    return std::ranges::any_of(m_positions, [uid](const auto& entry) { return entry.second.equip == uid; });
}

bool LordEquipManager::isInscriptionSet(int64_t uid) const {
    return std::ranges::any_of(m_positions, [uid](const auto& entry) {
        return std::ranges::any_of(entry.second.inscriptions, [uid](const auto& slot) { return slot.second == uid; });
    });
}
