/*
 * Takes the heroes who aren't deputies from HeroManager, drops those the selector rejects, and
 * sorts only as many as the caller wants. The list of ids comes from the same selection without a
 * limit, so its order is the same.
 */
#include "Hero/Fighters.h"

#include <algorithm>
#include <cstdint>
#include <tuple>

std::vector<Hero*> getFighters(const HeroManager::Selector& selector, size_t max) {
    std::vector<Hero*> heroes = HeroManager::instance().getNotDeputyHeros();
    if (selector) std::erase_if(heroes, [&selector](const Hero* hero) { return !selector(*hero); });
    // `max` is SIZE_MAX by default, and partial_sort() must not get an iterator behind the end of
    // the list.
    max = std::min(max, heroes.size());
    // Stars, quality and id are only compared for heroes with equal fight power. This is faster, and the function is
    // called often.
    const auto rest = [](const Hero* hero) {
        // The negative signs put more stars and higher quality first, while the lower id comes
        // first.
        return std::tuple(-hero->getStarLv(), -hero->getQuality(), hero->getId());
    };
    std::ranges::partial_sort(heroes, heroes.begin() + static_cast<ptrdiff_t>(max),
                              [rest](const Hero* one, const Hero* other) {
                                  const int64_t power = one->getFightPower(), than = other->getFightPower();
                                  return power != than ? power > than : rest(one) < rest(other);
                              });
    heroes.resize(max);
    return heroes;
}

std::vector<int> getFighterIds(const HeroManager::Selector& selector) {
    std::vector<int> heroIds;
    for (const Hero* hero : getFighters(selector)) heroIds.push_back(hero->getId());
    return heroIds;
}
