/*
 * Lets the player fill several slots with items of the current tab and recycle them in one
 * request. Items come in by choose(), which opens a chooser, or by quicklyPutIn(), which takes
 * them without asking; both filter with canTake(), leave out what reserved() reports and end in
 * putIn(). resolve() then collects the units from the slots and sends them after a preview. The
 * slots store uids and not items, so each step looks the items up again and must cope with missing
 * ones.
 */
#include <algorithm>
#include <nlohmann/json.hpp>
#include <tuple>

#include "Awake/LordEquipManager.h"
#include "Bag/DepotMainUI.h"
#include "Bag/PropChoosePanel.h"
#include "Depot/RecycleBaseNode.h"
#include "Depot/RecyclePreviewPanel.h"
#include "Serialize.h"
#include "UI/CostConfirmPanel.h"
#include "UI/ViewUtil.h"

void RecycleMultiNode::initNode() {
    RecycleBaseNode::initNode();
    showTexts("recycle_sell", [this] { jump(); });
    need("hint").setVisible(m_tab == RecycleTab::kEquip || m_tab == RecycleTab::kFabao);
    for (size_t i = 1; i <= m_slots.size(); ++i) need("slot" + std::to_string(i) + ".add").onTap([this] { choose(); });
    need("auto").onTap([this] { quicklyPutIn(); });
    need("action").onTap([this] { resolve(); });
}

void RecycleMultiNode::initListener() {
    RecycleBaseNode::initListener();
    // What the lord wears isn't offered, so it must be known.
    if (isOfLord()) LordEquipManager::instance().onGetInforRequest();
}

void RecycleMultiNode::jump() {
    constexpr int kStoreLevel = 55, kInscriptions = 50;
    const auto openStore = [](const char* store) { ViewUtil::jumpToPanel("StoreMainPanel", {{"tabs", store}}); };
    switch (m_tab) {
        case RecycleTab::kHero: return openStore("kJianghun");
        case RecycleTab::kEquip:
        case RecycleTab::kEquipSpall: return openStore("kZhangong");
        case RecycleTab::kFabao: g_scene->openDialog<DepotMainUI>({.tabs = 2}); return;
        // Level 55 opens the store; at level 54 the player gets a tip instead.
        case RecycleTab::kLordEquip:
            if (GamePlayer::instance().getLevel() >= kStoreLevel) return openStore("kHeroEquipShop");
            g_scene->showTips(Serialize::text("recycle_store_level"));
            return;
        case RecycleTab::kInscription:
            // A true result ends the jump here, before the panel opens and m_closeFun() runs.
            if (GamePlayer::instance().checkOpenlvLimit(kInscriptions, true)) return;
            ViewUtil::jumpToPanel("LordEquipPanel", {{"tabs", 3}});
            return m_closeFun();
        case RecycleTab::kTactics: return;
    }
}

// Decides whether an item belongs on the current tab and is free to be recycled. isQuick marks the
// automatic filling, which is stricter for tactics.
bool RecycleMultiNode::canTake(const BaseItemModel& item, bool isQuick) const {
    // Null for items of other classes, which is why the two tabs for fragments test the pointer
    // first.
    const auto* spall = dynamic_cast<const SpallItemModel*>(&item);
    // Until the lord's data has arrived, worn items can't be told from free ones, so nothing is
    // offered.
    if (isOfLord() && !LordEquipManager::instance().hasInfor()) return false;
    switch (m_tab) {
        case RecycleTab::kHero: return spall && spall->isHeroSpall();
        case RecycleTab::kEquip: return item.isEquip() && !item.isEquipped();
        case RecycleTab::kFabao: return item.isFabao() && !item.isEquipped();
        case RecycleTab::kEquipSpall: return spall && spall->isEquipSpall();
        case RecycleTab::kLordEquip: return item.isLordEquip() && !item.isEquipped();
        case RecycleTab::kInscription: return item.isInscription() && !item.isEquipToEquip() && !item.isLocked();
        // Tactics of orange quality or better are left out of the automatic filling. The player
        // can still pick them by hand, and putInChosen() then asks first.
        case RecycleTab::kTactics:
            return item.checkCommonType(ItemCommonType::kTactics) && item.getEquipCardId() == 0 &&
                   (!isQuick || item.getQuality() < Quality::kOrange);
    }
    return false;
}

// A slot takes a whole stack, so the full count is reserved: 30 fragments in a slot give 30 under
// their item id, and getItemList() finds 30 - 30 = 0 free. Items that don't stack are entered
// under their own uid.
std::map<int64_t, int64_t> RecycleMultiNode::reserved() const {
    std::map<int64_t, int64_t> units;
    for (const Slot& slot : m_slots) {
        if (const auto item = DepotManager::instance().getItemByUid(slot.uid))
            units[PropChoosePanel::keyOf(*item)] += item->getCount();
    }
    return units;
}

std::vector<size_t> RecycleMultiNode::emptySlots() const {
    std::vector<size_t> empty;
    for (size_t i = 0; i < m_slots.size(); ++i) {
        if (m_slots[i].isEmpty()) empty.push_back(i);
    }
    return empty;
}

