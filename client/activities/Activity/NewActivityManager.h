#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "Activity/ActivityBase.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "proto/Activity.names.h"

inline constexpr Event<> activity_state_changed{
    "activity_state_changed"};  // an activity has begun or ended, or the lord's level has changed

// Stores the timed activities. An object serves one or several activity ids. It is removed when the activity ends,
// unless staysAfterEnd() is true, and is created again when the server lists the activity. The observers are notified
// when any activity begins or ends, including queue activities.
class NewActivityManager : public BaseModel<ActivityObserver>, public Singleton<NewActivityManager> {
public:
    NewActivityManager();

    ActivityBase* getActivity(int id) const;  // null if there is no such timed activity, for example after its end
    template <class Activity>
    Activity* getActivity(int id) const {
        return dynamic_cast<Activity*>(getActivity(id));
    }

    // Called by ActivityBase.
    void activityStart(const ActivityBase& activity);
    void activityEnded(const ActivityBase& activity);

    struct Kind {
        std::vector<int> ids;
        std::function<std::shared_ptr<ActivityBase>()> make;
        bool serves(int id) const { return std::ranges::count(ids, id) > 0; }
    };
    static std::vector<Kind>& kinds();

private:
    struct Entry {
        const Kind* kind;
        std::shared_ptr<ActivityBase> activity;
    };
    void onGetActivityTimeReply(const msg::msgs12009& reply);
    static void setTimes(Entry& entry, const msg::msgactivity& times);
    void everySecond();

    std::vector<Entry> m_entries;
    // Destroyed by the next everySecond(), because their code may still be running.
    std::vector<std::shared_ptr<ActivityBase>> m_ended;
    SecondTick m_tick{[this] { everySecond(); }};
};

// Registers the class of one or more timed activities, see ActivityBase.h. With `shares`, all ids use the same object,
// which is created with the first id.
template <class Activity>
struct TimedActivity {
    TimedActivity(const std::vector<int>& ids, bool shares = false) {
        if (shares) {
            add(ids);
        } else {
            for (const int id : ids) add({id});
        }
    }

private:
    static void add(const std::vector<int>& ids) {
        NewActivityManager::kinds().push_back({ids, [id = ids.front()] { return std::make_shared<Activity>(id); }});
    }
};
