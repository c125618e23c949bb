#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "LineUp/LineUp.h"
#include "RewardItem.h"
#include "shared/campaigns/StageDifficultyConfig.h"

// A difficulty of a daily copy, with the player's progress and line-ups.
class GameSingleStage {
public:
    static constexpr int kMaxTeam = 3;
    using Teams = std::map<int, LineUp>;  // by number, 1 to 3
    enum class Lock {
        kOpen,
        kLevel,    // the lord's level is too low
        kPrevious  // the previous difficulty isn't passed
    };

    GameSingleStage(const StageDifficultyConfig& config, const GameSingleStage* preStage)
        : m_config(config), m_preStage(preStage) {}
    int getId() const { return m_config.id; }
    const StageDifficultyConfig& getConfig() const { return m_config; }
    std::string getFullName() const;  // copy and difficulty, for example "讨逆平乱(困难)"
    Lock getLock() const;
    RewardList getRewardList() const;

    // In percent: the best result so far, the last result, and by how much the last result was better than all before.
    int getMaxProgress() const { return m_maxProgress; }
    int getCurentPercent() const { return m_curentPercent; }
    int getProgressChange() const { return m_progressChange; }
    bool isPassed() const { return m_maxProgress >= StageDifficultyConfig::kPassed; }
    void setProgress(int score);   // called with the progress that the server sends
    void addChallenge(int score);  // called with the result of a new challenge

    const Teams& getAllTeam() const { return m_teams; }
    const LineUp& getTeam(int number) const;
    void setAllTeam(Teams teams) { m_teams = std::move(teams); }
    void setTeam(int number, const LineUp& lineUp);
    bool hasHeroes() const;

private:
    const StageDifficultyConfig& m_config;
    const GameSingleStage* m_preStage;
    int m_maxProgress = 0, m_curentPercent = 0, m_progressChange = 0;
    Teams m_teams;
};

// A daily copy, with the number of challenges for today.
struct GameSingleChapter {
    int id = 0;
    std::vector<GameSingleStage*> stages;  // by difficulty
    int challengeTimes = 0;                // left today
    int resetTimes = 0;                    // number of challenges that the player can still buy today

    const std::string& getName() const;
    // Returns the hardest unlocked difficulty, or the first one if all are locked.
    const GameSingleStage& getMinSelectStage() const;
};
