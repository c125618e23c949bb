/*
 * Shows the bundles of the spring activity in a list, next to two counters and a button that sends
 * a blessing. Entering the page registers it with the depot, so a bag change leads through
 * itemUpdate() to refresh(), which rewrites the counters and sets up the button. Nothing is kept
 * between refreshes: each method asks spring() for the model again and does nothing of its own
 * when that is null. A pickup arrives separately and ends in the scene's reward display.
 */
#include <algorithm>
#include <nlohmann/json.hpp>

#include "Activity/ActivityBaseUI.h"
#include "Bag/DepotManager.h"
#include "Festivals/ActivityFestivalPanel.h"
#include "Festivals/SpringFestival.h"
#include "Metadatas/ArgConfig.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

// The page of the spring bundles (新春宝箱 and 新春祈福). It shows four bundles in each row. Each activity has its own
// layout, and some elements can be missing.
class ActivityNewSpringUI : public ActivityBaseUI, public DepotObserver {
public:
    using ActivityBaseUI::ActivityBaseUI;
    void onEnter() override;
    void refresh() override;
    void itemUpdate(const RewardList&) override { refresh(); }
    void onPickupActReward(int activityId, int rowId) override;

protected:
    void initNode() override;
    void refreshItemList(ScrollView& list, const ActivityQueueBaseModel& model) override;

private:
    ActSpringFestivalQueueModel* spring() const { return activity<ActSpringFestivalQueueModel>(); }
};
REGISTER_VIEW(ActivityNewSpringUI, "Activity.ActivityNewSpringUI");

void ActivityNewSpringUI::onEnter() {
    ActivityBaseUI::onEnter();
    // From here on a change in the depot reaches itemUpdate(), which would otherwise not run and
    // leave the held count stale.
    observe(DepotManager::instance());
}

void ActivityNewSpringUI::initNode() {
    const ActSpringFestivalQueueModel* model = spring();
    if (!model) return;
    if (Node* help = find("wenhao")) HelpTips::explainOnTap(*help, Serialize::text(model->getHelpTips()));
    if (Node* jump = find("jump")) {
        jump->onTap([this] {
            // The cast gives null if the page sits in another kind of dialog, and the tap then
            // does nothing. The tab number is read at the tap, not when the page is built.
            if (auto* festival = dynamic_cast<ActivityFestivalPanel*>(&dialogOwnerOf(*this)))
                festival->jumpTabByIndex(static_cast<int>(ArgConfig::getNumber("activity_54_ui")));
        });
    }
}

void ActivityNewSpringUI::refresh() {
    ActivityBaseUI::refresh();
    const ActSpringFestivalQueueModel* model = spring();
    if (!model) return;
    if (auto* blessing = find<Label>("zhufuzhi.num"))
        blessing->setString(std::to_string(model->getCurNum(1).value_or(0)));
    if (auto* held = find<Label>("songfu.text")) held->setString(Serialize::format("Activity_held", model->getHeld()));
    if (auto* send = find<Button>("songfu.button")) {
        // Gives the reason against sending, either that nothing is held or that no bundle is
        // locked any more. It calls spring() itself instead of keeping the pointer from refresh(),
        // so it judges the state at the time it runs.
        const auto getRefusal = [this]() -> std::string {
            if (!spring() || spring()->getHeld() <= 0) return Serialize::text("activity_AssassinsPanel_1_c");
            const auto isAhead = [](const auto& bundle) { return bundle.second->isLocked(); };
            const bool bringsMore = std::ranges::any_of(spring()->getAllObjects(), isAhead);
            return bringsMore ? "" : Serialize::text("Activity_blessedAll");
        };
        onTapIf(*send, getRefusal, [this] { spring()->requestUnlock(); });
    }
}

// If the number of bundles is unchanged, they stay in the list, because each ActivityBoxView updates itself.
void ActivityNewSpringUI::refreshItemList(ScrollView& list, const ActivityQueueBaseModel& model) {
    constexpr int kColumns = 4;
    // Only the counts are compared. With 8 bundles shown and 8 in the model the list stays as it
    // is; a ninth bundle clears it and builds all nine again.
    if (list.getItems().size() == model.getAllObjects().size()) return;
    list.clear();
    for (const auto& [id, row] : model.getAllObjects()) {
        const auto bundle =
            Registry::find("Activity.ActivityBoxView")
                ->make(
                    {{"activityId", model.getId()}, {"rowId", id}, {"file", model.getSubCSFileName(row->getKind())}});
        // With 10 bundles and four columns, two rows are full and the third holds two.
        list.pushNode(bundle, bundle->getContentSize(), kColumns);
    }
}

void ActivityNewSpringUI::onPickupActReward(int activityId, int rowId) {
    // Pickups of other activities are filtered out by id before the row is looked up, since a row
    // id alone doesn't tell which activity it belongs to. An unknown row gives null and shows
    // nothing.
    const ActivityBaseModel* row = activityId == m_args.activityId && spring() ? spring()->getObject(rowId) : nullptr;
    if (row) g_scene->showReward(row->getRewardList());
}
