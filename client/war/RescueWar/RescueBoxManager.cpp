/*
 * Keeps the kills, reward boxes and rankings of the rescue war and tells the screens about
 * changes. The reply with the map resets everything through setMapInfo, and later messages replace
 * single rankings, set the score or mark a box as taken. Each change of score or taken boxes ends
 * in refreshBoxes, which derives the box states and progress anew, so these are never adjusted by
 * hand.
 */
#include "RescueWar/RescueBoxManager.h"

#include <algorithm>
#include <limits>

#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "RescueWar/RescueMapManager.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "proto/RescueMap.pb.h"
#include "shared/war/RescueTables.h"

namespace {
// True after the map of the rescue war has been loaded, until the player's legion leaves the war. At other times,
// messages about kills, boxes and rankings are ignored.
bool isInWar() { return RescueMapManager::instance().isInit(); }
}  // namespace

RescueBoxManager::RescueBoxManager() {
    listen<msg::msgs14000>([this](const auto& reply) {
        if (reply.err_code() == 0) setMapInfo(reply.map());
    });
    listenReply(&RescueBoxManager::onGetBoxRewardReply);
    listen<msg::msgs14028>([this](const auto& push) {
        if (!isInWar()) return;
        setRankInfor(push.rank_info());
        notifyObservers(&RescueBoxObserver::onGetRankInfor);
    });
    listen<msg::msgs14029>([this](const auto& reply) {
        if (!isInWar()) return;
        // The message has 64 bits and the score is an int, so 3,000,000,000 kills become
        // 2,147,483,647 and a negative number becomes 0.
        m_score = static_cast<int>(std::clamp<int64_t>(reply.kill_force(), 0, std::numeric_limits<int>::max()));
        refreshBoxes();
    });
}

// Changes nothing here. The box counts as taken only when onGetBoxRewardReply handles the reply.
void RescueBoxManager::onGetTurnBoxRequest(int boxId) {
    Socket::instance().sendAndLock<msg::msgc14027>([&](auto& request) { request.set_box_id(boxId); });
}

void RescueBoxManager::setMapInfo(const msg::legionmap& map) {
    for (const auto* ranking : {&map.force_kill_rank_info(), &map.troop_kill_rank_info(), &map.comb_kill_rank_info()})
        setRankInfor(*ranking);
    // A map without a level counts as level 1, so that it still finds its rows in the table.
    const auto level = std::max<int64_t>(1, map.map_level());
    m_boxes.clear();
    for (const RescueEmperorBoxRewardConfig& row : RescueEmperorBoxRewardConfig::rows()) {
        if (row.map_level == level)
            m_boxes.push_back(
                {.id = row.id, .reward = rewardsOf(row.reward), .times = static_cast<int>(row.prestige_num)});
    }
    std::ranges::sort(m_boxes, {}, &RewardBox::times);
    m_taken.assign(map.geren().reward_list().begin(), map.geren().reward_list().end());
    // The map reply isn't used for the score. It stays 0 until the answer to the request at the
    // end of this method arrives.
    m_score = 0;
    refreshBoxes();
    notifyObservers(&RescueBoxObserver::onGetRankInfor);
    Socket::instance().send(msg::msgc14029());
}

void RescueBoxManager::setRankInfor(const msg::legionrankinfo& ranking) {
    if (!ranking.has_type()) return;
    std::vector<RescueRank>& ranks = m_rankings[static_cast<RescueBox>(ranking.type())];
    ranks.clear();
    for (const msg::legionrankrole& role : ranking.list())
        ranks.push_back({.name = role.role_name(),
                         .value = role.value(),
                         .isMe = role.roleid() == GamePlayer::instance().getPlayerID()});
    // Lords with equal values keep the order of the message and still get different ranks: 50, 70,
    // 50 puts 70 first, then the first 50 as second and the other as third.
    std::ranges::stable_sort(ranks, std::greater(), &RescueRank::value);
    for (int place = 1; RescueRank & rank : ranks) rank.rank = place++;
}

const std::vector<RescueRank>& RescueBoxManager::getRankInfor(RescueBox type) const {
    // The method returns a reference, so the empty result must outlive the call.
    static const std::vector<RescueRank> none;
    const auto* ranks = findIn(m_rankings, type);
    return ranks ? *ranks : none;
}

bool RescueBoxManager::isAllTaken() const {
    return std::ranges::all_of(m_boxes, [](const RewardBox& box) { return box.state == RewardBox::State::kClose; });
}

void RescueBoxManager::refreshBoxes() {
    m_progress = refreshRewardList(m_boxes, m_score, m_taken);
    // The boxes have two groups of observers: those of this manager, such as the chest beside the
    // map, and those of boxes(), such as the reward dialog.
    notifyObservers(&RescueBoxObserver::onGetBoxReward);
    boxes().notifyObservers(&RewardBoxObserver::onGetTurnBox);
}

void RescueBoxManager::onGetBoxRewardReply(const msg::msgs14027& reply) {
    if (!isInWar()) return;
    const auto id = static_cast<int>(reply.box_id());
    if (const auto row = RescueEmperorBoxRewardConfig::find(id)) g_scene->showReward(rewardsOf(row->reward));
    // A repeated reply must not add the same box twice.
    if (std::ranges::count(m_taken, id) == 0) m_taken.push_back(id);
    refreshBoxes();
}
