/*
 * Stores the progress of tasks by row id and lets the task and exchange rows ask back for it and
 * for the days that are open. A full reply replaces the stored progress, while a push changes
 * single records and also sets the states of their rows. After the base class has handled a
 * message, the ids named in it decide whether the panel of the first wins is queued as a pop-up.
 * The remaining methods choose the default day and the views of the page.
 */
#include "Gifts/ActOpenTaskQueueModel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Activity/ActivityManager.h"
#include "Missions/Achieve.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "Unlocks/GuideManager.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "platform/Application.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"

static const QueueActivity<ActOpenTaskQueueModel> targets("OpenTask");

namespace {

// Relies on the rows being created by initRows() of this class or of a derived one, so that their
// queue has this type.
const ActOpenTaskQueueModel& queueOf(const ActivityBaseModel& row) {
    return static_cast<const ActOpenTaskQueueModel&>(row.getQueue());
}

// Opens ActivityRookiePanel when no other dialog is open, for example after the fight that has changed the progress.
void showRookieActivity(const ActOpenTaskModel& row) {
    const GuideManager& guide = GuideManager::instance();
    // All three conditions must hold to suppress the panel. A lord above kActRookieOpenLevel gets
    // it even during an early guide step.
    if (guide.isInGuide() && guide.getGuideStep() <= kActRookieOpenGuideId &&
        GamePlayer::instance().getLevel() <= kActRookieOpenLevel)
        return;
    // There is only one panel, even if several rows have changed. It shows a row whose reward can be taken, or
    // otherwise the row that changed first.
    const auto open = [activityId = row.getQueue().getId(), rowId = row.getId()]() -> Node* {
        // Only ids are captured, because the pop-up can open much later. The activity is looked up
        // again then, and null is returned if it is gone.
        const ActivityQueueBaseModel* queue = ActivityManager::instance().getQueueById(activityId);
        if (!queue) return nullptr;
        int shown = rowId;
        // The last match wins: if row 3 has changed and the special rows 5 and 7 can be taken, the
        // panel shows 7.
        for (const auto& [id, other] : queue->getAllObjects()) {
            if (isSpecialAchieve(id) && other->isOpening()) shown = id;
        }
        return g_scene->openDialog("Activity.ActivityRookiePanel", {{"activityId", activityId}, {"rowId", shown}});
    };
    // The pop-up is added in the next frame, after the other messages have been handled. One of them may open the
    // result of the fight.
    Application::instance().post([open] {
        PopDialogManager::instance().addPopDialog({.name = "Activity.ActivityRookiePanel",
                                                   .func = open,
                                                   .scenes = {"MenuScene", "WorldScene"},
                                                   .onlyone = true,
                                                   .bCheck = true});
    });
}

}  // namespace

// ---------------------------------------------------------------- tasks and exchanges

bool ActOpenTaskModel::isValid() const { return !isSpecialAchieve(getId()) && queueOf(*this).isOpenOn(m_row.open_num); }
// The server's word counts here; the progress number isn't compared with the target.
bool ActOpenTaskModel::isReached() const { return queueOf(*this).isDone(getId()); }
int64_t ActOpenTaskModel::getCurNum() const { return queueOf(*this).getCurNum(getId()).value_or(0); }

bool ActOpenTaskExchangeModel::isValid() const { return queueOf(*this).isOpenOn(m_row.open_num); }

// ---------------------------------------------------------------- activity

void ActOpenTaskQueueModel::initRows() {
    addRows<ActOpenTaskModel, OpenTaskConfig>();
    addExchanges<ActOpenTaskExchangeModel, OpenTaskExchangeConfig>();
}

