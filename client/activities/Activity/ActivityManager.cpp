/*
 * Keeps the queue activities by id and decides when the server is asked about them. The reply with
 * the order list drives the rest: it fills m_order, creates the activities that the player's level
 * allows and passes on their times. After that, local events such as a recharge or a new level go
 * through setDirty(), which recalculates the rows at once and usually requests fresh state as
 * well. Activities are looked up here first and then in NewActivityManager, so a hall can mix both
 * sorts.
 */
#include "Activity/ActivityManager.h"

#include <google/protobuf/message.h>

#include <algorithm>

#include "Equip/EquipManager.h"
#include "Match/MatchManager.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Recharge/SystemManager.h"
#include "Util/FindIn.h"
#include "proto/Activity.pb.h"
#include "shared/account/ShopConfig.h"
#include "shared/lord/PlayerAttr.h"

// The map is a local static, so it is constructed on first use. QueueActivity objects can
// therefore register from static initializers in other source files, whatever order those run in.
std::map<std::string, ActivityManager::Make>& ActivityManager::kinds() {
    static std::map<std::string, Make> kinds;
    return kinds;
}

ActivityManager::ActivityManager() {
    NewActivityManager::instance().addObserver(*this);
    Application::instance().addListener(*this);
    listenToServer();
    listen(player_attr_changed, &ActivityManager::onPlayerAttrChanged);
    listen(after_recharge, &ActivityManager::onRefreshAfterRecharge);
    listen(rank_level_history_change, [this] { setDirty(ActDirtyReasonType::kRankLevel); });
    // With false, the rows are recalculated locally and no request is sent. The activities stay
    // marked, so a later setDirty() that asks will also request them.
    listen(equip_changed, [this] { setDirty(ActDirtyReasonType::kItemUpdate, false); });
    listen(day_passed_delay_31s_next, [this] {
        // The argument is false, because onGetActivityOrderReply() requests the state of these activities.
        setDirty(ActDirtyReasonType::kDay, false);
        onGetActivityOrderRequest();
    });
}

ActivityManager::~ActivityManager() { Application::instance().removeListener(*this); }

// ---------------------------------------------------------------- existing activities

ActivityQueueBaseModel* ActivityManager::getQueueById(int activityId) const { return findIn(m_activities, activityId); }

// The first matching row decides, even if its activity isn't stored. The result is then null, and
// later rows with the same command aren't tried. Rows without a type_name are skipped.
ActivityQueueBaseModel* ActivityManager::findBy(int ActivityTypeConfig::* column, int command) const {
    for (const ActivityTypeConfig& row : ActivityTypeConfig::rows()) {
        if (!row.type_name.empty() && row.*column == command) return getQueueById(row.id);
    }
    return nullptr;
}

ActivityBase* ActivityManager::getActivity(int activityId) const {
    ActivityBase* queue = getQueueById(activityId);
    return queue ? queue : NewActivityManager::instance().getActivity(activityId);
}

std::vector<std::shared_ptr<ActivityQueueBaseModel>> ActivityManager::all() const {
    std::vector<std::shared_ptr<ActivityQueueBaseModel>> activities;
    for (const auto& [id, activity] : m_activities) activities.push_back(activity);
    return activities;
}

// Returns the stored activity if there is one. Returns null if the id has no row, the player's
// level is too low or no class is registered for the kind. Nothing is stored in these cases, so
// the next order list tries again.
ActivityQueueBaseModel* ActivityManager::createActivity(int activityId) {
    if (ActivityQueueBaseModel* known = getQueueById(activityId)) return known;
    const auto row = ActivityTypeConfig::find(activityId);
    if (!row || row->open_level > GamePlayer::instance().getLevel()) return nullptr;
    const auto kind = kinds().find(row->sub_type.empty() ? row->type_name : row->sub_type);
    if (kind == kinds().end()) return nullptr;
    // The activity is stored before the observers hear of it, so they can look it up by its id.
    const auto activity = m_activities[activityId] = kind->second(activityId);
    // This can't move into the base constructor, because buildRows() calls the virtual initRows(),
    // which would not reach the derived class there.
    activity->buildRows();
    notifyObservers(&ActivityManagerObserver::onCreateActivity, activityId);
    return activity.get();
}

void ActivityManager::onGetActivityOrderRequest() { Socket::instance().send(msg::msgc12009()); }

