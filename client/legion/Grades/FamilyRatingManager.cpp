/*
 * Talks to the server about the legion's grade, military ranks, rewards and war pledge, and gives
 * heroes the bonus of the player's rank. Once the legion's data has arrived, onGetMyFamilyInfo
 * asks for the rest. Replies are written into FamilyModel through changeFamily, and observers are
 * told afterwards, so that they read the new state. Pledge progress and the computed bonuses are
 * kept in this class instead. Replies that come after the player has left the legion are mostly
 * dropped through changeRating.
 */
#include "Grades/FamilyRatingManager.h"

#include <algorithm>

#include "Hero/HeroManager.h"
#include "Legion/FamilyTabDot.h"
#include "Missions/AchieveManager.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Recharge/SystemManager.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "proto/Achievement.pb.h"
#include "proto/Group1.pb.h"
#include "shared/legion/FamilyTables.h"

static const FamilyTabDot gradeDot("junxian", {family_change},
                                   [] { return FamilyRatingManager::instance().ratingHaveReward(); });
// The hero is ignored because the rank gives all heroes the same bonus. updateAllHeroRatingAttr
// passes this object to HeroManager to name the source that has changed.
static const HeroSource ownRankSource({.give = [](const Hero&) {
    return FamilyRatingManager::instance().getRatingAttr();
}});

namespace {

// Changes the GameRatingData of the player's legion. Returns false if the player has left the legion in the meantime.
// The server's reply can then be ignored.
bool changeRating(const std::function<void(GameRatingData&)>& change) {
    FamilyManager& families = FamilyManager::instance();
    families.changeFamily([&](FamilyModel& family) { change(family.getRatingData()); });
    return families.getMyFamily();
}

}  // namespace

FamilyRatingManager::FamilyRatingManager() {
    FamilyManager::instance().addObserver(*this);
    // Clearing the flag sends nothing by itself. The requests go out with the next
    // onGetMyFamilyInfo.
    const auto askAnew = [this] { m_isAsked = false; };
    listen(init_role_info, askAnew);
    listen(day_passed_delay_31s, askAnew);  // the weekly reward may have changed
    listenReply(&FamilyRatingManager::onGetRatingInfoReply);
    listenReply(&FamilyRatingManager::onRatingUpReply);
    listenReply(&FamilyRatingManager::onGetMilltaryReply);
    listenReply(&FamilyRatingManager::onGetRatingRewardReply);

    listenReply(&FamilyRatingManager::onGetCastInfoReply);
    listen(&FamilyRatingManager::onGetCastInfoScheduleReply);
    listenReply<msg::msgs12151>([this](const auto& reply) {
        if (changeRating([&](GameRatingData& rating) { rating.setCastId(reply.id()); }))
            notifyObservers(&FamilyRatingObserver::onSetCast);
    });
    listenReply(&FamilyRatingManager::onCastRewardReply);
    listenToScience();
}

const GameRatingData* FamilyRatingManager::getRatingData() const {
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    return family ? &family->getRatingData() : nullptr;
}

// Joining and leaving are treated alike, so the argument is unused. The progress must be cleared
// here because it isn't part of FamilyModel and would otherwise be shown for a pledge of the next
// legion.
void FamilyRatingManager::onGetFamilyInfoChange(bool) {
    m_isAsked = false;
    m_castProgress.clear();
}

void FamilyRatingManager::onGetMyFamilyInfo() {
    // The sciences are requested on each call, so this stands before the check of the flag.
    onScienceRequest();
    // exchange returns the old flag: the first call gets false and goes on, later calls get true
    // and stop until the flag is cleared.
    if (std::exchange(m_isAsked, true)) return;
    onGetRatingInfoRequest();
    onGetCastInfoRequest();
    onGetCastInfoScheduleRequest();
}

// Both functions compare with their cached bonuses first, so changes that don't concern the
// bonuses cause no update of the heroes.
void FamilyRatingManager::onMyFamilyChange() {
    updateAllHeroRatingAttr();
    updateAllHeroScienceAttr();
}

