#include "Equip/EquipAscendNode.h"

#include <algorithm>

#include "Bag/ItemNode.h"
#include "Depot/DepotManager.h"
#include "Equip/EquipChoosePanel.h"
#include "Equip/EquipDisplay.h"
#include "Hero/HeroUtil.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/CostConfirmPanel.h"
#include "platform/Grounds.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

namespace {
constexpr size_t kSlots = 5;
std::string nameOf(size_t slot) { return "itemtipslist.slot" + std::to_string(slot + 1); }
}  // namespace

void EquipAscendNode::initNode() {
    for (size_t i = 0; i < kSlots; ++i) {
        need(nameOf(i) + ".add").onTap([this, i] { choose(i); });
        need(nameOf(i) + ".remove").onTap([this, i] {
            m_slots[i].uid = 0;
            showSlots();
        });
    }
    need("putin").onTap([this] { putInQuickly(); });
    need("ascendbotton").onTap([this] { ascend(); });
}

std::vector<EquipAscendNode::Slot> EquipAscendNode::slotsOf(const Equip& equip) {
    std::vector<Slot> slots;
    for (const RewardItem item : equip.getConfig().max_times)
        slots.push_back({item, ItemUtil::getType(item.id) == ItemCommonType::kEquip});
    std::ranges::stable_partition(slots, &Slot::isPiece);
    if (slots.size() > kSlots) slots.resize(kSlots);
    return slots;
}

void EquipAscendNode::show(const Equip& equip) {
    if (equip.getUid() != m_uid || equip.getEquipId() != m_equipId) {
        m_attempt = {};
        m_slots = slotsOf(equip);
        m_uid = equip.getUid();
        m_equipId = equip.getEquipId();
    }
    const Equip::Attributes next = equip.getAddAttr(EquipCalcMode::kAscend);
    const bool isTop = equip.getQuality() >= HeroUtil::kMaxQuality || m_slots.empty() || next.empty();
    const int level = equip.getConfig().player_level;
    const bool isOpen = GamePlayer::instance().getLevel() >= level;
    const int nextId = isTop ? equip.getEquipId() : equip.getEquipId() + 1;
    showAttributeLines(need("before"), equip.getAddAttr());
    showAttributeLines(need("after"), isTop ? Equip::Attributes() : next);
    showCell("before.EquipItem", equip);
    showCell("after.EquipItem", equip, nextId);
    need<Shine>("before.ground").setQuality(equip.getQuality());
    need<Shine>("after.ground").setQuality(ItemUtil::getQuality(nextId));
    for (const char* child : {"itemtipslist", "putin", "ascendbotton"}) need(child).setVisible(!isTop && isOpen);
    auto& note = need<Label>("tixing");
    note.setVisible(isTop || !isOpen);
    note.setString(isTop ? Serialize::text("equip_AscendNode_5") : Serialize::format("equip_AscendNode_1_c", level));
    showSlots();
}

void EquipAscendNode::showSlots() {
    const EquipManager& manager = EquipManager::instance();
    for (size_t i = 0; i < kSlots; ++i) {
        Node& node = need(nameOf(i));
        node.setVisible(i < m_slots.size());
        if (i >= m_slots.size()) continue;
        const Slot& slot = m_slots[i];
        const Equip* piece = manager.getEquip(slot.uid);
        const bool isFilled = piece || !slot.isPiece;
        node.need("add").setVisible(!isFilled);
        node.need("remove").setVisible(piece != nullptr);
        auto& cell = node.need<ItemNode>("item");
        cell.setVisible(isFilled);
        cell.initItem(slot.need.id, slot.isPiece ? std::nullopt : std::optional(slot.need.count));
        if (piece) cell.setToEquip(piece->getStrengthLv(), piece->getLevel());
        if (!slot.isPiece) cell.showNeedNum();
        auto& name = node.need<Label>("name");
        name.setString(ItemUtil::getName(slot.need.id));
        name.setColorId(isFilled ? "Q" + std::to_string(ItemUtil::getQuality(slot.need.id)) : "New8");
    }
    // The next step is the cinnabar one.
    need<Button>("putin").setKind(isFull() ? Button::Kind::Secondary : Button::Kind::Primary);
    need<Button>("ascendbotton").setKind(isFull() ? Button::Kind::Primary : Button::Kind::Secondary);
    need<Button>("ascendbotton").setEnabledLook(isFull());
}

