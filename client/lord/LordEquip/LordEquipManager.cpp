#include "LordEquip/LordEquipManager.h"

#include <algorithm>
#include <tuple>

#include "Bag/DepotManager.h"
#include "Bag/ItemModel.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroSource.h"
#include "Hero/PowerGain.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "RedDot/RedDotManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "proto/Bag.pb.h"
#include "proto/Fuwen.pb.h"
#include "shared/lord/LordEquipWorth.h"
#include "shared/lord/PlayerAttr.h"

static const HeroSource inscriptionsSource({.give = [](const Hero&) {
    return LordEquipManager::instance().getInscriptionAttr();
}});

// ---------------------------------------------------------------- red dots

namespace {

template <class Test>
bool isAnyPos(Test test) {
    return LordEquipManager::isOpen() &&
           std::ranges::any_of(LordEquipManager::instance().getPositions(),
                               [test](const auto& entry) { return !entry.second.isLock() && test(entry.second); });
}
bool canWear() { return LordEquipManager::isOpen() && !LordEquipManager::instance().getBetterEquips().empty(); }
bool canStrengthen() {
    return isAnyPos([](const GameLordEquipPos& pos) { return pos.isCanUp() || pos.isCanBreak(); });
}
bool canAdvance() { return LordEquipManager::isOpen() && !LordEquipManager::instance().getAdvances().empty(); }

const std::vector<EventKey> kChanges{lord_quip_change, bag_changed, player_attr_changed};
bool canDoAnything() { return canWear() || canStrengthen() || canAdvance(); }
const RedDot doorDot({.node = "sceneUI.panel_btns.lordequip", .events = kChanges, .check = canDoAnything});
const FeatureUpgrade equipStep(FunctionOpenId::kLordEquip, canDoAnything);
const RedDot overviewTabDot({.node = "LordEquipPanel.tep1", .events = kChanges, .check = canWear});
const RedDot strengthenTabDot({.node = "LordEquipPanel.tep2", .events = kChanges, .check = canStrengthen});
const RedDot upTabDot({.node = "LordEquipPanel.tep4", .events = kChanges, .check = canAdvance});

}  // namespace

// ---------------------------------------------------------------- requests

LordEquipManager::LordEquipManager() {
    for (const auto& row : LordEquipSlotUnlockConfig::rows()) m_positions.emplace(row.id, row);
    listen(init_data_finish, [this] {
        if (isOpen()) onGetInforRequest();
    });
    listen(player_attr_changed, [this](const PlayerAttrChange& change) {
        if (change.attrId == PlayerAttr::level && !m_hasInfor && isOpen()) onGetInforRequest();
    });
    listen(bag_changed, &LordEquipManager::followBag);
    listenReply(&LordEquipManager::onGetInforReply);
    listenReply<msg::msgs10450>([this](const auto& reply) {
        if (auto* pos = findIn(m_positions, reply.pos())) pos->setLv(reply.strength_level());
        notifyChange(&LordEquipObserver::onUpPosLv);
    });
    listenReply<msg::msgs10451>([this](const auto& reply) {
        if (auto* pos = findIn(m_positions, reply.pos())) pos->setBreakLv(reply.breakthrough_level());
        notifyChange(&LordEquipObserver::onUpPosBreak);
    });
    listenReply(&LordEquipManager::onOneKeyBreakReply);
    listenReply(&LordEquipManager::onModifyLordEquipReply);
    listenReply(&LordEquipManager::onModifyLordEquipInScriptionReply);
}

void LordEquipManager::onGetInforRequest() { Socket::instance().send(msg::msgc10459()); }

void LordEquipManager::onUpPosLvRequest(int pos) {
    Socket::instance().sendAndLock<msg::msgc10450>([pos](auto& request) { request.set_pos(pos); });
}

void LordEquipManager::onUpPosBreakRequest(int pos) {
    Socket::instance().sendAndLock<msg::msgc10451>([pos](auto& request) { request.set_pos(pos); });
}