// ---------------------------------------------------------------- grade and ranks

void FamilyRatingManager::updateAllHeroRatingAttr() {
    const FamilyMemberModel* self = FamilyManager::instance().getMySelfMemeberInfo();
    const auto rank = self ? LegionMilitaryConfig::find(self->getMilitary()) : nullptr;
    // Without a legion, or with a rank that has no row, the bonus is empty. This also takes the
    // bonus away when the player leaves.
    const AttributeMap attr = rank ? AttributeMap(rank->impact.begin(), rank->impact.end()) : AttributeMap();
    // m_rankAttr must hold the new bonus before the update, since ownRankSource reads it through
    // getRatingAttr.
    if (std::exchange(m_rankAttr, attr) != attr) HeroManager::instance().update(ownRankSource);
}

bool FamilyRatingManager::ratingHaveReward() const {
    const GameRatingData* rating = getRatingData();
    if (!rating) return false;
    // A possible promotion counts just for members who may carry it out, the same two conditions
    // that promote checks on the grade page.
    return (rating->checkCanUp() && FamilyManager::instance().checkMySelfTitlePower(FamilyPower::kPromotion)) ||
           std::ranges::any_of(std::array{FamilyRatingRewardType::kSeason, FamilyRatingRewardType::kWeekly,
                                          FamilyRatingRewardType::kPersonal},
                               [&](FamilyRatingRewardType kind) { return rating->getRewardState(kind).isReady; });
}

void FamilyRatingManager::onGetRatingInfoRequest() {
    if (FamilyManager::instance().hasFamily()) Socket::instance().send(msg::msgc12146());
}

void FamilyRatingManager::onGetRatingInfoReply(const msg::msgs12146& reply) {
    // Each reward info replaces what was stored for its own type; types absent from the reply keep
    // their state.
    const bool isMember = changeRating([&](GameRatingData& rating) {
        rating.setPersonScore(reply.junwei());
        for (const msg::msgrewardinfo& info : reply.reward_info()) rating.setRatingRewardInfor(info);
        rating.setSeason(reply.season_num(), reply.end_time());
    });
    if (isMember) notifyObservers(&FamilyRatingObserver::onGetRatingInfo);
}

void FamilyRatingManager::onRatingUpRequest() { Socket::instance().sendAndLock(msg::msgc12147()); }

void FamilyRatingManager::onRatingUpReply(const msg::msgs12147& reply) {
    // The player may have left the legion since the request. changeRating isn't used here because
    // the callback needs the whole family to set the ranks.
    if (!getRatingData()) return;
    FamilyManager::instance().changeFamily([&](FamilyModel& family) {
        family.getRatingData().init(reply.rating());
        for (const msg::msgrewardinfo& info : reply.reward_info()) family.getRatingData().setRatingRewardInfor(info);
        // With the first grade the military ranks begin, and all members start at the last row of
        // the table, which is the lowest rank.
        if (reply.rating() == 1) family.setAllMemberMilitary(LegionMilitaryConfig::rows().back().id);
    });
    notifyObservers(&FamilyRatingObserver::onRatingUp);
}

void FamilyRatingManager::onGetMilltaryRequest(int64_t roleId, int rank) {
    Socket::instance().sendAndLock<msg::msgc12148>([&](auto& request) {
        request.set_role_id(roleId);
        request.set_military_id(rank);
    });
}

// Sends no rating notice. The new rank is a change of the family, and the player's own bonus
// follows through onMyFamilyChange.
void FamilyRatingManager::onGetMilltaryReply(const msg::msgs12148& reply) {
    FamilyManager::instance().changeFamily(
        [&](FamilyModel& family) { family.setMemberMilitary(reply.role_id(), reply.military_id()); });
}

void FamilyRatingManager::onGetRatingRewardRequest(FamilyRatingRewardType kind, int id) {
    Socket::instance().sendAndLock<msg::msgc12149>([&](auto& request) {
        request.set_op_type(static_cast<int>(kind));
        // The weekly reward is requested with the default 0, and the field then stays unset.
        if (id > 0) request.set_id(id);
    });
}

