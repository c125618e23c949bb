/*
 * Keeps the client's copy of the war tower's state and handles its requests, sweeps and fights. A
 * full info reply replaces m_info, later replies and pushes update single fields of it, and
 * notifyChange() then tells the panels and other listeners to read the state again. A fight runs
 * from onGetOneFigthRequest() through onChallengeReply() and the replay to showResult(), while
 * onPassed() delivers the new progress and the rewards separately. Fights in a room skip the first
 * steps and enter through onFightResult().
 */
#include "WarTower/WarTowerManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Bag/DepotManager.h"
#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/InitData.h"
#include "Player/LevelReached.h"
#include "Player/PlayerFile.h"
#include "Player/SecondsUntil.h"
#include "Questions/CostConfirmPanel.h"
#include "Recharge/SystemManager.h"
#include "Recruit/RecruitManager.h"
#include "RiverTower/TowerResultPanels.h"
#include "Serialize.h"
#include "Util/FindIn.h"

namespace {

constexpr PlayerFile kLineUps{"ToweManagerLevelHeroFileName"};  // the river tower stores its line-up in the same file
constexpr const char* kLineUp = "WarLevelHeroList";
constexpr int kActive = 2;

}  // namespace

// The callback runs after the request has returned, so the kind of fight is taken from
// m_isForRecord, which onGetOneFigthRequest() has set.
WarTowerManager::WarTowerManager()
    : m_fight([this](const StageFight::Result& result) { showResult(result.isWin, true, m_isForRecord); }) {
    listen(init_data_finish, &WarTowerManager::onGetInfoRequest);
    listen(day_passed, &WarTowerManager::onGetInfoRequest);
    listen(after_recharge, &WarTowerManager::onGetInfoRequest);
    // Below the opening level onGetInfoRequest() sends nothing, so the data must be requested when
    // the player reaches that level.
    listen(player_attr_changed, [this](const PlayerAttrChange& change) {
        if (hasReached(change, getOpenLevel())) onGetInfoRequest();
    });
    listenReply<msg::msgs14705>([this](const auto& reply) {
        m_info = reply;
        // Before the first reply the fields of m_info have their defaults, and a saodang_juan() of
        // 0 would look like free coupons waiting. isCanGetSaoDang() therefore tests this flag too.
        m_isKnown = true;
        notifyChange();
    });
    listen<msg::msgs14706>([this](const auto& reply) {
        m_rankList.assign(reply.tower_rank_list().begin(), reply.tower_rank_list().end());
        std::ranges::sort(m_rankList, {}, &msg::msgdrumrank::rank);
        notifyChange();
    });
    listen<msg::msgs14707>([this](const auto& reply) {
        m_records.assign(reply.pass_power_list().begin(), reply.pass_power_list().end());
        notifyChange();
    });
    listenReply<msg::msgs14708>([this](const auto&) {
        // Nothing is read from the reply, so the coupons are marked as taken here; any value but 0
        // makes isCanGetSaoDang() false.
        m_info.set_saodang_juan(1);
        g_scene->showReward({{kCoupon, SweepBuyConfig::kFree}});
        notifyChange();
    });
    listenReply<msg::msgs14709>([this](const auto& reply) {
        *m_info.mutable_saodang_reward() = reply.saodang_reward();
        g_scene->showReward(rewardsOf(reply.reward_list()));
        notifyChange();
        EventDispatcher::instance().dispatcher(recruit_zhongjin_cd_changed);
    });
    listenReply<msg::msgs14710>([this](const auto& reply) {
        m_info.set_vip_reward(reply.vip_reward());
        g_scene->showReward(getVipReward());
        notifyChange();
    });
    listenReply(&WarTowerManager::onChallengeReply);
    listenReply(&WarTowerManager::onSweepReply);
    listen(&WarTowerManager::onPassed);
    listenReply<msg::msgs14714>([this](const auto& reply) {
        m_info.set_saodang_day_buy_times(reply.saodang_day_buy_times());
        // Shows one coupon whatever count was requested. This fits buyCoupon() in the main panel,
        // which asks for 1; a larger count would need a change here.
        g_scene->showReward({{kCoupon, 1}});
        notifyChange();
    });
    WarfareManager::instance().addObserver(*this);
}