void LordEquipManager::onOneKeyBreakRequest() { Socket::instance().sendAndLock(msg::msgc10458()); }

void LordEquipManager::onModifyLordEquipRequest(int pos, int64_t uid) {
    Socket::instance().sendAndLock<msg::msgc10448>([=](auto& request) {
        request.set_pos(pos);
        request.set_item_id(uid);
    });
}

void LordEquipManager::onModifyLordEquipInScriptionRequest(int64_t uid, int pos, int slot) {
    Socket::instance().sendAndLock<msg::msgc10447>([=](auto& request) {
        request.set_item_id(uid);
        request.set_pos(pos);
        request.set_index(slot);
    });
}

void LordEquipManager::onEquipUpRequest(int64_t uid) {
    Socket::instance().sendAndLock<msg::msgc10460>([uid](auto& request) { request.set_equip_uid(uid); });
}

void LordEquipManager::onMwenLockRequest(int64_t uid) {
    constexpr int kInscription = 7;
    const auto item = DepotManager::instance().getItemByUid(uid);
    if (!item) return;
    Socket::instance().sendAndLock<msg::msgc10610>([&](auto& request) {
        request.set_item_id(uid);
        request.set_type(kInscription);
        request.set_lock_type(!item->isLocked());
    });
}

// ---------------------------------------------------------------- replies of the server

void LordEquipManager::notifyHeroes(bool isGain) {
    m_wornIds = getWornIds();
    GamePlayer::updateMingWang(isGain);
    HeroManager::instance().update(inscriptionsSource, isGain);
}

template <class Method, class... Args>
void LordEquipManager::notifyChange(Method method, const Args&... args) {
    notifyHeroes();
    notifyObservers(method, args...);
    EventDispatcher::instance().dispatcher(lord_quip_change);
}

void LordEquipManager::onGetInforReply(const msg::msgs10459& reply) {
    const bool isFirst = !std::exchange(m_hasInfor, true);
    // Cleared, not replaced, because dialogs have references to the positions.
    for (auto& [number, pos] : m_positions) pos.clear();
    const auto& info = reply.msg_role_equip_info();
    for (const auto& grown : info.open_pos_list()) {
        GameLordEquipPos* pos = findIn(m_positions, grown.pos());
        if (!pos) continue;
        pos->setLv(grown.strength_level());
        pos->setBreakLv(grown.breakthrough_level());
    }
    for (const auto& worn : info.equip_list()) {
        if (auto* pos = findIn(m_positions, worn.pos())) pos->setEquipUid(worn.item_uid());
    }
    for (const auto& set : info.alabaster_list()) {
        GameLordEquipPos* pos = findIn(m_positions, set.pos());
        for (int i = 0; pos && i < std::min(set.index_list_size(), set.item_uid_list_size()); ++i)
            pos->setInscriptionKeyItem(set.index_list(i), set.item_uid_list(i));
    }
    notifyHeroes(!isFirst);
    notifyObservers(&LordEquipObserver::onGetInfor);
    EventDispatcher::instance().dispatcher(lord_quip_change);
}

void LordEquipManager::onOneKeyBreakReply(const msg::msgs10458& reply) {
    for (const auto& grown : reply.open_pos_list()) {
        if (auto* pos = findIn(m_positions, grown.pos())) pos->setLv(grown.strength_level());
    }
    notifyChange(&LordEquipObserver::onOneKeyBreak);
}

void LordEquipManager::onModifyLordEquipReply(const msg::msgs10448& reply) {
    if (auto* pos = findIn(m_positions, reply.pos())) pos->setEquipUid(reply.item_id());
    if (reply.item_id() != 0) g_scene->showTipByKey("Awake_LordEquipManager_1");
    notifyChange(&LordEquipObserver::onModifyLordEquip, reply.item_id());
}

