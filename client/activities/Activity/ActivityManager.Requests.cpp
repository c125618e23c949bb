#include <google/protobuf/message.h>

#include "Activity/ActivityManager.h"
#include "Activity/ActivityRows.h"
#include "Missions/Achieve.h"
#include "Net/Protocal.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Scene.h"
#include "Util/MessageFields.h"
#include "Util/Number.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Player.pb.h"

// The requests for the state and the rewards of activities, and the handlers of the replies.

namespace {

// Creates a request by its message number, which usually comes from ActivityTypeConfig. Fields that the message doesn't
// have are skipped. Returns null if there is no message with this number.
std::unique_ptr<google::protobuf::Message> makeRequest(int command,
                                                       const std::vector<std::pair<const char*, int>>& fields) {
    auto request = Protocal::newClientMessage(command);
    if (!request) return nullptr;
    for (const auto& [name, value] : fields) MessageFields::setNumber(*request, name, value);
    return request;
}

void sendAndLock(int command, const std::vector<std::pair<const char*, int>>& fields) {
    if (const auto request = makeRequest(command, fields)) Socket::instance().sendAndLock(*request);
}

template <class List>
ActivityInfo::Numbers numbersOf(const List& list) {
    ActivityInfo::Numbers numbers;
    for (const auto& entry : list) numbers.emplace_back(entry.id(), Number::toCount(entry.num()));
    return numbers;
}

// Collects the fields that the replies of several activities share. A field that is missing in the reply stays empty. A
// list that the message declares is always set, even if it is empty.
template <class M>
ActivityInfo infoOf(const M& reply) {
    ActivityInfo info{.message = &reply};
    if constexpr (requires { reply.start_time(); }) {
        if (reply.has_start_time()) info.startTime = reply.start_time();
        if (reply.has_end_time()) info.endTime = reply.end_time();
    }
    if constexpr (requires { reply.reward_list(); })
        info.rewards.emplace(reply.reward_list().begin(), reply.reward_list().end());
    if constexpr (requires { reply.reward_index(); }) info.indexes = numbersOf(reply.reward_index());
    if constexpr (requires { reply.reward_num(); }) info.numbers = numbersOf(reply.reward_num());
    if constexpr (requires { reply.exchange_list(); }) info.exchanges = numbersOf(reply.exchange_list());
    return info;
}

}  // namespace

struct ActivityManager::Reply {
    int command = 0, errorCode = 0;
    int activityId = 0;  // 0 if the message has no such field
    int rowId = 0;
    std::optional<int> times;

    template <class M>
    static Reply of(const M& message) {
        Reply reply{.command = commandOf<M>(), .errorCode = message.err_code()};
        if constexpr (requires { message.activity_id(); }) reply.activityId = message.activity_id();
        if constexpr (requires { message.id(); }) reply.rowId = message.id();
        if constexpr (requires { message.reward_id(); }) reply.rowId = message.reward_id();
        if constexpr (requires { message.exchange_id(); }) reply.rowId = message.exchange_id();
        if constexpr (requires { message.time(); }) reply.times = Number::toCount(message.time());
        return reply;
    }
};

namespace {
// Returns the activity's id. If the reply doesn't contain an id, returns the first queue activity that uses this
// message, or 0.
template <class M>
int activityOf(const M& reply) {
    if constexpr (requires { reply.activity_id(); }) {
        if (reply.activity_id() > 0) return reply.activity_id();
    }
    for (const ActivityTypeConfig& row : ActivityTypeConfig::rows()) {
        if (!row.type_name.empty() && row.cmd == commandOf<M>()) return row.id;
    }
    return 0;
}
}  // namespace

template <class... Messages>
void ActivityManager::listenToInfos() {
    const auto hear = [this](const auto& reply) {
        const int activityId = activityOf(reply);
        // Errors aren't shown to the player.
        if (reply.err_code() == 0 && activityId > 0) applyInfo(activityId, infoOf(reply));
    };
    (listen<Messages>(hear), ...);
}

template <auto handler, class... Messages>
void ActivityManager::listenToReplies() {
    const auto hear = [this](const auto& reply) { (this->*handler)(Reply::of(reply)); };
    (listen<Messages>(hear), ...);
}

