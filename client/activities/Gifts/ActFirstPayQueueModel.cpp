/*
 * Tracks which tiers of the first recharge are paid and which of their rewards are taken. The info
 * reply replaces both collections, and the queries below derive their results from them and the
 * current day. A reward is identified by one id, made from tier and day by FirstPayConfig::idOf(),
 * and the same id serves for requests, replies and lookups.
 */
#include "Gifts/ActFirstPayQueueModel.h"

#include <algorithm>
#include <ranges>

#include "Activity/ActivityManager.h"
#include "Activity/NewActivityManager.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/Activity.pb.h"
#include "shared/activities/RechargeTables.h"

static const TimedActivity<ActFirstPayQueueModel> firstPay({NewActivityType::kFirstPay});

ActFirstPayQueueModel::ActFirstPayQueueModel(int id) : ActivityBase(id) {
    listenReply(&ActFirstPayQueueModel::onGetActivityInfoReply);
    listen(&ActFirstPayQueueModel::onPickupActRewardReply);
    askAfterRecharge();
}

void ActFirstPayQueueModel::onGetActivityInfoRequest(int) { Socket::instance().send<msg::msgc12000>(ownId()); }

void ActFirstPayQueueModel::onGetActivityInfoReply(const msg::msgs12000& reply) {
    // Replies for other activities can arrive here too, and must not overwrite this state.
    if (reply.activity_id() != getId()) return;
    m_taken = {reply.reward_list().begin(), reply.reward_list().end()};
    // Tiers that are no longer in the reply must not stay paid, so the map is emptied first.
    m_payTimes.clear();
    for (const msg::msgfristpayinfo& tier : reply.pay_list())
        m_payTimes[tier.pay_id()] = Number::toAmount(tier.pay_time());
    changed();
}

void ActFirstPayQueueModel::onPickupActRewardRequest(int tier, int day) {
    ActivityManager::instance().onPickupActRewardRequest(getType(), getId(), FirstPayConfig::idOf(tier, day));
}

void ActFirstPayQueueModel::onPickupActRewardReply(const msg::msgs12004& reply) {
    if (!isGranted(reply)) return;
    if (const auto row = FirstPayConfig::find(reply.id())) g_scene->showReward(rewardsOf(row->reward));
    // The reply doesn't change m_taken here. The reward counts as taken once an info reply lists
    // it.
    updateInfo();
}

bool ActFirstPayQueueModel::hasReceive(int tier, int day) const {
    return m_taken.contains(FirstPayConfig::idOf(tier, day));
}

bool ActFirstPayQueueModel::hasRewardCanReceive(int tier, int day) const {
    const int64_t* time = findIn(m_payTimes, tier);
    // The day is counted from the time the tier was paid. The reward of day 3 needs a getTimeDay()
    // of at least 3, and stays available afterwards until it is taken.
    return time && GamePlayer::instance().getTimeDay(*time) >= day && !hasReceive(tier, day);
}

bool ActFirstPayQueueModel::hasRed(int tier) const {
    // The end of iota is exclusive, so the + 1 includes the last day: 1, 2, 3.
    return std::ranges::any_of(std::views::iota(1, kDays + 1),
                               [=, this](int day) { return hasRewardCanReceive(tier, day); });
}

// Compares counts, which works because each config row has one id in the set.
bool ActFirstPayQueueModel::isShow() const { return m_taken.size() < FirstPayConfig::rows().size(); }

std::optional<bool> ActFirstPayQueueModel::getAllObjectState() const {
    if (std::ranges::any_of(std::views::iota(1, kTiers + 1), [this](int tier) { return hasRed(tier); })) return true;
    // An empty value means that rewards are left but none can be taken now. False means that they
    // are all taken.
    return isShow() ? std::nullopt : std::optional(false);
}
