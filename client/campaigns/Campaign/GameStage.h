#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "Campaign/StageTables.h"
#include "RewardItem.h"

// The two campaigns.
enum class GameStageManagerStageType {
    kCopyStage = 1,  // normal
    kMliteStage = 2  // elite
};

// The star boxes of a chapter.
namespace RewardLevel {
inline constexpr int kFirstStarLv = 1, kSecondStarLv = 2, kThirdStarLv = 3;
}

RewardList dropsOf(int dropId);  // what a pool may give

// Tables and the tutorial may ask for a stage or chapter that doesn't exist.
template <class Model>
Model& existing(Model* model, int id) {
    if (!model) throw std::out_of_range("no stage or chapter " + std::to_string(id));
    return *model;
}

class GameChapter;

// A stage of the campaign: its row, and how far the player is with it.
class GameStage {
public:
    explicit GameStage(const StageConfig& row) : m_config(row), m_bgId(row.bgId) {}
    explicit GameStage(const StageEliteConfig& row) : m_config(row), m_gate(row.unlock_stage), m_isElite(true) {}

    int getId() const { return m_config.id; }
    int getChapterId() const { return m_config.chapter_id; }
    int getChapterIndex() const { return m_index; }  // its place in the chapter, from 1
    std::string getNumber() const;                   // "3-2"
    const std::string& getName() const { return m_config.name; }
    int getPowerCost() const { return m_config.power_cost; }
    int getPlayerLevelLimit() const { return m_config.level_limit; }
    int getBgId() const { return m_bgId; }
    RewardList getDrops() const;  // what it may give
    const GameStage* getPreStage() const { return m_preStage; }

    int getStarLv() const { return m_starLv; }
    bool isPassed() const { return m_starLv >= 3; }  // it can be swept
    int getChallengeTimesLimit() const { return m_config.challenge_times; }
    int getLeftChallengeTimes() const;  // today
    int getResetTimes() const { return m_resetTimes; }
    int getResetCost() const;  // of the next one today

    struct Lock {
        bool isLocked = false;
        std::string reason;  // for the player
        explicit operator bool() const { return isLocked; }
    };
    Lock isLock() const;

    // What the server says.
    void setStarLv(int stars) { m_starLv = stars; }
    void setChallengeTimes(int times) { m_challengeTimes = times; }
    void setResetTimes(int times) { m_resetTimes = times; }

private:
    friend class StageSet;
    const StageRow& m_config;
    int m_bgId = 1, m_gate = 0;
    bool m_isElite = false;
    int m_index = 1, m_starLv = 0, m_challengeTimes = 0, m_resetTimes = 0;
    const GameStage* m_preStage = nullptr;
};

// A chapter: its stages, its star boxes and, in the normal campaign, the famous heroes who can be visited once it is
// cleared.
class GameChapter {
public:
    explicit GameChapter(const StageChapterConfig& row);
    explicit GameChapter(const StageEliteBoxConfig& row) : m_config(row) {}

    int getId() const { return m_config.id; }
    const std::string& getName() const { return m_config.name; }
    std::string getTitle() const;  // 第3章
    const std::vector<GameStage*>& getStages() const { return m_stages; }
    GameStage::Lock isLock() const;  // that of its first stage
    const GameChapter* getPreChapter() const { return m_preChapter; }
    const GameChapter* getNexChapter() const { return m_nexChapter; }
    bool isPassAllStages() const;

    int getTotalStar() const;
    int getMaxStar() const { return static_cast<int>(m_stages.size()) * 3; }

    // --- star boxes, 1 to 3
    int getRewardStarLimit(int level) const;
    RewardList getRewardDrops(int level) const;
    bool isCanReward() const;  // a box that its stars have earned wasn't taken
    bool starIsEnough(int level) const { return getTotalStar() >= getRewardStarLimit(level); }
    bool isStarRewardReceived(int level) const;
    void setStarRewardReceived(int level);

    // --- visits. A chapter without heroes of its own answers for the nearest earlier one.
    struct VisitHero {
        int heroId = 0;
        bool isMine = false;  // was visited
    };
    bool hasVisitHeroList() const { return !m_visitHeroes.empty(); }
    const std::vector<VisitHero>& getCurVisitHeroList() const { return m_visitHeroes; }  // its own
    const std::vector<VisitHero>& getVisitHeroList() const;
    void setVisitHeroState(int pos);  // 1 to 3: was visited
    int getVisitHeroTimes() const;    // how many were
    // Of the next visit, in diamonds; -1: there is none left.
    int getVisitPrice() const;
    bool canVisit() const;  // it is cleared, and somebody is left
    bool canVisitFree() const;
    bool preHaveNotVisited() const;  // the same for any chapter before it
    struct VisitPages {
        std::vector<int> chapters;
        int page = 1;  // to begin with, from 1
    };
    VisitPages getVisitChapterList() const;

private:
    friend class StageSet;
    const ChapterRow& m_config;
    std::vector<GameStage*> m_stages;
    std::array<bool, 3> m_starReward{};
    std::vector<VisitHero> m_visitHeroes;
    std::vector<int> m_visitPrices;
    GameChapter *m_preChapter = nullptr, *m_nexChapter = nullptr;
};

// One of the two campaigns, as the tables have it.
class StageSet {
public:
    explicit StageSet(GameStageManagerStageType type);

    const std::map<int, std::unique_ptr<GameStage>>& getStages() const { return m_stages; }
    const std::map<int, std::unique_ptr<GameChapter>>& getChapters() const { return m_chapters; }
    GameStage* getStage(int id) const;      // null for an unknown one
    GameChapter* getChapter(int id) const;  // null for an unknown one
    // The one after the last that is won without a gap before it, or the last of all.
    const GameStage* getNextStage() const;

private:
    template <class StageTable, class ChapterTable>
    void build();
    std::map<int, std::unique_ptr<GameStage>> m_stages;
    std::map<int, std::unique_ptr<GameChapter>> m_chapters;
};
