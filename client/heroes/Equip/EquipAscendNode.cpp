/*
 * Turns the chosen piece into the one with the next id, at the price of other pieces and items.
 * show() calls takeNeeds() when the piece or its id changes; this fills m_needs with the required
 * pieces first, so that slot i of m_slots belongs to m_needs[i]. ascend() collects the materials
 * in m_attempt and asks for the washing data of each piece. updateClearLevel() ticks off the
 * answers, and after the last one sendAttempt() sends the request, with a confirmation if washed
 * attributes would be lost.
 */
#include "Equip/EquipAscendNode.h"

#include <algorithm>
#include <tuple>

#include "Bag/DepotManager.h"
#include "Elements/Backgrounds.h"
#include "Equip/EquipChoosePanel.h"
#include "Item/ItemNode.h"
#include "Item/Owned.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroUtil.h"

static constexpr size_t kStones = 5;

void EquipAscendNode::initNode() {
    const auto isMaterial = [this](const BaseItemModel& item, size_t slot) {
        // m_needs and m_uid are read at the time of the call, so the test follows a change of
        // piece. The piece to be raised can't be its own material.
        return item.getId() == m_needs[slot].id && !item.isEquipped() && item.getUid() != m_uid;
    };
    // The pieces with the lowest level and strengthening come first.
    const auto order = [](const BaseItemModel& a, const BaseItemModel& b) {
        const auto growthOf = [](const BaseItemModel& item) {
            const auto& equip = static_cast<const EquipItemModel&>(item);
            // Tuples compare from left to right: level 0 with strengthening 9 comes before level 1
            // with strengthening 0. The uid settles ties.
            return std::tuple(equip.getLevel(), equip.getStrengthLv(), equip.getUid());
        };
        return growthOf(a) < growthOf(b);
    };
    m_slots.init(*this, kStones,
                 {.accepts = isMaterial,
                  .choose = [this](size_t slot) { choose(slot); },
                  .changed = [this] { showSlots(); },
                  .order = order,
                  .path = "itemtipslist.slot"});
    need("putin").onTap([this] { autoFill(); });
    need("ascendbotton").onTap([this] { ascend(); });
}

void EquipAscendNode::initListener() {
    listen(owned_changed, [this] {
        if (m_uid != 0) showSlots();
    });
}

void EquipAscendNode::takeNeeds(const Equip& equip) {
    const auto isPiece = [](const RewardItem& item) { return ItemUtil::getType(item.id) == ItemCommonType::kEquip; };
    // Answers that still arrive for the former attempt then find no uid to tick off.
    m_attempt = {};
    m_uid = equip.getUid();
    m_equipId = equip.getEquipId();
    // Equal pieces are not combined, because each one has a slot of its own.
    m_needs = rewardsOf(equip.getConfig().max_times);
    // With needs {stone, piece A, piece B}, the order becomes {A, B, stone} and there are two
    // slots. The list is cut before the count, so there are never more than kStones slots.
    std::ranges::stable_partition(m_needs, isPiece);
    if (m_needs.size() > kStones) m_needs.resize(kStones);
    m_slots.clear(static_cast<size_t>(std::ranges::count_if(m_needs, isPiece)));
}

void EquipAscendNode::show(const Equip& equip) {
    // The id is compared too, because the same piece has another id, and so other needs, after an
    // ascent.
    if (equip.getUid() != m_uid || equip.getEquipId() != m_equipId) takeNeeds(equip);
    const Equip::Attributes next = equip.getAddAttr(EquipCalcMode::kAscend);
    // kAscend gives no attributes for an unknown id, so a piece without a successor counts as the
    // top too.
    const bool isTop = equip.getQuality() >= HeroUtil::kMaxQuality || m_needs.empty() || next.empty();
    const int level = equip.getConfig().player_level;
    const bool isOpen = GamePlayer::instance().getLevel() >= level;
    const int nextId = isTop ? equip.getEquipId() : equip.getEquipId() + 1;
    showAttributeLines(need("before"), equip.getAddAttr());
    showAttributeLines(need("after"), isTop ? Equip::Attributes() : next);
    // If the piece can't ascend any more, only its current state is shown.
    for (const char* child : {"arrow", "after"}) need(child).setVisible(!isTop);
    need("before").setPlacement(isTop ? Placement{.top = 16} : Placement{.left = 16, .top = 16});
    showCell("before.EquipItem", equip);
    showCell("after.EquipItem", equip, nextId);
    need<Shine>("before.ground").setQuality(equip.getQuality());
    need<Shine>("after.ground").setQuality(ItemUtil::getQuality(nextId));
    for (const char* child : {"itemtipslist", "putin", "ascendbotton"}) need(child).setVisible(!isTop && isOpen);
    auto& note = need<Label>("tixing");
    note.setVisible(isTop || !isOpen);
    note.setString(isTop ? Serialize::text("equip_AscendNode_5") : Serialize::format("equip_AscendNode_1_c", level));
    m_slots.follow();  // removes materials that a hero wears by now
}

