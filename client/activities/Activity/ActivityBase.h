#pragma once

#include <map>
#include <optional>
#include <string>

#include "Activity/ActivityUtil.h"
#include "Base/BaseModel.h"
#include "proto/Activity.names.h"

// HOW TO ADD AN ACTIVITY. An activity needs a row in ActivityTypeConfig, a class in its own files, and a page.
//
// If the player claims rewards one by one, write a queue activity with a table of rewards. This is the complete code of
// the level gifts (冲级有礼), which use the standard page:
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
//   REGISTER_VIEW(ActivityPrizeDrawUI, "NewActivity.ActivityPrizeDrawUI");     // `source` of its ActivityUIRuleConfig
//
// ActivityTypeConfig contains the rest: `fresh` and `title_type` select the hall, `refresh_type` says after which
// events the client requests the state again, and `r_key` is the button of the home screen that shows the red dot. If
// the activity has its own button, the button is a row in OpenLevelConfig, see ActivityBtns.cpp.

struct ActivityObserver {
    virtual void onActivityStart(int /*activityId*/) {}
    virtual void onActivityEnded(int /*activityId*/) {}
    virtual void onUpdateActivity(int /*activityId*/) {}  // each second while an activity with an end time is running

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
    virtual int getActivityCreateDays() const;  // days since the start; the first day is 1; 0 without a start time
    virtual NewActivityState getState() const;
    bool isUpdating() const { return getState() == NewActivityState::kUpdating; }
    int getOriginalLevel() const { return m_originalLevel; }  // the lord's level when the activity began
    const ActivityTimeConfig& getTimeConfig() const { return m_timeConfig; }
    // The lowest level for activities that use getStateForLevel().
    int getOpenLevel() const { return m_timeConfig.level_min; }
    // True if the object stays after the end of the activity. Otherwise NewActivityManager creates a new one when the
    // server lists the activity again.
    virtual bool isKept() const { return false; }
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
    // True if a reward can be taken now, false if not. No value means: not now, but the activity's own button stays as
    // it is, for example because there will be more rewards.
    virtual std::optional<bool> getAllObjectState() const { return false; }
    virtual std::optional<bool> getObjectStateByRuleIndex(int /*tab*/) const { return getAllObjectState(); }
    bool hasReward() const { return isLevelOpen() && getAllObjectState().value_or(false); }  // controls the red dots
    // Requests the activity's state. Called for example when the server lists the activity as running, and when its
    // page is opened.
    virtual void onGetActivityInfoRequest(int /*activityId*/) {}
    virtual void updateInfo() { onGetActivityInfoRequest(getId()); }
    // Call this after each change of something that the activity shows. It updates red dots and buttons and calls
    // ActivityManagerObserver::onActivityChanged(). The pages then call their refresh().
    virtual void changed() const;

protected:
    // True if the reply belongs to this activity and contains no error. Only for replies whose errors ActivityManager
    // already shows to the player.
    template <class Reply>
    bool isGranted(const Reply& reply) const {
        return reply.activity_id() == getId() && reply.err_code() == 0;
    }
    NewActivityState getStateForLevel() const;  // kNotOpen below getOpenLevel(), otherwise as getState()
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
