#include "Hero/Fighters.h"

#include <algorithm>
#include <tuple>

std::vector<Hero*> getFighters(const HeroManager::Selector& selector, size_t most) {
    std::vector<Hero*> heroes = HeroManager::instance().getNotDeputyHeros();
    if (selector) std::erase_if(heroes, [&selector](const Hero* hero) { return !selector(*hero); });
    most = std::min(most, heroes.size());
    std::ranges::partial_sort(heroes, heroes.begin() + static_cast<ptrdiff_t>(most), {}, [](const Hero* hero) {
        return std::tuple(-hero->getFightPower(), -hero->getStarLv(), -hero->getQuality(), hero->getId());
    });
    heroes.resize(most);
    return heroes;
}

std::vector<int> getFighterIds(const HeroManager::Selector& selector) {
    std::vector<int> heroIds;
    for (const Hero* hero : getFighters(selector)) heroIds.push_back(hero->getId());
    return heroIds;
}
