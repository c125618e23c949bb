#pragma once

#include <string>
#include <vector>

#include "shared/heroes/HeroTables.h"

class Hero;

// A condition of a fate (宿命). It is about a hero, or about a troop type or an item of the fate's owner. The functions
// use the current state of the heroes.
class FateCondition {
public:
    FateCondition(const ConditionNewConfig& config, int ownerId) : m_config(&config), m_ownerId(ownerId) {}

    const ConditionNewConfig& getConfig() const { return *m_config; }
    bool checkType(FateCondType type) const { return m_config->type == type; }
    bool isItemType() const { return checkType(FateCondType::kEquip) || checkType(FateCondType::kFabao); }
    // Returns the hero that the condition names. If it is about a troop type or an item, returns the owner of the fate.
    const Hero* getHero() const;
    const std::string& getName() const;  // name of the item, or of the hero that getHero() returns
    // Returns -1 if the player doesn't own the hero, or if the owner of the fate doesn't wear the item. Returns 0 for a
    // locked troop type.
    int getValue() const;
    // The requirement for raising the fate from `level` to the next one, for example "关羽达到3星". Empty if the
    // condition doesn't apply to this step.
    std::string getNeedText(int level) const;

private:
    const ConditionNewConfig* m_config;
    int m_ownerId;
};

// A fate (宿命) of a hero at its current level. It raises one of his attributes. The player can raise its level when
// the conditions are met.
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

    bool dependsOn(int heroId) const;  // true for the owner and for heroes in the conditions

    bool canUpgrade() const;
    // Like canUpgrade(), but also false if a condition is about a troop type that the hero doesn't lead. Red dots use
    // this function.
    bool invitesUpgrade() const;
    std::string getDescByLevel(int level) const;  // for example "二星宿命：计策攻击提升213"; `level` counts from 1
    std::string getNeedText() const;              // for example "关羽达到3星，诸葛亮达到3星"

private:
    const FatalismNewConfig& m_config;
    int m_heroId, m_level;
};
