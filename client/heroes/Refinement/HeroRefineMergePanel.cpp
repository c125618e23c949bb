/*
 * Shows the recipe of the item that a hero needs in one position, and has it made. A tap leads to
 * merge(), which shows a tip, sends the request, or first asks whether fragments may replace
 * missing materials. The reply stores the new item in `m_merged`; wearNext() then waits until the
 * bag holds it and moves on to the wear dialog. The reply and the bag update can come in either
 * order, so both call wearNext().
 */
#include <algorithm>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroPlace.h"
#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Refinement/RefineDisplay.h"
#include "Refinement/RefineUtil.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "platform/Widgets.h"
#include "shared/lord/PlayerAttr.h"

// The dialog that makes an item for a position of a hero's refinement (合成). The item 百工料 can replace some of the
// materials.
class HeroRefineMergePanel : public Dialog, public HeroObserver, public DepotObserver, public PlayerObserver {
public:
    using Args = HeroPlace;
    explicit HeroRefineMergePanel(Args args) : m_place(args) { fileName = "GameScene/NodeUI/HeroTrainSynthesis"; }

    void onRefineMergeReply(int itemId) override;
    void itemUpdate(const RewardList& gains) override;
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override {
        if (attrId == PlayerAttr::gold) refresh();
    }

protected:
    void initNode() override;

private:
    // Asks anew on each call, so the result follows the hero's current refinement. The hero must
    // exist.
    int itemId() const { return RefineUtil::getCurrentItem(mustExist(m_place.getHero()), m_place.pos); }
    void refresh();
    void showMaterial(ItemNode& cell, int itemId, int64_t needed);
    void merge();
    void ask(const RefineWorth::Merge& merge);
    void wearNext();

    const HeroPlace m_place;
    int m_merged = 0;  // the item that was just made; it may not be in the bag yet
};
REGISTER_DIALOG(HeroRefineMergePanel, "HeroRefine.HeroRefineMergePanel");

void HeroRefineMergePanel::initNode() {
    // Leaves before any handler or observer is set up, since those rely on an existing hero.
    if (!m_place.getHero()) return addOpenCallBack([this] { close(); });
    need("merge").onTap([this] { merge(); });
    refresh();
    observe(HeroManager::instance());
    observe(DepotManager::instance());
    observe(GamePlayer::instance());
}

void HeroRefineMergePanel::refresh() {
    showRefineItem(*m_csNode, mustExist(m_place.getHero()), itemId());
    const auto row = RefinementItemAttributeConfig::find(itemId());
    // Entry 0 of `need_item` is the price, entries 1 and 2 are the materials. With fewer than
    // three, the button, price and materials stay as they are.
    if (!row || row->need_item.size() < 3) return;
    // Changes only the look: merge() checks again and answers a tap with a tip if the item can't
    // be made.
    need<Button>("merge").setEnabledLook(RefineUtil::getMerge(itemId()).isPossible);
    need<Price>("price").show({row->need_item[0].first, row->need_item[0].second});
    for (const size_t i : {1, 2})
        showMaterial(need<ItemNode>("material" + std::to_string(i)), row->need_item[i].first, row->need_item[i].second);
}

void HeroRefineMergePanel::showMaterial(ItemNode& cell, int itemId, int64_t needed) {
    cell.initItem(itemId);
    cell.showNeedNum(needed);
    const auto row = MaterialSourceConfig::find(itemId);
    if (!row || row->source.empty()) return cell.setTouchEnable(true);
    cell.onTap([place = m_place, itemId] {
        g_scene->openDialog("HeroRefine.HeroRefineGetWayPanel",
                            {{"heroId", place.heroId}, {"pos", place.pos}, {"itemId", itemId}});
    });
}

void HeroRefineMergePanel::merge() {
    const RefineWorth::Merge merge = RefineUtil::getMerge(itemId());
    if (!merge.isPossible) return g_scene->showTipByKey("HeroRefine_noItem");
    if (merge.fragments > 0) return ask(merge);
    HeroManager::instance().onRefineMergeRequest(itemId());
}

void HeroRefineMergePanel::ask(const RefineWorth::Merge& merge) {
    std::string names;
    // Each name follows a tag with its quality, and an A0 tag comes before each separator. Items X
    // of quality 3 and Y of quality 4 give Q3, X, A0, separator, Q4, Y; a single item gets no
    // separator.
    for (const int id : merge.replaced) {
        if (!names.empty()) names += "<A0>、";
        names += "<Q" + std::to_string(ItemUtil::getQuality(id)) + ">" + ItemUtil::getName(id);
    }
    constexpr int kFragment = RefineWorth::kFragment;
    const auto held = DepotManager::instance().getItemOrResCount(kFragment);
    // Both handlers keep the item id from this moment and don't use the panel. `check` works out
    // the merge anew instead of reusing `merge`, because the bag can change while the question is
    // open.
    g_scene->openDialog<CostConfirmPanel>(
        {.cost = merge.fragments,
         .costId = kFragment,
         .desc = Serialize::format("HeroRefine_exchange", names),
         .note = Serialize::format("HeroRefine_fragments", ItemUtil::getName(kFragment), held),
         .notips = "HeroRefineExchange",
         .fileName = "GameScene/NodeUI/HeroTrainProblem",
         .okHandler = [id = itemId()] { HeroManager::instance().onRefineMergeRequest(id); },
         .check = [id = itemId()] { return RefineUtil::getMerge(id).isPossible; }});
}

void HeroRefineMergePanel::onRefineMergeReply(int itemId) {
    m_merged = itemId;
    wearNext();
}

void HeroRefineMergePanel::itemUpdate(const RewardList&) {
    wearNext();
    setTimer(0.02f, [this] { refresh(); }, "refine_merge_item_update");
}

// If the hero can wear the new item, opens the dialog for it as soon as the item is in the bag.
void HeroRefineMergePanel::wearNext() {
    // Keeps `m_merged` while the item is missing from the bag, so that the next bag update tries
    // again.
    if (m_merged == 0 || DepotManager::instance().getItemCount(m_merged) == 0) return;
    // Cleared before the wear check, so each reply is handled once. If the hero can't wear the
    // item, this dialog simply stays open.
    m_merged = 0;
    if (!RefineUtil::isCanWear(mustExist(m_place.getHero()), m_place.pos)) return;
    g_scene->openDialog("HeroRefine.HeroRefineWearPanel", {{"heroId", m_place.heroId}, {"pos", m_place.pos}});
    close();
}