void LordEquipManager::onModifyLordEquipInScriptionReply(const msg::msgs10447& reply) {
    if (auto* pos = findIn(m_positions, reply.pos())) pos->setInscriptionKeyItem(reply.index(), reply.item_id());
    notifyChange(&LordEquipObserver::onModifyLordEquipInScription, reply.item_id());
}

// Called after each change of the bag. Updates the heroes if a worn piece or an inscription has another item id than
// before, for example because the piece was advanced.
void LordEquipManager::followBag() {
    if (m_hasInfor && getWornIds() != m_wornIds) notifyChange(&LordEquipObserver::onEquipUp);
}

// ---------------------------------------------------------------- queries

bool LordEquipManager::isOpen() {
    constexpr int kLordEquip = 50;
    return !GamePlayer::instance().checkOpenlvLimit(kLordEquip);
}

const GameLordEquipPos* LordEquipManager::getPos(int pos) const { return findIn(m_positions, pos); }

bool LordEquipManager::isWorn(int64_t uid) const {
    return std::ranges::any_of(m_positions, [uid](const auto& entry) { return entry.second.getEquipUid() == uid; });
}

bool LordEquipManager::isInscriptionSet(int64_t uid) const {
    return std::ranges::any_of(m_positions, [uid](const auto& entry) {
        return std::ranges::any_of(entry.second.getInscriptionKeyList(),
                                   [uid](const auto& slot) { return slot.second == uid; });
    });
}

std::vector<int> LordEquipManager::getWornIds() const {
    std::vector<int> ids;
    for (const auto& [number, pos] : m_positions) {
        ids.push_back(pos.getEquipId());
        for (const auto& [slot, uid] : pos.getInscriptionKeyList()) {
            const auto stone = DepotManager::instance().getItemByUid(uid);
            ids.push_back(stone ? stone->getId() : 0);
        }
    }
    return ids;
}

std::vector<std::shared_ptr<BaseItemModel>> LordEquipManager::getAllEquipBagItem(int pos) const {
    auto items = DepotManager::instance().getItemListByType(ItemCommonType::kLordEquip);
    std::erase_if(items, [this, pos](const auto& item) {
        const auto piece = LordEquipConfig::find(item->getId());
        return !piece || (pos > 0 && piece->solt_id != pos) || isWorn(item->getUid());
    });
    std::ranges::stable_sort(items, std::greater(),
                             [](const auto& item) { return std::tuple(item->getQuality(), item->getId()); });
    return items;
}

using LordEquipWorth::Positions;

static Positions worthOf(const std::map<int, GameLordEquipPos>& positions) {
    Positions all;
    for (const auto& [number, pos] : positions) all[number] = {pos.getLv(), pos.getBreakLv(), pos.getEquipId()};
    return all;
}

// Returns a function that calculates how much fight power the strongest heroes gain if the lord wears another set of
// equipment.
static auto gainsOver(const Positions& worn) {
    return [now = LordEquipWorth::ofAll(worn),
            strongest = HeroManager::instance().getSaintInfo().getStrongestGroup()](const Positions& set) {
        const AttributeMap next = LordEquipWorth::ofAll(set);
        double gain = 0;
        for (const Hero* hero : strongest) gain += PowerGain::of(*hero, now, next);
        return gain;
    };
}

