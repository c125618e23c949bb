#include "Store/StoreItemView.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Bag/OwnedNote.h"
#include "Elements/Marks.h"
#include "Hero/HeroManager.h"
#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Scene.h"
#include "Serialize.h"
#include "Store/StoreManager.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

namespace {

const char* layoutOf(StoreType store) {
    switch (kindOf(store).group) {
        case StoreGroup::kMystery: return "MenuScene/NodeUI/QualifyingMysteryShopItem";
        case StoreGroup::kBaoge: return "MenuScene/NodeUI/QualifyingBaogeItem";
        case StoreGroup::kArenaShop: return "MenuScene/NodeUI/ArenaShopitem";
        case StoreGroup::kFamily: return "MenuScene/NodeUI/FamilyStoreItem";
        default: return "MenuScene/NodeUI/QualifyingShopItem";
    }
}

// Returns how many fragments the player has and how many the next step needs, for example "(12/30)". After the last
// star, it returns "已满星". Other items have no such text.
std::string piecesText(int itemId) {
    const int64_t need = DepotManager::getSpallNeed(itemId);
    if (need > 0) return Serialize::format("Store_pieces", DepotManager::instance().getItemCount(itemId), need);
    const ItemPairs* made = ItemUtil::getTargetInfo(itemId);
    const bool hasAllStars = ItemUtil::isAnimalSpall(itemId) ||
                             (made && !made->empty() && HeroManager::instance().isGotHero(made->front().first));
    return hasAllStars ? Serialize::text("HeroTactics_full") : "";
}

// Returns the text beside an item: a condition that the player doesn't meet, the remaining purchases, or his fragments.
std::string noteOf(const StoreSlot& slot) {
    const int left = slot.getLeftBuyTimes();
    if (const StoreCondition unmet = slot.getUnmetBuyCondition(); unmet.kind != StoreCondition::Kind::kNone)
        return unmet.getBuyText();
    switch (kindOf(slot.store).group) {
        case StoreGroup::kArenaShop:
            if (slot.isLocked()) return slot.condition.getText();
            if (left == 0) return {};
            if (slot.store == StoreType::kArenaBaoge) return Serialize::format("Store_left", left);
            return Serialize::format("Store_limitToday", left, slot.maxBuyTimes);
        case StoreGroup::kFamily:
            return left > 0 ? Serialize::format("Store_limit", left, slot.maxBuyTimes) : std::string();
        default: return piecesText(slot.itemId);
    }
}

// If neighbouring offers contain the same item, the cheapest comes first.
void sortSameItemsByPrice(std::vector<const StoreSlot*>& slots) {
    for (auto begin = slots.begin(); begin != slots.end();) {
        const auto end = std::find_if(begin, slots.end(),
                                      [id = (*begin)->itemId](const StoreSlot* slot) { return slot->itemId != id; });
        std::stable_sort(begin, end, [](const auto* a, const auto* b) { return a->getPrice() < b->getPrice(); });
        begin = end;
    }
}

}  // namespace

StoreItemView::StoreItemView(Args args) : m_args(args) { fileName = layoutOf(args.store); }

void StoreItemView::initNode() {
    need("unlock.buybutton").onTap([this] {
        if (const StoreSlot* slot = StoreManager::instance().getSlot(m_args.store, m_args.slot)) slot->requestBuy();
    });
    // Locked goods lead to the page where the player raises his fame level, which unlocks them.
    if (m_args.store == StoreType::kMingWangBaoge)
        need("kong").onTap([] { g_scene->openDialog("Awake.LordPanel", {{"tab", 2}}); });
}

void StoreItemView::refresh() {
    const StoreSlot* slot = StoreManager::instance().getSlot(m_args.store, m_args.slot);
    if (!slot) return;
    // In the arena's shops, locked items stay visible.
    const bool isHidden = slot->isLocked() && kindOf(m_args.store).group != StoreGroup::kArenaShop;
    need("unlock").setVisible(!isHidden);
    if (Node* closed = find("kong")) {
        closed->setVisible(isHidden);
        closed->need<Label>("condition").setString(slot->condition.getText());
    }
    if (!isHidden) refreshGoods(*slot);
}