void ActivityManager::listenToServer() {
    using namespace msg;
    listenReply(&ActivityManager::onGetActivityOrderReply);
    listenToInfos<msgs12000, msgs12001, msgs12002, msgs12003, msgs12005, msgs12006, msgs12007, msgs12008, msgs12011,
                  msgs12012, msgs12013, msgs12015, msgs12019, msgs12021, msgs12022, msgs12023, msgs12041, msgs12044,
                  msgs12048>();
    listenToReplies<&ActivityManager::onPickupActRewardReply, msgs12004, msgs12043, msgs12046, msgs12049>();
    listenToReplies<&ActivityManager::onUnlockActReply, msgs12042, msgs12045>();
    listenToReplies<&ActivityManager::onExchangeRewardReply, msgs12014, msgs12050>();
    listenReply(&ActivityManager::onDoActivateActReply);
    listenReply(&ActivityManager::onBuyMonthlyReply);
    listen(&ActivityManager::onGetActivityHighestInfoReply);
    listen(&ActivityManager::onOpenTaskInfoChange);
    listen(&ActivityManager::onGetPhoneCardReply);
    listen(init_data_finish, [this] {
        if (!m_order) onGetActivityOrderRequest();
        onGetPhoneCardRequest(0);
    });
}

// ---------------------------------------------------------------- state

void ActivityManager::requestActivityInfoBy(int command, int activityId) {
    if (const auto request = makeRequest(command, {{"activity_id", activityId}})) Socket::instance().send(*request);
}

void ActivityManager::applyInfo(int activityId, const ActivityInfo& info) {
    if (const auto* reply = info.as<msg::msgs12000>()) m_hasPaid = reply->pay_list_size() > 0;
    if (ActivityQueueBaseModel* activity = createActivity(activityId)) {
        activity->applyInfo(info);
        activity->changed();
    }
}

// Called for a push with the progress of tasks and missions. Only the records of kOpenTask are used, because tasks and
// missions can have the same ids. The push contains only a part of the state, so an outdated activity stays outdated.
void ActivityManager::onOpenTaskInfoChange(const msg::msgs11901& push) {
    msg::msgs11901 ours;
    for (const msg::msgprogress& record : push.progress_list()) {
        if (record.type() == static_cast<int>(AchieveType::kOpenTask)) *ours.add_progress_list() = record;
    }
    if (ours.progress_list().empty()) return;
    for (const auto& activity : all()) {
        if (activity->getCommand() != ActType::kOpenTask || !activity->isUpdating()) continue;
        activity->applyInfo(infoOf(ours), false);
        activity->changed();
    }
}

void ActivityManager::onDoActivateActRequest(int activityId, int type) {
    Socket::instance().sendAndLock<msg::msgc12010>([&](auto& request) {
        request.set_activity_id(activityId);
        request.set_type(type);
    });
}
void ActivityManager::onDoActivateActReply(const msg::msgs12010& reply) {
    applyInfo(reply.activity_id(), infoOf(reply));
    notifyObservers(&ActivityManagerObserver::onDoActivateAct, reply.activity_id(), reply.type());
}

// ---------------------------------------------------------------- rewards

void ActivityManager::onPickupActRewardRequest(int type, int activityId, int rowId) {
    Socket::instance().sendAndLock<msg::msgc12004>([&](auto& request) {
        request.set_type(type);
        request.set_activity_id(activityId);
        request.set_id(rowId);
    });
}
void ActivityManager::onPickupNewActRewardRequest(int command, int activityId, int rowId) {
    sendAndLock(command, {{"activity_id", activityId}, {"reward_id", rowId}});
}

