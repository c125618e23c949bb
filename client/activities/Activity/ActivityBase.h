#pragma once

#include <map>
#include <optional>
#include <string>

#include "Base/BaseModel.h"
#include "proto/Activity.names.h"
#include "shared/activities/ActivityUtil.h"

// HOW TO ADD AN ACTIVITY. An activity needs a row in ActivityTypeConfig, a class in its own files, and a page.
//
// If the player claims rewards one by one, write a queue activity with a table of rewards. This is the code of the
// level gifts (冲级有礼), a little shortened. They use the standard page:
//
//   struct UplevelConfig : ActivityRow, Table<UplevelConfig> { int level = 0; MORE_FIELDS(ActivityRow, level); };
//   REGISTER_TABLE(UplevelConfig);                                              // data/tables/UplevelConfig.json
//
//   class ActUplevelModel : public ActivityRowModel<UplevelConfig> {                   // a row with its condition
//       int64_t getCurNum() const override { return GamePlayer::instance().getLevel(); }
//       std::vector<ActCondition> getCondition() const override { return {{ActCondition::kOwn, m_row.level}}; }
//   };
//   class ActUplevelQueueModel : public ActivityQueueBaseModel {
//       void initRows() override { addRows<ActUplevelModel, UplevelConfig>(); }
//   };
//   const QueueActivity<ActUplevelQueueModel> kind("Uplevel");                         // type_name of its row
//
// For other activities, such as a wheel or a shop, write a timed activity: a class that derives from ActivityBase, and
// a page that derives from ActivityPage:
//
//   static const TimedActivity<ActivityPrizeDraw> draws({NewActivityType::kNormalDraw, NewActivityType::kLuckyDraw});
//   REGISTER_VIEW(ActivityPrizeDrawUI, "NewActivity.ActivityPrizeDrawUI");     // returned by its getUITypeName()
//
// ActivityTypeConfig contains the rest: `fresh` selects the hall (ActivityPanel), which shows the activity if
// `title_type` isn't 0. `refresh_type` names the events after which the stored state of a queue activity is outdated.
// `r_key` is the button of the home screen that shows the red dot. If the activity has its own button, the button is a
// row in OpenLevelConfig, see ActivityBtns.cpp.

struct ActivityObserver {
    virtual void onActivityStart(int /*activityId*/) {}
    virtual void onActivityEnded(int /*activityId*/) {}
    virtual void onUpdateActivity(int /*activityId*/) {}  // each second while an activity with a countdown is running

protected:
    ~ActivityObserver() = default;
};

// Base class of all activities (活动). An activity runs between two server times. Without a time limit, these are
// negative. Views store the activity's id and not a pointer, because an activity can be destroyed when it ends.
class ActivityBase : public BaseModel<ActivityObserver> {
public:
    explicit ActivityBase(int id);
    virtual ~ActivityBase() = default;

    int getId() const { return m_id; }
    int getType() const { return m_config.type; }
    virtual std::string getName(int tab = 0) const;
    int getPriority() const { return m_config.priority; }
    ActFreshMode getFreshMode() const { return m_config.fresh; }
    int getTitleType() const { return m_config.title_type; }
    bool hasResTypeWith(int bits) const { return (m_config.res_type & bits) == bits; }
    const ActivityTypeConfig& getConfig() const { return m_config; }
    const ActivityUIRuleConfig* getUIConfig(int tab) const;  // null if the activity has no such tab

    // --- time and state
    int64_t getStartTime() const { return m_startTime; }
    int64_t getEndTime() const { return m_endTime; }
    int64_t getLeftTime() const;
    std::string getPeriod() const;              // start and end as a text; empty without a time limit
    virtual int getActivityCreateDays() const;  // current day of the activity, from 1; 0 without a start time
    virtual NewActivityState getState() const;
    bool isUpdating() const { return getState() == NewActivityState::kUpdating; }
    int getOriginalLevel() const { return m_originalLevel; }  // the lord's level when he got the activity
    const ActivityTimeConfig& getTimeConfig() const { return m_timeConfig; }
    // The lowest level for activities that use getStateForLevel().
    int getOpenLevel() const { return m_timeConfig.level_min; }
    // For timed activities: true if the object stays after the end of the activity. Otherwise NewActivityManager
    // creates a new one when the server lists the activity again.
    virtual bool staysAfterEnd() const { return false; }
    // By default, returns a text if the lord's level is too low, if the activity is hidden while a store reviews the
    // game, or if ActivityTypeConfig doesn't contain it. Empty otherwise, even if the activity isn't running.
    virtual std::string getClosedReason() const;
    bool isLevelOpen() const { return getClosedReason().empty(); }

    // Called for each list of activities that the server sends: first preWork(), then updateTimeInfo() for each entry
    // of this activity, then work(). For queue activities, only updateTimeInfo() is called.
    virtual void preWork() {}
    virtual void updateTimeInfo(const msg::msgactivity& entry);
    virtual void work() {}
    virtual void setTime(int64_t startTime, int64_t endTime, int activityId);
    void updateState();  // starts or ends the activity if its state has changed
    virtual void everySecond();

    // --- page and rewards
    // Returns the registered name of the page for a tab. Empty if the activity has no page.
    virtual std::string getUITypeName(int tab) const;
    virtual std::string getCSFileName(int tab) const;  // layout instead of the page's own; can be empty
    virtual std::string getPanelName() const;          // name of the dialog that the activity's own button opens
    // True if there is a reason for a red dot, usually a reward that can be taken. Without a value, there is no red
    // dot, but the activity's own button stays visible or hidden as it is.
    virtual std::optional<bool> getAllObjectState() const { return false; }
    virtual std::optional<bool> getObjectStateByRuleIndex(int /*tab*/) const { return getAllObjectState(); }
    bool hasReward() const { return isLevelOpen() && getAllObjectState().value_or(false); }  // for red dots
    // Requests the activity's state. Called for example when the server lists the activity as running, and when its
    // page is opened. In a queue activity, updateInfo() only does this if the stored state is outdated.
    virtual void onGetActivityInfoRequest(int /*activityId*/) {}
    virtual void updateInfo() { onGetActivityInfoRequest(getId()); }
    // Call this after each change of something that the activity shows. It updates red dots and buttons and calls
    // ActivityManagerObserver::onActivityChanged(). The pages then call their refresh().
    virtual void changed() const;

protected:
    // True if the reply belongs to this activity and contains no error. Doesn't show an error to the player;
    // ActivityManager does this for msgs12004.
    template <class Reply>
    bool isGranted(const Reply& reply) const {
        return reply.activity_id() == getId() && reply.err_code() == 0;
    }
    // Returns kNotOpen if the activity is running but the lord's level is too low. Otherwise returns the same as
    // ActivityBase::getState().
    NewActivityState getStateForLevel() const;
    virtual void start();
    virtual void stop();
    // Fills a request that contains only the activity's id: send<msg::msgc12030>(ownId()).
    auto ownId() const {
        return [this](auto& request) { request.set_activity_id(m_id); };
    }
    // Requests the activity's state if the activity is running. askAfterRecharge() makes this happen after each
    // recharge.
    void ask();
    void askAfterRecharge();

private:
    const int m_id;
    const ActivityTypeConfig& m_config;
    const ActivityTimeConfig& m_timeConfig;
    const std::map<int, const ActivityUIRuleConfig*> m_tabs;
    int64_t m_startTime = 0, m_endTime = 0;
    int m_originalLevel = 0;
    bool m_isRunning = false;  // the state that observers were last notified about
};
