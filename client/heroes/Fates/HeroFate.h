#pragma once

#include <string>
#include <vector>

#include "Hero/HeroTables.h"

class Hero;

// What a fate hangs on: a hero, or something of its owner's. It looks at how far that has come whenever it is asked.
class FateCondition {
public:
    FateCondition(const ConditionNewConfig& config, int ownerId) : m_config(&config), m_ownerId(ownerId) {}

    const ConditionNewConfig& getConfig() const { return *m_config; }
    bool checkType(FateCondType type) const { return m_config->type == type; }
    bool isItemType() const { return checkType(FateCondType::kEquip) || checkType(FateCondType::kFabao); }
    // Whom it looks at: the hero it names, else the owner.
    const Hero* getHero() const;
    const std::string& getName() const;  // his, or that of the equipment or treasure
    // -1 for a hero who isn't the player's, or a thing that the owner doesn't wear. A troop that is locked has 0.
    int getValue() const;
    // For the step from this level of the fate: "关羽达到3星". Empty where it needs nothing of it.
    std::string getNeedText(int level) const;

private:
    const ConditionNewConfig* m_config;
    int m_ownerId;
};

// A bond of a hero with others, with his troops or with what he wears, as it stands now. It raises one attribute of
// his.
class HeroFate {
public:
    HeroFate(const FatalismNewConfig& config, int heroId, int level)
        : m_config(config), m_heroId(heroId), m_level(level) {}

    int getId() const { return m_config.id; }
    int getHeroId() const { return m_heroId; }
    const std::string& getName() const { return m_config.name; }
    int getLevel() const { return m_level; }  // 0: not active
    int getMaxLevel() const { return static_cast<int>(m_config.numeral.size()); }
    bool isFull() const { return m_level >= getMaxLevel(); }
    std::vector<FateCondition> getAllConditionList() const;

    bool dependsOn(int heroId) const;  // its owner, or somebody else of whom it asks something

    bool canUpgrade() const;
    // The same, but of troops only the one counts that the hero leads: what the player is called to.
    bool invitesUpgrade() const;
    std::string getDescByLevel(int level) const;  // from 1: "二星宿命：计策攻击提升213"
    std::string getNeedText() const;              // "关羽达到3星，诸葛亮达到3星"

private:
    const FatalismNewConfig& m_config;
    int m_heroId, m_level;
};
