/*
 * Keeps the player's treasures by uid, as the server reports them. One push replaces the whole
 * collection, and another adds, updates or removes single treasures; both then tell the observers
 * what has changed. The request methods only send messages and leave the stored data alone, so a
 * new level or star appears when a later push brings it. The file also gives heroes the attributes
 * of what they wear and defines the sort orders for treasures and equipment.
 */
#include "Treasures/FabaoManager.h"

#include <tuple>

#include "Bag/ItemModel.h"
#include "Equip/EquipManager.h"
#include "Hero/Hero.h"
#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "platform/Log.h"
#include "proto/Bag.pb.h"
#include "proto/Fabao.pb.h"
#include "shared/heroes/FabaoUtil.h"

static const HeroSource wornSource({
    .give =
        [](const Hero& hero) {
            // A hero's record and the treasures are kept apart, so a hero may name a treasure that
            // isn't in the collection. It then adds no attributes, and a line goes to the log.
            const Fabao* fabao = FabaoManager::instance().getFabao(hero.getFabaoUid());
            if (!fabao && hero.isWearFabao()) logLine(hero.getName() + " wears a treasure that isn't there");
            return fabao ? fabao->getAllAdditionalAttributes() : AttributeMap();
        },
    .isPersonal = true,
});

Fabao::Fabao(const msg::msgbagitem& record) : m_uid(record.id()), m_item(std::make_shared<FabaoItemModel>(record)) {
    updateInfo(record);
}

void Fabao::updateInfo(const msg::msgbagitem& record) {
    const auto& info = record.msg_magic_weapon_info();
    m_itemId = static_cast<int>(record.type_id());
    m_heroUid = record.equip_card_id();
    m_level = Number::toCount(info.level());
    m_star = Number::toCount(info.star());
    m_refine = Number::toCount(info.refine_level());
    m_progress = Number::toCount(info.refine_progress());
    // The item model is updated in place and not replaced, so whoever shares the pointer from
    // asItem sees the new values.
    m_item->updateInfo(record);
}

FabaoManager::FabaoManager() {
    listen(&FabaoManager::onReceiveAllOwnedEquipableItem);
    listen(&FabaoManager::onReceiveChangedEquipableItems);
    listenReply(&FabaoManager::onReceiveFabaoRefineResultReply);
}

Fabao* FabaoManager::getFabao(int64_t uid) const { return findIn(m_fabaos, uid); }

std::vector<std::shared_ptr<FabaoItemModel>> FabaoManager::getAllUnequippedFabaoItemList() const {
    std::vector<std::shared_ptr<FabaoItemModel>> list;
    for (const auto& [uid, fabao] : m_fabaos) {
        if (fabao->getHeroUid() <= 0) list.push_back(fabao->asItem());
    }
    return list;
}

void FabaoManager::changeFabaoToEquipped(int64_t uid, int64_t heroUid) {
    Fabao* fabao = getFabao(uid);
    // Returning early when the wearer is the same spares the observers a needless refresh.
    if (!fabao || fabao->getHeroUid() == heroUid) return;
    fabao->setHeroUid(heroUid);
    notifyObservers(&FabaoObserver::onUnequippedFabaosChanged);
}

static int openLevel() { return static_cast<int>(ArgConfig::getNumber("fabao_open_level")); }

bool FabaoManager::isOpen() { return GamePlayer::instance().getLevel() >= openLevel(); }

bool FabaoManager::checkOpen() {
    if (!isOpen()) g_scene->showTips(Serialize::format("HeroGrow_treasureLock", openLevel()));
    return isOpen();
}

namespace {
bool isFabao(const msg::msgbagitem& record) {
    return ItemUtil::getType(static_cast<int>(record.type_id())) == ItemCommonType::kFaBao;
}
}  // namespace

void FabaoManager::onReceiveAllOwnedEquipableItem(const msg::msgs10600& push) {
    // This destroys every Fabao, so a pointer from getFabao must not be kept across a push. Keep
    // the uid and look it up again.
    m_fabaos.clear();
    for (const auto& record : push.bag_item_list()) {
        if (isFabao(record) && record.num() > 0) m_fabaos[record.id()] = std::make_unique<Fabao>(record);
    }
    notifyObservers(&FabaoObserver::onUnequippedFabaosChanged);
}

