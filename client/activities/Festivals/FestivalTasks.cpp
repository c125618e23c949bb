/*
 * Tells the festival and daily-task models which page, row view and layout to use, and what state
 * each tab reports. Most answers depend on isTaskTab(), which divides the tabs into tasks and
 * exchanges and which a derived festival can override. The lantern festival builds on the new-year
 * model, and the trial on the daily tasks, each replacing just what differs.
 */
#include "Festivals/FestivalTasks.h"

#include "Player/GamePlayer.h"
#include "Serialize.h"

// These four objects are not used by name. Constructing them at program start connects each model
// class with its name.
static const QueueActivity<ActNewYearQueueModel> newYear("NewYear");
static const QueueActivity<ActLanternFesQueueModel> lanterns("LanternFes");
static const QueueActivity<ActDailyTaskQueueModel> daily("DailyTask");
static const QueueActivity<ActKingTrialQueueModel> trial("KingTrial");

// ---------------------------------------------------------------- new year

bool ActNewYearQueueModel::isTaskTab(int tab) const {
    // A configured tab is judged by its ui_type, not by its position, so tab 3 with ui_type 1
    // shows tasks. Without a rule the tab number itself is compared: tab 1 shows tasks, tab 2
    // exchanges.
    const ActivityUIRuleConfig* rule = getUIConfig(tab);
    return (rule ? rule->ui_type : tab) == 1;
}

std::string ActNewYearQueueModel::getUITypeName(int tab) const {
    return isTaskTab(tab) ? "Activity.ActivityNewYearUI" : "Activity.ActivityNewYearExchangeUI";
}

std::optional<bool> ActNewYearQueueModel::getObjectStateByRuleIndex(int tab) const {
    // Tab 0 is tested by itself, because without a rule isTaskTab(0) is false and it would report
    // the state of the exchanges.
    return tab == 0 || isTaskTab(tab) ? ActOpenTaskQueueModel::getObjectStateByRuleIndex(tab)
                                      : getAllExchangeObjectState();
}

std::string ActNewYearQueueModel::getItemName(ActRowKind kind) const {
    // Exchanges need their own view, which follows the bag; other kinds keep the inherited one.
    return kind == ActRowKind::kExchange ? "Activity.ActivityNewYearExchangeItemView"
                                         : ActOpenTaskQueueModel::getItemName(kind);
}

std::string ActNewYearQueueModel::getSubCSFileName(ActRowKind kind) const {
    return kind == ActRowKind::kReward ? "MenuScene/NodeUI/ActivityFestivalTaskItem" : "";
}

// ---------------------------------------------------------------- lantern festival

std::optional<bool> ActLanternFesQueueModel::getAllObjectState() const {
    // The exchanges are asked first, and the inherited state is asked only if that test fails.
    return getAllExchangeObjectState() ? true : ActNewYearQueueModel::getAllObjectState();
}

std::optional<bool> ActLanternFesQueueModel::getObjectStateByRuleIndex(int tab) const {
    // The class name is needed here. A plain getAllObjectState() would call the override above,
    // and the exchanges would then influence the state of the task tab.
    return isTaskTab(tab) ? ActNewYearQueueModel::getAllObjectState() : getAllExchangeObjectState();
}

std::string ActLanternFesQueueModel::getName(int tab) const {
    // Tab 0 keeps the inherited name; the other tabs are named after their content.
    return tab == 0 ? ActNewYearQueueModel::getName(tab)
                    : Serialize::text(isTaskTab(tab) ? "Activity_lanternTasks" : "Activity_lanternExchange");
}

std::string ActLanternFesQueueModel::getCSFileName(int) const {
    return "MenuScene/NodeUI/ActivityFestivalLanternDecorate";
}

std::string ActLanternFesQueueModel::getSubCSFileName(ActRowKind kind) const {
    // Exchange rows get a lantern layout too, where the new-year model returns an empty name for
    // them.
    return kind == ActRowKind::kReward ? "MenuScene/NodeUI/ActivityFestivalLanternTaskItem"
                                       : "MenuScene/NodeUI/ActivityFestivalLanternItem";
}

// ---------------------------------------------------------------- daily tasks and trial

std::string ActDailyTaskQueueModel::getUITypeName(int) const {
    // The mode picks the page: kHappy uses the festival page with period and header, other modes
    // the plain one.
    return getFreshMode() == ActFreshMode::kHappy ? "Activity.ActivityNewYearUI" : "Activity.ActivityOneGroupUI";
}

// isOpenOn() compares with this value, so overriding it moves the whole schedule. If
// getServMergeDays() gives 3, the tasks of day 3 are open and those of day 2 are not, whatever the
// age of the server.
int ActKingTrialQueueModel::getActivityCreateDays() const { return GamePlayer::instance().getServMergeDays(); }