std::set<int64_t> EquipAscendNode::getChosen() const {
    std::set<int64_t> uids{m_uid};
    for (const Slot& slot : m_slots) uids.insert(slot.uid);
    return uids;
}

bool EquipAscendNode::isFull() const {
    return std::ranges::all_of(m_slots, [](const Slot& slot) { return !slot.isPiece || slot.uid > 0; });
}

void EquipAscendNode::choose(size_t slot) {
    const auto uids = EquipManager::instance().getEquipUnWearedById(m_slots[slot].need.id, getChosen());
    if (uids.empty()) return tell(Serialize::text("equip_AscendNode_3_c"));
    g_scene->openDialog<EquipChoosePanel>({.uids = uids, .selectHandler = [this, slot, piece = m_uid](int64_t uid) {
                                               if (piece != m_uid || slot >= m_slots.size()) return;
                                               m_slots[slot].uid = uid;
                                               showSlots();
                                           }});
}

void EquipAscendNode::putInQuickly() {
    if (isFull()) return tell(Serialize::text("equip_AscendNode_4"));
    bool isAnyFound = false;
    for (Slot& slot : m_slots) {
        if (!slot.isPiece || slot.uid > 0) continue;
        const auto uids = EquipManager::instance().getEquipUnWearedById(slot.need.id, getChosen());
        if (uids.empty()) continue;
        slot.uid = uids.front();
        isAnyFound = true;
    }
    if (!isAnyFound) return tell(Serialize::text("equip_AscendNode_3_c"));
    showSlots();
}

void EquipAscendNode::ascend() {
    const Equip* equip = getEquip();
    if (!equip) return;
    const DepotManager& bag = DepotManager::instance();
    const bool isEnough = isFull() && std::ranges::all_of(m_slots, [&bag](const Slot& slot) {
                              return slot.isPiece || bag.getItemOrResCount(slot.need.id) >= slot.need.count;
                          });
    if (!isEnough) return tell(Serialize::text("activity_AssassinsPanel_1_c"));
    m_attempt = {.uid = equip->getUid()};
    for (const Slot& slot : m_slots) {
        const int64_t uid = slot.isPiece ? slot.uid : bag.getUidByItemId(slot.need.id);
        if (uid > 0) m_attempt.materials.push_back(uid);
        if (slot.isPiece) m_attempt.unseen.insert(slot.uid);
    }
    const std::set<int64_t> pieces = m_attempt.unseen;
    if (pieces.empty()) return goOn();
    for (const int64_t uid : pieces)
        EquipManager::instance().onReqSeeEquipClearData(uid, EquipManager::Look::kMaterial);
}

void EquipAscendNode::updateClearLevel(int64_t uid, const WashList& washed) {
    if (m_attempt.unseen.erase(uid) == 0) return;
    m_attempt.losesWashing |= !washed.empty();
    if (m_attempt.unseen.empty()) goOn();
}

void EquipAscendNode::goOn() {
    const Attempt attempt = std::exchange(m_attempt, {});
    if (attempt.uid != m_host.getEquipUid() || !isShown()) return;  // the player has gone on to something else
    const auto send = [attempt] {
        EquipManager::instance().onEquipUpgradeQualityRequest(attempt.uid, attempt.materials);
    };
    if (!attempt.losesWashing) return send();
    g_scene->openDialog<CostConfirmPanel>(
        {.simple = Serialize::text("equip_ascend_washed"), .notips = "Ascend", .okHandler = send});
}

void EquipAscendNode::onRemoveEquip(int64_t uid) {
    m_attempt = {};
    for (Slot& slot : m_slots) {
        if (slot.uid == uid) slot.uid = 0;
    }
    if (isShown()) showSlots();
}

void EquipAscendNode::onEquipUpgradeQuality(int64_t uid) {
    if (isShownPiece(uid)) celebrate("after.effect", getEquip()->getAddAttr().size(), 26);
}