void EquipAscendNode::showSlots() {
    const size_t pieces = m_slots.size();
    for (size_t i = 0; i < kStones; ++i) {
        Node& node = need("itemtipslist.slot" + std::to_string(i + 1));
        node.setVisible(i < m_needs.size());
        if (i >= m_needs.size()) continue;
        const RewardItem& wanted = m_needs[i];
        if (i >= pieces) {
            for (const char* child : {"add", "remove"}) node.need(child).setVisible(false);
            auto& cell = node.need<ItemNode>("item");
            cell.setVisible(true);
            cell.initItem(wanted.id);
            cell.showNeedNum(wanted.count);
        }
        // Items after the slots count as filled whatever the bag holds, so only an empty slot
        // changes the colour of a name.
        const bool isFilled = i >= pieces || m_slots.get(i) != 0;
        auto& name = node.need<Label>("name");
        name.setString(ItemUtil::getName(wanted.id));
        name.setColorId(isFilled ? "Q" + std::to_string(ItemUtil::getQuality(wanted.id)) : "New8");
    }
    // The button for the next useful step is the primary one.
    const bool isFull = m_slots.isFull();
    // If the slots are full but another item is missing, neither button is primary: this one
    // depends on the slots only, the other on hasMaterials().
    need<Button>("putin").setKind(isFull ? Button::Kind::Secondary : Button::Kind::Primary);
    need<Button>("putin").setEnabledLook(isFull || m_slots.canAutoFill());
    need<Button>("ascendbotton").setKind(hasMaterials() ? Button::Kind::Primary : Button::Kind::Secondary);
    need<Button>("ascendbotton").setEnabledLook(hasMaterials());
}

// True if all slots are filled and the bag contains the other required items.
bool EquipAscendNode::hasMaterials() const {
    if (!m_slots.isFull()) return false;
    const RewardList items(m_needs.begin() + static_cast<ptrdiff_t>(m_slots.size()), m_needs.end());
    return DepotManager::instance().getItemOrResEnought(items);
}

void EquipAscendNode::choose(size_t slot) {
    const auto uids = m_slots.getFitting(slot);
    if (uids.empty()) return tell(Serialize::text("equip_AscendNode_3_c"));
    g_scene->openDialog<EquipChoosePanel>({
        .uids = uids,
        .selectHandler =
            [this, slot, piece = m_uid](int64_t uid) {
                // The piece can change while the dialog is open, so the choice is used only for
                // the same piece and an existing slot.
                if (piece == m_uid && slot < m_slots.size()) m_slots.put(slot, uid);
            },
    });
}

void EquipAscendNode::autoFill() {
    if (m_slots.isFull())
        tell(Serialize::text("equip_AscendNode_4"));
    else if (!m_slots.autoFill())
        tell(Serialize::text("equip_AscendNode_3_c"));
}

void EquipAscendNode::ascend() {
    const Equip* equip = getEquip();
    if (!equip) return;
    if (!hasMaterials()) return tell(Serialize::text("activity_AssassinsPanel_1_c"));
    m_attempt = {.uid = equip->getUid(), .materials = m_slots.getUids()};
    const std::set<int64_t> pieces(m_attempt.materials.begin(), m_attempt.materials.end());
    for (size_t i = m_slots.size(); i < m_needs.size(); ++i) {
        // These items have no slot, so their uids are looked up by id. One without a uid is left
        // out of the list; hasMaterials() has already tested its amount.
        const int64_t uid = DepotManager::instance().getUidByItemId(m_needs[i].id);
        if (uid > 0) m_attempt.materials.push_back(uid);
    }
    // This must be filled before the requests go out, because updateClearLevel() ignores uids that
    // aren't in it. The loop below uses the local set, which the answers don't change.
    m_attempt.unseen = pieces;
    if (pieces.empty()) return sendAttempt();
    for (const int64_t uid : pieces)
        EquipManager::instance().onReqSeeEquipClearData(uid, EquipManager::Look::kMaterial);
}

void EquipAscendNode::updateClearLevel(int64_t uid, const WashList& washed) {
    // An answer that isn't awaited is ignored. With 11 and 12 unseen, the answer for 11 leaves
    // {12}, and the one for 12 leads to sendAttempt().
    if (m_attempt.unseen.erase(uid) == 0) return;
    m_attempt.losesWashing |= !washed.empty();
    if (m_attempt.unseen.empty()) sendAttempt();
}

void EquipAscendNode::sendAttempt() {
    // Emptying m_attempt first prevents a late answer from sending it again.
    const Attempt attempt = std::exchange(m_attempt, {});
    if (attempt.uid != m_panel.getChosenUid() || !isShown()) return;  // the player has chosen another piece or tab
    // The attempt is copied, because the dialog can call this after sendAttempt() has returned.
    const auto send = [attempt] {
        EquipManager::instance().onEquipUpgradeQualityRequest(attempt.uid, attempt.materials);
    };
    if (!attempt.losesWashing) return send();
    g_scene->openDialog<CostConfirmPanel>(
        {.simple = Serialize::text("equip_ascend_washed"), .notips = "Ascend", .okHandler = send});
}

void EquipAscendNode::onRemoveEquip(int64_t uid) {
    // Any removed piece cancels a waiting attempt, whether it is one of the materials or not.
    m_attempt = {};
    m_slots.forget(uid);
}

void EquipAscendNode::onEquipUpgradeQuality(int64_t uid) {
    if (isShownPiece(uid)) celebrate("after.effect", getEquip()->getAddAttr().size(), 26);
}
