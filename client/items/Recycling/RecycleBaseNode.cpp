/*
 * Common frame of the recycling tabs: it listens to the bag and the heroes and redraws through the
 * virtual refreshInner() and refreshAction(). A finished recycling empties the slots, other
 * changes leave them to follow().
 */
#include "Recycling/RecycleBaseNode.h"

#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

void RecycleBaseNode::initListener() {
    observe(DepotManager::instance());
    observe(HeroManager::instance());
    ViewUtil::blinkView(need("desc"), true);
    refresh();
}

void RecycleBaseNode::refresh() {
    m_slots.clear();
    refreshInner();
}

void RecycleBaseNode::itemUpdate(const RewardList&) {
    // refresh() here would discard the player's choice with each change in the bag.
    m_slots.follow();
    refreshInner();
}

void RecycleBaseNode::refreshAction() {
    onTapIf(need<Button>("action"), [this] { return getRefusal(); }, [this] { act(); });
}

std::string RecycleBaseNode::getRefusal() const { return isEmpty() ? Serialize::text("recycle_slots_empty") : ""; }

void RecycleBaseNode::showTexts(const std::string& texts, std::function<void()> jump) {
    // The number completes both keys: "recycle_sell" on kFabao gives "recycle_sell_desc_3" and
    // "recycle_sell_jump_3".
    const std::string tab = std::to_string(static_cast<int>(m_tab));
    need<Label>("desc").setString(Serialize::text(texts + "_desc_" + tab));
    const std::string* label = Serialize::find(texts + "_jump_" + tab);
    Node& button = need("jump");
    button.setVisible(label != nullptr);
    if (label) need<Label>("jump.text").setString(*label);
    button.onTap(std::move(jump));
}
