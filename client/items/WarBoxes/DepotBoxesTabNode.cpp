/*
 * Shows four slots for war boxes, with details and one action button for the chosen slot. Tapping
 * a slot stores its number in `m_chosen` and redraws the page; refresh() and open() then both work
 * on that number. Boxes, player level and membership come from three managers, and their
 * notifications lead back to refresh(). lockOf() alone decides whether a slot is open, and both
 * the look and the text of a slot follow from its answer.
 */
#include <algorithm>
#include <array>

#include "Elements/Marks.h"
#include "Match/MatchManager.h"
#include "NodeUI.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Registry.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/TimeText.h"
#include "Vip/VipManager.h"
#include "platform/Label.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/account/VipConfig.h"
#include "shared/items/ItemTables.h"

// One of the bag's slots for war boxes. The last slot is only open to players with a membership.
class DepotBoxView : public NodeView {
public:
    DepotBoxView(int slot, std::function<void(int)> choose) : m_slot(slot), m_choose(std::move(choose)) {
        fileName = "MenuScene/NodeUI/DepotPropBoxItem";
    }
    void refresh(bool isChosen);
    void refreshCard();  // shows the remaining time of the newest membership card, if only members can use the slot

protected:
    void initNode() override;

private:
    const int m_slot;
    std::function<void(int)> m_choose;
};

// The bag's page of war boxes (宝箱). The bag has no tab for it, and no other screen opens it at present.
class DepotBoxesTabNode : public NodeUI, public MatchObserver, public PlayerObserver, public VipObserver {
public:
    DepotBoxesTabNode() { fileName = "MenuScene/NodeUI/DepotPropBox"; }
    void onEnter() override;

    void getBoxInfo() override { refresh(); }
    void onOpenBox(const MatchBox&) override { refresh(); }
    void onUnlockBox(const MatchBox&) override { refresh(); }
    void onFinishBoxCD(const MatchBox&) override { refresh(); }
    void updateTime() override { refresh(); }
    void onPlayerLevelChanged(int) override { refresh(); }
    void onGetVipInfo() override { refresh(); }
    void updateVipTime(int64_t) override {
        // Only the card's remaining time changes here, so the slots update that label without
        // redrawing the page.
        for (DepotBoxView* slot : m_slots) slot->refreshCard();
    }

protected:
    void initNode() override;

private:
    void refresh();
    void open();

    // Null until initNode() has created the views. refresh() uses them unchecked, so it mustn't
    // run earlier.
    std::array<DepotBoxView*, 4> m_slots{};
    // Slot numbers start at 1, while `m_slots` starts at 0: slot 1 is m_slots[0].
    int m_chosen = 1;
};
REGISTER_VIEW(DepotBoxesTabNode, "Depot.DepotBoxesTabNode");

namespace {

constexpr int kPlayerLev = 1, kVipLevel = 6;  // values of BoxSlotConfig::condition

bool isForMembers(int slot) {
    const auto row = BoxSlotConfig::find(slot);
    return row && row->condition == kVipLevel;
}

// Returns why a slot is locked, or an empty text if it is open.
std::string lockOf(int slot) {
    const auto row = BoxSlotConfig::find(slot);
    // A slot without a row or without values counts as open. This also guards num[0] and the
    // minimum below, which need at least one value.
    if (!row || row->num.empty()) return "";
    // With a required level of 10, a player of level 9 gets the text and one of level 10 doesn't.
    if (row->condition == kPlayerLev && GamePlayer::instance().getLevel() < row->num[0])
        return Serialize::format("depot_boxLevel", row->num[0]);
    const auto runs = [](int level) { return VipManager::instance().getCard(level) != nullptr; };
    // One running card from the list is enough: with levels 2 and 3 listed, a player who has only
    // card 3 may use the slot.
    if (row->condition != kVipLevel || std::ranges::any_of(row->num, runs)) return "";
    // The text names the lowest card that would open the slot, so for levels 2 and 3 it is card 2.
    const auto card = VipConfig::find(std::ranges::min(row->num));
    return Serialize::format("depot_boxMember", card ? card->name : "");
}

}  // namespace

// ---------------------------------------------------------------- a slot

void DepotBoxView::initNode() {
    need("bg").onTap([this] { m_choose(m_slot); });
    need("quxiao").onTap([] { g_scene->openDialog("Vip.VipPanel"); });
}

void DepotBoxView::refreshCard() {
    // Null for slots that don't need a membership, which hides the label there.
    const VipCard* card = isForMembers(m_slot) ? VipManager::instance().getNewestModel() : nullptr;
    need("daojishi").setVisible(card);
    if (card)
        need<Label>("daojishi").setString(Serialize::format("depot_boxCard", getFormatDtimeStr(card->getLeftTime())));
}

