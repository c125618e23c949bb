#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "Hero/HeroError.h"
#include "Metadatas/TableRows.h"

class Hero;
struct PassiveSkillConfig;
struct PassiveSkillTakeConfig;

// A passive skill (被动技能) and the skill book that teaches it. There is one object for each skill; it stores which
// heroes have learned the skill.
class HeroPsvSkill {
public:
    explicit HeroPsvSkill(const PassiveSkillTakeConfig& config) : m_config(config) {}

    int getId() const;
    int getType() const;  // of a hero's skills of the same type, only the best one counts
    const std::string& getName() const;
    std::string getIcon() const;
    const std::string& getDescripe() const;
    int getQuality() const;
    bool isHighLevel() const { return getQuality() >= 2; }

    // --- the skill book
    Found<PassiveSkillConfig> getConfig() const;  // null if the skill has no book
    bool isOwned() const;
    bool isRecommand(int heroId) const;
    int getMaxCanEquipNum() const;  // maximum number of heroes who can have this skill
    HeroCheck isCanEquiped(const Hero& hero) const;

    void addHero(int64_t heroUid) { m_heroUids.insert(heroUid); }
    void removeHero(int64_t heroUid) { m_heroUids.erase(heroUid); }
    bool isHeroEquiped(int64_t heroUid) const { return m_heroUids.contains(heroUid); }
    int getHeroCount() const { return static_cast<int>(m_heroUids.size()); }
    const std::set<int64_t>& getHerosEquiped() const { return m_heroUids; }

private:
    const PassiveSkillTakeConfig& m_config;
    std::set<int64_t> m_heroUids;
};
