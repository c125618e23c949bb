/*
 * Keeps the player's state of the decree pass and answers the questions of its pages about levels,
 * rewards and tasks. A full reply replaces the whole state; smaller replies and pushes then change
 * single parts of it, and each path ends by reporting the change. Levels aren't stored but derived
 * from the points and the reward table, and the state of a task is derived from the lists and the
 * server's time. Requests change nothing locally: the state moves only when the reply arrives.
 */
#include "Decree/ActivitykDecreeTask.h"

#include <algorithm>
#include <ranges>

#include "Activity/NewActivityManager.h"
#include "Metadatas/ArgConfig.h"
#include "Missions/Achieve.h"
#include "Net/Socket.h"
#include "Player/SecondsUntil.h"
#include "Recharge/SystemManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "Util/ServerDate.h"
#include "proto/Achievement.pb.h"
#include "shared/account/ShopConfig.h"
#include "shared/activities/DecreeTables.h"

static const TimedActivity<ActivitykDecreeTask> decree({NewActivityType::kDecreeTask});

namespace {
constexpr int kTask = static_cast<int>(AchieveType::kDecree);

int argOf(const char* key) { return static_cast<int>(ArgConfig::getNumber(key)); }
}  // namespace

// The message exists from the start, so the getters work before the first reply: they then see
// zero points, no purchase and empty lists.
ActivitykDecreeTask::ActivitykDecreeTask(int id) : ActivityBase(id), m_state(std::make_unique<msg::msgdecreearg>()) {
    listenReply<msg::msgs11912>([this](const auto& reply) { takeState(reply); });
    listenReply<msg::msgs11913>([this](const auto& reply) { takeState(reply); });
    listen(&ActivitykDecreeTask::onTaskChange);
    listenReply(&ActivitykDecreeTask::onGetTaskRewardReply);
    listenReply(&ActivitykDecreeTask::onGetDecreeRewardReply);
    listenReply(&ActivitykDecreeTask::onReceiveTaskReply);
    listen(after_recharge, [this](const ShopConfig* product) {
        // Whether the track is bought comes from the server's state, so a purchase of this product
        // requires asking for it again.
        if (product && product->id == getProduct()) ask();
    });
}
// Defined here, where the message type is complete, because unique_ptr needs that to delete it.
ActivitykDecreeTask::~ActivitykDecreeTask() = default;

int64_t ActivitykDecreeTask::getOpenTime() const {
    return GamePlayer::instance().getOpenServerTime() + getTimeConfig().start_time * kDaySeconds;
}

std::string ActivitykDecreeTask::getClosedReason() const {
    // Checks the pass's own opening time first, because it is counted from the opening of the
    // server.
    const bool isOpen = GamePlayer::instance().getServerTime() >= getOpenTime();
    return isOpen ? ActivityBase::getClosedReason() : Serialize::text("Activity_notOpen");
}

std::optional<bool> ActivitykDecreeTask::getAllObjectState() const {
    // The same two conditions give the red dots on the tabs of the main dialog.
    return isUpdating() && (hasTask(TaskState::kFinished) || hasDecreeRewardCanReceive());
}

// The pass opens a number of days after the server's opening, at the same time of day. If the player is online at that
// moment, the state is requested again.
void ActivitykDecreeTask::everySecond() {
    ActivityBase::everySecond();
    if (m_openTime == 0 || GamePlayer::instance().getServerTime() < m_openTime) return;
    // Cleared before asking, so the request goes out once and not each second. takeState sets it
    // again if the pass still isn't open.
    m_openTime = 0;
    ask();
}

// ---------------------------------------------------------------- levels

int ActivitykDecreeTask::getDecreeNum() const { return m_state->decree_jifen(); }
int ActivitykDecreeTask::getOfficeNum() const { return m_state->office_jifen(); }
bool ActivitykDecreeTask::hasBought() const { return m_state->vip() > 0; }
int ActivitykDecreeTask::getProduct() { return argOf("decree_recharge_money"); }

// Each level has two rows, one for each track, so 60 rows make 30 levels.
int ActivitykDecreeTask::getMaxStage() const { return static_cast<int>(DecreeRewardConfig::rows().size()) / 2; }

int ActivitykDecreeTask::pointsOf(int level) const {
    // The points are read from the free track's row. A level without a row counts as needing 0.
    const auto row = DecreeRewardConfig::find(rewardOf(kFree, level));
    return row ? row->points : 0;
}

int ActivitykDecreeTask::getDecreeStage() const {
    // Counts up to the first level whose points aren't reached, so the points in the table must
    // rise with the level. With 100, 200 and 300 points for three levels, 250 points give level 2,
    // and exactly 200 do as well.
    int level = 0;
    while (level < getMaxStage() && pointsOf(level + 1) <= getDecreeNum()) ++level;
    return level;
}

