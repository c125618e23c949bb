/*
 * Shows the tasks of the decree pass, as a list on a page and one by one in a dialog, and lets the
 * player accept, claim or replace them. Both views fill their common elements through showTask and
 * claim through the same function, so a task looks and acts alike in both. Replacing tasks goes
 * through up to two questions: one about losing running tasks, then one about the price if no free
 * refresh is left. Tasks are passed around by id, and their state is read from the pass each time.
 */
#include <ranges>

#include "Decree/DecreePage.h"
#include "Dialog.h"
#include "Item/ItemNodes.h"
#include "Item/ItemRow.h"
#include "Metadatas/ArgConfig.h"
#include "NodeView.h"
#include "Player/SecondsUntil.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Art.h"
#include "platform/DrawnNodes.h"
#include "platform/Widgets.h"
#include "shared/activities/DecreeTables.h"
#include "shared/items/ItemIds.h"

using TaskState = ActivitykDecreeTask::TaskState;

namespace {

// Returns the reason if the player can't accept more tasks today, otherwise an empty text.
std::string whyNoMoreToday(const ActivitykDecreeTask& pass) {
    return pass.getHasFinishTaskNum() < ActivitykDecreeTask::kTasksADay
               ? ""
               : Serialize::format("Decree_enoughToday", ActivitykDecreeTask::kTasksADay);
}

// Returns why no task can be accepted now, or an empty text if one can. The limit of the day comes
// before the limit on tasks running at once, since finishing a running task doesn't help against
// the first.
std::string whyNotAccept() {
    const ActivitykDecreeTask* pass = DecreePage::pass();
    if (!pass) return Serialize::text("Decree_none");
    if (const std::string why = whyNoMoreToday(*pass); !why.empty()) return why;
    // The number can drop below zero, so the test is for more than zero.
    return pass->getTaskCanReceiveNum() > 0 ? "" : Serialize::text("Decree_enoughAtOnce");
}

// Shows a task in its row or in its dialog. Both layouts contain the elements that this function fills.
void showTask(const Node& view, const DecreeTaskConfig& task, const ActivitykDecreeTask& pass) {
    // The state decides which of the elements claim, accept, running and over is visible. The
    // states exclude each other, so at most one of them shows.
    const TaskState state = pass.getTaskState(task.id);
    auto& name = view.need<Label>("name");
    name.setString(task.name);
    name.setColorId("Q" + std::to_string(task.quality));
    view.need<Label>("points").setString(Serialize::format("Decree_taskPoints", task.points));
    view.need<Label>("des").setString(task.des);
    view.need<Art>("order").setTones("quality" + std::to_string(task.quality));
    view.need<ItemRow>("rewards").show(rewardsOf(task.reward));
    view.need("claim").setVisible(state == TaskState::kFinished);
    auto& accept = view.need<Button>("accept");
    accept.setVisible(state == TaskState::kOffered);
    // Copies the id, because the handler runs long after the reference to the row was passed in.
    onTapIf(accept, whyNotAccept, [id = task.id] { DecreePage::pass()->onReceiveTaskRequest(id); });
    view.need("running").setVisible(state == TaskState::kRunning);
    view.need("over").setVisible(state == TaskState::kOverTime);
}

// Sends the request only while the task is finished and its reward not taken, so a tap on an
// outdated view does nothing.
void claim(int task) {
    ActivitykDecreeTask* pass = DecreePage::pass();
    if (pass && pass->getTaskState(task) == TaskState::kFinished) pass->onGetTaskRewardRequest(task);
}

}  // namespace

// ---------------------------------------------------------------- dialog of a task

class DecreeTaskItemGetPanel : public Dialog, public ActivityManagerObserver, public ActivityObserver {
public:
    struct Args {
        int id = 0;
        FIELDS(id);
    };
    explicit DecreeTaskItemGetPanel(Args args) : m_task(args.id) { fileName = "MenuScene/NodeUI/DecreeTaskItemGet"; }
    // Any change redraws the whole dialog, while the regular update touches only the time.
    void onActivityChanged(int) override { refresh(); }
    void onUpdateActivity(int) override { refreshTime(); }

protected:
    void initNode() override;

private:
    void refresh();
    void refreshTime();
    const int m_task;
};
REGISTER_DIALOG(DecreeTaskItemGetPanel, "NewActivity.DecreeTaskItemGetPanel");

