/*
 * Derives the state of a chapter from its stages whenever it is asked for. Stars are summed from
 * the stages, and the sum decides whether the chapter is passed, whether the next one is open and
 * which boxes can be taken, so no cached value can become outdated.
 */
#include "Stories/ChallengeStage.h"

#include <algorithm>

#include "Campaign/GameStage.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "shared/heroes/HeroTables.h"

RewardList GameChallengeStage::getDrops() const { return dropsOf(m_config.drop_id); }

// The name of each stage begins with the hero's name.
int GameChallengeChapter::getHero() const {
    const std::string stage = m_stages.empty() ? "" : m_stages.front()->getName();
    const auto hero = std::ranges::find_if(
        HeroConfig::rows(), [&](const HeroConfig& row) { return !row.name.empty() && stage.starts_with(row.name); });
    return hero == HeroConfig::rows().end() ? 0 : hero->id;
}

std::string GameChallengeChapter::getTitle() const { return Serialize::format("Stage_chapter", getId()); }

int GameChallengeChapter::getTotalStar() const {
    int stars = 0;
    for (const GameChallengeStage* stage : m_stages) stars += stage->getStarLv();
    return stars;
}

// The level counts just for a chapter without a predecessor; a later chapter opens by stars alone.
bool GameChallengeChapter::isOpen() const {
    return m_preChapter ? m_preChapter->isPassed() : GamePlayer::instance().getLevel() >= getLockLevel();
}

std::vector<RewardBox> GameChallengeChapter::getRewardList() const {
    std::vector<RewardBox> boxes;
    // Goals and drops are parallel lists, and the shorter one sets the number of boxes. Three
    // goals with two drops give boxes 1 and 2.
    const size_t count = std::min(m_config.reward_starlv.size(), m_config.drop_id.size());
    for (size_t i = 0; i < count; ++i)
        boxes.push_back({.id = static_cast<int>(i) + 1,
                         .reward = dropsOf(m_config.drop_id[i]),
                         .times = m_config.reward_starlv[i]});
    // Box ids start at 1 and must match the numbers in m_taken, which come from the server.
    refreshRewardList(boxes, getTotalStar(), {m_taken.begin(), m_taken.end()});
    return boxes;
}

bool GameChallengeChapter::isCanReward() const {
    return std::ranges::count(getRewardList(), RewardBox::State::kOpen, &RewardBox::state) > 0;
}
