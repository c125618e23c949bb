/*
 * Holds the client's copy of the player's arena state and talks to the server about it. Requests
 * change nothing here; the fields change when a reply arrives, and observers are told after the
 * new values are stored, because they read them through the getters. A challenge goes further: its
 * reply is turned into an ArenaResult, played as a fight by m_fight, and shown by showResult
 * through the callback given in the constructor. The name of the first lord is fetched separately,
 * after the start data, on a new day and after a win that brings rank 1.
 */
#include "Arena/ArenaManager.h"

#include <algorithm>

#include "Arena/ArenaResultPanels.h"
#include "Hero/HeroManager.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Util/FindIn.h"
#include "Vip/PrivilegeManager.h"
#include "proto/Competitive.pb.h"
#include "shared/contests/ArenaTables.h"

namespace {

template <class Reply>
std::vector<BasePlayer> playersOf(const Reply& reply) {
    return {reply.challenge_member_list().begin(), reply.challenge_member_list().end()};
}

}  // namespace

// Sums the fight power of the heroes in a line-up; an empty one gives 0. Each id must belong to a
// hero that HeroManager knows, since the result of getHero is used directly.
int64_t ArenaManager::powerOf(const LineUp& lineUp) {
    int64_t power = 0;
    for (const auto& [pos, heroId] : lineUp) power += HeroManager::instance().getHero(heroId)->getFightPower();
    return power;
}

ArenaManager::ArenaManager() : m_fight([this](const StageFight::Result& result) { showResult(result.isWin); }) {
    listenReply(&ArenaManager::onGetArenaInfoReply);
    listenReply(&ArenaManager::onRefreshChallengePlayerReply);
    listenReply(&ArenaManager::onSetCardListReply);
    listenReply(&ArenaManager::onBuyChallengeTimesReply);
    listenReply(&ArenaManager::onGetArenaRankInfoReply);
    listenReply(&ArenaManager::onChallengeArenaReply);
    listenReply(&ArenaManager::onClearChallengeCDReply);
    listenReply(&ArenaManager::onGetFristRankRoleReply);
    listen(init_data_finish, &ArenaManager::onGetFristRankRoleRequest);
    listen(day_passed, [this] {
        onGetArenaInfoRequest();  // a new day brings new challenges
        onGetFristRankRoleRequest();
    });
}

bool ArenaManager::isArenaOpened(bool warns) const {
    return PrivilegeManager::instance().hasPrivilege(Privilege::kArenaUnlock, warns);
}

// A rank of 0 means none, so min alone would pick it as the best. With one of them 0, max returns
// the other: 0 and 120 give 120. With both set, the smaller number is better: 80 and 120 give 80.
int ArenaManager::getRankIndexInHistory() const {
    if (m_rankIndex == 0 || m_maxRankIndex == 0) return std::max(m_rankIndex, m_maxRankIndex);
    return std::min(m_rankIndex, m_maxRankIndex);
}

// One purchase and 7 used challenges leave 5 + 1 * 5 - 7 = 3.
int ArenaManager::getLeftChallengeTimes() const {
    return std::max(0, kMaxFreeChallengeTimes + m_buyTimes * kBuyOnceTimesNum - m_challengeTimes);
}

// m_buyTimes is the number of purchases made so far, so it selects the step of the next one.
// Without a step the price is 0.
int ArenaManager::getCostForBuyChallengeTime() const {
    const ArenaTimesConfig* price = stepOf(ArenaTimesConfig::rows(), m_buyTimes);
    return price ? price->reset_cost : 0;
}

// Counts down by the clock without a message from the server, and stays at 0 once the moment has
// passed.
int64_t ArenaManager::getLeftChallengeCd() const { return std::max<int64_t>(0, m_nextChallengeTime - serverTime()); }

// --- requests

void ArenaManager::onGetArenaInfoRequest() { Socket::instance().send(msg::msgc12200()); }

// A tap uses the locking send; ArenaPanel passes false for the refresh that it starts itself on
// opening.
void ArenaManager::onRefreshChallengePlayerRequest(bool isTapped) {
    if (isTapped)
        Socket::instance().sendAndLock(msg::msgc12201());
    else
        Socket::instance().send(msg::msgc12201());
}

void ArenaManager::onSetCardListRequest(const LineUp& lineUp) {
    Socket::instance().sendAndLock<msg::msgc12202>(
        [&](auto& request) { *request.mutable_card_list() = cardsOf(lineUp); });
}

