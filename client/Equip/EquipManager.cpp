/*
 * Keeps the player's equipment by uid, fed by two server messages: one replaces the whole store,
 * the other changes single records. Both pass their records through take() and dispatch their
 * event only afterwards, so listeners see the finished state.
 */
#include "Equip/EquipManager.h"

#include "Depot/ItemModel.h"
#include "proto/Bag.pb.h"

EquipManager::EquipManager() {
    listen(&EquipManager::onGetEquipNotify);
    listen(&EquipManager::onEquipChangedNotify);
}

// The store owns the object: the pointer holds until the piece is removed or the next full list
// arrives.
Equip* EquipManager::getEquip(int64_t uid) const {
    const auto found = m_equips.find(uid);
    return found == m_equips.end() ? nullptr : found->second.get();
}

std::vector<std::shared_ptr<EquipItemModel>> EquipManager::getEquipItemList() const {
    std::vector<std::shared_ptr<EquipItemModel>> list;
    for (const auto& [uid, equip] : m_equips) {
        // Pieces that belong to a hero are left out.
        if (equip->getHeroUid() <= 0) list.push_back(equip->getItem());
    }
    return list;
}

void EquipManager::take(const msg::msgbagitem& record) {
    if (ItemUtil::getType(static_cast<int>(record.type_id())) != ItemCommonType::kEquip) return;
    // A count of 0 or less removes the piece. Otherwise a known piece is updated in place, which
    // keeps pointers to it valid, and a new uid gets an empty slot that is filled below.
    if (record.num() <= 0) {
        m_equips.erase(record.id());
    } else if (auto& equip = m_equips[record.id()]) {
        equip->updateInfo(record);
    } else {
        equip = std::make_unique<Equip>(record);
    }
}

void EquipManager::onGetEquipNotify(const msg::msgs10600& push) {
    m_equips.clear();
    for (const auto& record : push.bag_item_list()) take(record);
    EventDispatcher::instance().dispatcher(equip_init, &push);
}

void EquipManager::onEquipChangedNotify(const msg::msgs10601& push) {
    for (const auto& record : push.bag_item_list()) take(record);
    EventDispatcher::instance().dispatcher(equip_changed, &push);
}
