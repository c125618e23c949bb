#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Item/ItemTables.h"
#include "LineUp/LineUp.h"
#include "RewardItem.h"

// The difficulties of the daily copies. Ids that follow one another wait for one another.
struct StageDifficultyConfig : Table<StageDifficultyConfig> {
    int id = 0;
    int type = 0;   // the copy, a row of TeamCampaignConfig
    int bg_id = 1;  // the battlefield
    std::string difficulty_des, des, recommend;
    int level_limit = 1;        // the lord's
    int ranks = 1;              // line-ups that it takes
    ItemPairs drop_id1;         // up to so many, by the progress
    std::vector<int> drop_id2;  // pools of what else may come
    FIELDS(id, type, bg_id, difficulty_des, des, recommend, level_limit, ranks, drop_id1, drop_id2);
};

// A difficulty of a daily copy: how far the lord is in it, and with whom he fights there.
class GameSingleStage {
public:
    static constexpr int kMaxTeam = 3, kPassed = 100;
    using Teams = std::map<int, LineUp>;  // by number, 1 to 3
    enum class Lock {
        kOpen,
        kLevel,    // the lord's is too low
        kPrevious  // the difficulty before isn't passed
    };

    GameSingleStage(const StageDifficultyConfig& config, const GameSingleStage* preStage)
        : m_config(config), m_preStage(preStage) {}
    int getId() const { return m_config.id; }
    const StageDifficultyConfig& getConfig() const { return m_config; }
    std::string getFullName() const;  // "火烧连营(困难)"
    Lock getLock() const;
    RewardList getRewardList() const;

    // In percent: the best of all challenges, the last one, and by how much that was better than all before.
    int getMaxProgress() const { return m_maxProgress; }
    int getCurentPercent() const { return m_curentPercent; }
    int getProgressChange() const { return m_progressChange; }
    bool isPassed() const { return m_maxProgress >= kPassed; }
    void setProgress(int score);   // as the server knows it
    void addChallenge(int score);  // one was made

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

// A daily copy, with its challenges for today.
struct GameSingleChapter {
    int id = 0;
    std::vector<GameSingleStage*> stages;  // by difficulty
    int challengeTimes = 0;                // left
    int resetTimes = 0;                    // more that can be bought

    const std::string& getName() const;
    // The hardest that is open, else the first one.
    const GameSingleStage& getMinSelectStage() const;
};
