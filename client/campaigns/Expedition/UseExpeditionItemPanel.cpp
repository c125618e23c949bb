/*
 * Runs the use of one expedition item, from the choice of a target to the server's answer. A tap
 * on a card sets m_target, the button sends the request, and onUseExpItem() records the success
 * locally. Until onGetExpeditionInfo() brings the new state, m_used and m_struck correct the old
 * one held by ExpeditionManager. Each of these steps ends in refresh(), which redraws everything
 * from the manager, the depot and these corrections.
 */
#include <algorithm>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Expedition/ExpeditionHeroSlotView.h"
#include "Expedition/ExpeditionManager.h"
#include "Expedition/ExpeditionTips.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

// 使用道具: uses an item of the expedition. For most items, the player first chooses a hero or a guard.
class UseExpeditionItemPanel : public Dialog, public ExpeditionObserver, public DepotObserver {
public:
    struct Args {
        int item = 1;  // an ExpItemType
        FIELDS(item);
    };
    // Items count from 1 and the list from 0, so item 3 is read at index 2. The argument must be
    // at least 1, as 0 would wrap around to a huge index.
    explicit UseExpeditionItemPanel(Args args) : m_index(static_cast<size_t>(args.item) - 1) {
        fileName = "MenuScene/NodeUI/RuinsUseProp";
    }
    void onUseExpItem(int itemId) override;
    void onGetExpeditionInfo() override;
    void onSyncSlotInfo() override { refresh(); }
    void itemUpdate(const RewardList&) override { refresh(); }

protected:
    void initNode() override;

private:
    // Looked up on each call, so the panel keeps no reference into the manager's list.
    const ExpeditionItem& getItem() const { return ExpeditionManager::instance().getItemUseInfo().at(m_index); }
    // With a limit of 5, 3 uses known to the server and 1 since then, 1 is left. The lower bound
    // of 0 keeps a negative number off the screen.
    int getLeftUses() const { return std::max(0, getItem().limit - getItem().use - m_used); }
    void refresh();
    void refreshTargets();
    void showTargets(std::vector<ExpeditionTarget> targets);
    void turnPage(float pages);
    std::string getRefusal() const;
    void use();

    const size_t m_index;
    int m_used = 0;  // uses since the server sent the state
    bool m_wasUsed = false;
    std::optional<ExpeditionTarget> m_target;
    // A guard whom the item has killed; hidden until the server sends the new state.
    std::optional<ExpeditionTarget> m_struck;
};
REGISTER_DIALOG(UseExpeditionItemPanel, "Expedition.UseExpeditionItemPanel");

void UseExpeditionItemPanel::initNode() {
    need("targets.jiantou1").onTap([this] { turnPage(-1); });
    need("targets.jiantou2").onTap([this] { turnPage(1); });
    need("tips").setVisible(!getItem().hasTarget());
    need("targets").setVisible(getItem().hasTarget());
    observe(ExpeditionManager::instance());
    observe(DepotManager::instance());
    refresh();
}

void UseExpeditionItemPanel::refresh() {
    const int64_t count = DepotManager::instance().getItemCount(getItem().id);
    showItemHead(need("head"), getItem().id);
    need<ItemNode>("head.item").initItem(getItem().id, count);
    need<Label>("cishu").setString(Serialize::format("Expedition_usesLeft", getLeftUses(), getItem().limit));
    refreshTargets();
    onTapIf(need<Button>("button"), [this] { return getRefusal(); }, [this] { use(); });
    // The panel closes itself after a use once both the items and the uses have run out. While one
    // of them remains it stays open, and getRefusal() names what is missing.
    if (m_wasUsed && count <= 0 && getLeftUses() <= 0) close();
}