void ActOpenTaskQueueModel::setCurNum(const ActivityInfo& info) {
    if (const auto* reply = info.as<msg::msgs12008>()) {
        // The reply is complete, so tasks that it doesn't mention must lose their old progress.
        m_progress.clear();
        for (const auto& task : reply->task_list()) m_progress[task.id()].number = task.num();
        // An id that is only in this list gets a new entry with the number 0 and is still done.
        for (const int id : reply->complete_list()) m_progress[id].isDone = true;
    } else if (const auto* push = info.as<msg::msgs11901>()) {
        for (const msg::msgprogress& record : push->progress_list()) {
            const auto state = static_cast<AchieveState>(record.state());
            // The progress is stored even if no row has this id. A task whose reward has been
            // taken gets isDone = false, and its row is marked as completed below instead.
            m_progress[record.id()] = {record.num(), state == AchieveState::kHaseFinish};
            // A finished task whose reward waits is set to kLocked as well. The difference from an
            // unfinished one lies in isDone, which isReached() returns.
            if (ActivityBaseModel* row = getObject(record.id()))
                row->setState(state == AchieveState::kHaseReward ? ActObjectState::kCompleted
                              : state == AchieveState::kGiveUp   ? ActObjectState::kInvalid
                                                                 : ActObjectState::kLocked);
        }
    }
}

void ActOpenTaskQueueModel::applyInfo(const ActivityInfo& info, bool isWhole) {
    // Has to come first, because the loop below tests row states that this message may change.
    ActivityQueueBaseModel::applyInfo(info, isWhole);
    std::vector<int> news;
    if (const auto* reply = info.as<msg::msgs12008>())
        news.assign(reply->complete_list().begin(), reply->complete_list().end());
    else if (const auto* push = info.as<msg::msgs11901>())
        for (const msg::msgprogress& record : push->progress_list()) news.push_back(record.id());
    // A full reply contributes only finished tasks, but a push contributes each record, so mere
    // progress can also bring up the panel. Rows that are completed or invalid don't.
    for (const int id : news) {
        const auto* row = static_cast<const ActOpenTaskModel*>(getObject(id));
        if (row && isSpecialAchieve(id) && (row->isLocked() || row->isOpening())) showRookieActivity(*row);
    }
}

std::optional<int64_t> ActOpenTaskQueueModel::getCurNum(int rowId) const {
    // Ids below 1 are read as row 1, so a call with 0 gets the progress of the first task.
    return valueIn(m_progress, std::max(rowId, 1)).number;
}
bool ActOpenTaskQueueModel::isDone(int rowId) const { return valueIn(m_progress, rowId).isDone; }

std::optional<int64_t> ActOpenTaskQueueModel::getPayNum() const {
    int64_t max = 0;
    // Goes through the rows, so stored progress without a row doesn't count. Progress of 2, 5 and
    // 3 gives 5, and no rows give 0.
    for (const auto& [id, row] : getAllObjects()) max = std::max(max, valueIn(m_progress, id).number);
    return max;
}

// ---------------------------------------------------------------- page and rows

std::string ActOpenTaskQueueModel::getGroupName(int day) const {
    return Serialize::format("activity_ActOpen_1_c", day);
}

int ActOpenTaskQueueModel::getDefaultGroup() const {
    // With seven days, the third day gives 3 and the ninth gives 7.
    return std::min(getActivityCreateDays(), static_cast<int>(getGroups().size()));
}

std::string ActOpenTaskQueueModel::getUITypeName(int tab) const {
    // A single group needs no day tabs and keeps the page of the base class.
    return getGroups().size() > 1 ? "Activity.ActivityBaseTabsUI" : ActivityQueueBaseModel::getUITypeName(tab);
}

std::string ActOpenTaskQueueModel::getCSFileName(int tab) const {
    // Only whether a panel is configured matters here; its name isn't used.
    return getConfig().panel.empty() ? ActivityQueueBaseModel::getCSFileName(tab)
                                     : "MenuScene/NodeUI/ActivitySevenDays";
}

std::string ActOpenTaskQueueModel::getItemName(ActRowKind kind) const {
    return kind == ActRowKind::kReward ? "Activity.ActivityOpenTaskItemView"
                                       : ActivityQueueBaseModel::getItemName(kind);
}
