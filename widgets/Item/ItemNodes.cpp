/*
 * Puts items, prices and costs into nodes that the views supply. Names, descriptions and single
 * pictures come straight from ItemUtil and ItemPicture, while cells are ItemNodes that get an id
 * and a count. Cost lists work in two steps: resetScoolItemNode fills a view with cells in cost
 * mode, and checkNeedItem can then go through these cells. canPay makes a similar check on a plain
 * list against Owned, without cells.
 */
#include "Item/ItemNodes.h"

#include <algorithm>

#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Item/ItemPicture.h"
#include "Item/ItemRow.h"
#include "Item/ItemTips.h"
#include "Item/ItemUtil.h"
#include "Item/Owned.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

ItemNode& creatItemNode(Node& holder, const RewardItem& item, bool isCost) {
    ItemNode* cell = nullptr;
    for (const auto& child : holder.getChildren()) {
        // Only direct children count, and the first ItemNode wins, so a second call on the same
        // holder reuses its cell.
        if (!cell) cell = dynamic_cast<ItemNode*>(child.get());
    }
    if (!cell) {
        cell = &holder.add(create<ItemNode>());
        cell->setPosition(holder.getContentSize().width / 2, holder.getContentSize().height / 2);
    }
    cell->initItem(item.id, item.count > 0 ? std::optional(item.count) : std::nullopt);
    if (isCost) cell->showNeedNum();
    return *cell;
}

void showItemIcon(Sprite& icon, int itemId) {
    icon.setVisible(itemId > 0);
    if (itemId <= 0) return;
    icon.setImage(ItemUtil::getIconImage(itemId), ItemPicture::icon(itemId, icon.getContentSize().width));
}

void showItemName(Label& label, int itemId) {
    label.setString(ItemUtil::getName(itemId));
    label.setColorId("Q" + std::to_string(ItemUtil::getQuality(itemId)));
}

void showItemHead(Node& block, int itemId) {
    block.need<ItemNode>("item").initItem(itemId);
    showItemName(block.need<Label>("name"), itemId);
    block.need<Label>("des").setString(ItemUtil::getComment(itemId));
}

void explainItem(Node& node, std::function<int()> getItemId) {
    Scene::handleHelpTips(node, [getItemId = std::move(getItemId)]() -> std::optional<HelpTip> {
        // The id is asked for each time this lambda runs, so a node that shows another item later
        // needs no new registration.
        const int itemId = getItemId();
        if (itemId <= 0) return std::nullopt;
        return HelpTip{.open = [itemId](std::weak_ptr<Node> beside) -> Dialog* {
            return &g_scene->openDialog<ItemTips>({.itemId = itemId, .node = std::move(beside)});
        }};
    });
}

void showPrice(Button& button, const RewardItem& price) {
    constexpr int64_t kExact = 100000;
    constexpr float kIcon = 24;  // width of the icon in a button
    if (price.count == 0) return button.setPrice(nullptr);
    button.setPrice(ItemPicture::icon(price.id, kIcon), ItemUtil::customFormatCount(price.count, kExact));
}

void refreshItemInfo(int itemId, Sprite& icon, Label& name, Label& description, float width) {
    showItemIcon(icon, itemId);
    showItemName(name, itemId);
    description.setTextWidth(width);
    description.setString(ItemUtil::getComment(itemId));
}

// With 3 items, 5 columns become 3. The default of 0 columns becomes 1.
void resetScoolItemNode(ScrollView& view, const RewardList& items, bool isCost, float gap, int columns) {
    view.clear();
    view.setGap(gap);
    // If there are fewer items than columns, they are centered.
    columns = std::clamp(static_cast<int>(items.size()), 1, std::max(columns, 1));
    if (isCost) {
        for (const RewardItem& item : items) {
            auto cell = create<ItemNode>(item);
            cell->showNeedNum();
            view.pushNode(cell, cell->getContentSize(), columns);
        }
        return;
    }
    constexpr float kCell = 82, kLine = 20;
    std::vector<std::shared_ptr<ItemRow>> cells;
    bool hasLong = false;  // true if a name needs two lines; then all cells are higher
    for (const RewardItem& item : items) {
        cells.push_back(create<ItemRow>(ItemRow::Look{.size = kCell, .names = ItemRow::Names::Below}));
        cells.back()->show({item});
        auto& named = cells.back()->need<ItemNode>("cell1.item");
        // Each ItemRow holds one item here, so its keepNamesApart has no neighbour to compare.
        // With a gap of 8, a name wider than 82 + 8 = 90 is therefore wrapped here at 90.
        if (named.getNameWidth() <= kCell + gap) continue;
        named.showName(kCell + gap);
        hasLong = true;
    }
    // The heights need a second pass, because one long name also raises the cells before it. A
    // place grows from 82 + 27 = 109 to 129, and its item moves to 129 - 41 = 88, so the extra 20
    // is left for the name.
    for (const auto& cell : cells) {
        if (hasLong) {
            Node& place = cell->need("cell1");
            place.setContentSize({kCell, place.getContentSize().height + kLine});
            place.need("item").setPosition(kCell / 2, place.getContentSize().height - kCell / 2);
        }
        view.pushNode(cell, cell->getContentSize(), columns);
    }
}

bool checkNeedItem(const ScrollView& view) {
    for (const auto& node : view.getItems()) {
        auto* cell = dynamic_cast<ItemNode*>(node.get());
        // Other nodes, such as the ItemRows of a list without `isCost`, are passed over. The first
        // lacking item ends the search, so the player gets one tip at most.
        if (!cell || cell->showNeedNum().isEnough()) continue;
        g_scene->showTips(Serialize::format("depot_itemLack", cell->getItemName()));
        return true;
    }
    return false;
}

void showCosts(const Node& holder, const RewardList& costs) {
    for (size_t i = 0;; ++i) {
        auto* cost = holder.find<Cost>("cost" + std::to_string(i + 1));
        // The children must be numbered without a gap, because the first missing number ends the
        // loop. With two costs, an existing `cost3` is hidden and gets an empty RewardItem.
        if (!cost) return;
        cost->setVisible(i < costs.size());
        cost->show(i < costs.size() ? costs[i] : RewardItem{});
    }
}

bool canPay(const RewardList& costs, const char* lackText) {
    for (const auto& [id, count] : costs) {
        if (Owned::count(id) >= count) continue;
        // Gold and diamonds have error codes of their own. For another item, its name is put into
        // `lackText`. The first lack ends the check.
        if (const std::string error = ItemUtil::getLackError(id); error.empty())
            g_scene->showTips(Serialize::format(lackText, ItemUtil::getName(id)));
        else
            g_scene->handleErrorCode(error);
        return false;
    }
    return true;
}