void ArenaManager::onBuyChallengeTimesRequest() {
    Socket::instance().sendAndLock<msg::msgc12203>([](auto& request) { request.set_buy_time(1); });
}

void ArenaManager::onGetArenaRankInfoRequest(int startIndex, int endIndex) {
    msg::msgc12204 request;
    request.set_start_index(startIndex);
    request.set_end_index(endIndex);
    Socket::instance().send(request);
}

void ArenaManager::onChallengeArenaRequest(const BasePlayer& player, const LineUp& lineUp) {
    Socket::instance().sendAndLock<msg::msgc12205>([&](auto& request) {
        request.set_rank_id(player.getRankIndex());
        request.set_role_id(player.getId());
        *request.mutable_card_list() = cardsOf(lineUp);
    });
}

void ArenaManager::onClearChallengeCDRequest() { Socket::instance().sendAndLock(msg::msgc12211()); }

void ArenaManager::onGetFristRankRoleRequest() {
    msg::msgc12212 request;
    request.set_rank_id(1);
    Socket::instance().send(request);
}

// --- replies

void ArenaManager::onGetArenaInfoReply(const msg::msgs12200& reply) {
    m_rankIndex = reply.rank_id();
    m_maxRankIndex = reply.max_rank_id();
    m_cardList = reply.card_list();
    m_buyTimes = reply.buy_times();
    m_challengeTimes = reply.challenge_times();
    m_nextChallengeTime = reply.next_refresh_time();
    m_challengePlayers = playersOf(reply);
    notifyObservers(&ArenaObserver::onRefreshArenaInfo);
    EventDispatcher::instance().dispatcher(refresh_arena_info);
}

void ArenaManager::onRefreshChallengePlayerReply(const msg::msgs12201& reply) {
    m_challengePlayers = playersOf(reply);
    notifyObservers(&ArenaObserver::onRefreshChallengePlayer);
}

// The reply to a saved defence also carries both ranks, so they must be taken over here as well.
void ArenaManager::onSetCardListReply(const msg::msgs12202& reply) {
    m_cardList = reply.card_list();
    m_rankIndex = reply.rank_id();
    m_maxRankIndex = reply.max_rank_id();
    notifyObservers(&ArenaObserver::onSetCardList);
}

void ArenaManager::onBuyChallengeTimesReply(const msg::msgs12203& reply) {
    m_buyTimes = reply.buy_time();
    m_challengeTimes = reply.challenge_time();
    notifyObservers(&ArenaObserver::onBuyChallengeTimes);
}

// The ranking isn't kept; it goes straight to the observers.
void ArenaManager::onGetArenaRankInfoReply(const msg::msgs12204& reply) {
    notifyObservers(&ArenaObserver::onGetArenaRank, playersOf(reply));
}

void ArenaManager::onChallengeArenaReply(const msg::msgs12205& reply) {
    // Must come before the assignments below, as it needs the ranks from before the fight. With
    // rank 120, best rank 80 and a win that leads to 60, it holds 120, 80, 60 and 60.
    m_battleResult = {m_rankIndex, getRankIndexInHistory(), reply.rank(), reply.max_rank(),
                      rewardsOf(reply.reward_list())};
    m_rankIndex = reply.rank();
    m_maxRankIndex = reply.max_rank();
    m_challengeTimes = reply.challenge_time();
    m_nextChallengeTime = reply.next_refresh_time();
    m_challengePlayers = playersOf(reply);
    const bool isWin = reply.report().state() == static_cast<int>(BattleResult::kAttackerVictory);
    m_fight.start(reply, {.isWin = isWin}, PlayMode::kArena);
    if (isWin && m_rankIndex == 1) onGetFristRankRoleRequest();  // the home screen shows the name of the first lord
    notifyObservers(&ArenaObserver::onChallengeArena);
}

void ArenaManager::showResult(bool isWin) const {
    if (isWin)
        g_scene->openDialog<ArenaVictoryPanel>(m_battleResult);
    else
        g_scene->openDialog<ArenaFailedPanel>(m_battleResult);
}

void ArenaManager::onClearChallengeCDReply(const msg::msgs12211& reply) {
    m_nextChallengeTime = reply.next_challenge_time();
    notifyObservers(&ArenaObserver::onClearChallenge);
}

void ArenaManager::onGetFristRankRoleReply(const msg::msgs12212& reply) {
    // An empty list leaves the earlier name in place and notifies nobody.
    if (reply.challenge_member_list().empty()) return;
    m_firstPlayerName = reply.challenge_member_list(0).name();
    notifyObservers(&ArenaObserver::onGetArenaPlayerInfo);
}