void DecreeTaskItemGetPanel::initNode() {
    need("claim").onTap([this] { claim(m_task); });
    observe(ActivityManager::instance());
    // The pass may have ended before the dialog opens. Then refresh returns early as well, and the
    // elements stay as the layout has them.
    if (DecreePage::pass()) observe(*DecreePage::pass());
    refresh();
}

void DecreeTaskItemGetPanel::refresh() {
    const ActivitykDecreeTask* pass = DecreePage::pass();
    const auto task = DecreeTaskConfig::find(m_task);
    if (!pass || !task) return;
    // Once the reward is taken there is nothing left to do here, so the reply to a claim also
    // closes the dialog.
    if (pass->getTaskState(m_task) == TaskState::kTaken) return close();
    showTask(*this, *task, *pass);
    need<Label>("progress")
        .setString(std::to_string(pass->getTaskProgress(m_task)) + "/" + std::to_string(task->progress));
    refreshTime();
}

void DecreeTaskItemGetPanel::refreshTime() {
    const ActivitykDecreeTask* pass = DecreePage::pass();
    const auto task = DecreeTaskConfig::find(m_task);
    if (!pass || !task) return;
    // The clock of an offered task hasn't started, so the full time that the task allows is shown
    // instead of the time left.
    const bool isOffered = pass->getTaskState(m_task) == TaskState::kOffered;
    need<Label>("time").setString(
        formatTime("H:M:S", isOffered ? task->time : secondsUntil(pass->getTaskEndTime(m_task))));
}

// ---------------------------------------------------------------- list of tasks

namespace {

class ActivityDecreeTaskItem : public NodeView {
public:
    ActivityDecreeTaskItem() { fileName = "MenuScene/NodeUI/DecreeTaskItem"; }
    void setModel(int task);

protected:
    void initNode() override;

private:
    int m_task = 0;
};

void ActivityDecreeTaskItem::setModel(int task) {
    m_task = task;
    const ActivitykDecreeTask* pass = DecreePage::pass();
    const auto row = DecreeTaskConfig::find(task);
    // The id is stored before this check, so the taps set in initNode always refer to the latest
    // task.
    if (!pass || !row) return;
    showTask(*this, *row, *pass);
    const TaskState state = pass->getTaskState(task);
    need<ThemeBox>("bg").setLook(state == TaskState::kFinished ? Look::ListRowSelected : Look::ListRow);
    // Progress may go beyond the goal; the row caps it, so 7 of 5 shows as 5 of 5.
    const int done = std::min(pass->getTaskProgress(task), row->progress);
    need<Label>("progress").setRichText(Serialize::format("Decree_progress", done, row->progress));
    constexpr int kMinute = 60;
    // As in the dialog, an offered task shows the time it will allow.
    const int64_t left = state == TaskState::kOffered ? row->time : secondsUntil(pass->getTaskEndTime(task));
    auto& time = need<Label>("time");
    time.setVisible(state == TaskState::kOffered || state == TaskState::kRunning);
    // Rounds up to whole minutes: 61 seconds give (61 + 59) / 60 = 2, 60 seconds give 1, and a
    // running task with one second left still shows 1 instead of 0.
    time.setString(Serialize::format("Decree_minutes", (left + kMinute - 1) / kMinute));
    time.setColorId(state == TaskState::kRunning ? "A6" : "New3");
}

void ActivityDecreeTaskItem::initNode() {
    need("bg").onTap([this] { g_scene->openDialog<DecreeTaskItemGetPanel>({.id = m_task}); });
    need("claim").onTap([this] { claim(m_task); });
}

// ---------------------------------------------------------------- new tasks

int officeLimit() { return static_cast<int>(ArgConfig::getNumber("decree_office_limit")); }

// Uses a free refresh at once if there is one. Otherwise it asks the player to confirm the price
// in diamonds.
void payForTasks() {
    ActivitykDecreeTask* pass = DecreePage::pass();
    if (!pass) return;
    if (pass->getRefreshTimes() > 0) return pass->onRefreshTaskRequest();
    // The price is fixed when the question opens, so the amount shown is the amount that canPay
    // checks later.
    const int cost = pass->getRefreshCost();
    // Warns a player who can't accept more tasks today, since new tasks would be of no use until
    // the next day. The refresh is still allowed.
    const std::string note = whyNoMoreToday(*pass);
    g_scene->openDialog<CostConfirmPanel>({
        .cost = cost,
        .desc = Serialize::text("Decree_refreshList"),
        .note = note,
        // With a note, the question opens even if the player has switched it off.
        .notips = note.empty() ? "StoreCommon58" : "",
        .okHandler =
            [cost] {
                if (canPay({{ItemId::kDiamond, cost}})) DecreePage::pass()->onRefreshTaskRequest();
            },
        .check = [] { return DecreePage::pass() != nullptr; },
    });
}

// New tasks replace the list, so a finished task has to be claimed first; otherwise the player
// could lose its reward.
std::string whyNotRefresh() {
    const ActivitykDecreeTask* pass = DecreePage::pass();
    if (!pass) return Serialize::text("Decree_none");
    return pass->hasTask(TaskState::kFinished) ? Serialize::text("Decree_claimFirst") : "";
}

// Without a running task this goes straight on to payForTasks. With one, the player first confirms
// the loss, and payForTasks runs as the answer; it may then open the question about the price.
void refreshTasks() {
    const ActivitykDecreeTask* pass = DecreePage::pass();
    if (!pass->hasTask(TaskState::kRunning)) return payForTasks();
    constexpr float kWidth = 500;
    g_scene->openDialog<CostConfirmPanel>(
        {.simple = Serialize::text("Decree_loseRunning"), .width = kWidth, .okHandler = payForTasks});
}

}  // namespace

