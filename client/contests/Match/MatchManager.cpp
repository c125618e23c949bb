/*
 * Holds the player's standing on the ladder, his match reports and which rewards he has taken, and
 * registers the handlers for the whole manager. Requests go out without changing these values; the
 * replies and the settlement push store them first and then notify observers and dispatch events.
 * The highest tier ever reached goes through raiseHighestTier(), whichever reply brings it.
 * Getters limit the stored tiers to the range that the tables cover.
 */
#include "Match/MatchManager.h"

#include <algorithm>
#include <utility>

#include "Match/MatchTier.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "WarWeek/EntrantManager.h"
#include "proto/Match.pb.h"
#include "shared/contests/MatchingConfig.h"

MatchManager::MatchManager() {
    listen(init_data_finish, [this] {
        onGetMatchInfoRequest();
        askRewardInfo();
        // If the client starts while the player is in a match, beginMatch() hasn't run in this
        // session, so collecting new boxes is switched on here.
        m_collectsNewBoxes = GamePlayer::instance().isInMatchMap();
    });
    // Asks again on a new day, which updates whether the daily reward has been taken.
    listen(day_passed, &MatchManager::askRewardInfo);
    listen(&MatchManager::onGetMatchInfoReply);
    listen(&MatchManager::onBattleSettlementNotify);
    listen(&MatchManager::onGetBattleListReply);
    listen(&MatchManager::onGetRewardInfoReply);
    listenReply(&MatchManager::onPickUpDailyRewardReply);
    listenReply(&MatchManager::onPickUpLevelRewardReply);
    listenToTeams();
    listenToBoxes();
}

// ---------------------------------------------------------------- tier

void MatchManager::onGetMatchInfoRequest() { Socket::instance().send(msg::msgc11200()); }

void MatchManager::onGetMatchInfoReply(const msg::msgs11200& reply) {
    m_rankLv = Number::toCount(reply.rank_level());
    m_star = Number::toCount(reply.star_level());
    m_score = Number::toCount(reply.score());
    m_seasonId = Number::toCount(reply.season_num());
    m_seasonEndTime = reply.season_end_time();
    m_seasonMaxRankLv = Number::toCount(reply.season_max_rank_level());
    raiseHighestTier(reply.max_rank_level());
    // Comes after the tier fields, because it can open the room dialog or notify observers, and
    // these should find the new values.
    applyTeam(reply);
    notifyObservers(&MatchObserver::onGetMatchInfo);
    EventDispatcher::instance().dispatcher(match_rank_reward_changed);
}

void MatchManager::raiseHighestTier(int tier) {
    // The highest tier can rise but not fall. The first value, coming from 0, raises no event. A
    // change from 12 to 13 dispatches the event with 12, and a later 11 leaves 13 in place.
    const int old = std::exchange(m_maxRankLvInHistory, std::max(m_maxRankLvInHistory, Number::toCount(tier)));
    if (old > 0 && m_maxRankLvInHistory > old) EventDispatcher::instance().dispatcher(rank_level_history_change, old);
}

void MatchManager::onBattleSettlementNotify(const msg::msgs11207& push) {
    const int old = std::exchange(m_rankLv, Number::toCount(push.map_result().rank_level()));
    m_star = Number::toCount(push.map_result().star());
    m_score = Number::toCount(push.map_result().score());
    // The push has no separate season maximum that is read here, so it is derived from the new
    // tier.
    m_seasonMaxRankLv = std::max(m_seasonMaxRankLv, m_rankLv);
    m_newBoxIds.clear();    // removes boxes that the player got from missions during the match
    onGetBoxInfoRequest();  // requests the boxes from the match
    // Stars and score are already stored at this point. What follows is needed only for a change
    // of tier, up or down.
    if (m_rankLv == old) return;
    // The reply also brings the highest tier, so this is how a new record reaches
    // raiseHighestTier() after a match.
    askRewardInfo();
    notifyObservers(&MatchObserver::onMatchRankLvChanged, old, m_rankLv);
    EventDispatcher::instance().dispatcher(rank_level_change);
}

