#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "RewardItem.h"
#include "shared/campaigns/StageTables.h"

// The two campaigns (战役).
enum class GameStageManagerStageType {
    kCopyStage = 1,  // normal
    kMliteStage = 2  // elite
};

// The numbers of a chapter's star boxes.
namespace RewardLevel {
inline constexpr int kFirstStarLv = 1, kSecondStarLv = 2, kThirdStarLv = 3;
}

RewardList dropsOf(int dropId);  // the possible rewards of a row in DropConfig

// Returns the land of a chapter, for example "chapter-1": the drawing of its map, and that of its fights, see
// StageFight::in(). The chapters take turns.
std::string landOf(int chapterId);

class GameChapter;

// A stage of the campaign: its table row, and the player's progress.
class GameStage {
public:
    explicit GameStage(const StageConfig& row) : m_config(row), m_bgId(row.bgId) {}
    explicit GameStage(const StageEliteConfig& row) : m_config(row), m_gate(row.unlock_stage), m_isElite(true) {}

    int getId() const { return m_config.id; }
    int getChapterId() const { return m_config.chapter_id; }
    int getChapterIndex() const { return m_index; }  // position in its chapter, from 1
    std::string getNumber() const;                   // chapter and position, for example "3-2"
    const std::string& getName() const { return m_config.name; }
    int getPowerCost() const { return m_config.power_cost; }
    int getPlayerLevelLimit() const { return m_config.level_limit; }
    int getBgId() const { return m_bgId; }
    RewardList getDrops() const;  // possible rewards
    const GameStage* getPreStage() const { return m_preStage; }

    int getStarLv() const { return m_starLv; }
    bool isPassed() const { return m_starLv >= 3; }  // has three stars, which are necessary for sweeping
    int getChallengeTimesLimit() const { return m_config.challenge_times; }
    int getLeftChallengeTimes() const;  // today
    int getResetTimes() const { return m_resetTimes; }
    int getResetCost() const;  // price of the next reset today, in diamonds

    struct Lock {
        bool isLocked = false;
        std::string reason;  // text for the player
        explicit operator bool() const { return isLocked; }
    };
    Lock isLock() const;

    // --- called with the values that the server sends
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

// A chapter of the campaign: its stages and its star boxes. In the normal campaign, the player can visit the chapter's
// famous heroes (拜访名将) when he has cleared it.
class GameChapter {
public:
    explicit GameChapter(const StageChapterConfig& row);
    explicit GameChapter(const StageEliteBoxConfig& row) : m_config(row) {}

    int getId() const { return m_config.id; }
    const std::string& getName() const { return m_config.name; }
    std::string getTitle() const;  // for example "第3章"
    const std::vector<GameStage*>& getStages() const { return m_stages; }
    GameStage::Lock isLock() const;  // the lock of the first stage
    const GameChapter* getPreChapter() const { return m_preChapter; }
    const GameChapter* getNexChapter() const { return m_nexChapter; }
    bool isPassAllStages() const;

    int getTotalStar() const;
    int getMaxStar() const { return static_cast<int>(m_stages.size()) * 3; }

    // --- star boxes, 1 to 3
    int getRewardStarLimit(int level) const;
    RewardList getRewardDrops(int level) const;
    bool isCanReward() const;  // the player can take a star box now
    bool starIsEnough(int level) const { return getTotalStar() >= getRewardStarLimit(level); }
    bool isStarRewardReceived(int level) const;
    void setStarRewardReceived(int level);

    // --- visits to famous heroes
    struct VisitHero {
        int heroId = 0;
        bool isMine = false;  // already visited
    };
    bool hasVisitHeroList() const { return !m_visitHeroes.empty(); }
    const std::vector<VisitHero>& getCurVisitHeroList() const { return m_visitHeroes; }  // only those of this chapter
    // The famous heroes of this chapter or, if it has none, of the nearest earlier chapter that has some.
    const std::vector<VisitHero>& getVisitHeroList() const;
    void setVisitHeroState(int pos);  // marks the hero at this position (1 to 3) as visited
    int getVisitHeroTimes() const;    // number of visited heroes in getVisitHeroList()
    // The price of the next visit in diamonds, or -1 if the chapter has no more heroes to visit.
    int getVisitPrice() const;
    bool canVisit() const;  // the chapter is cleared, and some of its heroes haven't been visited
    bool canVisitFree() const;
    bool preHaveNotVisited() const;  // canVisit() is true for an earlier chapter
    struct VisitPages {
        std::vector<int> chapters;
        int page = 1;  // the page that is shown first, from 1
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

// All stages and chapters of one of the two campaigns.
class StageSet {
public:
    explicit StageSet(GameStageManagerStageType type);

    const std::map<int, std::unique_ptr<GameStage>>& getStages() const { return m_stages; }
    const std::map<int, std::unique_ptr<GameChapter>>& getChapters() const { return m_chapters; }
    GameStage* getStage(int id) const;      // null for an unknown id
    GameChapter* getChapter(int id) const;  // null for an unknown id
    // Returns the first stage that the player hasn't won, or the last stage if he has won all.
    const GameStage* getNextStage() const;

private:
    template <class StageTable, class ChapterTable>
    void build();
    std::map<int, std::unique_ptr<GameStage>> m_stages;
    std::map<int, std::unique_ptr<GameChapter>> m_chapters;
};
