/*
 * Keeps the player's equipment in step with the server and carries the player's actions to it. A
 * request only sends a message and changes no piece. The map of pieces changes when a bag message
 * passes through take(), while the replies to actions leave it alone and tell the observers about
 * the result. Replies that can change a hero's strength also recalculate the fight power. The
 * results of washing are handed straight to the observers and aren't stored here.
 */
#include "Equip/EquipManager.h"

#include <algorithm>
#include <set>

#include "Bag/ItemModel.h"
#include "Hero/HeroManager.h"
#include "Net/Socket.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "proto/Bag.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Wash.pb.h"
#include "proto/hero2.pb.h"

// The parameter type of each handler selects its message, so a new handler needs a line here to be
// called.
EquipManager::EquipManager() {
    listen(&EquipManager::onGetEquipNotify);
    listen(&EquipManager::onEquipChangedNotify);
    listenReply(&EquipManager::onStrengthLevelReply);
    listenReply(&EquipManager::onEquipUpgradeQualityReply);
    listenReply(&EquipManager::onEquipUpLevelReply);
    listenReply(&EquipManager::onSeeEquipClearDataReply);
    listenReply(&EquipManager::onEquipClearReply);
    listenReply(&EquipManager::onClearReplaceReply);
    listen(&EquipManager::onStoneDataReply);
    listenReply(&EquipManager::onStoneBuyReply);
    listenReply(&EquipManager::onEquipMasterReply);
}

// ---------------------------------------------------------------- the pieces

Equip* EquipManager::getEquip(int64_t uid) const { return findIn(m_equips, uid); }

int EquipManager::getStrengthLvOf(const Hero& hero) const {
    int sum = 0;
    for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
        if (const Equip* equip = getEquip(hero.getEquipUid(pos))) sum += equip->getStrengthLv();
    }
    return sum;
}

std::vector<std::shared_ptr<EquipItemModel>> EquipManager::getEquipItemList() const {
    std::vector<std::shared_ptr<EquipItemModel>> list;
    // getEquip() can't return null here, because the uids come from m_equips itself. The order,
    // best first, is kept.
    for (const int64_t uid : getEquipUnWeared()) list.push_back(getEquip(uid)->getItem());
    return list;
}

std::vector<int64_t> EquipManager::getEquipUnWeared(int wearPos) const {
    std::vector<int64_t> list;
    for (const auto& [uid, equip] : m_equips) {
        if (equip->getHeroUid() <= 0 && (wearPos == 0 || equip->getWearPos() == wearPos)) list.push_back(uid);
    }
    // Compares the quality first and the strengthening level second, both descending: quality 4
    // with level 0 comes before quality 3 with level 9. Equal pieces keep the order of the map,
    // which is by ascending uid.
    std::ranges::stable_sort(list, std::greater(), [this](int64_t uid) {
        const Equip& equip = *getEquip(uid);
        return std::pair(equip.getQuality(), equip.getStrengthLv());
    });
    return list;
}

// Brings one record into m_equips. A positive number with the equipment type adds or updates the
// piece. A number of 0 or less, or another item type, removes it. The map is changed before the
// observers are called, so they already find the new state with getEquip().
void EquipManager::take(const msg::msgbagitem& record) {
    const bool isOther = ItemUtil::getType(static_cast<int>(record.type_id())) != ItemCommonType::kEquip;
    // A record without the item type is ignored, unless it removes the item.
    if (isOther && !record.has_type_id() && record.num() > 0) return;
    const int64_t uid = record.id();
    if (isOther || record.num() <= 0) {
        // erase() returns 0 for a uid that isn't in the map, so records of other bag items cause
        // no call.
        if (m_equips.erase(uid)) notifyObservers(&EquipObserver::onRemoveEquip, uid);
    } else if (auto& equip = m_equips[uid]) {
        // The object is updated in place, so pointers to the piece stay valid.
        equip->updateInfo(record);
        notifyObservers(&EquipObserver::onUpdateEquip, uid);
    } else {
        // The lookup above has already created an empty entry for this uid. It has to be filled
        // before the observers look the piece up.
        equip = std::make_unique<Equip>(record);
        notifyObservers(&EquipObserver::onAddEquip, uid);
    }
}

