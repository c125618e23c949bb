/*
 * Holds the client's copy of one patrol queue and answers whether it is locked and why.
 * updateInfo() takes over a record of the server, begin() fills the queue from the reply to a new
 * patrol, and removeAllObjects() empties it. Hero id 0 means that there is no patrol. These
 * methods set their fields first and call setPeriod() last.
 */
#include "Patrol/TerrPatrolQueue.h"

#include <algorithm>

#include "Buildings/TerrBuildManager.h"
#include "Hero/HeroManager.h"
#include "Match/MatchManager.h"
#include "Match/MatchTier.h"
#include "Metadatas/Table.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "proto/Building.pb.h"
#include "shared/heroes/HeroUtil.h"

REGISTER_TABLE(TerrPatrolConfig);
REGISTER_TABLE(TerrPatrolTimeConfig);
REGISTER_TABLE(TerrPatrolTypeConfig);

void TerrPatrolQueue::updateInfo(const msg::msgshogunbuilding& record) {
    m_cardId = record.card_id();
    m_buyTime = Number::toCount(record.buy_time());
    m_patrolType = record.reward_level();
    // An unknown duration type leaves the earlier one in place, so m_timeType is 0 or an id that
    // was found in the table.
    if (TerrPatrolTimeConfig::find(record.type())) m_timeType = record.type();
    m_rewards.clear();
    // Ids and amounts come in two parallel lists. Only complete pairs count: 3 ids with 2 amounts
    // give 2 rewards.
    for (int i = 0; i < std::min(record.item_id_size(), record.item_num_size()); ++i)
        m_rewards.emplace_back(record.item_id(i), Number::toAmount(record.item_num(i)));
    // The map isn't cleared, and emplace() keeps the text already stored for a time, so a repeated
    // record adds nothing.
    for (int i = 0; i < std::min(record.info_size(), record.info_time_size()); ++i)
        m_events.emplace(record.info_time(i), record.info(i));
    // A record without a start or end keeps the known time, such as the end calculated by begin().
    setPeriod(record.has_start_time() ? record.start_time() : getStartTime(),
              record.has_end_time() ? record.end_time() : getEndTime());
}

// The reply doesn't contain the end of the patrol, so it is calculated here. The next list of the server contains it.
void TerrPatrolQueue::begin(const msg::msgs11504& reply) {
    constexpr int kHour = 3600;
    const auto duration = TerrPatrolTimeConfig::find(reply.type());
    const int64_t now = serverTime();
    m_cardId = reply.card_id();
    if (duration) m_timeType = reply.type();
    m_patrolType = reply.reward_level();
    m_rewards.clear();
    // The hours are multiplied before the cast, so that a fraction isn't cut off: 0.5 would give
    // 1800 s.
    setPeriod(now, now + static_cast<int64_t>((duration ? duration->patrol_time : 0) * kHour));
}

// m_events and m_buyTime stay: the events also cover earlier patrols, and needBuy() would ask for
// a new purchase if the count were 0.
void TerrPatrolQueue::removeAllObjects() {
    m_cardId = m_timeType = m_patrolType = 0;
    m_rewards.clear();
    setPeriod(0, 0);
}

void TerrPatrolQueue::increaseBuyTime() {
    ++m_buyTime;
    setPeriod(getStartTime(), getEndTime());
}

const Hero* TerrPatrolQueue::getHero() const {
    return isEmpty() ? nullptr : HeroManager::instance().getHeroByUid(m_cardId);
}

RewardList TerrPatrolQueue::getConfigRewardList(int heroId) const {
    RewardList items{{HeroUtil::pieceOf(heroId), 0}};
    for (const int id : m_config.prop_type) items.emplace_back(id, 0);
    return items;
}

// A kind of condition that isn't handled here counts as locked.
bool TerrPatrolQueue::isNotLockedBy(const TerrCondition& condition) const {
    switch (condition.first) {
        case TerrConditionType::kNone: return true;
        case TerrConditionType::kTerrSelfBuildLev:
            return TerrBuildManager::instance().getBuildLevel(TerrBuildType::kJiangJunFu) >= condition.second;
        case TerrConditionType::kRankLev: return MatchManager::instance().getMaxRankLvInHistory() >= condition.second;
        default: return false;
    }
}

std::string TerrPatrolQueue::getConditionDesc() const {
    for (const auto& [kind, value] : m_config.upcondition) {
        if (kind == TerrConditionType::kTerrSelfBuildLev) return Serialize::format("Patrol_needMansion", value);
        if (kind == TerrConditionType::kRankLev) return Serialize::format("Patrol_needTier", MatchTier::nameOf(value));
    }
    return "";
}
