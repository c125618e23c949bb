/*
 * Works out from the server's messages and the tables what the legion has reached and which
 * rewards can be taken. The server sends ids of reached and of taken rewards by type; these are
 * stored as they are, and the states are computed anew on each query. Grade page, reward panel and
 * red dots share these results. The pledge for a war is kept beside them with its reward state and
 * task lists.
 */
#include "Grades/GameRatingData.h"

#include <algorithm>

#include "Metadatas/Table.h"
#include "Util/FindIn.h"
#include "proto/Group1.pb.h"
#include "shared/activities/QueueTables.h"
#include "shared/legion/RatingTables.h"

REGISTER_TABLE(LegionRankScoreConfig);
REGISTER_TABLE(LegionQuarterlyPersonConfig);
REGISTER_TABLE(LegionAdvancedTaskConfig);

namespace {

bool contains(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

template <class List>
std::vector<int> sorted(const List& list) {
    std::vector<int> ids(list.begin(), list.end());
    std::ranges::sort(ids);
    return ids;
}

}  // namespace

const LegionRankScoreConfig& GameRankScore::getConfig() const {
    const auto row = LegionRankScoreConfig::find(getId());
    // An id without a row gives the last grade, so callers can use the result unchecked.
    return row ? *row : LegionRankScoreConfig::rows().back();
}

bool GameRankScore::isHighest() const { return m_grade >= LegionRankScoreConfig::rows().back().id; }

bool GameRankScore::checkCanUp(int64_t prestige) const {
    // The highest grade has no next row, and the answer is then false. What counts is the minimum
    // of the next grade, and reaching it exactly is enough.
    const auto next = LegionRankScoreConfig::find(m_grade + 1);
    return next && prestige >= next->min;
}

void GameRatingData::setSeason(int number, int64_t endTime) {
    m_season = number;
    m_seasonEnd = endTime;
}

// ---------------------------------------------------------------- rewards

void GameRatingData::setRatingRewardInfor(const msg::msgrewardinfo& info) {
    m_rewards[static_cast<FamilyRatingRewardType>(info.reward_type())] = {
        {info.reward_list().begin(), info.reward_list().end()}, {info.reward_his().begin(), info.reward_his().end()}};
}

const GameRatingData::RewardIds& GameRatingData::rewardIds(FamilyRatingRewardType kind) const {
    // Static because a reference is returned: a local object would be gone when the caller reads
    // it.
    static const RewardIds none;
    const RewardIds* ids = findIn(m_rewards, kind);
    return ids ? *ids : none;
}

std::vector<RewardBox> GameRatingData::getSeasonOrPersonalRewards(FamilyRatingRewardType kind) const {
    const auto& [reached, taken] = rewardIds(kind);
    // The highest reached id is enough. With 4 reached and 1 and 2 taken, boxes 1 and 2 are
    // closed, 3 and 4 open, and 5 locked. This needs row ids that rise with the requirement.
    const int last = reached.empty() ? 0 : std::ranges::max(reached);  // all earlier rewards are reached, too
    std::vector<RewardBox> boxes;
    const auto add = [&](const auto& rows) {
        for (const auto& row : rows) {
            // Rows without a reward get no box, so they can't keep getRewardState from reporting
            // that all is taken.
            if (row.reward.empty()) continue;
            // Taken is tested first, because a taken reward also lies within the reached range.
            const auto state = contains(taken, row.id) ? RewardBox::State::kClose
                               : row.id <= last        ? RewardBox::State::kOpen
                                                       : RewardBox::State::kLock;
            boxes.push_back({row.id, state, rewardsOf(row.reward), row.min});
        }
    };
    if (kind == FamilyRatingRewardType::kSeason) add(LegionRankScoreConfig::rows());
    if (kind == FamilyRatingRewardType::kPersonal) add(LegionQuarterlyPersonConfig::rows());
    return boxes;
}

GameRatingData::WeekReward GameRatingData::getWeekRewardInfo() const {
    const auto& [reached, taken] = rewardIds(FamilyRatingRewardType::kWeekly);
    // Once the reward is taken, its id is read from the taken list, so the dialog can still show
    // what it was.
    const std::vector<int>& ids = taken.empty() ? reached : taken;
    const auto row = ids.empty() ? nullptr : RewardConfig::find(ids.front());
    // Without an id or a matching row, the rewards are empty and both flags false.
    if (!row) return {};
    return {rewardsOf(row->rewardlist), !reached.empty(), !taken.empty()};
}

GameRatingData::RewardState GameRatingData::getRewardState(FamilyRatingRewardType kind) const {
    if (kind == FamilyRatingRewardType::kWeekly) {
        const WeekReward week = getWeekRewardInfo();
        return {week.isReady, week.isTaken};
    }
    const std::vector<RewardBox> boxes = getSeasonOrPersonalRewards(kind);
    const auto count = [&](RewardBox::State state) { return std::ranges::count(boxes, state, &RewardBox::state); };
    // Used up means that all boxes are closed: with 2 of 5 closed it is false. It is also true
    // when there are no boxes at all.
    return {count(RewardBox::State::kOpen) > 0, count(RewardBox::State::kClose) == std::ssize(boxes)};
}

// ---------------------------------------------------------------- the pledge for a war

void GameRatingData::setCastInfo(const msg::msgs12150& info) {
    setCastId(info.id());
    setCastRewardState(info.reward_state());
    // Sorted by id, so the order within the message has no effect on the lists.
    m_legionTasks = sorted(info.task_list());
    m_emperorTasks = sorted(info.task_list2());
}

// If the server sends no state, the reward isn't earned.
void GameRatingData::setCastRewardState(int state) {
    using State = FamilyRatingWarlordRewardState;
    m_pledgeReward = state == 0 ? State::kLocked : static_cast<State>(state);
}

const std::vector<int>& GameRatingData::getTaskIdList(GameMapType war) const {
    // Any war other than kEmperorMap gets the legion's list.
    return war == GameMapType::kEmperorMap ? m_emperorTasks : m_legionTasks;
}
