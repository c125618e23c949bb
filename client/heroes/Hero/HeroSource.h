#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "Hero/SharedAttr.h"

class Hero;

// A source of bonuses for heroes, for example the war drum, the sciences of the legion or a treasure. Each feature
// defines its sources in its own .cpp file, and reports changes:
//
//   static const HeroSource drum({.give = [](const Hero&) { return DrumManager::instance().getDrumAttr(); }});
//   HeroManager::instance().update(drum);
//
// A hero stores the last bonuses of each source and only applies the difference. So `give` always returns the complete
// bonuses, and an empty result removes all of them.
class HeroSource {
public:
    struct Rule {
        std::function<AttributeMap(const Hero&)> give;
        // If true, a bonus stays when `give` doesn't return its attribute any more.
        bool onlyAdds = false;
        // If true, the source strengthens a troop type. Heroes without troops get no bonus from it.
        bool isForTroops = false;
        // If true, the bonuses depend on the hero himself, and only the player's own heroes get them. They are updated
        // automatically when the hero's troops, treasure, fates, awakening, refinement or tactics change.
        bool isPersonal = false;
        // For personal sources: the bonuses that a hero gives to all heroes of a country, to all heroes, or only to
        // himself. Other heroes get the bonuses of owned heroes only, and are updated automatically.
        std::function<AttrByReach(const Hero&)> share = nullptr;
    };
    explicit HeroSource(Rule rule);
    ~HeroSource();
    HeroSource(const HeroSource&) = delete;
    HeroSource& operator=(const HeroSource&) = delete;

    const Rule& rule() const { return m_rule; }
    static const std::vector<const HeroSource*>& all();

private:
    const Rule m_rule;
};

// The items that a feature returns when a hero is reset, by item id:
//
//   static const RebornReturn tactics([](const Hero& hero) { return hero.getTactics().getRebornReturn(); });
class RebornReturn {
public:
    using Rule = std::function<std::map<int, int64_t>(const Hero&)>;
    explicit RebornReturn(Rule rule);
    ~RebornReturn();
    RebornReturn(const RebornReturn&) = delete;
    RebornReturn& operator=(const RebornReturn&) = delete;

    static void addAll(const Hero& hero, std::map<int, int64_t>& sum);

private:
    const Rule m_rule;
};

// Functions of other features that heroes need. Each feature sets its function at the start of the program.
struct HeroAnswers {
    std::function<bool(int heroId)> isInEmbattle;  // true if the hero is in the line-up of the campaign
    std::function<bool(int heroId)> isOnPatrol;
};
