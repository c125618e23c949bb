#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <vector>

#include "Hero/AttributeMap.h"
#include "Hero/HeroTables.h"

// How far a lord has brought the four arrays, and what that gives: for the client's model and for the game server for
// development.
//
// Achievements stand in lines, one for each country and type, and are activated in order. Each strengthens the heroes
// of its country and adds souls to the array. So many souls open a stage of it; what all four have opens the resonance,
// which strengthens everybody.
class GameArrayData {
public:
    static constexpr int kCountries = 4, kTypes = 3;
    using Achievement = DeploymentAchievementConfig;

    GameArrayData() : GameArrayData(std::set<int>()) {}
    explicit GameArrayData(std::set<int> activated);  // ids of achievements
    const std::set<int>& getTroopsIdList() const { return m_activated; }

    int getSoulNum(int country) const;
    // The rows of a country's stages, the first one first, and how many of them it has reached.
    static std::vector<const DeploymentDetailsConfig*> getStages(int country);
    int getArrayStage(int country) const;
    int getAddLevel() const;  // of the resonance
    int getNextAddLevel() const;

    // Of a line: how many are activated, how many there are, and which comes next. Where all are done that is the last
    // one.
    int getStage(int country, int type) const;
    static int getMaxStage(int country, int type) { return static_cast<int>(lineOf(country, type).size()); }
    bool isComplete(int country, int type) const { return getStage(country, type) >= getMaxStage(country, type); }
    const Achievement* getDataByType(int country, int type) const;  // null without any

    // Whether a hero counts for an achievement, by all three that it may ask for; `star` counts phases.
    struct Growth {
        int country = 0;
        int64_t level = 0, star = 0, awakening = 0;
    };
    static bool isReached(const Achievement& achievement, const Growth& hero);

    // What the heroes of a country have from all of it.
    const AttributeMap& getArrayAttr(int country) const;
    // What its achievements give now, and what they would all give.
    AttributeMap getDes(int country) const;
    static AttributeMap getMaxDes(int country);

private:
    static std::vector<const Achievement*> lineOf(int country, int type);
    AttributeMap sumOf(int country) const;

    std::set<int> m_activated;
    std::array<AttributeMap, kCountries> m_attributes;
};
