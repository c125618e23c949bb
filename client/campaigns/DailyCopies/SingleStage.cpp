/*
 * Derives names, locks, rewards and line-ups of the daily copies from the config rows, the lord's
 * level and the stored progress. Each stage looks at the one before it, so passing a difficulty
 * opens the next if the level suffices.
 */
#include "DailyCopies/SingleStage.h"

#include <algorithm>
#include <ranges>

#include "Campaign/GameStage.h"
#include "Metadatas/Table.h"
#include "Player/GamePlayer.h"
#include "Util/FindIn.h"
#include "shared/campaigns/TeamCampaignConfig.h"

REGISTER_TABLE(StageDifficultyConfig);

static const std::string& nameOf(int copy) {
    // A reference is returned, so the fallback has to outlive the call.
    static const std::string none;
    const auto row = TeamCampaignConfig::find(copy);
    return row ? row->name : none;
}

std::string GameSingleStage::getFullName() const { return nameOf(m_config.type) + "(" + m_config.difficulty_des + ")"; }

GameSingleStage::Lock GameSingleStage::getLock() const {
    // The level is tested first and is therefore the reason given when both conditions fail.
    if (GamePlayer::instance().getLevel() < m_config.level_limit) return Lock::kLevel;
    return m_preStage && !m_preStage->isPassed() ? Lock::kPrevious : Lock::kOpen;
}

RewardList GameSingleStage::getRewardList() const {
    RewardList rewards = rewardsOf(m_config.drop_id1);
    // The pools are appended after the rewards of drop_id1, so those stay in front.
    for (const int pool : m_config.drop_id2) std::ranges::copy(dropsOf(pool), std::back_inserter(rewards));
    return rewards;
}

void GameSingleStage::setProgress(int score) { m_maxProgress = std::max(m_maxProgress, score); }

void GameSingleStage::addChallenge(int score) {
    m_curentPercent = score;
    // Must come before setProgress(), which would make the gain 0. With a best of 40, a score of
    // 55 gives a gain of 15 and a best of 55; a score of 30 gives 0 and leaves 40.
    m_progressChange = std::max(0, score - m_maxProgress);
    setProgress(score);
}

const LineUp& GameSingleStage::getTeam(int number) const {
    static const LineUp none;
    const LineUp* team = findIn(m_teams, number);
    return team ? *team : none;
}

void GameSingleStage::setTeam(int number, const LineUp& lineUp) {
    if (number >= 1 && number <= m_config.ranks) m_teams[number] = lineUp;
}

bool GameSingleStage::hasHeroes() const {
    // The map can hold empty line-ups, so its size alone says nothing.
    return std::ranges::any_of(m_teams, [](const auto& team) { return !team.second.empty(); });
}

const std::string& GameSingleChapter::getName() const { return nameOf(id); }

const GameSingleStage& GameSingleChapter::getMinSelectStage() const {
    for (const GameSingleStage* stage : stages | std::views::reverse) {
        if (stage->getLock() == GameSingleStage::Lock::kOpen) return *stage;
    }
    return *stages.front();
}