// Returns the total points that the next level needs, not the difference to them. With the levels
// 100, 200 and 300 it gives 300 at level 2, and still 300 at level 3, where min keeps it on the
// last row.
int ActivitykDecreeTask::getLostNum() const { return pointsOf(std::min(getDecreeStage() + 1, getMaxStage())); }

bool ActivitykDecreeTask::isDecreeRewardReceive(int reward) const {
    return std::ranges::count(m_state->rewardlist(), reward) > 0;
}

bool ActivitykDecreeTask::canReceive(Track track, int level) const {
    return level <= getDecreeStage() && (track == kFree || hasBought()) &&
           !isDecreeRewardReceive(rewardOf(track, level));
}

bool ActivitykDecreeTask::hasDecreeRewardCanReceive() const {
    // At level 0 the range is empty, so nothing can be taken.
    return std::ranges::any_of(std::views::iota(1, getDecreeStage() + 1),
                               [this](int level) { return canReceive(kFree, level) || canReceive(kBought, level); });
}

// ---------------------------------------------------------------- tasks

const msg::msgdecreemisson* ActivitykDecreeTask::accepted(int task) const {
    // The result points into m_state, so it must not be kept after the state is replaced. It is
    // null for a task that the player hasn't accepted.
    return findIn(m_state->self_mission_list(), task, &msg::msgdecreemisson::id);
}

// kTaken is checked before kFinished, because a task whose reward was taken stays in m_finished.
ActivitykDecreeTask::TaskState ActivitykDecreeTask::getTaskState(int task) const {
    if (m_taken.contains(task)) return TaskState::kTaken;
    if (!accepted(task)) return TaskState::kOffered;
    // Comes before the check of the time, so a task finished in time can still be claimed after
    // its end.
    if (m_finished.contains(task)) return TaskState::kFinished;
    return getTaskEndTime(task) < serverTime() ? TaskState::kOverTime : TaskState::kRunning;
}

int64_t ActivitykDecreeTask::getTaskEndTime(int task) const {
    const auto row = DecreeTaskConfig::find(task);
    const msg::msgdecreemisson* own = accepted(task);
    // Adds the allowed time to the time of acceptance: accepted at 1000 with 3600 seconds, the
    // task ends at 4600, and it is over from 4601 on. The result is 0 if the task isn't accepted
    // or has no row.
    return own && row ? Number::toAmount(own->time()) + row->time : 0;
}

int ActivitykDecreeTask::getTaskProgress(int task) const { return valueIn(m_progress, task); }

std::vector<int> ActivitykDecreeTask::getTurnDatas() const {
    std::vector<int> tasks;
    for (const int task : m_state->cur_mission()) {
        // Drops tasks without a row here, so the sort below can use the result of find without a
        // check.
        if (DecreeTaskConfig::find(task) && getTaskState(task) != TaskState::kTaken) tasks.push_back(task);
    }
    std::ranges::sort(tasks, {}, [this](int task) {
        // Sorts by state in the order of the enum, then by quality. The minus puts the higher
        // quality first, and the id keeps the order stable between calls.
        return std::tuple(getTaskState(task), -DecreeTaskConfig::find(task)->quality, task);
    });
    return tasks;
}

bool ActivitykDecreeTask::hasTask(TaskState state) const {
    // Looks at the current list only, not at all accepted tasks, unlike the count of running tasks
    // in getTaskCanReceiveNum.
    return std::ranges::any_of(m_state->cur_mission(), [=, this](int task) { return getTaskState(task) == state; });
}

int ActivitykDecreeTask::getHasFinishTaskNum() const { return m_state->finish_task_num(); }

int ActivitykDecreeTask::getTaskCanReceiveNum() const {
    // Below level 1 there is no row, so the limit of level 1 applies from the start.
    const int level = std::max(getDecreeStage(), 1);
    const auto row = DecreeRewardConfig::find(rewardOf(hasBought() ? kBought : kFree, level));
    const auto running = std::ranges::count_if(m_state->self_mission_list(), [this](const auto& task) {
        return getTaskState(task.id()) == TaskState::kRunning;
    });
    // Finished and expired tasks don't use up a place: with a limit of 3, two running tasks and
    // one finished, 1 more can be accepted. The result is negative if more are running than the
    // row allows.
    return (row ? row->task_num : 0) - static_cast<int>(running);
}

int ActivitykDecreeTask::getRefreshTimes() const { return m_state->left_times(); }
int ActivitykDecreeTask::getMaxRefreshTimes() { return argOf("decree_task_refresh_limit"); }
int64_t ActivitykDecreeTask::getRefreshLeftTime() const {
    // The stored time is the start of the wait, and the constant adds its length in seconds.
    return secondsUntil(m_state->refresh_time() + argOf("decree_task_refresh_time"));
}