// Fills the empty slots from the front and drops what doesn't fit: with 3 empty slots and 5 uids,
// the first 3 go in.
void RecycleMultiNode::putIn(const std::vector<int64_t>& uids) {
    // The list is taken once, before setSlot() changes it; computed anew in the loop, its
    // positions would shift under i.
    const std::vector<size_t> empty = emptySlots();
    for (size_t i = 0; i < std::min(empty.size(), uids.size()); ++i) setSlot(empty[i], {.uid = uids[i]});
}

void RecycleMultiNode::choose() {
    PropChoosePanel::Args args{
        .checkHandler = [this](const BaseItemModel& item) { return canTake(item, false); },
        .reserved = reserved(),
        .spaceX = 6,
        .selectHandler = [this](const BaseItemModel&, int chosen, bool isChosen) -> PropChoosePanel::Answer {
            // With 3 empty slots, the fourth item meets chosen == 3 and is refused. Deselecting is
            // possible even when the limit is reached.
            const bool isFull = !isChosen && chosen >= static_cast<int>(emptySlots().size());
            return {.error = isFull ? Serialize::text("recycle_slots_lack") : ""};
        },
        .confirmHandler = [this](const std::vector<int64_t>& uids,
                                 PropChoosePanel& chooser) { return putInChosen(uids, chooser); }};
    if (m_tab == RecycleTab::kTactics) {
        // Puts the least valuable first: by quality, then stars, then id. The static_cast relies
        // on canTake() admitting nothing but kTactics on this tab.
        const auto key = [](const BaseItemModel& item) {
            return std::tuple(item.getQuality(), static_cast<const TacticsItemModel&>(item).getStar(), item.getId());
        };
        args.compare = [key](const BaseItemModel& a, const BaseItemModel& b) { return key(a) < key(b); };
    }
    dialogOwnerOf(*this).openDialog<PropChoosePanel>(std::move(args));
}

// The result goes back to the chooser: true closes it at once, false keeps it open while the
// player answers the question about orange tactics.
bool RecycleMultiNode::putInChosen(const std::vector<int64_t>& uids, PropChoosePanel& chooser) {
    const auto isPrecious = [](int64_t uid) {
        const auto item = DepotManager::instance().getItemByUid(uid);
        return item && item->getQuality() >= Quality::kOrange;
    };
    if (m_tab != RecycleTab::kTactics || std::ranges::none_of(uids, isPrecious)) {
        putIn(uids);
        return true;
    }
    // The answer comes after this function has returned, so the uids are copied and the chooser is
    // held weakly. If it's gone by then, the items still go in and there is nothing left to close.
    dialogOwnerOf(*this).openDialog<CostConfirmPanel>({.simple = Serialize::text("recycle_orange_tactics"),
                                                       .notips = "tactics_recycle_tips",
                                                       .okHandler = [this, uids, chooser = chooser.weak_from_this()] {
                                                           putIn(uids);
                                                           const auto open =
                                                               std::dynamic_pointer_cast<Dialog>(chooser.lock());
                                                           if (open) open->close();
                                                       }});
    return false;
}

void RecycleMultiNode::quicklyPutIn() {
    if (emptySlots().empty()) {
        g_scene->showTips(Serialize::text("recycle_slots_full"));
        return;
    }
    std::vector<int64_t> uids;
    const PropChoosePanel::Args args{.checkHandler = [this](const BaseItemModel& item) { return canTake(item, true); },
                                     .reserved = reserved()};
    // All matching items are collected; putIn() takes as many as there are empty slots, and does
    // nothing with an empty list.
    for (const auto& choice : PropChoosePanel::getItemList(args)) uids.push_back(choice.item->getUid());
    if (uids.empty()) g_scene->showTips(Serialize::text("recycle_items_lack"));
    putIn(uids);
}

void RecycleMultiNode::resolve() {
    std::vector<DepotManager::Unit> units;
    std::vector<int64_t> uids;
    for (const Slot& slot : m_slots) {
        const auto item = DepotManager::instance().getItemByUid(slot.uid);
        // Skips empty slots as well as items that have left the bag since they were put in.
        if (!item) continue;
        // Stacks go as a whole, so 30 fragments are sent as 30; on the other tabs a slot stands
        // for 1.
        units.push_back({slot.uid, isStack() ? item->getCount() : 1});
        uids.push_back(slot.uid);
    }
    if (units.empty()) return;
    // Stacks and equipment are sent without an operation, the remaining tabs with kSell. For
    // example, kFabao gives kSell and kEquip gives nullopt.
    const auto operation =
        isStack() || m_tab == RecycleTab::kEquip ? std::nullopt : std::optional(ItemOperation::kSell);
    // The units are copied into the handler, so the request matches the preview even if the slots
    // change in the meantime.
    g_scene->openDialog<RecyclePreviewPanel>({.reborn = false, .uids = uids, .handler = [units, operation](int) {
                                                  DepotManager::instance().onSellItemNewRequest(units, operation);
                                              }});
}
