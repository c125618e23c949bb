/*
 * Lists the elite stages that drop one material and leads the player to them. The panel looks the
 * material up by its item id, draws its head and makes a row for each stage; when the bag changes,
 * it draws the head again. A tap on a row checks the stage's lock, then opens the stage's
 * confirmation dialog with a callback for the way back. The callback needs the hero and the
 * position, so both travel through the panel into each row.
 */
#include "Bag/DepotManager.h"
#include "Campaign/GameStageManager.h"
#include "Campaign/StageConfirmPanel.h"
#include "Dialog.h"
#include "Hero/HeroPanel.h"
#include "Hero/HeroPlace.h"
#include "NodeUI.h"
#include "Refinement/RefineDisplay.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/Number.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "shared/heroes/RefineTables.h"

// The dialog with the elite stages in which the player can get a material. After a fight, HeroRefineMergePanel opens
// again.
class HeroRefineGetWayPanel : public Dialog, public DepotObserver {
public:
    // The panel itself reads only `itemId`; the hero and the position are passed on to the rows.
    struct Args : HeroPlace {
        int itemId = 0;
        MORE_FIELDS(HeroPlace, itemId);
    };
    explicit HeroRefineGetWayPanel(Args args) : m_args(args) {
        fileName = "GameScene/NodeUI/HeroTrainItemGet";
        isQuickExit = true;
    }
    void itemUpdate(const RewardList&) override;

protected:
    void initNode() override;

private:
    const Args m_args;
};
REGISTER_DIALOG(HeroRefineGetWayPanel, "HeroRefine.HeroRefineGetWayPanel");

class HeroRefineGetWayItemView : public NodeUI {
public:
    explicit HeroRefineGetWayItemView(HeroPlace place) : m_place(place) {
        fileName = "GameScene/NodeUI/HeroTrainItemFrom";
    }
    void setModel(const std::pair<int, int>& source);  // a stage, and how many of the material it drops

private:
    void go(int stageId) const;
    const HeroPlace m_place;
};

void HeroRefineGetWayPanel::initNode() {
    const auto row = MaterialSourceConfig::find(m_args.itemId);
    // Without a table row there is nothing to list, so the dialog closes once it has opened and
    // doesn't observe the bag.
    if (!row) return addOpenCallBack([this] { close(); });
    showRefineHead(*m_csNode, m_args.itemId);
    auto& list = need<ScrollView>("scrollView");
    showRows<HeroRefineGetWayItemView>(list, row->source, HeroPlace(m_args));
    fitToList(*m_csNode, list);
    observe(DepotManager::instance());
}

void HeroRefineGetWayPanel::itemUpdate(const RewardList&) {
    setTimer(1, [this] { showRefineHead(*m_csNode, m_args.itemId); }, "refine_way_item_update");
}

void HeroRefineGetWayItemView::setModel(const std::pair<int, int>& source) {
    const auto& [stageId, count] = source;
    const auto stage = StageEliteConfig::find(stageId);
    if (!stage) return;
    need<Label>("stage").setString(
        Serialize::format("HeroRefine_source", Number::numberToWord(stage->chapter_id), stage->name));
    need<Label>("count").setString("×" + std::to_string(count));
    need("go").onTap([this, id = stageId] { go(id); });
}

void HeroRefineGetWayItemView::go(int stageId) const {
    constexpr auto kElite = GameStageManagerStageType::kMliteStage;
    GameStageManager& campaign = GameStageManager::instance();
    const GameStage* stage = campaign.getStage(stageId, kElite);
    if (!stage) return;
    // For a locked stage, the player gets the reason as a tip and no dialog.
    if (const GameStage::Lock lock = stage->isLock()) return void(g_scene->showTips(lock.reason));
    // Captures the place by value, because this row may be gone when the callback runs. HeroPanel
    // gets its refinement tab and, as a nested dialog, the merge panel for the same position.
    const auto comeBack = [place = m_place] {
        HeroPanel::Args panel{.heroId = place.heroId, .tab = "refine"};
        panel.openDialog.name = "HeroRefine.HeroRefineMergePanel";
        panel.openDialog.arg = {{"heroId", place.heroId}, {"pos", place.pos}};
        Scene::addDelayDialog<HeroPanel>(panel);
    };
    g_scene->openDialog<StageConfirmPanel>({.stageId = stageId, .type = kElite, .from = {"HeroRefine", comeBack}});
    campaign.setStageType(kElite);
}
