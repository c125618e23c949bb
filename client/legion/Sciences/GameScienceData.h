#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "Hero/AttributeMap.h"
#include "Legion/FamilyTypes.h"

struct TechnologyResearchConfig;
struct TechnologyUpgradeConfig;

// How far the legion has come with a science. No member can go further.
class GameResearchChapter {
public:
    explicit GameResearchChapter(int id);

    int getId() const { return m_id; }
    int getLevel() const { return m_level; }
    void setLevel(int level) { m_level = level; }
    bool isMaxLevel() const;
    int64_t getNextCost() const;  // of the legion's funds
    static int getLimitLevel();   // how far the military office allows to go
    bool canResearch() const { return !isMaxLevel() && m_level < getLimitLevel(); }
    const TechnologyResearchConfig& getConfig() const;

private:
    int m_id, m_level = 0;
};

// How far the player himself has.
class GameResearchStage {
public:
    explicit GameResearchStage(int id);

    int getId() const { return m_id; }
    int getLevel() const { return m_level; }
    void setLevel(int level) { m_level = level; }
    bool isMaxLevel() const;
    int getCostType() const;              // an item
    int getNextCost() const;              // how many of it
    int getLimitLevel() const;            // of the lord, for the next level
    double getAddition(int level) const;  // of the attribute that it gives
    const TechnologyUpgradeConfig& getConfig() const;

private:
    int m_id, m_level = 0;
};

// The sciences of the player's legion. Each strengthens one kind of troops by the lower one of its two levels; once all
// have come far enough, all troops are amplified.
class GameScienceData {
public:
    GameScienceData();

    // In the tables' order.
    static const std::vector<int>& getScienceIds(FamilyScienceTab troops);
    // Null for an id that isn't in the tables.
    const GameResearchChapter* getChapter(int id) const;
    const GameResearchStage* getStage(int id) const;
    void updateChapterLevel(int id, int level);
    void updateStageLevel(int id, int level);

    int getEffectiveLevel(int id) const;
    bool canUpgrade(int id) const;  // the legion and the lord have come far enough for the player's next level
    int getScienceLevelByType(FamilyScienceTab troops) const;  // the player's lowest

    // The layer of the amplification, a row of TechnologyAdditionConfig; 0: none yet.
    int getScienceAddLevel() const;
    int getScienceNextAddLevel() const;  // at the last layer that one
    static int getScienceLimitLevelByAddLevel(int layer);

    // What heroes have from all that who lead these troops.
    AttributeMap getScienceAttr(FamilyScienceTab troops) const;

private:
    std::map<int, GameResearchChapter> m_chapters;
    std::map<int, GameResearchStage> m_stages;
};
