/*
 * Keeps the total that a player has spent or recharged in one run of an activity and lets him take
 * the rewards he has reached. The server does the counting: a recharge or a change of the diamonds
 * only triggers a new request, and the reply updates m_sum and m_taken. Views read both through
 * the getters. A reward counts as taken once the server lists it or confirms the pickup.
 */
#include "Gifts/SumActivity.h"

#include <algorithm>

#include "Activity/ActivityManager.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "proto/Activity.pb.h"
#include "shared/activities/OpenTaskConfig.h"
#include "shared/lord/PlayerAttr.h"

SumActivity::SumActivity(int id) : ActivityBase(id) {
    listen(&SumActivity::onGetActivityInfoReply);
    listen(&SumActivity::onPickupActRewardReply);
    askAfterRecharge();  // a recharge for a gift pack counts, too, but it doesn't change the number of diamonds
    listen(player_attr_changed, [this](const PlayerAttrChange& change) {
        if (change.attrId == PlayerAttr::diamond) ask();
    });
    listen(day_passed_withoutnet, [this] {
        if (!isDaily()) return;
        m_sum = 0;
        changed();
    });
}

std::vector<const OpenTaskConfig*> SumActivity::getTurnDatas() const {
    std::vector<const OpenTaskConfig*> rows;
    for (const OpenTaskConfig& row : OpenTaskConfig::rows()) {
        if (row.activity_id == getId() && isOnOffer(row)) rows.push_back(&row);
    }
    // False sorts before true, so open rewards come first, and the id orders each group: of rows
    // 1, 2 and 3 with 1 taken, the result is 2, 3, 1.
    std::ranges::sort(rows, {}, [this](const auto* row) { return std::pair(hasTaskComplete(row->id), row->id); });
    return rows;
}

std::string SumActivity::getDesc(const OpenTaskConfig& row) const { return row.desc; }

bool SumActivity::isReached(const OpenTaskConfig& row) const { return getMyConsumption() >= row.progress; }

bool SumActivity::hasRewardCanReceive() const {
    return std::ranges::any_of(getTurnDatas(),
                               [this](const auto* row) { return isReached(*row) && !hasTaskComplete(row->id); });
}

// A new start time means a new run of the activity, so the old sum and rewards no longer count.
void SumActivity::setTime(int64_t startTime, int64_t endTime, int activityId) {
    // This has to compare with the old start time, so it runs before the base class gets the new
    // one.
    if (startTime != getStartTime()) {
        m_taken.clear();
        m_sum = 0;
    }
    ActivityBase::setTime(startTime, endTime, activityId);
}

void SumActivity::onGetActivityInfoRequest(int) { Socket::instance().send<msg::msgc12008>(ownId()); }

void SumActivity::onGetActivityInfoReply(const msg::msgs12008& reply) {
    if (!isGranted(reply)) return;
    // The times go first, because a new start time clears m_sum and m_taken and would otherwise
    // wipe out what this reply brings.
    if (reply.has_start_time() && reply.has_end_time()) setTime(reply.start_time(), reply.end_time(), getId());
    if (isDaily()) m_sum = 0;
    for (const auto& task : reply.task_list()) {
        const auto row = OpenTaskConfig::find(task.id());
        // The highest number among the tasks wins: 300 and 500 give 500. If the activity isn't
        // daily, a reply can't lower the sum within a run.
        if (row && row->activity_id == getId() && isOnOffer(*row)) m_sum = std::max<int64_t>(m_sum, task.num());
    }
    m_taken.insert(reply.reward_list().begin(), reply.reward_list().end());
    changed();
}

void SumActivity::onPickupActRewardRequest(int rowId) {
    constexpr int kTask = 8;
    ActivityManager::instance().onPickupActRewardRequest(kTask, getId(), rowId);
}

void SumActivity::onPickupActRewardReply(const msg::msgs12004& reply) {
    if (!isGranted(reply)) return;
    const auto row = OpenTaskConfig::find(reply.id());
    // A reward of another activity must not be marked or shown here.
    if (!row || row->activity_id != getId()) return;
    m_taken.insert(row->id);
    g_scene->showReward(rewardsOf(row->reward));
    changed();
}
