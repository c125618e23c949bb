/*
 * Fills up to four slots with items to decompose, by hand or with the button "auto", and opens a
 * preview before anything is sent. canTake() decides what a tab accepts, and isSpare() narrows
 * that for "auto". Choosing by hand runs from choose() through putInChosen() to putIn(), with a
 * question in between if a precious item is among the chosen. act() then collects the uids and
 * counts and gives them to the preview, whose handler sends the request.
 */
#include <algorithm>
#include <nlohmann/json.hpp>
#include <tuple>

#include "Bag/DepotMainUI.h"
#include "Questions/CostConfirmPanel.h"
#include "Recycling/RecycleBaseNode.h"
#include "Recycling/RecyclePreviewPanel.h"
#include "Recycling/StillUseful.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

namespace {
// Tactics items of orange quality or better. The button "auto" leaves them out. If the player chooses one himself, a
// question opens, unless he has switched it off.
bool isPrecious(const BaseItemModel& item) {
    return item.checkCommonType(ItemCommonType::kTactics) && item.getQuality() >= Quality::kOrange;
}
// The filter of "auto": an item must be neither precious nor still useful.
bool isSpare(const BaseItemModel& item) { return !isPrecious(item) && !isStillUseful(item); }
}  // namespace

void RecycleMultiNode::initNode() {
    constexpr size_t kSlots = 4;
    // Each change of the slots runs refreshAction(), so "action" and "auto" both match the new
    // content.
    m_slots.init(*this, kSlots,
                 {.accepts = [this](const BaseItemModel& item, size_t) { return canTake(item); },
                  .choose = [this](size_t) { choose(); },
                  .changed = [this] { refreshAction(); }});
    showTexts("recycle_sell", [this] { jump(); });
    need("hint").setVisible(m_tab == RecycleTab::kEquip || m_tab == RecycleTab::kFabao);
}

void RecycleMultiNode::initListener() {
    RecycleBaseNode::initListener();
    // Equipment and inscriptions that the lord wears must not be offered, so the client needs the list of them first.
    if (!isOfLord()) return;
    // Observing comes before the request, so that the reply reaches onGetInfor().
    observe(LordEquipManager::instance());
    LordEquipManager::instance().onGetInforRequest();
}

void RecycleMultiNode::refreshAction() {
    RecycleBaseNode::refreshAction();
    auto& fill = need<Button>("auto");
    // While the slots are empty, filling them is the next step, so "auto" has the primary look.
    // After that it steps back.
    fill.setKind(isEmpty() ? Button::Kind::Primary : Button::Kind::Secondary);
    onTapIf(fill, [this] { return getAutoFillRefusal(); }, [this] { m_slots.autoFill(isSpare); });
}

void RecycleMultiNode::jump() {
    constexpr int kStoreLevel = 55, kInscriptions = 50;
    const auto openStore = [](const char* store) { ViewUtil::jumpToPanel("StoreMainPanel", {{"tabs", store}}); };
    switch (m_tab) {
        case RecycleTab::kHero: return openStore("kJianghun");
        case RecycleTab::kEquip:
        case RecycleTab::kEquipSpall: return openStore("kZhangong");
        case RecycleTab::kFabao: g_scene->openDialog<DepotMainUI>({.tabs = 2}); return;
        case RecycleTab::kLordEquip:
            if (GamePlayer::instance().getLevel() >= kStoreLevel) return openStore("kHeroEquipShop");
            g_scene->showTipByKey("recycle_store_level");
            return;
        case RecycleTab::kInscription:
            // A true result ends the jump here. Otherwise the other panel opens and the recycling
            // dialog closes through m_closeFun.
            if (GamePlayer::instance().checkOpenlvLimit(kInscriptions, true)) return;
            ViewUtil::jumpToPanel("LordEquipPanel", {{"tabs", 3}});
            return m_closeFun();
        case RecycleTab::kTactics: return;
    }
}

bool RecycleMultiNode::canTake(const BaseItemModel& item) const {
    // The cast gives null for an item that is no SpallItemModel, so both fragment tabs test the
    // pointer first.
    const auto* spall = dynamic_cast<const SpallItemModel*>(&item);
    // Until the list has arrived, isEquipped() and isEquipToEquip() can't be relied on for the
    // lord's items, so both of his tabs refuse everything.
    if (isOfLord() && !LordEquipManager::instance().hasInfor()) return false;
    switch (m_tab) {
        case RecycleTab::kHero: return spall && spall->isHeroSpall();
        case RecycleTab::kEquip: return item.isEquip() && !item.isEquipped();
        case RecycleTab::kFabao: return item.isFabao() && !item.isEquipped();
        case RecycleTab::kEquipSpall: return spall && spall->isEquipSpall();
        case RecycleTab::kLordEquip: return item.isLordEquip() && !item.isEquipped();
        case RecycleTab::kInscription: return item.isInscription() && !item.isEquipToEquip() && !item.isLocked();
        case RecycleTab::kTactics: return item.checkCommonType(ItemCommonType::kTactics) && item.getEquipCardId() == 0;
    }
    return false;
}

