/*
 * Lists the given items with their duration and lets the player pick one and use it. Each cell
 * reports a tap through its callback to the panel's choose, which marks the cell and shows the use
 * button. m_chosen holds the picked item id and is 0 until the first pick. When the depot changes,
 * the counts are redrawn and the pick is applied again.
 */
#include "LordCard/RoleChangePlayerItemChoicePanel.h"

#include "Item/ItemNode.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(RoleChangePlayerItemChoicePanel, "Player.RoleChangePlayerItemChoicePanel");

RoleChangePlayerItemChoiceItemView::RoleChangePlayerItemChoiceItemView(int itemId, const std::string& note,
                                                                       std::function<void(int)> choose)
    : m_itemId(itemId), m_note(note), m_choose(std::move(choose)) {
    fileName = "MenuScene/NodeUI/RoleChangePlayerItemChoiceInfo";
}

void RoleChangePlayerItemChoiceItemView::initNode() {
    refreshCount();
    // The item picture doesn't take touches itself, so that a tap on it can reach `bg`, which
    // makes the choice.
    need<ItemNode>("item1").setTouchEnable(false);
    need<Label>("day1").setString(m_note);
    need("bg").onTap([this] { m_choose(m_itemId); });
    setSelect(false);
}

void RoleChangePlayerItemChoiceItemView::refreshCount() {
    need<ItemNode>("item1").initItem(m_itemId, DepotManager::instance().getItemCount(m_itemId));
}

void RoleChangePlayerItemChoiceItemView::setSelect(bool isSelected) { need("xuanzhong1").setVisible(isSelected); }

RoleChangePlayerItemChoicePanel::RoleChangePlayerItemChoicePanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/RoleChangePlayerItemChoice";
}

void RoleChangePlayerItemChoicePanel::initNode() {
    for (const auto& [itemId, days] : m_args.listData) {
        const std::string note =
            days == GamePlayer::kPermanent ? Serialize::text("Look_forEver") : Serialize::format("Look_itemDays", days);
        // m_cells keeps plain pointers to cells that were added to the scroll node. They are valid
        // as long as the cells stay there, so a cell must not be removed without its pointer.
        m_cells.push_back(
            &need("scrollviewnode").add(create<RoleChangePlayerItemChoiceItemView>(itemId, note, [this](int chosen) {
                choose(chosen);
            })));
        m_cells.back()->setName("item" + std::to_string(m_cells.size()));
    }
    observe(DepotManager::instance());
}

void RoleChangePlayerItemChoicePanel::itemUpdate(const RewardList&) {
    for (auto* cell : m_cells) cell->refreshCount();
    // Without a pick there is nothing to renew, and choose(0) would show the button with no item
    // selected.
    if (m_chosen > 0) choose(m_chosen);
}

void RoleChangePlayerItemChoicePanel::choose(int itemId) {
    m_chosen = itemId;
    for (auto* cell : m_cells) cell->setSelect(cell->getId() == itemId);
    need("text").setVisible(false);
    need("button1").setVisible(true);
    // An empty text means that the item may be used. The count is read when the check runs and not
    // at the pick, so an item that has run out in between is refused.
    const auto getRefusal = [itemId] {
        return DepotManager::instance().getItemCount(itemId) > 0 ? std::string() : Serialize::text("Look_noItem");
    };
    onTapIf(need<Button>("button1"), getRefusal, [this] { use(); });
}

// The depot uses items by uid, so the chosen item id is translated first. One piece is used, and
// the panel closes without waiting for an answer.
void RoleChangePlayerItemChoicePanel::use() {
    DepotManager& items = DepotManager::instance();
    items.useItem(items.getUidByItemId(m_chosen), 1);
    close();
}
