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
    "activity_state_changed"};  // one has begun, ended or opened to the lord

// The timed activities: one object for each, from the start on, or several ids that share one. One that ends is gone,
// unless it isKept(); when the server lists it again, there is a new one. Observers hear when activities of any kind
// begin and end.
class NewActivityManager : public BaseModel<ActivityObserver>, public Singleton<NewActivityManager> {
public:
    NewActivityManager();

    ActivityBase* getActivity(int id) const;  // null: there is none, or it has ended
    template <class Activity>
    Activity* getActivity(int id) const {
        return dynamic_cast<Activity*>(getActivity(id));
    }

    // Called by the activities.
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
    std::vector<std::shared_ptr<ActivityBase>> m_ended;  // until the next second: they may be at work
    SecondTick m_tick{[this] { everySecond(); }};
};

// The class of one or several timed activities; see ActivityBase.h. With `shares` they are one object, made with the
// first of the ids.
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
