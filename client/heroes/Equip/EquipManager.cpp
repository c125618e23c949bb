#include "Equip/EquipManager.h"

#include "Depot/ItemModel.h"
#include "Equip/EquipTables.h"
#include "Hero/Hero.h"
#include "Net/Socket.h"
#include "Scene.h"
#include "proto/Bag.pb.h"
#include "proto/Wash.pb.h"

EquipManager::EquipManager() {
    listen(&EquipManager::onGetEquipNotify);
    listen(&EquipManager::onEquipChangedNotify);
    listenReply(&EquipManager::onSeeEquipClearDataReply);
}

Equip* EquipManager::getEquip(int64_t uid) const {
    const auto found = m_equips.find(uid);
    return found == m_equips.end() ? nullptr : found->second.get();
}

int EquipManager::getStrengthLvOf(const Hero& hero) const {
    int sum = 0;
    for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
        if (const Equip* equip = getEquip(hero.getEquipUid(pos))) sum += equip->getStrengthLv();
    }
    return sum;
}

std::vector<std::shared_ptr<EquipItemModel>> EquipManager::getEquipItemList() const {
    std::vector<std::shared_ptr<EquipItemModel>> list;
    for (const auto& [uid, equip] : m_equips) {
        if (equip->getHeroUid() <= 0) list.push_back(equip->getItem());
    }
    return list;
}

void EquipManager::onReqSeeEquipClearData(int64_t uid) {
    const Equip* equip = getEquip(uid);
    if (!equip) return;
    msg::msgc12800 request;
    request.set_item_uid(uid);
    request.set_item_id(equip->getEquipId());
    request.set_type_id(1);
    Socket::instance().send(request);
}

void EquipManager::onSeeEquipClearDataReply(const msg::msgs12800& reply) {
    int experience = reply.washmaster().exp();
    for (const AffinationMasterConfig& row : AffinationMasterConfig::rows()) {
        if (row.level >= reply.washmaster().level()) break;
        experience += row.exp;
    }
    notifyObservers(&EquipObserver::updateEquipClearMaster, reply.item_uid(), experience);
}

void EquipManager::take(const msg::msgbagitem& record) {
    const bool isOther = ItemUtil::getType(static_cast<int>(record.type_id())) != ItemCommonType::kEquip;
    if (isOther && !record.has_type_id()) return;
    if (isOther || record.num() <= 0) {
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
