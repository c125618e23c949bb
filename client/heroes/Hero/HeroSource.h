#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "shared/heroes/SharedAttr.h"

class Hero;

// A source of bonuses for heroes, for example the war drum, the sciences of the legion or a treasure. A feature defines
// its source in a .cpp file and calls HeroManager::update() when the bonuses have changed:
//
//   static const HeroSource drum({.give = [](const Hero&) { return DrumManager::instance().getDrumAttr(); }});
//   HeroManager::instance().update(drum);
//
// The fields of Rule tell after which changes this call isn't necessary. A hero stores the last bonuses of each source
// and only applies the difference. So `give` always returns the complete bonuses, and an empty result removes all of
// them, unless `onlyAdds` is set.
class HeroSource {
public:
    struct Rule {
        std::function<AttributeMap(const Hero&)> give;
        // If true, a bonus stays when `give` doesn't return its attribute any more.
        bool onlyAdds = false;
        // If true, the source strengthens a troop type. Heroes without troops get no bonus from it. The bonuses are
        // updated automatically when the hero's troops change.
        bool isForTroops = false;
        // If true, the bonuses depend on the hero himself. They are updated automatically when his quality, treasure,
        // fates, awakening, refinement or tactics change.
        bool isPersonal = false;
        // For personal sources: the bonuses that a hero gives to all heroes of a country, to all heroes, or only to
        // himself. The player's other heroes are updated automatically.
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
//   static const RebornReturn items([](const Hero& hero) { return RefineWorth::getRebornReturn(hero.getRefine()); });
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

// Functions that other features set for the heroes. They are empty until then.
struct HeroAnswers {
    std::function<bool(int heroId)> isInEmbattle;  // true if the hero is in the line-up of the campaign
    std::function<bool(int heroId)> isOnPatrol;
};
