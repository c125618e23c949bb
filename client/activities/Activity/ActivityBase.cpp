/*
 * Holds an activity's time window, derives its state from the server time and tells observers when
 * it starts, ends or changes. New times from the server go through setTime() to updateState(),
 * which everySecond() also calls, so a changed schedule and the mere passing of time lead to the
 * same start() and stop(). Names, pages and layouts come from config rows that the constructor
 * looks up by id. Subclasses mainly supply the reward state, which changed() turns into events for
 * the home screen.
 */
#include "Activity/ActivityBase.h"

#include <algorithm>

#include "Activity/ActivityManager.h"
#include "Home/MenuBtnStore.h"
#include "Player/GamePlayer.h"
#include "Player/SecondsUntil.h"
#include "Recharge/SystemManager.h"
#include "Serialize.h"
#include "Setting.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "Util/TimeText.h"
#include "proto/Activity.pb.h"

namespace {
// The fallback is static because the constructor keeps a reference to the result. An id without a
// row thus gets an empty config, which getClosedReason() recognizes by its id 0.
const ActivityTypeConfig& configOf(int id) {
    static const ActivityTypeConfig none{.fresh = ActFreshMode::kNone};
    const auto row = ActivityTypeConfig::find(id);
    return row ? *row : none;
}
const ActivityTimeConfig& timeConfigOf(int id) {
    static const ActivityTimeConfig none;
    const auto row = ActivityTimeConfig::find(id);
    return row ? *row : none;
}
}  // namespace

ActivityBase::ActivityBase(int id)
    : m_id(id), m_config(configOf(id)), m_timeConfig(timeConfigOf(id)), m_tabs(ActivityUtil::getUIConfigList(id)) {}

const ActivityUIRuleConfig* ActivityBase::getUIConfig(int tab) const { return findIn(m_tabs, tab); }

std::string ActivityBase::getName(int tab) const {
    const ActivityUIRuleConfig* row = getUIConfig(tab);
    return row ? row->name : m_config.name;
}

// Tab 0 uses the row of tab 1 here and in getCSFileName(). getName() passes the tab on unchanged
// and falls back to the activity's own name.
std::string ActivityBase::getUITypeName(int tab) const {
    const ActivityUIRuleConfig* row = getUIConfig(std::max(tab, 1));
    return row ? row->source : "";
}

std::string ActivityBase::getCSFileName(int tab) const {
    const ActivityUIRuleConfig* row = getUIConfig(std::max(tab, 1));
    return row ? row->csfile : "";
}

std::string ActivityBase::getPanelName() const { return "Activity.ActivitySeparatedPanel"; }

std::string ActivityBase::getClosedReason() const {
    if (m_config.id == 0) return Serialize::text("Activity_notOpen");
    // A negative `audit` keeps the activity open during a store review; 0 or more closes it.
    if (m_config.audit >= 0 && isAuditVersion()) return Serialize::text("Activity_audit");
    return GamePlayer::instance().getLevel() >= m_config.open_level
               ? ""
               : Serialize::format("Activity_openLevel", m_config.open_level);
}

void ActivityBase::ask() {
    if (isUpdating()) updateInfo();
}
void ActivityBase::askAfterRecharge() {
    listen(after_recharge, [this] { ask(); });
}

void ActivityBase::changed() const {
    EventDispatcher& bus = EventDispatcher::instance();
    // Without a key there is no button to update, but the observers below are still notified.
    if (const std::string& key = m_config.r_key; !key.empty()) {
        const std::optional<bool> state = getAllObjectState();
        bus.dispatcher(Event<>{"activity_" + key + "_state_changed"});
        // Outside kIdle, the event carries this activity's id with '+' or '-', and hasReward()
        // counts a missing value as '-'. In kIdle, the value itself shows or hides the button.
        if (m_config.fresh != ActFreshMode::kIdle)
            bus.dispatcher(on_menu_visible_change, {key, std::vector{m_id}, hasReward() ? '+' : '-'});
        else if (state)  // without a value, the button stays as it is
            bus.dispatcher(on_menu_visible_change, {key, *state});
    }
    ActivityManager::instance().notifyObservers(&ActivityManagerObserver::onActivityChanged, m_id);
}

// ---------------------------------------------------------------- time and state

NewActivityState ActivityBase::getState() const {
    const int64_t now = serverTime();
    // A negative end means no time limit, so this check must come before the comparisons. Both
    // limits belong to the running time: from 100 to 200, the activity hasn't started at 99, runs
    // at 100 and at 200, and has ended at 201.
    if (m_endTime < 0) return NewActivityState::kUpdating;
    if (now > m_endTime) return NewActivityState::kEnded;
    return now < m_startTime ? NewActivityState::kNotStart : NewActivityState::kUpdating;
}

NewActivityState ActivityBase::getStateForLevel() const {
    // Names the base version explicitly, so that an override of getState() can call this method
    // without endless recursion.
    const NewActivityState state = ActivityBase::getState();
    if (state != NewActivityState::kUpdating || GamePlayer::instance().getLevel() >= getOpenLevel()) return state;
    return NewActivityState::kNotOpen;
}

int64_t ActivityBase::getLeftTime() const { return secondsUntil(m_endTime); }

std::string ActivityBase::getPeriod() const {
    if (m_startTime < 0 || m_endTime < 0) return "";
    const std::string format = Serialize::text("activity_FamilyUI_1_c");
    return formatDate(format, m_startTime) + "-" + formatDate(format, m_endTime);
}

int ActivityBase::getActivityCreateDays() const {
    if (m_startTime <= 0) return 0;
    // The start day counts as day 1: started on server day 10, the activity is on day 3 on server
    // day 12.
    return Number::toCount(serverDay(serverTime()) - serverDay(m_startTime) + 1);
}

void ActivityBase::updateTimeInfo(const msg::msgactivity& entry) {
    m_originalLevel = Number::toCount(entry.start_level());
    setTime(entry.start_time(), entry.end_time(), entry.activity_id());
}

void ActivityBase::setTime(int64_t startTime, int64_t endTime, int) {
    m_startTime = Number::toAmount(startTime);
    m_endTime = Number::toAmount(endTime);
    updateState();
}

void ActivityBase::updateState() {
    const bool isRunning = isUpdating();
    // The new state is stored before anyone is notified, so a nested call from an observer finds
    // no change and returns. An activity that has already ended when first checked causes no
    // stop(), because m_isRunning begins as false.
    if (std::exchange(m_isRunning, isRunning) == isRunning) return;
    if (isRunning)
        start();
    else
        stop();
    changed();
}

void ActivityBase::everySecond() {
    updateState();
    if (m_isRunning && m_endTime >= 0) notifyObservers(&ActivityObserver::onUpdateActivity, m_id);
}

void ActivityBase::start() {
    NewActivityManager::instance().activityStart(*this);
    notifyObservers(&ActivityObserver::onActivityStart, m_id);
}

void ActivityBase::stop() {
    NewActivityManager::instance().activityEnded(*this);
    notifyObservers(&ActivityObserver::onActivityEnded, m_id);
}