// The price depends on how many refreshes the player has already paid for today. Each pair in the constant contains
// such a number, and the price from this number on.
int ActivitykDecreeTask::getRefreshCost() const {
    int price = 0;
    for (const auto& [first, cost] : ArgConfig::getPairs("decree_task_refresh_cost")) {
        // The last pair that fits wins, so the pairs must be in rising order. With the pairs 1:10
        // and 3:20, 3 paid refreshes give 20. With none, neither number is reached, but the first
        // pair still applies because the price is 0, which gives 10.
        if (price == 0 || m_state->times() >= first) price = cost;
    }
    return price;
}

// ---------------------------------------------------------------- requests

void ActivitykDecreeTask::onGetActivityInfoRequest(int) { Socket::instance().send(msg::msgc11912()); }
void ActivitykDecreeTask::onRefreshTaskRequest() { Socket::instance().sendAndLock(msg::msgc11913()); }

void ActivitykDecreeTask::onReceiveTaskRequest(int task) {
    Socket::instance().sendAndLock<msg::msgc11915>([task](auto& request) { request.set_id(task); });
}

void ActivitykDecreeTask::onGetTaskRewardRequest(int task) {
    Socket::instance().sendAndLock<msg::msgc11902>([task](auto& request) {
        // Missions of other types use this message too, so the type has to go along with the id.
        request.set_type(kTask);
        request.set_id(task);
    });
}

void ActivitykDecreeTask::onGetDecreeRewardRequest(int reward) {
    Socket::instance().sendAndLock<msg::msgc11914>([reward](auto& request) { request.set_reward_id(reward); });
}

// ---------------------------------------------------------------- replies

template <class Reply>
void ActivitykDecreeTask::takeState(const Reply& reply) {
    *m_state = reply.decreearg();
    // These values are converted once here, so the getters and the additions in
    // onGetTaskRewardReply can use them directly.
    m_state->set_decree_jifen(Number::toCount(m_state->decree_jifen()));
    m_state->set_finish_task_num(Number::toCount(m_state->finish_task_num()));
    m_state->set_refresh_time(Number::toAmount(m_state->refresh_time()));
    const msg::msgachievement& tasks = reply.achievement();
    // Must come before the loop over the records, because takeProgress adds finished tasks to this
    // set and the assignment would discard them.
    m_finished = {tasks.complete_list().begin(), tasks.complete_list().end()};
    m_taken = {tasks.reward_list().begin(), tasks.reward_list().end()};
    m_progress.clear();
    for (const msg::msgprogress& record : tasks.progress_list()) takeProgress(record);
    const int64_t openTime = getOpenTime();
    // Remembers the opening time only if it is still ahead; 0 tells everySecond that there is
    // nothing to wait for.
    m_openTime = GamePlayer::instance().getServerTime() < openTime ? openTime : 0;
    changed();
}

void ActivitykDecreeTask::takeProgress(const msg::msgprogress& record) {
    // Records of other mission types are skipped, as their ids could match those of decree tasks.
    if (record.type() != kTask) return;
    m_progress[record.id()] = record.num();
    // Only adds to the set: a later record with another state doesn't make a finished task
    // unfinished.
    if (record.state() == static_cast<int>(AchieveState::kHaseFinish)) m_finished.insert(record.id());
}

// The push may contain only some of the tasks, and also missions of other types.
void ActivitykDecreeTask::onTaskChange(const msg::msgs11901& push) {
    // Without this check, each push about other missions would report a change of the pass.
    if (std::ranges::none_of(push.progress_list(), [](const auto& record) { return record.type() == kTask; })) return;
    for (const msg::msgprogress& record : push.progress_list()) takeProgress(record);
    changed();
}

void ActivitykDecreeTask::onGetTaskRewardReply(const msg::msgs11902& reply) {
    if (reply.type() != kTask) return;
    const auto row = DecreeTaskConfig::find(reply.id());
    if (!row) return;
    // Applies the effects of the claim locally, without asking for the full state. The added
    // points can raise the level and so make new rewards ready, and the count moves towards the
    // daily limit.
    m_taken.insert(row->id);
    m_state->set_finish_task_num(m_state->finish_task_num() + 1);
    m_state->set_decree_jifen(m_state->decree_jifen() + row->points);
    g_scene->showReward(rewardsOf(row->reward));
    changed();
}

void ActivitykDecreeTask::onGetDecreeRewardReply(const msg::msgs11914& reply) {
    // Recorded even if the table has no row for the reward; only the display of the items needs
    // the row.
    m_state->add_rewardlist(reply.reward_id());
    if (const auto row = DecreeRewardConfig::find(reply.reward_id())) g_scene->showReward(rewardsOf(row->reward));
    changed();
}

void ActivitykDecreeTask::onReceiveTaskReply(const msg::msgs11915& reply) {
    *m_state->add_self_mission_list() = reply.misson();
    // The new entry makes accepted find the task, which turns it from offered into running.
    changed();
}