void FabaoManager::onReceiveChangedEquipableItems(const msg::msgs10601& push) {
    bool isListChanged = false;
    for (const auto& record : push.bag_item_list()) {
        const auto known = m_fabaos.find(record.id());
        // A treasure is gone when its count is zero or less, or when the record gives its id a
        // type that isn't a treasure.
        const bool isGone = record.num() <= 0 || (record.has_type_id() && !isFabao(record));
        // The push also carries other items. A record that isn't a treasure is let through only if
        // it removes one that is known by its id.
        if (!isFabao(record) && (!isGone || known == m_fabaos.end())) continue;
        // Must be worked out before the branches below, because erase and updateInfo change what
        // it compares. A new treasure, a removed one or another wearer changes the list; a mere
        // gain in level doesn't.
        isListChanged |= known == m_fabaos.end() || isGone || known->second->getHeroUid() != record.equip_card_id();
        if (isGone) {
            m_fabaos.erase(record.id());
        } else if (known == m_fabaos.end()) {
            m_fabaos[record.id()] = std::make_unique<Fabao>(record);
        } else {
            known->second->updateInfo(record);
            // Sent for each updated treasure within the loop, when later records aren't applied
            // yet. The notice about the list goes out once, after all of them.
            notifyObservers(&FabaoObserver::onFabaoDataChanged, record.id());
        }
    }
    if (isListChanged) notifyObservers(&FabaoObserver::onUnequippedFabaosChanged);
}

void FabaoManager::onUpgradeFabaoLevelRequest(int64_t uid, int levels) {
    msg::msgc10439 request;
    request.set_item_id(uid);
    request.set_up_levels(levels);
    Socket::instance().sendAndLock(request);
}

void FabaoManager::onRefineFabaoRequest(int64_t uid, int times) {
    msg::msgc10440 request;
    request.set_item_id(uid);
    request.set_cost_count(times);
    Socket::instance().sendAndLock(request);
}
void FabaoManager::onReceiveFabaoRefineResultReply(const msg::msgs10440& reply) {
    // Passes on only the progress gained. The treasure's own degree and progress are set by
    // updateInfo.
    notifyObservers(&FabaoObserver::onFabaoRefineSuccessful, reply.item_id(), Number::toCount(reply.add()));
}

void FabaoManager::onUpgradeFabaoStarRequest(int64_t uid, const std::vector<int64_t>& eaten) {
    msg::msgc10441 request;
    request.set_item_id(uid);
    for (const int64_t one : eaten) request.add_cost_item_list(one);
    Socket::instance().sendAndLock(request);
}

bool FabaoUtil::fabaoSortFunc(const BaseItemModel& a, const BaseItemModel& b) {
    const auto key = [](const BaseItemModel& item) {
        const Fabao* fabao = FabaoManager::instance().getFabao(item.getUid());
        // Negated values put high quality and many stars first: quality 5 with 1 star stands
        // before quality 4 with 5 stars. Equal keys are possible, so a caller that wants a steady
        // order needs a stable sort.
        return std::tuple(-item.getQuality(), fabao ? -fabao->getStarLevel() : 0, item.getId());
    };
    return key(a) < key(b);
}

bool FabaoUtil::equipmentAndFabaoSortFunc(const BaseItemModel& a, const BaseItemModel& b) {
    const auto key = [](const BaseItemModel& item) {
        const Fabao* fabao = FabaoManager::instance().getFabao(item.getUid());
        const Equip* equip = EquipManager::instance().getEquip(item.getUid());
        // Growth means stars for a treasure and strengthening for equipment. The type stands
        // before it in the key, so the two scales aren't weighed against each other. The uid at
        // the end settles ties.
        const int grown = fabao ? fabao->getStarLevel() : equip ? equip->getStrengthLv() : 0;
        return std::tuple(-item.getQuality(), -static_cast<int>(item.getType()), -grown, item.getId(), item.getUid());
    };
    return key(a) < key(b);
}
