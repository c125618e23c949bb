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
    virtual void onGetActivityOrder() {}                   // what runs has changed
    virtual void onActivityChanged(int /*activityId*/) {}  // anything that it shows
    virtual void onPickupActReward(int /*activityId*/, int /*rowId*/) {}
    virtual void onDoActivateAct(int /*activityId*/, int /*type*/) {}
    virtual void onExchangeReward(int /*activityId*/, int /*rowId*/) {}

protected:
    ~ActivityManagerObserver() = default;
};

// The class of a kind of queue activities, by the type_name or sub_type of their rows; see ActivityBase.h.
template <class Activity>
struct QueueActivity;

// The queue activities, and which activities of both kinds stand in which hall. Its observers hear of both kinds.
class ActivityManager : public BaseModel<ActivityManagerObserver>,
                        public Singleton<ActivityManager>,
                        public ActivityObserver,
                        public ApplicationListener {
public:
    ActivityManager();
    ~ActivityManager() override;

    ActivityQueueBaseModel* getQueueById(int activityId) const;  // null: the lord doesn't have it
    // By the commands of their rows, the first if there are several.
    ActivityQueueBaseModel* getQueueByType(int command) const { return findBy(&ActivityTypeConfig::cmd, command); }
    // Of either kind.
    ActivityBase* getActivity(int activityId) const;

    // --- the halls
    // What runs, in the order of the tabs; null before the server has told.
    std::optional<std::vector<ActivityBase*>> getActivityOrderList(ActFreshMode hall) const;
    void onGetActivityOrderRequest();
    void requestActivityInfoBy(int command, int activityId);

    // --- what the player does
    void onPickupActRewardRequest(int type, int activityId, int rowId);
    void onPickupNewActRewardRequest(int command, int activityId, int rowId);
    void onUnlockActRequest(int command, int activityId, int rowId);
    void onDoActivateActRequest(int activityId, int type);
    void onExchangeRewardRequest(int command, int activityId, int rowId);
    void onGetActivityHighestInfoRequest(int rankingId);
    void onGetPhoneCardRequest(int operate);  // 0 looks, 1 takes

    bool isFirstPayFinish() const { return m_hasPaid; }  // the player has recharged once

    using Make = std::shared_ptr<ActivityQueueBaseModel> (*)(int activityId);
    static std::map<std::string, Make>& kinds();

    void onActivityStart(int activityId) override;
    void onActivityEnded(int activityId) override;
    void onEnterForeground() override;
    void onEnterBackground() override;

private:
    struct Reply;  // what the replies to the player's requests have in common
    std::vector<std::shared_ptr<ActivityQueueBaseModel>> all() const;  // of now: calls may add some
    ActivityQueueBaseModel* findBy(int ActivityTypeConfig::* column, int command) const;
    ActivityQueueBaseModel* createActivity(int activityId);
    void everySecond();

    // What depends on this is stale: its rows are worked out anew, and the server is asked, if wanted.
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
    std::optional<std::vector<int>> m_order;  // what the server listed that wasn't over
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
