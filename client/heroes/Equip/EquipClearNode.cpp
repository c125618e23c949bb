/*
 * Lets the player wash one slot of a piece at a time: choose a slot, pay, then keep or reject the
 * offered attribute. When another piece is chosen, show requests its data, and the replies arrive
 * in the update methods, which ignore other pieces. They maintain m_washed (the current
 * attributes), m_candidate (the open offer) and m_state (which buttons are visible). The methods
 * wash and answer change none of these; they only send requests, and the tab changes when the
 * replies come.
 */
#include "Equip/EquipClearNode.h"

#include "Bag/DepotManager.h"
#include "Equip/EquipClearMasterInfoPanel.h"
#include "Equip/EquipClearStonePanel.h"
#include "Equip/EquipDisplay.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNodes.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/items/ItemIds.h"

namespace {
// Slots count from 1, in the layout as well as in the list of washed attributes.
std::string nameOf(int slot) { return "slot" + std::to_string(slot); }
}  // namespace

void EquipClearNode::initNode() {
    for (int slot = 1; slot <= AffinationFactorConfig::kSlots; ++slot)
        need(nameOf(slot)).onTap([this, slot] { select(slot); });
    need("cancel").onTap([this] { answer(false); });
    need("keep").onTap([this] { answer(true); });
    need("costs.buy").onTap([] { g_scene->openDialog<EquipClearStonePanel>(); });
    // Reads m_masterLevel at the moment of the tap, so the dialog marks the level from the latest
    // reply.
    need("master.info").onTap([this] { g_scene->openDialog<EquipClearMasterInfoPanel>({.level = m_masterLevel}); });
    need("dashi").onTap([this] { openMaster(EquipMasterType::kClear, "equip_master_unwornClear"); });
}

void EquipClearNode::show(const Equip& equip) {
    showCell("EquipItem", equip);
    const auto row = EquipmentQualityConfig::find(equip.getQuality());
    need("costs").setVisible(row != nullptr);
    if (row) showCosts(need("costs"), rewardsOf(row->cost));
    // Requests the data about washing when another piece is chosen.
    if (equip.getUid() != m_uid) {
        m_uid = equip.getUid();
        m_selected = 1;
        // The offer belongs to the previous piece. It has to go before showState, which would
        // otherwise compare it with attributes in m_washed. The state kUnknown then hides all
        // buttons for washing and answering until a reply tells which of them apply.
        m_candidate.reset();
        showState(State::kUnknown);
        EquipManager::instance().onReqSeeEquipClearData(m_uid, EquipManager::Look::kWashTab);
    }
    // Also runs when the same piece is shown again; the selected slot and an open offer survive
    // that. The copy has to precede showSlots, which reads m_washed and not the list of the piece.
    m_washed = equip.getClearList();
    showSlots(equip);
}

void EquipClearNode::select(int slot) {
    const Equip* equip = getEquip();
    // Slots open with the strengthening level, and a tap on a slot that is still closed changes
    // nothing.
    if (!equip || slot > AffinationFactorConfig::getOpenSlots(equip->getStrengthLv())) return;
    m_selected = slot;
    showSlots(*equip);
}