// Treats the message as the complete equipment. With pieces 1, 2 and 3 and a list of 2, 3 and 4,
// piece 1 is removed, 2 and 3 are updated and 4 is added.
void EquipManager::onGetEquipNotify(const msg::msgs10600& push) {
    std::set<int64_t> gone;
    for (const auto& [uid, equip] : m_equips) gone.insert(uid);
    for (const auto& record : push.bag_item_list()) gone.erase(record.id());
    // The uids were copied first, because erasing from m_equips in a loop over it would invalidate
    // the loop's iterator.
    for (const int64_t uid : gone) {
        m_equips.erase(uid);
        notifyObservers(&EquipObserver::onRemoveEquip, uid);
    }
    for (const auto& record : push.bag_item_list()) take(record);
    EventDispatcher::instance().dispatcher(equip_init, &push);
}

// Here the message holds only changes: pieces it doesn't mention stay.
void EquipManager::onEquipChangedNotify(const msg::msgs10601& push) {
    for (const auto& record : push.bag_item_list()) take(record);
    EventDispatcher::instance().dispatcher(equip_changed, &push);
}

// ---------------------------------------------------------------- growth

void EquipManager::onStrengthLevelRequest(int64_t uid, StrengthenType type) {
    msg::msgc10406 request;
    request.set_id(uid);
    request.set_strengthen_type(static_cast<int>(type));
    Socket::instance().sendAndLock(request);
}

void EquipManager::onStrengthLevelReply(const msg::msgs10406& reply) {
    if (reply.succ()) HeroManager::instance().calcSaintFightPower();
    g_scene->showTips(Serialize::text(reply.succ() ? "equip_EquipManager_1" : "equip_EquipManager_2"));
    notifyObservers(&EquipObserver::onStrengthLevel, reply.id(), reply.succ());
}

void EquipManager::onEquipUpgradeQualityRequest(int64_t uid, const std::vector<int64_t>& materials) {
    msg::msgc10415 request;
    request.set_source_item_id(uid);
    for (const int64_t material : materials) request.add_cailiao_item_id_list(material);
    Socket::instance().sendAndLock(request);
}

void EquipManager::onEquipUpgradeQualityReply(const msg::msgs10415& reply) {
    HeroManager::instance().calcSaintFightPower();
    notifyObservers(&EquipObserver::onEquipUpgradeQuality, reply.source_item_id());
}

void EquipManager::onEquipUpLevelRequest(int64_t uid, int levels) {
    msg::msgc10445 request;
    request.set_item_id(uid);
    request.set_up_level(levels);
    Socket::instance().sendAndLock(request);
}

void EquipManager::onEquipUpLevelReply(const msg::msgs10445& reply) {
    HeroManager::instance().calcSaintFightPower();
    notifyObservers(&EquipObserver::onEquipUpLevel, reply.item_id());
}

// ---------------------------------------------------------------- washing and bonuses

void EquipManager::onReqSeeEquipClearData(int64_t uid, Look look) {
    const Equip* equip = getEquip(uid);
    // The request also needs the item id, which only an owned piece can supply, so an unknown uid
    // sends nothing.
    if (!equip) return;
    msg::msgc12800 request;
    request.set_item_uid(uid);
    request.set_item_id(equip->getEquipId());
    request.set_type_id(static_cast<int>(look));
    Socket& socket = Socket::instance();
    look == Look::kMaterial ? socket.sendAndLock(request) : socket.send(request);
}

void EquipManager::notifyMaster(int64_t uid, const msg::msgwashmaster& master) {
    notifyObservers(&EquipObserver::updateEquipClearMaster, uid, master.level(), master.exp());
}

