/*
 * Builds the main dialog of the decree pass and a small dialog that lists the points each level
 * needs. The main dialog first checks whether a pass is running; without one it shows only a
 * notice and sets up nothing else. Otherwise it adds the two tabs, starts observing, fills the red
 * dots and the remaining time, and opens the rewards. Later changes refresh the dots, and updates
 * refresh the time.
 */
#include <ranges>

#include "Decree/DecreePage.h"
#include "Dialog.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "shared/activities/DecreeTables.h"

// The dialog of the decree pass (政令), with a page for the rewards of its levels and a page for its tasks.
class ActivityDecreeMainPanel : public Dialog, public ActivityManagerObserver, public ActivityObserver {
public:
    struct Args {
        int activityId = 0;  // passed by the button; not used
        FIELDS(named("queue", activityId));
    };
    explicit ActivityDecreeMainPanel(const Args&) { fileName = "MenuScene/NodeUI/DecreeMain"; }
    void onActivityChanged(int activityId) override;
    void onUpdateActivity(int activityId) override;
    void onActivityEnded(int) override {
        g_scene->showTipByKey("activity_FestivalPanel_3");
        close();
    }

protected:
    void initNode() override;
};
REGISTER_DIALOG(ActivityDecreeMainPanel, "NewActivity.ActivityDecreeMainPanel");

void ActivityDecreeMainPanel::initNode() {
    // A pass that exists but isn't updating is treated like no pass at all.
    const bool isThere = DecreePage::pass() && DecreePage::pass()->isUpdating();
    need("none").setVisible(!isThere);
    need("time").getParent()->setVisible(isThere);  // the parent also contains the clock symbol
    for (const char* tab : {"dashang", "renwu"}) need(tab).setVisible(isThere);
    if (!isThere) return;
    // The page names are string literals, so the handler can keep the bare pointer.
    const auto addTab = [this](const char* name, const char* page) {
        addTabButton(name, need(name), [this, page] { return openTabNode(page) != nullptr; });
    };
    addTab("dashang", "NewActivity.ActivityDecreeRewardNode");
    addTab("renwu", "NewActivity.ActivityDecreeTaskNode");
    observe(ActivityManager::instance());
    // The pass can't be null here, because the early return above covers that case.
    observe(*DecreePage::pass());
    // Fills the dots and the time at once, without waiting for the first notification.
    onActivityChanged(NewActivityType::kDecreeTask);
    onUpdateActivity(NewActivityType::kDecreeTask);
    // Must follow addTab, which creates the button that is selected here.
    selectTabButton("dashang");
}

// The manager also reports other activities, so changes with a different id are ignored.
void ActivityDecreeMainPanel::onActivityChanged(int activityId) {
    const ActivitykDecreeTask* pass = DecreePage::pass();
    if (activityId != NewActivityType::kDecreeTask || !pass) return;
    refreshRedDot(need("dashang"), pass->hasDecreeRewardCanReceive());
    refreshRedDot(need("renwu"), pass->hasTask(ActivitykDecreeTask::TaskState::kFinished));
}

void ActivityDecreeMainPanel::onUpdateActivity(int) {
    if (const ActivitykDecreeTask* pass = DecreePage::pass())
        need<Label>("time").setString(formatDTime(Serialize::text("activity_BaseTabs_1_c"), pass->getLeftTime()));
}

// ---------------------------------------------------------------- points of each level

namespace {
class ActivityDecreeTaskLvInfo : public NodeView {
public:
    ActivityDecreeTaskLvInfo() { fileName = "MenuScene/NodeUI/DecreeTaskLvInfo"; }
    void setModel(const DecreeRewardConfig& row) {
        need<Label>("text").setRichText(Serialize::format("Decree_levelPoints", row.level, row.points));
    }
};
}  // namespace

class ActivityDecreeTaskLvPanel : public Dialog {
public:
    ActivityDecreeTaskLvPanel() {
        fileName = "MenuScene/NodeUI/DecreeTaskLv";
        isQuickExit = true;
    }

protected:
    void initNode() override {
        // The table has a row for each track of a level, so without this filter each level would
        // be listed twice.
        const auto isFree = [](const DecreeRewardConfig& row) { return row.track == ActivitykDecreeTask::kFree; };
        showRows<ActivityDecreeTaskLvInfo>(need("scrollView"), DecreeRewardConfig::rows() | std::views::filter(isFree));
    }
};
REGISTER_DIALOG(ActivityDecreeTaskLvPanel, "NewActivity.ActivityDecreeTaskLvPanel");