void MatchManager::onGetBattleListRequest() { Socket::instance().send(msg::msgc11214()); }
void MatchManager::onGetBattleListReply(const msg::msgs11214& reply) {
    // Reports are stored by map id: a newer report replaces the one for the same map, and those of
    // other maps stay.
    for (const msg::msgmapresult& result : reply.result_list())
        m_battleReports[result.map_id()] = std::make_shared<const msg::msgmapresult>(result);
    notifyObservers(&MatchObserver::onGetBattleList);
}

int MatchManager::getRankLv() const { return std::min(m_rankLv, kMaxMatchRankLv); }
int MatchManager::getMaxRankLvInHistory() const { return std::min(m_maxRankLvInHistory, kMaxMatchRankLv); }
// The lower limit makes a stored 0 read as 1, unlike in the two getters above.
int MatchManager::getCurSeasonMaxRankLv() const { return std::clamp(m_seasonMaxRankLv, 1, kMaxMatchRankLv); }
std::string MatchManager::getRankName() const { return MatchTier::nameOf(m_rankLv); }

int MatchManager::getHeroResetOpenRankLv() const {
    const auto& rows = MatchingConfig::rows();
    // Takes the first row in table order whose reset is above 0. If there is none, the result is
    // tier 1.
    const auto open = std::ranges::find_if(rows, [](const MatchingConfig& row) { return row.reset > 0; });
    return open == rows.end() ? 1 : open->id;
}

double MatchManager::getPrivilegeNumBy(double MatchingConfig::* column) const {
    // The caller chooses the column through a member pointer. The row is that of the highest tier
    // ever reached, so a privilege remains when the player drops to a lower tier.
    return MatchTier::rowOf(m_maxRankLvInHistory).*column;
}

bool MatchManager::checkKingWar() const {
    // Being in the king map takes precedence over having joined the king war. The check shows the
    // tip itself, so callers just stop on false.
    const char* reason = GamePlayer::instance().isInKingMap()         ? "Match_inKingWar"
                         : EntrantManager::instance().isJoinKingWar() ? "Match_joinedKingWar"
                                                                      : nullptr;
    if (reason) g_scene->showTipByKey(reason);
    return !reason;
}

// ---------------------------------------------------------------- rewards

void MatchManager::askRewardInfo() { Socket::instance().send(msg::msgc11217()); }
void MatchManager::onGetRewardInfoReply(const msg::msgs11217& reply) {
    m_isGotDailyReward = reply.is_reward();
    // Adds to the known tiers instead of replacing them, so a tier once marked as taken stays
    // marked.
    m_levelListGotReward.insert(reply.reward_rank_list().begin(), reply.reward_rank_list().end());
    raiseHighestTier(reply.max_rank());
    notifyObservers(&MatchObserver::onGetRewardInfo);
    EventDispatcher::instance().dispatcher(match_rank_reward_refresh);
}

void MatchManager::onPickUpDailyRewardRequest() { Socket::instance().sendAndLock(msg::msgc11215()); }
void MatchManager::onPickUpDailyRewardReply(const msg::msgs11215&) {
    m_isGotDailyReward = true;
    EventDispatcher::instance().dispatcher(match_daily_reward_changed);
    notifyObservers(&MatchObserver::onPickUpDailyReward);
}

bool MatchManager::canPickUpLevelReward(int tier) const {
    // With a highest tier of 8, tier 9 is refused, and tier 8 is allowed once. A tier with an
    // empty office_box has nothing to pick up.
    return tier <= getMaxRankLvInHistory() && !hasGotLevelReward(tier) && !MatchTier::rowOf(tier).office_box.empty();
}

void MatchManager::onPickUpLevelRewardRequest(int tier) {
    Socket::instance().sendAndLock<msg::msgc11216>([&](auto& request) { request.set_rank_level(tier); });
}
void MatchManager::onPickUpLevelRewardReply(const msg::msgs11216& reply) {
    // Stored before the event and the notification, so canPickUpLevelReward() already returns
    // false for this tier when listeners ask.
    m_levelListGotReward.insert(reply.rank_level());
    EventDispatcher::instance().dispatcher(match_rank_reward_changed);
    notifyObservers(&MatchObserver::onPickUpLevelReward, reply.rank_level());
}
