/*
 * Creates, updates and retires timed activities as the server's time lists arrive. Each registered
 * kind keeps its entry for good, and only the activity in it comes and goes. An ended activity is
 * parked in m_ended until a later tick, so it can still finish the call that ended it.
 */
#include "Activity/NewActivityManager.h"

#include "Player/GamePlayer.h"
#include "proto/Activity.pb.h"

// A static inside the function exists at the first registration, whatever the order in which
// static objects of other files are initialized.
std::vector<NewActivityManager::Kind>& NewActivityManager::kinds() {
    static std::vector<Kind> kinds;
    return kinds;
}

NewActivityManager::NewActivityManager() {
    listenReply(&NewActivityManager::onGetActivityTimeReply);
    // Entries point into the vector of kinds, so all kinds must be registered by now: a later
    // push_back could move them.
    for (const Kind& kind : kinds()) m_entries.push_back({&kind, kind.make()});
}

ActivityBase* NewActivityManager::getActivity(int id) const {
    const auto found = std::ranges::find_if(m_entries, [id](const Entry& entry) { return entry.kind->serves(id); });
    return found == m_entries.end() ? nullptr : found->activity.get();
}

void NewActivityManager::activityStart(const ActivityBase& activity) {
    notifyObservers(&ActivityObserver::onActivityStart, activity.getId());
    EventDispatcher::instance().dispatcher(activity_state_changed);
}

void NewActivityManager::activityEnded(const ActivityBase& activity) {
    for (Entry& entry : m_entries) {
        // The entry is emptied before the observers are told, so getActivity() already returns
        // null for them unless the activity stays.
        if (entry.activity.get() == &activity && !activity.staysAfterEnd())
            m_ended.push_back(std::exchange(entry.activity, nullptr));
    }
    notifyObservers(&ActivityObserver::onActivityEnded, activity.getId());
    EventDispatcher::instance().dispatcher(activity_state_changed);
}

void NewActivityManager::onGetActivityTimeReply(const msg::msgs12009& reply) {
    const auto each = [this](void (ActivityBase::*work)()) {
        // Works on a copy, whose shared pointers keep each activity alive even if a call empties
        // its entry.
        for (const Entry& entry : std::vector(m_entries)) {
            if (entry.activity) ((*entry.activity).*work)();
        }
    };
    each(&ActivityBase::preWork);
    for (const msg::msgactivity& times : reply.activity_time_list()) {
        for (Entry& entry : m_entries) {
            if (entry.kind->serves(times.activity_id())) setTimes(entry, times);
        }
    }
    each(&ActivityBase::work);
}

void NewActivityManager::setTimes(Entry& entry, const msg::msgactivity& times) {
    // A negative end time means no end. An activity that is already over isn't created again, but
    // an existing one still gets its times.
    const bool isOver = times.end_time() >= 0 && times.end_time() < serverTime();
    if (!entry.activity && !isOver) entry.activity = entry.kind->make();
    const auto activity = entry.activity;  // a copy, because updateTimeInfo() can end the activity and clear the entry
    if (!activity) return;
    activity->updateTimeInfo(times);
    if (activity->isUpdating()) activity->onGetActivityInfoRequest(times.activity_id());
}

void NewActivityManager::everySecond() {
    // Clearing comes first, so activities that end during the loop below survive until the next
    // tick.
    m_ended.clear();
    for (const Entry& entry : std::vector(m_entries)) {
        if (entry.activity) entry.activity->everySecond();
    }
}
