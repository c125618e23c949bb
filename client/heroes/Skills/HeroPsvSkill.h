#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "Hero/HeroError.h"

class Hero;
struct PassiveSkillConfig;
struct PassiveSkillTakeConfig;

// A passive skill, which is also the book that teaches it. All heroes that have learned it share the object.
class HeroPsvSkill {
public:
    explicit HeroPsvSkill(const PassiveSkillTakeConfig& config) : m_config(config) {}

    int getId() const;
    int getType() const;  // its family, of which only the best skill counts
    const std::string& getName() const;
    std::string getIcon() const;
    const std::string& getDescripe() const;
    int getQuality() const;
    bool isHighLevel() const { return getQuality() == 2; }

    // --- the book
    const PassiveSkillConfig* getConfig() const;  // null for the skills of runes, which have none
    bool isOwned() const;
    bool isRecommand(int heroId) const;
    int getMaxCanEquipNum() const;  // heroes that can have learned it at the same time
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