// The page of tasks. The player accepts tasks here, or replaces them with new ones.
class ActivityDecreeTaskNode : public DecreePage {
public:
    ActivityDecreeTaskNode() { fileName = "MenuScene/NodeUI/DecreeTask"; }
    void onEnter() override;
    void onUpdateActivity(int activityId) override;

protected:
    void show(const ActivitykDecreeTask& pass) override;

private:
    void refreshList(const ActivitykDecreeTask& pass);
};
REGISTER_VIEW(ActivityDecreeTaskNode, "NewActivity.ActivityDecreeTaskNode");

void ActivityDecreeTaskNode::onEnter() {
    DecreePage::onEnter();
    auto& ring = need<ProgressRing>("ring");
    // Fills the ring from empty to its value when the page opens. With 40 points and a limit of
    // 200, it stands at 100 * 0.5 * 40 / 200 = 10 percent halfway and ends at 20. The pass is
    // fetched on each step, as it may end during the animation.
    ring.runAction(tween(1, [&ring](float part) {
        if (pass())  // null if the pass has ended
            ring.setPercent(100 * part * static_cast<float>(pass()->getOfficeNum()) /
                            static_cast<float>(officeLimit()));
    }));
}

void ActivityDecreeTaskNode::show(const ActivitykDecreeTask& pass) {
    DecreePage::show(pass);
    need<Label>("office").setRichText(Serialize::format("Decree_share", pass.getOfficeNum(), officeLimit()));
    need<Label>("today").setRichText(
        Serialize::format("Decree_today", pass.getHasFinishTaskNum(), ActivitykDecreeTask::kTasksADay));
    const int free = pass.getRefreshTimes();
    auto& refresh = need<Button>("refresh");
    refresh.setString(free > 0 ? Serialize::format("Decree_refreshFree", free) : Serialize::text("Decree_refresh"));
    onTapIf(refresh, whyNotRefresh, refreshTasks);
    // The countdown to the next free refresh makes sense only while the number of free ones is
    // below its maximum.
    need("next").setVisible(free < ActivitykDecreeTask::getMaxRefreshTimes());
    refreshList(pass);
}

void ActivityDecreeTaskNode::onUpdateActivity(int) {
    ActivitykDecreeTask* model = pass();
    if (!model) return;
    // At the maximum no further refresh is due, so without the first condition an expired
    // countdown would cause needless requests.
    if (model->getRefreshTimes() < ActivitykDecreeTask::getMaxRefreshTimes() && model->getRefreshLeftTime() == 0)
        model->updateInfo();  // one more free refresh is available now
    refreshList(*model);
}

// Also called each second, because the rows show the remaining time, and tasks whose time is over move to the end.
void ActivityDecreeTaskNode::refreshList(const ActivitykDecreeTask& pass) {
    need<Label>("next.time").setString(formatTime("H:M:S", pass.getRefreshLeftTime()));
    // getTurnDatas filters and sorts again on each call, which is what moves rows whose state has
    // changed.
    showRows<ActivityDecreeTaskItem>(need("tray.scrollView"), pass.getTurnDatas());
}