void EquipClearNode::showSlots(const Equip& equip) {
    const int open = AffinationFactorConfig::getOpenSlots(equip.getStrengthLv());
    // A piece that can't be washed still shows its slots if it already has washed attributes.
    const bool hasSlots = equip.isWashable() || !m_washed.empty();
    need("never").setVisible(!hasSlots);
    const char* invitation = equip.isWashable() ? "equip_wash_open" : "equip_wash_never";
    for (int slot = 1; slot <= AffinationFactorConfig::kSlots; ++slot) {
        Node& node = need(nameOf(slot));
        node.setVisible(hasSlots);
        const bool isOpen = slot <= open, isSelected = isOpen && slot == m_selected;
        // False only for the slot with the open offer. With an offer for slot 2, that row shows
        // the current attribute, the arrow and the new one, while the other rows show the current
        // attribute and the best possible value.
        const bool isAnswered = !m_candidate || m_candidate->slot != slot;
        node.need<ThemeBox>("row").setLook(isSelected ? Look::ListRowSelected : Look::ListRow);
        node.need("off").setVisible(isOpen && !isSelected);
        node.need("on").setVisible(isSelected);
        const auto row = FoundationAttributeConfig::find(valueIn(m_washed, slot));
        auto& best = node.need<Label>("best");
        best.setVisible(isAnswered);
        node.need("now.star").setVisible(row != nullptr);
        node.need("now.light").setVisible(row != nullptr);
        if (row) {
            EquipWash::showAttribute(node.need("now"), row->id);
            const FoundationAttributeConfig& top = row->getBest();
            // Compares addresses, not values: getBest returns a reference to the row itself if the
            // attribute can't get any better.
            best.setString(Serialize::format(&top == row ? "equip_wash_isBest" : "equip_wash_best",
                                             getAttrStr(top.attribute_type, top.attribute_value, true).value));
            best.setColorId("Q" + std::to_string(StarColorConfig::getColor(top.star_level)));
        } else {
            auto& text = node.need<Label>("now.text");
            text.setString(Serialize::text("equip_wash_random"));
            text.setColorId("New8");
            best.setString(isOpen
                               ? Serialize::text(invitation)
                               : Serialize::format("equip_wash_locked", AffinationFactorConfig::getStrengthFor(slot)));
            best.setColorId(isOpen && equip.isWashable() ? "G2" : "New8");
        }
        node.need("arrow").setVisible(!isAnswered);
        node.need("new").setVisible(!isAnswered);
        if (!isAnswered) EquipWash::showAttribute(node.need("new"), m_candidate->washId);
    }
    // Looks the piece up anew at each call instead of capturing the reference `equip`, which is
    // only good for the duration of this method.
    const auto getRefusal = [this] { return getEquip() ? EquipWash::getRefusal(*getEquip()) : std::string(); };
    onTapIf(need<Button>("clearbutton"), getRefusal, [this] { wash(); });
}

// Switches between washing and answering. The wash button and the pair "keep" and "cancel" are
// never visible together, and in kUnknown neither is.
void EquipClearNode::showState(State state) {
    constexpr float kUpper = 308, kLower = 372;
    const Equip* equip = getEquip();
    m_state = state;
    // The node `master` is hidden while the washing level of the chosen piece is unknown.
    need("master").setVisible(state != State::kUnknown && equip && equip->isWashable());
    // The costs move to the place of the button "wash", because the buttons "keep" and "cancel" appear where the costs
    // were. So a double tap on "wash" can't keep or reject the result.
    need("costs").setPlacement({.left = 16, .right = 16, .top = state == State::kAnswer ? kLower : kUpper});
    need("clearbutton").setVisible(state == State::kWash);
    // An empty slot counts as 0 stars, so an offer for it is never rated as worse.
    const auto starsOf = [](int washId) {
        const auto row = FoundationAttributeConfig::find(washId);
        return row ? row->star_level : 0;
    };
    const bool isWorse = m_candidate && starsOf(m_candidate->washId) < starsOf(valueIn(m_washed, m_candidate->slot));
    for (const char* answer : {"cancel", "keep"}) {
        auto& button = need<Button>(answer);
        button.setVisible(state == State::kAnswer);
        // Emphasizes the answer that preserves more stars. An offer of 3 stars against the present
        // 5 makes "cancel" primary; 5 against 5 isn't worse, so "keep" is primary.
        button.setKind((button.getName() == "cancel") == isWorse ? Button::Kind::Primary : Button::Kind::Secondary);
    }
}

// ---------------------------------------------------------------- replies

void EquipClearNode::updateEquipClearMaster(int64_t uid, int level, int exp) {
    const auto row = AffinationMasterConfig::findLevel(level);
    if (uid != m_uid || !row) return;
    m_masterLevel = level;
    // With 150 of 200 the label reads "150/200" and the bar stands at 75 percent. A row that
    // requires 0 counts as reached for any exp from 0 up, which also keeps the division below from
    // having a zero divisor.
    const bool isTop = exp >= row->exp;
    Node& master = need("master");
    master.need<Label>("level").setString(std::to_string(level));
    master.need<Label>("exp").setString(isTop ? Serialize::text("equip_wash_top")
                                              : std::to_string(exp) + "/" + std::to_string(row->exp));
    master.need<ProgressBar>("expbar").setPercent(isTop ? 100 : 100.f * float(exp) / float(row->exp));
    EquipWash::showStar(master, row->minStar, "min", "minStar");
    EquipWash::showStar(master, row->maxStar, "max", "maxStar");
}

