/*
 * Handles the rebirth of one hero or one item, kept in the first slot. choose() fills the slot
 * from a chooser that suits the tab, refreshInner() shows what the rebirth costs, and reborn()
 * checks the slot and opens a preview. Its handler then sends the request, by way of a diamond
 * payment if there is something to pay. Whether a slot holds a hero or an item is told by which of
 * its two ids isn't 0.
 */
#include "Bag/DepotMainUI.h"
#include "Bag/PropChoosePanel.h"
#include "Depot/RecycleBaseNode.h"
#include "Depot/RecycleHeroChoosePanel.h"
#include "Depot/RecyclePreviewPanel.h"
#include "Fabao/FabaoUtil.h"
#include "Serialize.h"

void RecycleOneNode::initNode() {
    RecycleBaseNode::initNode();
    showTexts("recycle_reborn", [this] {
        if (m_tab == RecycleTab::kHero)
            g_scene->openDialog("HeroListPanel");
        else
            g_scene->openDialog<DepotMainUI>({.tabs = 2});
    });
    need("slot1.add").onTap([this] { choose(); });
    need("action").onTap([this] { reborn(); });
}

void RecycleOneNode::refreshInner() {
    const int cost = DepotManager::instance().getRecycleCost(target());
    need("free").setVisible(cost == 0);
    need("price").setVisible(cost > 0);
    // Reset cards count for heroes alone. If there are any, the price shows their number instead
    // of the diamonds: with a cost of 100 and 3 cards it reads 3.
    const int64_t cards = m_tab == RecycleTab::kHero ? RecyclePreviewPanel::resetCards() : 0;
    RecyclePreviewPanel::showPrice(need("price"), cards > 0, std::to_string(cards > 0 ? cards : cost));
}

void RecycleOneNode::choose() {
    if (m_tab == RecycleTab::kHero) {
        dialogOwnerOf(*this).openDialog<RecycleHeroChoosePanel>(
            {.selectHandler = [this](int heroId) { setSlot(0, {.heroId = heroId}); }});
        return;
    }
    const ItemCommonType wanted = m_tab == RecycleTab::kEquip ? ItemCommonType::kEquip : ItemCommonType::kFaBao;
    dialogOwnerOf(*this).openDialog<PropChoosePanel>(
        {.checkHandler =
             [wanted](const BaseItemModel& item) { return item.checkCommonType(wanted) && !item.isEquipped(); },
         .compare = FabaoUtil::equipmentAndFabaoSortFunc,
         .spaceX = 6,
         .selectHandler =
             [this](const BaseItemModel& item, int, bool) {
                 // The slot is filled before the answer closes the chooser. A closing answer also
                 // makes the chooser skip its own selection, so one tap is enough.
                 setSlot(0, {.uid = item.getUid()});
                 return PropChoosePanel::Answer{.closes = true};
             }});
}

void RecycleOneNode::reborn() {
    // Worked on as a copy, which the handlers below capture instead of `this`. They run later,
    // when the slot may hold something else or the page may be gone.
    const Slot slot = m_slots.front();
    if (slot.isEmpty()) return;
    const auto item = DepotManager::instance().getItemByUid(slot.uid);
    // The item checks apply to slots without a hero; for a hero, `item` isn't used.
    if (!slot.heroId && (!item || !item->canReborn())) {
        g_scene->showTips(Serialize::text("recycle_cant_reborn"));
        return;
    }
    g_scene->openDialog<RecyclePreviewPanel>(
        {.heroId = slot.heroId,
         .uids = slot.uid ? std::vector{slot.uid} : std::vector<int64_t>(),
         .cost = DepotManager::instance().getRecycleCost(target()),
         .handler = [slot](int pay) {
             // Shared by both ways below, so that a paid and a free rebirth send the same request.
             const auto send = [slot] {
                 if (slot.heroId)
                     HeroManager::instance().onResetHeroRequest(slot.heroId);
                 else
                     DepotManager::instance().onSellItemNewRequest({{slot.uid}}, ItemOperation::kReborn);
             };
             const std::string& title = Serialize::text("recycle_group_reborn");
             // With something to pay, the request is handed over as the okHandler of the payment;
             // with 0 it goes out at once.
             if (pay > 0)
                 GamePlayer::instance().costDiamond({.cost = pay, .okHandler = send, .title = title, .desc = title});
             else
                 send();
         }});
}
