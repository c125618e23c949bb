#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "shared/heroes/AttributeMap.h"
#include "shared/legion/FamilyTypes.h"

struct TechnologyResearchConfig;
struct TechnologyUpgradeConfig;

// The legion's level of a science (科技研究). Members can raise their own levels up to this level.
class GameResearchChapter {
public:
    explicit GameResearchChapter(int id);

    int getId() const { return m_id; }
    int getLevel() const { return m_level; }
    void setLevel(int level) { m_level = level; }
    bool isMaxLevel() const;
    int64_t getNextCost() const;  // from the legion's funds
    static int getLimitLevel();   // the highest level that the military office allows
    bool canResearch() const { return !isMaxLevel() && m_level < getLimitLevel(); }
    const TechnologyResearchConfig& getConfig() const;

private:
    int m_id, m_level = 0;
};

// The player's own level of a science.
class GameResearchStage {
public:
    explicit GameResearchStage(int id);

    int getId() const { return m_id; }
    int getLevel() const { return m_level; }
    void setLevel(int level) { m_level = level; }
    bool isMaxLevel() const;
    int getCostType() const;              // id of an item
    int getNextCost() const;              // count of this item
    int getLimitLevel() const;            // lord level that the next level requires
    double getAddition(int level) const;  // value of the science's attribute at a level
    const TechnologyUpgradeConfig& getConfig() const;

private:
    int m_id, m_level = 0;
};

// The sciences of the player's legion (军团科技). Each science strengthens one troop type. The lower one of the
// legion's level and the player's level counts. When all sciences have reached a certain level, all troops get an
// additional bonus (科技增幅).
class GameScienceData {
public:
    GameScienceData();

    // Returns the ids of the sciences for a troop type, in the order of the table. Leaves out those without their rows.
    static std::vector<int> getScienceIds(FamilyScienceTab troops);
    // Null if the tables don't contain the id.
    const GameResearchChapter* getChapter(int id) const;
    const GameResearchStage* getStage(int id) const;
    void updateChapterLevel(int id, int level);
    void updateStageLevel(int id, int level);

    int getEffectiveLevel(int id) const;
    bool canUpgrade(int id) const;  // whether the legion's level and the lord's level allow the player's next level
    int getScienceLevelByType(FamilyScienceTab troops) const;  // the player's lowest level among these sciences

    // The level of the additional bonus, a row of TechnologyAdditionConfig; 0: none yet.
    int getScienceAddLevel() const;
    int getScienceNextAddLevel() const;  // at the highest level, this returns the same level
    static int getScienceLimitLevelByAddLevel(int layer);

    // Returns the attributes that heroes with this troop type get from its sciences and from the additional bonus.
    AttributeMap getScienceAttr(FamilyScienceTab troops) const;

private:
    std::map<int, GameResearchChapter> m_chapters;
    std::map<int, GameResearchStage> m_stages;
};
