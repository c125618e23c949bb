#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <vector>

#include "shared/heroes/AttributeMap.h"
#include "shared/heroes/HeroTables.h"

// A lord's progress in the country arrays (阵法), and the attributes that it gives. The client and the development
// server both use this class.
//
// For each country and type there is a line of achievements, which are activated in order. An achievement strengthens
// the heroes of its country and adds souls to the country's array. The number of souls decides which stages of the
// array are open. The array with the fewest souls decides the level of the resonance (增幅), which strengthens all
// heroes.
class GameArrayData {
public:
    static constexpr int kCountries = 4, kTypes = 3;
    using Achievement = DeploymentAchievementConfig;

    GameArrayData() : GameArrayData(std::set<int>()) {}
    explicit GameArrayData(std::set<int> activated);  // ids of achievements
    const std::set<int>& getTroopsIdList() const { return m_activated; }

    int getSoulNum(int country) const;
    // getStages() returns the rows for all stages of a country's array in order, getArrayStage() the number of open
    // ones.
    static std::vector<const DeploymentDetailsConfig*> getStages(int country);
    int getArrayStage(int country) const;
    int getAddLevel() const;  // level of the resonance
    int getNextAddLevel() const;

    // These functions are about one line of achievements. getStage() returns how many are activated, getMaxStage() how
    // many there are, and getDataByType() the next one. If all are activated, the next one is the last of the line.
    int getStage(int country, int type) const;
    static int getMaxStage(int country, int type) { return static_cast<int>(lineOf(country, type).size()); }
    bool isComplete(int country, int type) const { return getStage(country, type) >= getMaxStage(country, type); }
    const Achievement* getDataByType(int country, int type) const;  // null if the line is empty

    // The values of a hero that an achievement can require. `star` counts phases (阶), five for each star.
    struct Growth {
        int country = 0;
        int64_t level = 0, star = 0, awakening = 0;
    };
    static bool isReached(const Achievement& achievement, const Growth& hero);

    // All attributes that the arrays give to the heroes of a country.
    const AttributeMap& getArrayAttr(int country) const;
    // What the country's activated achievements give, and what all its achievements would give.
    AttributeMap getDes(int country) const;
    static AttributeMap getMaxDes(int country);

private:
    static std::vector<const Achievement*> lineOf(int country, int type);
    AttributeMap sumOf(int country) const;

    std::set<int> m_activated;
    std::array<AttributeMap, kCountries> m_attributes;
};