void ActivityManager::onPickupActRewardReply(const Reply& reply) {
    constexpr int kUsedUp = 12011;
    ActivityQueueBaseModel* activity =
        reply.activityId > 0 ? getQueueById(reply.activityId) : findBy(&ActivityTypeConfig::subcmd, reply.command);
    ActivityBaseModel* row = activity ? activity->getObject(reply.rowId) : nullptr;
    const int activityId = activity ? activity->getId() : reply.activityId;
    if (reply.errorCode == kUsedUp && row) {  // all places of the race are taken
        row->finish();
        activity->changed();
    }
    if (isRefused(reply.errorCode)) return;
    if (row && reply.activityId > 0) row->setState(ActObjectState::kCompleted);
    // After a reply without an activity id, the state is requested again, because the row may have rewards left.
    if (activity && reply.activityId == 0) requestActivityInfoBy(activity->getCommand(), activityId);
    if (activity) {
        activity->refreshRows();  // the reward may contain items for an exchange
        activity->changed();
    }
    notifyObservers(&ActivityManagerObserver::onPickupActReward, activityId, reply.rowId);
}

void ActivityManager::onUnlockActRequest(int command, int activityId, int rowId) {
    sendAndLock(command, {{"activity_id", activityId}, {"reward_id", rowId}});
}
void ActivityManager::onUnlockActReply(const Reply& reply) {
    if (isRefused(reply.errorCode)) return;
    if (const ActivityQueueBaseModel* activity = findBy(&ActivityTypeConfig::othercmd, reply.command))
        // Blocks touches until the new state has arrived.
        sendAndLock(activity->getCommand(), {{"activity_id", activity->getId()}});
}

void ActivityManager::onExchangeRewardRequest(int command, int activityId, int rowId) {
    sendAndLock(command, {{"activity_id", activityId}, {"id", rowId}, {"exchange_id", rowId}});
}
void ActivityManager::onExchangeRewardReply(const Reply& reply) {
    if (isRefused(reply.errorCode)) return;
    ActivityQueueBaseModel* activity =
        reply.activityId > 0 ? getQueueById(reply.activityId) : findBy(&ActivityTypeConfig::othercmd, reply.command);
    if (!activity) return;
    if (ActivityExchangeModel* row = activity->getExchange(reply.rowId))
        row->setCompleteTimes(reply.times.value_or(static_cast<int>(row->getCurNum()) + 1));
    activity->changed();
    notifyObservers(&ActivityManagerObserver::onExchangeReward, activity->getId(), reply.rowId);
}

// ---------------------------------------------------------------- single activities

void ActivityManager::onBuyMonthlyReply(const msg::msgs12024& push) {
    ActivityQueueBaseModel* activity = getQueueById(push.activity_id());
    if (!activity) return;
    activity->setCurNum({.message = &push});
    if (ActivityBaseModel* row = activity->getObject(push.type_id())) row->setState(ActObjectState::kNormal);
    activity->changed();
}

void ActivityManager::onGetActivityHighestInfoRequest(int rankingId) {
    msg::msgc12051 request;
    request.set_activity_id(rankingId);
    Socket::instance().send(request);  // doesn't block touches, because this request is also sent without a tap
}
void ActivityManager::onGetActivityHighestInfoReply(const msg::msgs12051& reply) {
    constexpr int kNobody = 1, kSecondWeekTasks = 57;
    if (reply.err_code() == kNobody || isRefused(reply)) return;
    if (ActivityQueueBaseModel* activity = getQueueById(kSecondWeekTasks)) {
        activity->setCurNum({.message = &reply});
        activity->changed();
    }
}

void ActivityManager::onGetPhoneCardRequest(int operate) {
    if (GamePlayer::instance().checkChanelId(GamePlayerChanelId::kTessarin)) return;
    m_takesPhoneCard = operate > 0;
    msg::msgc10217 request;
    request.set_operate(operate);
    if (m_takesPhoneCard)
        Socket::instance().sendAndLock(request);
    else
        Socket::instance().send(request);
}

void ActivityManager::onGetPhoneCardReply(const msg::msgs10217& reply) {
    if (GamePlayer::instance().checkChanelId(GamePlayerChanelId::kTessarin)) return;
    if (ActivityQueueBaseModel* activity = createActivity(NewActivityType::kPhoneCardAd)) {
        activity->setCurNum({.message = &reply});
        const ActivityBaseModel* gift = activity->getObject(1);
        if (m_takesPhoneCard && reply.is_received() == 1 && gift) g_scene->showReward(gift->getRewardList());
        activity->changed();
    }
}
