#pragma once

#include <cstdint>
#include <set>
#include <string>

struct PassiveSkillTakeConfig;

// A passive skill, which is also the book that teaches it. All heroes that have learned it share the object.
class HeroPsvSkill {
public:
    explicit HeroPsvSkill(const PassiveSkillTakeConfig& config) : m_config(config) {}

    int getId() const;
    const std::string& getName() const;
    int getQuality() const;
    bool isHighLevel() const { return getQuality() == 2; }

    void addHero(int64_t heroUid) { m_heroUids.insert(heroUid); }
    void removeHero(int64_t heroUid) { m_heroUids.erase(heroUid); }
    bool isHeroEquiped(int64_t heroUid) const { return m_heroUids.contains(heroUid); }
    int getHeroCount() const { return static_cast<int>(m_heroUids.size()); }

private:
    const PassiveSkillTakeConfig& m_config;
    std::set<int64_t> m_heroUids;
};
