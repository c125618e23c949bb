#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Activity/ActivityQueueBaseModel.h"
#include "Activity/NewActivityManager.h"
#include "Base/SecondTick.h"
#include "proto/Achievement.names.h"
#include "proto/Activity.names.h"
#include "proto/Activity1.names.h"
#include "proto/Player.names.h"

struct PlayerAttrChange;
struct ShopConfig;

struct ActivityManagerObserver {
    virtual void onCreateActivity(int /*activityId*/) {}
    virtual void onGetActivityOrder() {}                   // a new list has arrived, or an activity has begun or ended
    virtual void onActivityChanged(int /*activityId*/) {}  // state, rows or red dots of an activity have changed
    virtual void onPickupActReward(int /*activityId*/, int /*rowId*/) {}
    virtual void onDoActivateAct(int /*activityId*/, int /*type*/) {}
    virtual void onExchangeReward(int /*activityId*/, int /*rowId*/) {}

protected:
    ~ActivityManagerObserver() = default;
};

// Registers the class for a kind of queue activities, see ActivityBase.h. The kind is the column sub_type of
// ActivityTypeConfig, or type_name if sub_type is empty.
template <class Activity>
struct QueueActivity;

// Stores the queue activities and sends requests for activities, for example to take a reward. Also returns the
// activities of each hall (活动). The observers are also notified about changes of the timed activities, which
// NewActivityManager stores.
class ActivityManager : public BaseModel<ActivityManagerObserver>,
                        public Singleton<ActivityManager>,
                        public ActivityObserver,
                        public ApplicationListener {
public:
    ActivityManager();
    ~ActivityManager() override;

    ActivityQueueBaseModel* getQueueById(int activityId) const;  // null if there is no such queue activity
    // Returns the queue activity whose row in ActivityTypeConfig has this `cmd`. If there are several rows, the first
    // counts.
    ActivityQueueBaseModel* getQueueByType(int command) const { return findBy(&ActivityTypeConfig::cmd, command); }
    // Returns a queue activity or a timed activity, or null.
    ActivityBase* getActivity(int activityId) const;

    // --- halls
    // Returns the activities of a hall in the order of its tabs. Returns no list until the server has sent one.
    std::optional<std::vector<ActivityBase*>> getActivityOrderList(ActFreshMode hall) const;
    void onGetActivityOrderRequest();
    void requestActivityInfoBy(int command, int activityId);

    // --- requests
    void onPickupActRewardRequest(int type, int activityId, int rowId);
    void onPickupNewActRewardRequest(int command, int activityId, int rowId);
    void onUnlockActRequest(int command, int activityId, int rowId);
    void onDoActivateActRequest(int activityId, int type);
    void onExchangeRewardRequest(int command, int activityId, int rowId);
    void onGetActivityHighestInfoRequest(int rankingId);
    void onGetPhoneCardRequest(int operate);  // 0: asks for the state of the gift; 1: takes the gift

    bool isFirstPayFinish() const { return m_hasPaid; }  // the player has reached the first tier of 首充

    using Make = std::shared_ptr<ActivityQueueBaseModel> (*)(int activityId);
    static std::map<std::string, Make>& kinds();

    void onActivityStart(int activityId) override;
    void onActivityEnded(int activityId) override;
    void onEnterForeground() override;
    void onEnterBackground() override;

private:
    struct Reply;  // the common fields of several replies
    // A copy, so that activities can be added during a loop.
    std::vector<std::shared_ptr<ActivityQueueBaseModel>> all() const;
    ActivityQueueBaseModel* findBy(int ActivityTypeConfig::* column, int command) const;
    ActivityQueueBaseModel* createActivity(int activityId);
    void everySecond();

    // Marks the running activities that depend on `reason` (see ActDirtyReasonType) as outdated. Updates the rows of
    // all running activities that are outdated. If `asks` is true, also requests their state from the server.
    void setDirty(int reason, bool asks = true);
    void onPlayerAttrChanged(const PlayerAttrChange& change);
    void onRefreshAfterRecharge(const ShopConfig* product);

    void onGetActivityOrderReply(const msg::msgs12009& reply);
    template <class... Messages>
    void listenToInfos();
    template <auto handler, class... Messages>
    void listenToReplies();
    void listenToServer();
    void applyInfo(int activityId, const ActivityInfo& info);
    void onPickupActRewardReply(const Reply& reply);
    void onUnlockActReply(const Reply& reply);
    void onExchangeRewardReply(const Reply& reply);
    void onDoActivateActReply(const msg::msgs12010& reply);
    void onBuyMonthlyReply(const msg::msgs12024& push);
    void onGetActivityHighestInfoReply(const msg::msgs12051& reply);
    void onGetPhoneCardReply(const msg::msgs10217& reply);
    void onOpenTaskInfoChange(const msg::msgs11901& push);

    std::map<int, std::shared_ptr<ActivityQueueBaseModel>> m_activities;
    std::optional<std::vector<int>> m_order;  // ids of the listed activities that haven't ended
    bool m_hasPaid = false, m_takesPhoneCard = false;
    SecondTick m_tick{[this] { everySecond(); }};
};

template <class Activity>
struct QueueActivity {
    explicit QueueActivity(const std::string& kind) {
        ActivityManager::kinds()[kind] = [](int activityId) -> std::shared_ptr<ActivityQueueBaseModel> {
            return std::make_shared<Activity>(activityId);
        };
    }
};