// Takes over the complete list and ends the offer. The buttons stay as they are until
// updateCostState sets the state.
void EquipClearNode::updateEquipClearAttribute(int64_t uid, const WashList& washed) {
    const Equip* equip = EquipManager::instance().getEquip(uid);
    if (uid != m_uid || !equip) return;
    m_washed = washed;
    m_candidate.reset();
    showSlots(*equip);
}

// Stores the offer and moves the selection to its slot. This affects only the rows; the buttons
// follow with updateCostState, whose choice of the primary button reads m_candidate, so the offer
// has to be there first.
void EquipClearNode::updateReplaceAttribute(int64_t uid, int slot, int washId) {
    const Equip* equip = EquipManager::instance().getEquip(uid);
    if (uid != m_uid || !equip) return;
    m_candidate = {slot, washId};
    m_selected = slot;
    showSlots(*equip);
}

void EquipClearNode::updateCostState(int64_t uid, bool canWash) {
    if (uid != m_uid) return;
    // Being able to wash means that no offer is open. It is cleared before showState and
    // showSlots, so that both draw without it.
    if (canWash) m_candidate.reset();
    showState(canWash ? State::kWash : State::kAnswer);
    if (const Equip* equip = EquipManager::instance().getEquip(uid)) showSlots(*equip);
}

void EquipClearNode::clearEffect(int64_t uid, int slot, bool isKept) {
    if (!isShownPiece(uid)) return;
    Audio::playEffect(isKept ? "KeepValue.mp3" : "Recruit_Change.mp3");
    Node& flash = need(nameOf(slot) + ".effect");
    flash.setPlacement(isKept ? Placement{.left = 130} : Placement{.right = 100});
    createAttrEffect(&flash, 1);
}

// ---------------------------------------------------------------- requests

void EquipClearNode::wash() {
    const Equip* equip = getEquip();
    const auto row = equip ? EquipmentQualityConfig::find(equip->getQuality()) : nullptr;
    if (!row) return;
    // Checks the whole price before anything is sent and stops at the first shortage. Gold has its
    // own check, and a lack of any other item leads to the dialog that sells stones.
    for (const auto& [id, count] : row->cost) {
        if (id == ItemId::kGold) {
            if (!GamePlayer::instance().checkGold({.cost = count})) return;
        } else if (DepotManager::instance().getItemOrResCount(id) < count) {
            tell(Serialize::text("equip_wash_lack"));
            g_scene->openDialog<EquipClearStonePanel>();
            return;
        }
    }
    // Copies the piece and the slot, because the confirmation may be given later: the request then
    // still concerns what the player was asked about, even if the selection has changed.
    const auto send = [uid = m_uid, slot = m_selected] { EquipManager::instance().onReqEquipClear(uid, slot); };
    const auto old = FoundationAttributeConfig::find(valueIn(m_washed, m_selected));
    // Only an attribute with at least ClearOpenTipsLevel stars needs a confirmation. An empty slot
    // or a weaker attribute is washed at once.
    if (!old || old->star_level < HeroUtil::ClearOpenTipsLevel) return send();
    g_scene->openDialog<CostConfirmPanel>({.simple = Serialize::format("equip_wash_ask", HeroUtil::ClearOpenTipsLevel),
                                           .notips = "Clear",
                                           .okHandler = send});
}

void EquipClearNode::answer(bool keeps) {
    // Uses the slot of the offer and not m_selected, because the player can select another slot
    // while the offer is open.
    if (m_candidate && m_state == State::kAnswer)
        EquipManager::instance().onReqClearReplace(m_uid, m_candidate->slot, m_candidate->washId, keeps);
}