// The `look` of the request comes back as type_id. For a material, updateClearLevel() is the only
// call, so the observers' other washing methods don't receive the data of a piece that is about to
// be used up.
void EquipManager::onSeeEquipClearDataReply(const msg::msgs12800& reply) {
    const int64_t uid = reply.item_uid();
    const WashList washed = washListOf(reply.wash_attribute());
    if (reply.type_id() == static_cast<int>(Look::kMaterial))
        return notifyObservers(&EquipObserver::updateClearLevel, uid, washed);
    notifyMaster(uid, reply.washmaster());
    notifyObservers(&EquipObserver::updateEquipClearAttribute, uid, washed);
    // Index 0 means that no new attribute is waiting for a decision, so washing is possible. With
    // index 2, the attribute waiting for slot 2 is announced again and `canWash` is false.
    const auto& waiting = reply.current_wash_attribute();
    if (waiting.index() != 0)
        notifyObservers(&EquipObserver::updateReplaceAttribute, uid, static_cast<int>(waiting.index()),
                        static_cast<int>(waiting.wash_id()));
    notifyObservers(&EquipObserver::updateCostState, uid, waiting.index() == 0);
}

void EquipManager::onReqEquipClear(int64_t uid, int slot) {
    const Equip* equip = getEquip(uid);
    if (!equip) return;
    msg::msgc12801 request;
    request.set_item_uid(uid);
    request.set_index(slot);
    request.set_type(equip->getWearPos());
    Socket::instance().sendAndLock(request);
}

void EquipManager::onEquipClearReply(const msg::msgs12801& reply) {
    notifyMaster(reply.item_uid(), reply.washmaster());
    notifyObservers(&EquipObserver::updateReplaceAttribute, reply.item_uid(), reply.index(), reply.wash_id());
    // The new attribute now waits to be kept or rejected, so the observers are told that washing
    // has to pause.
    notifyObservers(&EquipObserver::updateCostState, reply.item_uid(), false);
    notifyObservers(&EquipObserver::clearEffect, reply.item_uid(), reply.index(), false);
}

void EquipManager::onReqClearReplace(int64_t uid, int slot, int washId, bool keeps) {
    msg::msgc12802 request;
    request.set_item_uid(uid);
    request.set_index(slot);
    request.set_wash_id(washId);
    request.set_type(keeps);
    Socket::instance().sendAndLock(request);
}

// Loads the washed attributes again, so the observers get the state after the decision from that
// second reply. A wash id of 0 counts as nothing kept: the effect, the hero's update and the
// recalculation are then skipped.
void EquipManager::onClearReplaceReply(const msg::msgs12802& reply) {
    onReqSeeEquipClearData(reply.item_uid());
    notifyObservers(&EquipObserver::updateCostState, reply.item_uid(), true);
    if (reply.wash_id() == 0) return;
    notifyObservers(&EquipObserver::clearEffect, reply.item_uid(), reply.index(), true);
    const Equip* equip = getEquip(reply.item_uid());
    if (const int heroId = equip ? equip->getHeroId() : 0) notifyObservers(&EquipObserver::onEquipChanged, heroId);
    HeroManager::instance().calcSaintFightPower();
}

void EquipManager::onReqStoneData() { Socket::instance().send(msg::msgc12803()); }

void EquipManager::onStoneDataReply(const msg::msgs12803& reply) {
    std::map<int, int> bought;
    for (const auto& entry : reply.buytimeinfolist()) bought[entry.buy_type()] = entry.buy_time();
    notifyObservers(&EquipObserver::updateBuyNumber, bought);
}

void EquipManager::onReqStoneBuy(int row) {
    msg::msgc12804 request;
    request.set_buy_type(row);
    Socket::instance().sendAndLock(request);
}

void EquipManager::onStoneBuyReply(const msg::msgs12804& reply) {
    // This map holds only the row just bought, unlike the one in onStoneDataReply(), so an
    // observer can't take a missing row for zero purchases.
    notifyObservers(&EquipObserver::updateBuyNumber, std::map<int, int>{{reply.buy_type(), reply.buy_time()}});
    if (const auto pack = AffinationStoreConfig::find(reply.buy_type())) g_scene->showReward(rewardsOf(pack->reward));
}

void EquipManager::onReqEquipMaster(int64_t heroUid, EquipMasterType type) {
    msg::msgc12805 request;
    request.set_card_id(heroUid);
    request.set_type(static_cast<int>(type));
    Socket::instance().send(request);
}

void EquipManager::onEquipMasterReply(const msg::msgs12805& reply) {
    notifyObservers(&EquipObserver::updateEquipMasterAttr, static_cast<EquipMasterType>(reply.type()),
                    reply.strength_id());
}