void StoreItemView::refreshGoods(const StoreSlot& slot) {
    Node& goods = need("unlock");
    goods.need<ItemNode>("item").initItem(slot.itemId, slot.itemNum);
    showItemName(goods.need<Label>("name"), slot.itemId);
    showDiscount(goods, slot.discount);

    auto& price = goods.need<Price>("price");
    price.showPrice(slot.costId, slot.getPrice());
    const StoreGroup group = kindOf(slot.store).group;
    const bool isPriceGone = slot.isMaxTime() && (group == StoreGroup::kArenaShop || group == StoreGroup::kFamily);
    price.setVisible(slot.getPrice() > 0 && !isPriceGone);
    goods.need("free").setVisible(slot.getPrice() <= 0);

    auto& note = goods.need<Label>("num");
    note.setString(noteOf(slot));
    // Only some layouts have this label.
    if (auto* owned = goods.find<Label>("owned")) owned->setString(getOwnedMark(slot.itemId));
    const bool isLocked = slot.isLocked() || slot.getUnmetBuyCondition().kind != StoreCondition::Kind::kNone;
    note.setColorId(isLocked ? "R0" : "New3");
    // Locked items are grey, except for the text that says how to unlock them.
    for (const auto& part : goods.getChildren()) part->setGray(slot.isLocked() && part.get() != &note);
    if (Node* shared = goods.find("share")) shared->setVisible(slot.isShared);

    auto& buy = goods.need<Button>("buybutton");
    buy.setVisible(!slot.isMaxTime());
    price.setButton(buy, !isLocked && !slot.isBuyLocked());
    goods.need("purchased").setVisible(slot.isMaxTime());
}

void showDiscount(const Node& goods, int discount) {
    auto& mark = goods.need<TextBadge>("discount");
    mark.setVisible(discount < 10);
    mark.setString(Serialize::format("Store_discount", discount));
}

void showGoods(ScrollView& list, StoreType store, int columns) {
    std::vector<const StoreSlot*> slots;
    if (StoreBaseModel* model = StoreManager::instance().getStoreBy(store)) {
        for (const auto& [id, slot] : model->getAllObjects()) slots.push_back(&slot);
    }
    std::ranges::stable_sort(slots, {}, &StoreSlot::position);
    // The offers of 竞技宝阁 are sorted by the arena rank that they require.
    if (store != StoreType::kArenaBaoge) sortSameItemsByPrice(slots);
    // A pavilion (宝阁) has cells for its first four items, even if they are locked. Of the locked items after them,
    // only the next one has a cell.
    constexpr size_t kStoreBageViewNumInPage = 4;
    if (kindOf(store).group == StoreGroup::kBaoge && slots.size() > kStoreBageViewNumInPage) {
        const auto next = std::find_if(slots.begin() + kStoreBageViewNumInPage, slots.end(),
                                       [](const StoreSlot* slot) { return slot->isLocked(); });
        if (next != slots.end()) slots.erase(next + 1, slots.end());
    }

    // Keep the cells at the beginning of the list that still have the right slot, and create the others again.
    const auto& cells = list.getItems();
    const auto differs = std::ranges::mismatch(
        cells, slots, {},
        [](const std::shared_ptr<Node>& cell) { return static_cast<StoreItemView&>(*cell).getSlot(); }, &StoreSlot::id);
    const auto same = static_cast<size_t>(differs.in1 - cells.begin());
    while (cells.size() > same) list.removeNode(*cells.back());
    for (const auto& cell : cells) static_cast<StoreItemView&>(*cell).refresh();
    for (size_t i = same; i < slots.size(); ++i) {
        const auto cell = create<StoreItemView>(StoreItemView::Args{.store = store, .slot = slots[i]->id});
        list.pushNode(cell, cell->getContentSize(), columns);
    }
}
