#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "Hero/SharedAttr.h"

class Hero;

// Something that makes heroes stronger: the war drum, the legion's science, a magic treasure. Its feature declares it
// in its own .cpp and says when it has changed:
//
//   static const HeroSource drum({.give = [](const Hero&) { return DrumManager::instance().getDrumAttr(); }});
//   HeroManager::instance().update(drum);
//
// A hero keeps what each source gave last and takes only the difference, so the same answer twice changes nothing, and
// an empty one takes everything back.
class HeroSource {
public:
    struct Rule {
        std::function<AttributeMap(const Hero&)> give;
        // It never takes back: an attribute that it names no more keeps what it had.
        bool onlyAdds = false;
        // It strengthens a troop type. A hero who leads none isn't asked and has nothing from it.
        bool isForTroops = false;
        // It rests on what the hero himself has, so it reaches owned heroes only. They ask again by themselves when
        // their troops, treasure, fates, awakening, refinement or tactics have changed.
        bool isPersonal = false;
        // What a hero gives by it beyond what is his alone, for a personal source: to a country's heroes, to all, or to
        // himself. An owned hero's gift reaches the others as soon as it changes.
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

// What a reset of a hero gives back of what he has cost in a feature, by item id:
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

// What else heroes ask other features for. Each feature puts its answer in when it starts.
struct HeroAnswers {
    std::function<bool(int heroId)> isInEmbattle;  // in the line-up of the campaign
    std::function<bool(int heroId)> isOnPatrol;
};