void ActivityManager::onGetActivityOrderReply(const msg::msgs12009& reply) {
    const bool isFirst = !m_order;
    const int64_t now = serverTime();
    m_order.emplace();
    for (const msg::msgactivity& entry : reply.activity_time_list()) {
        // A negative end time means that the activity has no end. If now is 1000, the end times -1
        // and 1000 are listed and 999 is not.
        if (entry.end_time() < 0 || entry.end_time() >= now) m_order->push_back(entry.activity_id());
    }
    // This needs its own loop, because createActivity() notifies observers, and they may read
    // m_order, which must be complete by then.
    for (const msg::msgactivity& entry : reply.activity_time_list()) {
        const bool isListed = std::ranges::count(*m_order, entry.activity_id()) > 0;
        // An activity that has ended isn't created any more, but one that is already stored still
        // receives its new times.
        ActivityQueueBaseModel* activity =
            isListed ? createActivity(entry.activity_id()) : getQueueById(entry.activity_id());
        if (!activity) continue;
        const bool wasRunning = activity->isUpdating();
        activity->updateTimeInfo(entry);  // requests the state if the activity begins now
        // Only an activity that was running before and still is gets here, so one that begins now
        // isn't requested twice. updateInfo() sends nothing if the state is up to date.
        if (wasRunning && activity->isUpdating()) activity->updateInfo();
    }
    notifyObservers(&ActivityManagerObserver::onGetActivityOrder);
    // The first list is requested once more. m_order is set by then, so the second reply doesn't
    // cause a third request.
    if (isFirst) onGetActivityOrderRequest();
}

// An empty list means that the hall has nothing to show, while no value means that no reply has
// arrived. Listed ids without an activity object, for example because of the level, are left out.
std::optional<std::vector<ActivityBase*>> ActivityManager::getActivityOrderList(ActFreshMode hall) const {
    if (!m_order) return {};
    std::vector<ActivityBase*> list;
    for (const int id : *m_order) {
        ActivityBase* activity = getActivity(id);
        if (activity && activity->getFreshMode() == hall && activity->getTitleType() > 0 && activity->isLevelOpen() &&
            activity->getState() != NewActivityState::kNotStart)
            list.push_back(activity);
    }
    // Pairs compare by priority first and by id if the priorities are equal: (1, 305) comes before
    // (2, 101), and (2, 101) before (2, 102).
    std::ranges::sort(list, {}, [](const ActivityBase* each) { return std::pair(each->getPriority(), each->getId()); });
    return list;
}

// Requests the state of a queue activity. Other ids have no entry here and only cause the
// notification, so that the halls can list them.
void ActivityManager::onActivityStart(int activityId) {
    if (const ActivityQueueBaseModel* activity = getQueueById(activityId))
        requestActivityInfoBy(activity->getCommand(), activityId);
    notifyObservers(&ActivityManagerObserver::onGetActivityOrder);
}

void ActivityManager::onActivityEnded(int) { notifyObservers(&ActivityManagerObserver::onGetActivityOrder); }

void ActivityManager::everySecond() {
    for (const auto& activity : all()) activity->everySecond();
}

// ---------------------------------------------------------------- outdated activities

void ActivityManager::setDirty(int reason, bool asks) {
    for (const auto& activity : all()) {
        if (!activity->isUpdating()) continue;
        // Sets the mark only if the activity depends on the reason. The check below also lets
        // through activities that were marked earlier and have not received a whole state since.
        activity->setDirty(reason);
        if (!activity->isDirty()) continue;
        activity->refreshRows();
        activity->changed();
        if (asks) requestActivityInfoBy(activity->getCommand(), activity->getId());
    }
}

void ActivityManager::onPlayerAttrChanged(const PlayerAttrChange& change) {
    // Only spending counts here; a gain of diamonds marks nothing.
    if (change.attrId == PlayerAttr::diamond && change.value < change.old) setDirty(ActDirtyReasonType::kCostDiamond);
    if (change.attrId != PlayerAttr::level || change.value == change.old) return;
    setDirty(ActDirtyReasonType::kLevel);
    EventDispatcher::instance().dispatcher(activity_state_changed);
    onGetActivityOrderRequest();  // a higher level can open more activities
}

void ActivityManager::onRefreshAfterRecharge(const ShopConfig* product) {
    // If the recharged sum is now between kHonor and kHonor + kLargest, the player may have got the activity kHonorPay
    // (尊享充值), so the list of activities is requested again.
    constexpr double kHonor = 10000, kLargest = 648;
    // A purchase of at most kLargest that crosses kHonor ends inside this range: 9900 + 648 =
    // 10548 lies between 10000 and 10648. A missing sum counts as 0.
    const auto reachesHonor = [product](const auto& activity) {
        const double sum = static_cast<double>(activity->getPayNum().value_or(0)) + product->price;
        return activity->getCommand() == ActType::kTotalPay && sum >= kHonor && sum <= kHonor + kLargest;
    };
    // The test of product must stay first, because reachesHonor reads its price. Without a
    // product, only the activities are marked as outdated.
    if (product && !getQueueById(NewActivityType::kHonorPay) && std::ranges::any_of(all(), reachesHonor))
        onGetActivityOrderRequest();
    setDirty(ActDirtyReasonType::kRecharge);
}

// Only marks the activities. The requests follow in onEnterForeground().
void ActivityManager::onEnterBackground() {
    for (const auto& activity : all()) {
        if (activity->isUpdating()) activity->setDirty(ActDirtyReasonType::kTime);
    }
}

void ActivityManager::onEnterForeground() {
    for (const auto& activity : all()) {
        // Activities that are always outdated are requested even if they aren't running; the
        // others must be both running and marked.
        if (activity->isAllwaysDirty() || (activity->isUpdating() && activity->isDirty()))
            requestActivityInfoBy(activity->getCommand(), activity->getId());
    }
}