void UseExpeditionItemPanel::refreshTargets() {
    if (!getItem().hasTarget()) return;
    std::vector<ExpeditionTarget> targets = getItem().getTargets();
    // The struck guard has to go before the choice is checked, otherwise he could still count as a
    // valid target.
    if (m_struck) std::erase_if(targets, [this](const ExpeditionTarget& target) { return target.isSame(*m_struck); });
    const bool isThere = m_target && std::ranges::any_of(targets, [this](const ExpeditionTarget& target) {
                             return target.isSame(*m_target);
                         });
    // A choice lasts as long as its target is in the list. A hero who no longer needs the item
    // drops out, and the button disappears with him.
    if (!isThere) m_target.reset();
    need("button").setVisible(isThere);
    need("targets.none").setVisible(targets.empty());
    showTargets(std::move(targets));
}

// A short list is centred. A long list can be scrolled with the arrows.
void UseExpeditionItemPanel::showTargets(std::vector<ExpeditionTarget> targets) {
    constexpr float kStep = 112, kRoom = 5 * kStep, kTop = 22;
    auto& list = need<ScrollView>("targets.scrollview");
    const float length = kStep * static_cast<float>(targets.size());
    // Three targets make the list 336 wide. Eight would need 896, so the width stops at 560 and
    // the arrows appear. An empty list keeps the width of one card.
    list.setContentSize({std::clamp(length, kStep, kRoom), list.getContentSize().height});
    list.setPlacement({.top = kTop});
    for (const char* arrow : {"targets.jiantou1", "targets.jiantou2"}) need(arrow).setVisible(length > kRoom);
    const auto choose = [this](const ExpeditionTarget& target) {
        // The target is copied before refresh() shows the rows anew, since the argument may belong
        // to one of them.
        m_target = target;
        refresh();
    };
    const auto isChosen = [this](const ExpeditionTarget& target) { return m_target && target.isSame(*m_target); };
    showRows<ExpeditionHeroSlotView>(list, std::move(targets), ExpeditionHeroSlotView::Choice{choose, isChosen});
}

void UseExpeditionItemPanel::turnPage(float pages) {
    auto& list = need<ScrollView>("targets.scrollview");
    const float width = list.getContentSize().width, rest = list.getInnerSize().width - width;
    // Turns the wanted offset into a share of the scrollable rest. With a width of 560 and an
    // inner width of 1680 the rest is 1120: one page on from position 0 gives 50 percent, and from
    // -560 it gives 100. A list that fits has no rest, and the check also prevents a division by
    // zero.
    if (rest > 0) list.scrollToPercent((pages * width - list.getInnerPosition().x) / rest * 100, 0.3f);
}

std::string UseExpeditionItemPanel::getRefusal() const {
    // The first obstacle wins: no item, then no uses, then no target. An empty text allows the
    // use.
    if (DepotManager::instance().getItemCount(getItem().id) <= 0) return Serialize::text("Expedition_noItem");
    if (getLeftUses() <= 0) return Serialize::text("Expedition_noUses");
    return getItem().hasTarget() && !m_target ? Serialize::text("Expedition_chooseTarget") : "";
}

void UseExpeditionItemPanel::use() {
    // An item without a target sends 0 as the target's id.
    ExpeditionManager::instance().onUseExpItemRequest(getItem().id, m_target ? m_target->id : 0);
}

void UseExpeditionItemPanel::onUseExpItem(int itemId) {
    // The answer may concern another item of the expedition, which must not count here.
    if (itemId != getItem().id) return;
    ++m_used;
    m_wasUsed = true;
    if (getItem().type == ExpItemType::kExcalibur && m_target) {
        // Both the struck guard and his reward are taken from m_target, so this has to happen
        // before the reset below.
        m_struck = m_target;
        const ExpeditionChapter* chapter = ExpeditionManager::instance().getCurChapter();
        const auto* guard = chapter ? chapter->getLevel(static_cast<int>(m_target->id)) : nullptr;
        if (guard) showRewardInExp(guard->getReward());
    }
    // The next use needs a new choice.
    m_target.reset();
    refresh();
}

void UseExpeditionItemPanel::onGetExpeditionInfo() {
    // The new state already includes these uses; keeping the count would subtract them twice.
    m_used = 0;
    m_struck.reset();
    refresh();
}
