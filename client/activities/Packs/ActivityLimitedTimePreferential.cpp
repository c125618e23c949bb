/*
 * Follows one offer at a time. Its id and start come from the server's reply, its progress from
 * AchieveManager, and its duration and successor from PushGiftConfig. Whenever one of them
 * changes, changed() is called, and the getters work out the answer anew from the stored id and
 * start.
 */
#include "Packs/ActivityLimitedTimePreferential.h"

#include "Activity/NewActivityManager.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Util/Number.h"
#include "proto/Activity1.pb.h"

static const TimedActivity<ActivityLimitedTimePreferential> offers({NewActivityType::kLimitedTimePreferential});

ActivityLimitedTimePreferential::ActivityLimitedTimePreferential(int id) : ActivityBase(id) {
    listenReply(&ActivityLimitedTimePreferential::onGetActivityInfoReply);
    AchieveManager::instance().addObserver(*this);
}
ActivityLimitedTimePreferential::~ActivityLimitedTimePreferential() {
    // Pairs with addObserver in the constructor, so that the manager doesn't notify an object that
    // is gone.
    AchieveManager::instance().removeObserver(*this);
}

const Achieve* ActivityLimitedTimePreferential::getOffer() const {
    const Achieve* offer = AchieveManager::instance().getAchieve(AchieveType::kLimitedTimePreferential, m_offer);
    // A claimed mission counts as no offer, just like one that the manager doesn't find.
    return offer && !offer->isClaimed() ? offer : nullptr;
}

// If the player can still buy the offer, there is no value, which means that a reward may follow.
std::optional<bool> ActivityLimitedTimePreferential::getAllObjectState() const {
    if (!isUpdating() || !getOffer()) return false;
    return getOffer()->isFinished() ? std::optional(true) : std::nullopt;
}

int64_t ActivityLimitedTimePreferential::getOfferTime() const {
    const int duration = missionRow<PushGiftConfig>(m_offer).time;
    const int64_t passed = serverTime() - m_offerStart;
    // With a duration of 3600 and a start 600 seconds ago, 3000 are left. After the end the result
    // is 0, not negative.
    return passed > 0 && passed <= duration ? duration - passed : 0;
}

bool ActivityLimitedTimePreferential::isOfferOver() const {
    return serverTime() - m_offerStart > missionRow<PushGiftConfig>(m_offer).time;
}

void ActivityLimitedTimePreferential::onGetActivityInfoRequest(int) {
    Socket::instance().send<msg::msgc12047>(ownId());
}

void ActivityLimitedTimePreferential::onGetActivityInfoReply(const msg::msgs12047& reply) {
    // The start is stored first because setCurentAchieveId calls changed(), and by then both
    // values must belong to the same offer.
    m_offerStart = Number::toAmount(reply.times());
    setCurentAchieveId(reply.mission_id());
}

void ActivityLimitedTimePreferential::setCurentAchieveId(int id) {
    m_offer = id;
    changed();
}

void ActivityLimitedTimePreferential::onRefreshAchieve(AchieveType type) {
    if (type == AchieveType::kLimitedTimePreferential) changed();
}

// Selects the next offer at once. updateInfo() requests its start time.
void ActivityLimitedTimePreferential::onGetAchieveReward(AchieveType type, int id) {
    // Only a claim of the current offer moves the chain on. A repeated notice for the previous id
    // is ignored, otherwise an offer would be skipped.
    if (type != AchieveType::kLimitedTimePreferential || id != m_offer) return;
    setCurentAchieveId(missionRow<PushGiftConfig>(id).next_id);
    updateInfo();
}