std::map<int, int64_t> LordEquipManager::getBetterEquips() const {
    std::map<const LordEquipConfig*, int64_t> pieces;  // pieces that the lord can wear, and their uids
    for (const auto& item : DepotManager::instance().getItemListByType(ItemCommonType::kLordEquip)) {
        const auto piece = LordEquipConfig::find(item->getId());
        const GameLordEquipPos* pos = piece ? getPos(piece->solt_id) : nullptr;
        if (pos && !pos->isLock() && piece->level <= GamePlayer::instance().getLevel()) pieces[piece] = item->getUid();
    }
    const Positions worn = worthOf(m_positions);
    const auto gainOf = gainsOver(worn);
    // A single new piece can break a suit, although a complete new suit would be better. So this compares two ways:
    // changing one piece at a time (`best`), and wearing the best piece everywhere (`all`).
    Positions best = worn, all = worn;
    double max = 0;
    for (bool gains = true; std::exchange(gains, false);) {
        for (const auto& [piece, uid] : pieces) {
            Positions next = best;
            next[piece->solt_id].equipId = piece->id;
            const double gain = gainOf(next);
            if (gain < max + PowerGain::kMin) continue;
            max = gain;
            best = std::move(next);
            gains = true;
        }
    }
    for (const auto& [piece, uid] : pieces) {
        int& held = all[piece->solt_id].equipId;
        if (isBetterPiece(*piece, LordEquipConfig::find(held))) held = piece->id;
    }
    if (gainOf(all) >= max + PowerGain::kMin) best = all;

    std::map<int, int64_t> better;
    for (const auto& [number, position] : best) {
        if (position.equipId != worn.at(number).equipId)
            better[number] = pieces.at(&*LordEquipConfig::find(position.equipId));
    }
    return better;
}

// An advanced piece belongs to another suit, whose bonus may need several pieces. So this tries to advance several
// pieces together, beginning with those of one suit.
std::set<int> LordEquipManager::getAdvances() const {
    const DepotManager& bag = DepotManager::instance();
    const Positions worn = worthOf(m_positions);
    std::vector<const LordEquipConfig*> pieces;
    std::set<int> suits, best;
    for (const auto& [number, position] : worn) {
        const auto piece = LordEquipConfig::find(position.equipId);
        if (!piece || piece->target_item == 0 || !bag.getItemOrResEnought(rewardsOf(piece->advanced_item))) continue;
        pieces.push_back(piece);
        suits.insert(piece->suit_id);
    }
    if (pieces.empty()) return best;
    const auto gainOf = gainsOver(worn);
    const auto isThere = [&bag](const auto& cost) { return bag.getItemOrResCount(cost.first) >= cost.second; };
    double max = 0;
    for (const int suit : suits) {
        std::ranges::stable_partition(pieces, [suit](const auto* piece) { return piece->suit_id == suit; });
        Positions next = worn;
        std::map<int, int64_t> costs;
        std::set<int> advanced;
        for (const LordEquipConfig* piece : pieces) {
            tableAdd(costs, piece->advanced_item);
            if (!std::ranges::all_of(costs, isThere)) break;
            next[piece->solt_id].equipId = piece->target_item;
            advanced.insert(piece->solt_id);
            const double gain = gainOf(next);
            if (gain < max + PowerGain::kMin) continue;
            max = gain;
            best = advanced;
        }
    }
    return best;
}

bool LordEquipManager::losesByAdvance(int pos) const {
    const auto piece = m_positions.at(pos).getEquipData();
    const auto next = piece ? LordEquipConfig::find(piece->target_item) : nullptr;
    return next && losesByWearing(*next);
}

bool LordEquipManager::losesByWearing(const LordEquipConfig& piece) const {
    const Positions worn = worthOf(m_positions);
    Positions next = worn;
    next[piece.solt_id].equipId = piece.id;
    return gainsOver(worn)(next) < 0;
}

int LordEquipManager::getStrengthenLv() const { return LordEquipWorth::resonanceOf(worthOf(m_positions)); }
AttributeMap LordEquipManager::getLordAttr() const { return LordEquipWorth::ofAll(worthOf(m_positions)); }

AttributeMap LordEquipManager::getInscriptionAttr() const {
    AttributeMap sum;
    for (const auto& [number, pos] : m_positions) {
        for (const auto& [slot, uid] : pos.getInscriptionKeyList()) {
            const auto stone =
                std::dynamic_pointer_cast<const InscriptionItemModel>(DepotManager::instance().getItemByUid(uid));
            if (!stone) continue;
            for (const auto& attribute : stone->getAttributes()) sum[attribute.id] += attribute.value;
        }
    }
    return sum;
}
