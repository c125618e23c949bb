#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "Rewards/RewardBox.h"
#include "shared/campaigns/StageTables.h"

// A stage in the heroes' stories. It opens when the player has three stars in the previous stage.
class GameChallengeStage {
public:
    GameChallengeStage(const ChallengeStageStageConfig& config, const GameChallengeStage* preStage)
        : m_config(config), m_preStage(preStage) {}
    int getId() const { return m_config.id; }
    int getChapterId() const { return m_config.chapter_id; }
    const std::string& getName() const { return m_config.name; }
    int getBgId() const { return m_config.bgId; }
    RewardList getDrops() const;
    int getStarLv() const { return m_starLv; }
    void setStarLv(int stars) { m_starLv = stars; }
    bool isPassed() const { return m_starLv >= 3; }
    bool isOpen() const { return !m_preStage || m_preStage->isPassed(); }

private:
    const ChallengeStageStageConfig& m_config;
    const GameChallengeStage* m_preStage;
    int m_starLv = 0;
};

// A chapter of the heroes' stories (名将传). Its stages are about one hero.
class GameChallengeChapter {
public:
    GameChallengeChapter(const ChallengeStageChapterConfig& config, const GameChallengeChapter* preChapter)
        : m_config(config), m_preChapter(preChapter) {}
    int getId() const { return m_config.id; }
    int getHero() const;  // id of the hero, or 0 if the name of the first stage contains none
    std::string getTitle() const;
    int getLockLevel() const { return m_config.level_limit; }
    const std::vector<GameChallengeStage*>& getStages() const { return m_stages; }
    void addStage(GameChallengeStage& stage) { m_stages.push_back(&stage); }
    int getTotalStar() const;
    int getMaxStar() const { return static_cast<int>(m_stages.size()) * 3; }
    bool isPassed() const { return getTotalStar() == getMaxStar(); }
    // The first chapter opens at a certain lord level. Each other chapter opens when the previous chapter has all its
    // stars.
    bool isOpen() const;
    // The boxes for the stars of this chapter.
    std::vector<RewardBox> getRewardList() const;
    bool isCanReward() const;
    void setStarRewardReceived(int box) { m_taken.insert(box); }

private:
    const ChallengeStageChapterConfig& m_config;
    const GameChallengeChapter* m_preChapter;
    std::vector<GameChallengeStage*> m_stages;
    std::set<int> m_taken;
};
