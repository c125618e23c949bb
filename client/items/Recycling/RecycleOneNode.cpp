/*
 * Runs the rebirth of the one hero or item in slot 0. On the hero tab the slot holds a hero id, on
 * the others an item uid, so code that reads or draws it must look at m_tab first. act() passes
 * the choice to the preview, whose handler asks for diamonds if needed and then sends the request.
 * The reply reaches the base class, which empties the slot.
 */
#include "Bag/DepotMainUI.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Recycling/RecycleBaseNode.h"
#include "Recycling/RecycleHeroChoosePanel.h"
#include "Recycling/RecyclePreviewPanel.h"
#include "Serialize.h"
#include "shared/heroes/FabaoUtil.h"

void RecycleOneNode::initNode() {
    // On the hero tab this filter plays no part in choosing, because choose() opens a dialog of
    // its own there.
    const ItemCommonType wanted = m_tab == RecycleTab::kEquip ? ItemCommonType::kEquip : ItemCommonType::kFaBao;
    BagSlots::Info info{.accepts = [wanted](const BaseItemModel& item,
                                            size_t) { return item.checkCommonType(wanted) && !item.isEquipped(); },
                        .choose = [this](size_t) { choose(); },
                        .changed = [this] { refreshAction(); },
                        .order = FabaoUtil::equipmentAndFabaoSortFunc};
    // The number in the slot is a hero id here, so the cell needs its own drawing function.
    if (m_tab == RecycleTab::kHero) {
        info.draw = [](ItemNode& cell, int64_t heroId) {
            if (const Hero* hero = HeroManager::instance().getHero(static_cast<int>(heroId))) showHeroItem(cell, *hero);
        };
    }
    m_slots.init(*this, 1, std::move(info));
    showTexts("recycle_reborn", [this] {
        if (m_tab == RecycleTab::kHero)
            g_scene->openDialog("HeroListPanel");
        else
            g_scene->openDialog<DepotMainUI>({.tabs = 2});
    });
}

void RecycleOneNode::refreshInner() {
    const int cost = DepotManager::instance().getRecycleCost(target());
    // "free" and the price exclude each other, since showPrice() hides its node unless the cost is
    // above 0.
    need("free").setVisible(cost == 0);
    RecyclePreviewPanel::showPrice(need("price"), m_tab == RecycleTab::kHero, cost);
}

void RecycleOneNode::choose() {
    if (m_tab != RecycleTab::kHero) return m_slots.choose(0, *this);
    dialogOwnerOf(*this).openDialog<RecycleHeroChoosePanel>(
        {.selectHandler = [this](int heroId) { m_slots.put(0, heroId); }});
}

std::string RecycleOneNode::getRefusal() const {
    if (isEmpty()) return RecycleBaseNode::getRefusal();
    if (m_tab == RecycleTab::kHero) {
        const Hero* hero = HeroManager::instance().getHero(static_cast<int>(m_slots.get(0)));
        // A hero on whom nothing was spent has nothing to give back.
        return hero && hero->getTotalTrainCostList().empty() ? Serialize::text("Reset_nothing") : "";
    }
    const auto item = DepotManager::instance().getItemByUid(m_slots.get(0));
    // An item that is no longer in the bag is refused like one that can't be reborn.
    return item && item->canReborn() ? "" : Serialize::text("recycle_cant_reborn");
}

void RecycleOneNode::act() {
    // At most one of the two is set, and 0 marks the other as unused: hero 12 gives heroId 12, uid
    // 0 and an empty list of uids.
    const int heroId = m_tab == RecycleTab::kHero ? static_cast<int>(m_slots.get(0)) : 0;
    const int64_t uid = heroId ? 0 : m_slots.get(0);
    g_scene->openDialog<RecyclePreviewPanel>(
        {.heroId = heroId,
         .uids = uid ? std::vector{uid} : std::vector<int64_t>(),
         .cost = DepotManager::instance().getRecycleCost(target()),
         .handler = [heroId, uid](int pay) {
             // Holds copies of the ids, so a later change of the slot doesn't alter the request.
             const auto send = [heroId, uid] {
                 if (heroId)
                     HeroManager::instance().onResetHeroRequest(heroId);
                 else
                     DepotManager::instance().onSellItemNewRequest({{uid}}, ItemOperation::kReborn);
             };
             const std::string& title = Serialize::text("recycle_group_reborn");
             // The preview passes 0 if the rebirth is free or a reset card covers it. Then the
             // request goes out at once, otherwise only through okHandler.
             if (pay > 0)
                 GamePlayer::instance().costDiamond({.cost = pay, .okHandler = send, .title = title, .desc = title});
             else
                 send();
         }});
}