void WarTowerManager::notifyChange() {
    notifyObservers(&WarTowerObserver::onGetInfo);
    EventDispatcher::instance().dispatcher(war_tower_changed);
}

// ---------------------------------------------------------------- queries

int WarTowerManager::getOpenLevel() { return static_cast<int>(ArgConfig::getNumber("drum_open_level")); }

// The result points into m_info, and that of getOtherMinPower() into m_records. A later reply can
// replace these lists, so look the record up again instead of keeping the pointer.
const msg::msgdrumpasspower* WarTowerManager::getMyMinPower(int floor) const {
    return findIn(m_info.pass_power_list(), floor, &msg::msgdrumpasspower::level);
}
const msg::msgdrumpasspower* WarTowerManager::getOtherMinPower(int floor) const {
    return findIn(m_records, floor, &msg::msgdrumpasspower::level);
}

std::vector<RewardBox> WarTowerManager::getRewardList() const {
    std::vector<RewardBox> boxes;
    for (const auto& row : DrumTowerTaskConfig::rows())
        boxes.push_back({.id = row.id, .reward = rewardsOf(row.reward), .times = row.time});
    // The state of each box follows from the sweeps of this week and the ids of the boxes already
    // taken. isHaveSaoDangReward() relies on these states.
    refreshRewardList(boxes, getSaoDangWeekNum(), {m_info.saodang_reward().begin(), m_info.saodang_reward().end()});
    return boxes;
}
bool WarTowerManager::isHaveSaoDangReward() const {
    return std::ranges::count(getRewardList(), RewardBox::State::kOpen, &RewardBox::state) > 0;
}

// The end time is compared with the clock at each call, so the pack can run out without a new
// reply from the server.
bool WarTowerManager::isVip() const { return m_info.vip() == kActive && secondsUntil(m_info.vip_end_time()) > 0; }
int WarTowerManager::getVipLeftDay() const {
    constexpr int64_t kDay = 86400;
    constexpr int kLasts = 30;
    // Part of a day is dropped: 90000 seconds give 1 day, and on the last day the result is 0
    // although isVip() is still true.
    return isVip() ? static_cast<int>(secondsUntil(m_info.vip_end_time()) / kDay) : kLasts;
}
RewardList WarTowerManager::getVipReward() { return rewardsOf(ArgConfig::getPairs("ex_gift")); }

// Row 1 holds the limits without the pack and row 2 those with it. Both must exist in the table,
// because the result is dereferenced.
const PlayerKindConfig& WarTowerManager::getLimits() const { return *PlayerKindConfig::find(isVip() ? 2 : 1); }

// ---------------------------------------------------------------- the line-up

LineUp WarTowerManager::getLevelHeroList() { return withoutUnavailable(kLineUps.get(kLineUp, LineUp())); }
void WarTowerManager::setLevelHeroList(const LineUp& lineUp) { kLineUps.set(kLineUp, lineUp); }

// ---------------------------------------------------------------- requests

void WarTowerManager::onGetInfoRequest() {
    if (GamePlayer::instance().getLevel() >= getOpenLevel()) Socket::instance().send(msg::msgc14705());
}
void WarTowerManager::onGetSaoDangRewardRequest() { Socket::instance().sendAndLock(msg::msgc14708()); }
void WarTowerManager::onGetBoxRewardRequest(int boxId) {
    Socket::instance().sendAndLock<msg::msgc14709>([=](auto& request) { request.set_reward_id(boxId); });
}
void WarTowerManager::onGetVipRewardRequest() { Socket::instance().sendAndLock(msg::msgc14710()); }
void WarTowerManager::onGetBuySaoDangTimeRequest(int count) {
    Socket::instance().sendAndLock<msg::msgc14714>([=](auto& request) { request.set_num(count); });
}

bool WarTowerManager::hasCoupons(int count) { return DepotManager::instance().getItemCount(kCoupon) >= count; }

