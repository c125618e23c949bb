#pragma once

#include <map>
#include <optional>
#include <string>

#include "Activity/ActivityUtil.h"
#include "Base/BaseModel.h"
#include "proto/Activity.names.h"

// ADDING AN ACTIVITY. It needs a row in ActivityTypeConfig, a class in files of its own, and a page.
//
// Rewards that are claimed one by one: a kind with a table. This is all of the level gifts, whose page is the usual
// one:
//
//   struct UplevelConfig : ActivityRow, Table<UplevelConfig> { int level = 0; MORE_FIELDS(ActivityRow, level); };
//   REGISTER_TABLE(UplevelConfig);                                              // data/tables/UplevelConfig.json
//
//   class ActUplevelModel : public ActivityRowModel<UplevelConfig> {                   // what a row needs
//       int64_t getCurNum() const override { return GamePlayer::instance().getLevel(); }
//       std::vector<ActCondition> getCondition() const override { return {{ActCondition::kOwn, m_row.level}}; }
//   };
//   class ActUplevelQueueModel : public ActivityQueueBaseModel {
//       void initRows() override { addRows<ActUplevelModel, UplevelConfig>(); }
//   };
//   const QueueActivity<ActUplevelQueueModel> kind("Uplevel");                         // type_name of its row
//
// Anything else, as a wheel or a shop: a class that derives from ActivityBase, and a page from ActivityPage:
//
//   static const TimedActivity<ActivityPrizeDraw> draws({NewActivityType::kNormalDraw, NewActivityType::kLuckyDraw});
//   REGISTER_VIEW(ActivityPrizeDrawUI, "NewActivity.ActivityPrizeDrawUI");     // `source` of its ActivityUIRuleConfig
//
// The rest follows from the tables: `fresh` and `title_type` put it into a hall, `refresh_type` says when it asks the
// server again, `r_key` which button of the home screen wears its red dot. A button of its own is a row in
// OpenLevelConfig, see ActivityBtns.h.

struct ActivityObserver {
    virtual void onActivityStart(int /*activityId*/) {}
    virtual void onActivityEnded(int /*activityId*/) {}
    virtual void onUpdateActivity(int /*activityId*/) {}  // every second while one that will end is running

protected:
    ~ActivityObserver() = default;
};

// What halls, buttons and managers ask of an activity. It runs between two server times; below 0 there is no limit.
// Views keep its id, since one that has ended is gone.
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
    const ActivityUIRuleConfig* getUIConfig(int tab) const;  // null when it has no such tab

    // --- when it runs
    int64_t getStartTime() const { return m_startTime; }
    int64_t getEndTime() const { return m_endTime; }
    int64_t getLeftTime() const;
    std::string getPeriod() const;              // from when until when; empty for one without limits
    virtual int getActivityCreateDays() const;  // since its start, which is day 1; 0 without one
    virtual NewActivityState getState() const;
    bool isUpdating() const { return getState() == NewActivityState::kUpdating; }
    int getOriginalLevel() const { return m_originalLevel; }  // the lord's when it began
    const ActivityTimeConfig& getTimeConfig() const { return m_timeConfig; }
    int getOpenLevel() const { return m_timeConfig.level_min; }  // for kinds that are kNotOpen below it
    // Whether the same object serves when it is listed again; else there is a new one by then.
    virtual bool isKept() const { return false; }
    // Why the lord can't take part yet; empty when he can.
    virtual std::string getClosedReason() const;
    bool isLevelOpen() const { return getClosedReason().empty(); }

    // Each list of the server's: first preWork(), then the entries for this activity, then work().
    virtual void preWork() {}
    virtual void updateTimeInfo(const msg::msgactivity& entry);
    virtual void work() {}
    virtual void setTime(int64_t startTime, int64_t endTime, int activityId);
    void updateState();  // begins and ends it by the clock
    virtual void everySecond();

    // --- what it offers
    // The page of a tab; without one it has no page.
    virtual std::string getUITypeName(int tab) const;
    virtual std::string getCSFileName(int tab) const;  // a layout in place of the page's own
    virtual std::string getPanelName() const;          // the dialog that its own button opens
    // A reward waits; none does; none yet, but more will come.
    virtual std::optional<bool> getAllObjectState() const { return false; }
    virtual std::optional<bool> getObjectStateByRuleIndex(int /*tab*/) const { return getAllObjectState(); }
    bool hasReward() const { return isLevelOpen() && getAllObjectState().value_or(false); }  // its red dots are lit
    // Asks the server for its state: whenever the server lists it as running, and when its page opens.
    virtual void onGetActivityInfoRequest(int /*activityId*/) {}
    virtual void updateInfo() { onGetActivityInfoRequest(getId()); }
    // To be called after whatever it shows has changed: pages, tabs, buttons and red dots follow. They hear it as
    // ActivityManagerObserver::onActivityChanged(), and pages refresh() by themselves.
    virtual void changed() const;

protected:
    // Whether a reply is for this activity, and no refusal: of that the hall tells the player.
    template <class Reply>
    bool isGranted(const Reply& reply) const {
        return reply.activity_id() == getId() && reply.err_code() == 0;
    }
    NewActivityState getStateForLevel() const;  // kNotOpen below its level, else as the clock says
    virtual void start();
    virtual void stop();
    // For a request that says no more than whose it is: send<msg::msgc12030>(ownId()).
    auto ownId() const {
        return [this](auto& request) { request.set_activity_id(m_id); };
    }
    // Asks the server, while it runs; after each purchase, too.
    void ask();
    void askAfterRecharge();

private:
    const int m_id;
    const ActivityTypeConfig& m_config;
    const ActivityTimeConfig& m_timeConfig;
    const std::map<int, const ActivityUIRuleConfig*> m_tabs;
    int64_t m_startTime = 0, m_endTime = 0;
    int m_originalLevel = 0;
    bool m_isRunning = false;  // as its observers know it
};