void DepotBoxView::refresh(bool isChosen) {
    const std::string lock = lockOf(m_slot);
    const MatchBox* box = MatchManager::instance().getBox(m_slot);
    // A running countdown continues after the membership has ended.
    const bool isShown = box && (lock.empty() || box->isOpening());
    need<ThemeBox>("bg").setLook(isChosen ? Look::ListRowSelected : Look::ListRow);
    // While a countdown is shown in a locked slot, the box takes the place of the lock and of the
    // membership button.
    need("lock").setVisible(!lock.empty() && !isShown);
    need("quxiao").setVisible(!lock.empty() && !isShown && isForMembers(m_slot));
    need("baoxiang").setVisible(isShown);
    refreshCard();
    auto& state = need<Label>("state");
    // A first value for slots that show no box: free, or the reason for the lock. If a box is
    // shown, the end of this method replaces it with the box's state or time left.
    state.setString(lock.empty() ? Serialize::text("in_free") : lock);
    if (!isShown) return;
    const BoxState now = box->getState();
    need<Chest>("baoxiang")
        .show(box->getConfig().quality, now == BoxState::kReceive ? Chest::State::Ready : Chest::State::Closed);
    state.setString(now == BoxState::kOpening
                        ? formatTime("H:M:S", box->getLeftTime())
                        : Serialize::text(now == BoxState::kLock ? "depot_BoxView_1" : "depot_BoxView_3"));
}

// ---------------------------------------------------------------- the page

void DepotBoxesTabNode::initNode() {
    for (size_t i = 0; i < m_slots.size(); ++i) {
        const auto choose = [this](int slot) {
            m_chosen = slot;
            // Redraws every slot, so that the one chosen before loses its highlight.
            refresh();
        };
        m_slots[i] = &need("slots").add(create<DepotBoxView>(static_cast<int>(i) + 1, choose));
    }
    need("open").onTap([this] { open(); });
    HelpTips::explainOnTap(need("help"), Serialize::text("depot_box_help"));
}

void DepotBoxesTabNode::onEnter() {
    NodeUI::onEnter();
    observe(MatchManager::instance());
    observe(GamePlayer::instance());
    observe(VipManager::instance());
    const auto& boxes = MatchManager::instance().getAllBox();
    const auto counting = std::ranges::find_if(boxes, &MatchBox::isOpening);
    // The page opens on the box that is counting down. A box with an index above 4 has no view
    // here and is passed over; the earlier choice then remains.
    if (counting != boxes.end() && counting->index <= static_cast<int>(m_slots.size())) m_chosen = counting->index;
    refresh();
}

void DepotBoxesTabNode::refresh() {
    for (size_t i = 0; i < m_slots.size(); ++i) m_slots[i]->refresh(static_cast<int>(i) + 1 == m_chosen);
    const MatchBox* box = MatchManager::instance().getBox(m_chosen);
    need("info").setVisible(box);
    need("open").setVisible(box);
    // An empty slot can be chosen too. The details and the button are hidden by now, and there is
    // no box to read.
    if (!box) return;
    const WarBoxConfig& row = box->getConfig();
    const BoxState state = box->getState();
    need<Chest>("info.icon").show(row.quality, Chest::State::Closed);
    need<Label>("info.name").setString(row.name);
    need<Label>("info.des").setRichText(row.desc);
    need("info.timer").setVisible(state == BoxState::kOpening);
    need<ProgressBar>("info.timer.time").setPercent(100 * box->getProgress());
    need<Label>("info.timer.timeDesc").setString(formatTime("H:M:S", box->getLeftTime()));
    // The three captions follow the state: locked, counting down or ready. open() decides again at
    // the tap, because the state can have changed.
    need<Button>("open").setString(Serialize::text(state == BoxState::kLock      ? "depot_BoxesTab_3"
                                                   : state == BoxState::kOpening ? "depot_BoxesTab_4"
                                                                                 : "depot_BoxesTab_5"));
}

void DepotBoxesTabNode::open() {
    MatchManager& match = MatchManager::instance();
    const MatchBox* box = match.getBox(m_chosen);
    if (!box) return;
    // The order matters: a ready box is opened without payment, then a locked one starts its
    // countdown if MatchManager allows it. What remains is opening at once for diamonds, either
    // during the countdown or when a countdown can't be started.
    if (box->getState() == BoxState::kReceive) return match.onOpenBoxRequest(m_chosen);
    if (box->isLocked && match.getIfCanOpen()) return match.onUnlockBoxRequest(m_chosen);
    const int cost = box->getConfig().cost;
    // Without a positive price there is nothing to confirm, so the tap has no effect.
    if (cost <= 0) return;
    // The handlers copy the slot and don't capture the page, so the question still concerns the
    // same slot if another is chosen or the page closes meanwhile.
    g_scene->openDialog<CostConfirmPanel>(
        {.cost = cost,
         .desc = Serialize::text(box->isLocked ? "depot_BoxesTab_2" : "depot_BoxesTab_1"),
         .okHandler = [slot = m_chosen] { MatchManager::instance().onOpenBoxAtOnceRequest(slot); },
         .check =
             [slot = m_chosen, id = box->id] {
                 const MatchBox* now = MatchManager::instance().getBox(slot);
                 // The slot alone isn't enough: the box can be gone, or another can lie in its
                 // place. Comparing the id keeps the player from paying for a different box than
                 // the one he was asked about.
                 return now && now->id == id;
             }});
}