// Coupons are used only if they cover all sweeps. With 3 coupons and a count of 5, the cost is
// that of 5 sweeps, not of the missing 2. The lambda copies count and floor because the question
// calls it after this method has returned.
void WarTowerManager::checkSaoDangBuy(int count, int floor) {
    const auto sweep = [=](bool buys) {
        Socket::instance().sendAndLock<msg::msgc14712>([=](auto& request) {
            request.set_level(floor);
            request.set_num(count);
            request.set_user_gold(buys);
        });
    };
    if (hasCoupons(count)) return sweep(false);
    const int cost = getBuySaoDangCost(count);
    // The notips key contains the cost, so a different price gives a different key.
    g_scene->openDialog<CostConfirmPanel>({.cost = cost,
                                           .desc = Serialize::format("WarTower_buyAndSweep", count),
                                           .notips = "WarTowerManager" + std::to_string(cost),
                                           .okHandler = [sweep] { sweep(true); }});
}

void WarTowerManager::onSweepReply(const msg::msgs14712& reply) {
    m_info.set_saodang_day_buy_times(reply.saodang_day_buy_times());
    m_info.set_saodang_week_times(reply.saodang_week_times());
    m_info.set_saodang_day_times(reply.saodang_day_times());
    // Comes before the next notification, so that the counters and the page are up to date when
    // the main panel opens the result dialog.
    notifyChange();
    notifyObservers(&WarTowerObserver::onGetSaodangFight, rewardsOf(reply.reward_list()));
}

// ---------------------------------------------------------------- fights

void WarTowerManager::onGetOneFigthRequest(Challenge type, int floor, const LineUp& lineUp) {
    // Must happen before the request is sent. The push with the rewards can precede the reply, and
    // clearing later would lose them; without clearing, a defeat could show old rewards.
    m_rewards.clear();
    m_isForRecord = type == Challenge::kRecord;
    Socket::instance().sendAndLock<msg::msgc14711>([&](auto& request) {
        request.set_type(static_cast<int>(type));
        request.set_level(floor);
        *request.mutable_card_list() = cardsOf(lineUp);
    });
}

void WarTowerManager::onChallengeReply(const msg::msgs14711& reply) {
    constexpr int kGround = 2;
    // A defeat leaves the known records as they are.
    if (reply.win_or_lose()) *m_info.mutable_pass_power_list() = reply.pass_power_list();
    m_fight.in(TeamKind::getLand(TeamType::kWarTowerTeam))
        .start(reply, {.isWin = reply.win_or_lose()}, PlayMode::kStage, kGround);
}

// This push can arrive before or after the reply to the fight.
void WarTowerManager::onPassed(const msg::msgs14713& push) {
    m_rewards = rewardsOf(push.reward_list());
    m_info.set_max_level(push.max_level());
    m_info.set_cur_level(push.cur_level());
    m_info.set_challenge_times(push.challenge_times());
    m_info.set_team_times(push.team_times());
    notifyChange();
}

void WarTowerManager::onFightResult(const WarfareResult& result) {
    if (result.team.type != TeamType::kWarTowerTeam) return;
    // Only the owner of the room gets the way back to the tower page; for the other player
    // showResult() receives false.
    showResult(result.isWin, result.team.ownerId == GamePlayer::instance().getPlayerID());
}

void WarTowerManager::showResult(bool isWin, bool returns, bool isForRecord) {
    constexpr const char* kPage = "SingleDaily.WarTowerMainPanel";
    // Taking the rewards out of m_rewards keeps them from appearing again with the next result.
    TowerFight fight{.isWin = isWin, .rewards = std::exchange(m_rewards, {}), .tower = returns ? kPage : ""};
    if (isForRecord) fight.note = Serialize::text("WarTower_onlyRecord");
    const bool canRetry = getChallengeNum() < getMaxChallengeNum();
    // A new line-up is offered after the player's own tower fights, but not after record fights,
    // and just while floors are left for today and the bench holds something better than the
    // stored line-up.
    if (returns && !isForRecord && canRetry && hasBetterOnBench(getLevelHeroList())) {
        // The floor is fixed now, not at the tap. After a defeat on floor 8 with 7 passed, it is 8
        // again.
        fight.embattle = [floor = getCurentLv() + 1] {
            if (Dialog* page = g_scene->openDialog(kPage))
                page->openDialog("SingleDaily.WarTowerTeamPanel", {{"lv", floor}, {"embattle", true}});
        };
    }
    showTowerResult(std::move(fight));
}