void FamilyRatingManager::onGetRatingRewardReply(const msg::msgs12149& reply) {
    // The new state is stored before the reward is shown and the observers are told. If the player
    // has left the legion, neither happens.
    if (!changeRating([&](GameRatingData& rating) { rating.setRatingRewardInfor(reply.reward_info()); })) return;
    g_scene->showReward(rewardsOf(reply.reward_list()));
    notifyObservers(&FamilyRatingObserver::onGetRatingReward);
}

// ---------------------------------------------------------------- the pledge for a war (投名状)

int FamilyRatingManager::getCastNameProgress() const {
    const GameRatingData* rating = getRatingData();
    // The progress is looked up by the chosen pledge, so another choice needs no reset: the
    // entries of the other pledges stay in the map.
    return rating ? valueIn(m_castProgress, rating->getCastId()) : 0;
}

bool FamilyRatingManager::hasCastRed(GameMapType war) const {
    constexpr int kEmperorTasks = 100;  // pledges for the emperor war have ids above 100
    const GameRatingData* rating = getRatingData();
    if (!rating || rating->getCastRewardState() != FamilyRatingWarlordRewardState::kReady) return false;
    const int id = rating->getCastId();
    // Pledge 5 belongs to the legion war and 105 to the emperor war. An id of 0 or exactly 100
    // gives no dot for either. Any war other than kLegionMap is treated as the emperor war.
    return war == GameMapType::kLegionMap ? id > 0 && id < kEmperorTasks : id > kEmperorTasks;
}

void FamilyRatingManager::onGetCastInfoRequest() {
    if (FamilyManager::instance().hasFamily()) Socket::instance().send(msg::msgc12150());
}

void FamilyRatingManager::onGetCastInfoReply(const msg::msgs12150& reply) {
    if (!changeRating([&](GameRatingData& rating) { rating.setCastInfo(reply); })) return;
    notifyObservers(&FamilyRatingObserver::onGetCastInfo);
    EventDispatcher::instance().dispatcher(science_change);
}

// The progress of pledges is counted as an achievement, so AchieveManager sends the request and
// the answer arrives as message 11900.
void FamilyRatingManager::onGetCastInfoScheduleRequest() {
    AchieveManager::instance().onGetAchieveInfoRequest(AchieveType::kTouMingZhuang);
}

void FamilyRatingManager::onGetCastInfoScheduleReply(const msg::msgs11900& reply) {
    const msg::msgachievement& list = reply.achievement();
    // The message carries other kinds of achievements too, whose ids must not get into
    // m_castProgress.
    if (list.type() != static_cast<int>(AchieveType::kTouMingZhuang)) return;
    // Entries are merged by id; pledges that the message doesn't name keep their progress.
    for (const msg::msgprogress& pledge : list.progress_list()) m_castProgress[pledge.id()] = pledge.num();
    notifyObservers(&FamilyRatingObserver::onGetCastInfo);
}

void FamilyRatingManager::onSetCastRequest(int id) {
    Socket::instance().sendAndLock<msg::msgc12151>([&](auto& request) { request.set_id(id); });
}

void FamilyRatingManager::onCastRewardRequest(GameMapType war) {
    Socket::instance().sendAndLock<msg::msgc12152>([&](auto& request) { request.set_type(static_cast<int>(war)); });
}

void FamilyRatingManager::onCastRewardReply(const msg::msgs12152& reply) {
    // The state is updated first, so that red dots no longer find the reward ready when
    // science_change is sent, provided the reply carries the new state.
    if (!changeRating([&](GameRatingData& rating) { rating.setCastRewardState(reply.reward_state()); })) return;
    g_scene->showReward(rewardsOf(reply.reward_list()));
    notifyObservers(&FamilyRatingObserver::onCastReward);
    EventDispatcher::instance().dispatcher(science_change);
}