void RecycleMultiNode::putIn(const std::vector<int64_t>& uids) {
    const std::vector<size_t> empty = m_slots.getSlots(false);
    // The shorter list sets the limit: with two empty slots and three uids, the first two are put
    // in and the third is left out.
    for (size_t i = 0; i < std::min(empty.size(), uids.size()); ++i) m_slots.put(empty[i], uids[i]);
}

void RecycleMultiNode::choose() {
    PropChoosePanel::Args args = m_slots.offer(0);
    args.selectHandler = [this](const BaseItemModel&, int chosen, bool isChosen) -> PropChoosePanel::Answer {
        // With three empty slots, a fourth item is refused once three are chosen. An item that is
        // already chosen passes, so that it can be taken out again.
        const bool isFull = !isChosen && chosen >= static_cast<int>(m_slots.getSlots(false).size());
        return {.error = isFull ? Serialize::text("recycle_slots_lack") : ""};
    };
    args.confirmHandler = [this](const std::vector<int64_t>& uids, PropChoosePanel& chooser) {
        return putInChosen(uids, chooser);
    };
    if (m_tab == RecycleTab::kTactics) {
        // Sorts by quality, then stars, then id, all ascending, so the least valuable items come
        // first. The cast relies on canTake(), which admits nothing but tactics items on this tab.
        const auto key = [](const BaseItemModel& item) {
            return std::tuple(item.getQuality(), static_cast<const TacticsItemModel&>(item).getStar(), item.getId());
        };
        args.compare = [key](const BaseItemModel& a, const BaseItemModel& b) { return key(a) < key(b); };
    }
    dialogOwnerOf(*this).openDialog<PropChoosePanel>(std::move(args));
}

bool RecycleMultiNode::putInChosen(const std::vector<int64_t>& uids, PropChoosePanel& chooser) {
    // A uid whose item has left the bag doesn't count as precious.
    const bool isAnyPrecious = std::ranges::any_of(uids, [](int64_t uid) {
        const auto item = DepotManager::instance().getItemByUid(uid);
        return item && isPrecious(*item);
    });
    if (!isAnyPrecious) {
        putIn(uids);
        return true;
    }
    // The answer comes later, so nothing is put in yet, and the result false leaves the chooser
    // open behind the question.
    dialogOwnerOf(*this).openDialog<CostConfirmPanel>({
        .simple = Serialize::text("recycle_orange_tactics"),
        .notips = "tactics_recycle_tips",
        .okHandler =
            [this, uids, chooser = chooser.weak_from_this()] {
                putIn(uids);
                // The chooser may be gone when the player answers. The weak pointer keeps it from
                // being used after that.
                const auto open = std::dynamic_pointer_cast<Dialog>(chooser.lock());
                if (open) open->close();
            },
    });
    return false;
}

std::string RecycleMultiNode::getAutoFillRefusal() const {
    // The order matters: full slots are reported before the bag is searched. If nothing spare is
    // found, the second search without a filter tells a bag with only useful or precious items
    // from one with nothing suitable.
    if (m_slots.isFull()) return Serialize::text("recycle_slots_full");
    if (m_slots.canAutoFill(isSpare)) return "";
    return Serialize::text(m_slots.canAutoFill() ? "recycle_items_useful" : "recycle_items_lack");
}

void RecycleMultiNode::act() {
    std::vector<DepotManager::Unit> units;
    const std::vector<int64_t> uids = m_slots.getUids();
    for (const int64_t uid : uids) {
        const auto item = DepotManager::instance().getItemByUid(uid);
        // A stack goes as a whole: 30 fragments in one slot are sent with the count 30. Other
        // items are sent with 1.
        units.push_back({uid, item && isStack() ? item->getCount() : 1});
    }
    // Fragments and equipment are sent without an operation, the other tabs with kSell.
    const auto operation =
        isStack() || m_tab == RecycleTab::kEquip ? std::nullopt : std::optional(ItemOperation::kSell);
    // The units are copied into the handler, so the request contains what was in the slots when
    // the preview opened. The price stays at its default of 0, so the handler ignores its
    // argument.
    g_scene->openDialog<RecyclePreviewPanel>({
        .reborn = false,
        .uids = uids,
        .handler = [units, operation](int) { DepotManager::instance().onSellItemNewRequest(units, operation); },
    });
}
