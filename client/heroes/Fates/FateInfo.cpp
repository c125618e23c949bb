/*
 * Keeps the level of each fate for each hero who has fates. The constructor enters all pairs of
 * hero and fate from the tables at level 0; later calls change levels but add or remove no pair,
 * so a pair's presence tells whether the hero has that fate.
 */
#include "Fates/FateInfo.h"

#include <algorithm>

#include "Hero/HeroManager.h"
#include "Util/FindIn.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroWorth.h"

static const HeroSource activeFatesSource(
    {.give =
         [](const Hero& hero) { return HeroManager::instance().getFateInfo().getFateAttrAdditionList(hero.getId()); },
     .onlyAdds = true,
     .isPersonal = true});

FateInfo::FateInfo() {
    for (const HeroConfig& hero : HeroConfig::rows()) {
        for (const int fateId : hero.fatalism) m_fates[hero.id][fateId] = 0;
    }
}

std::vector<int> FateInfo::getAllHeroList() const {
    std::vector<int> heroes;
    for (const auto& [heroId, fates] : m_fates) heroes.push_back(heroId);
    return heroes;
}

// The empty map is static so that the returned reference stays valid.
const std::map<int, int>& FateInfo::getFates(int heroId) const {
    static const std::map<int, int> kNone;
    const auto fates = m_fates.find(heroId);
    return fates == m_fates.end() ? kNone : fates->second;
}

// Goes through the hero's own fates, not through `levels`, so unknown ids in there are ignored.
// updateFate() writes to the map under this loop, but only to keys that exist, which leaves the
// iteration intact.
void FateInfo::setFates(int heroId, const std::map<int, int>& levels) {
    for (const auto& [fateId, level] : getFates(heroId)) updateFate(heroId, fateId, valueIn(levels, fateId));
}

bool FateInfo::updateFate(int heroId, int fateId, int level) {
    const auto fates = m_fates.find(heroId);
    if (fates == m_fates.end() || !fates->second.contains(fateId)) return false;
    const auto row = FatalismNewConfig::find(fateId);
    // The highest level is the number of entries in `numeral`: with five of them, 7 becomes 5 and
    // -1 becomes 0. Without a row the level is 0, and the result is still true.
    fates->second[fateId] = std::clamp(level, 0, row ? static_cast<int>(row->numeral.size()) : 0);
    return true;
}

AttributeMap FateInfo::getFateAttrAdditionList(int heroId) const { return HeroWorth::ofFates(getFates(heroId)); }

std::vector<HeroFate> FateInfo::getFateByHero(int heroId) const {
    std::vector<HeroFate> fates;
    for (const auto& [fateId, level] : getFates(heroId)) {
        if (const auto row = FatalismNewConfig::find(fateId)) fates.emplace_back(*row, heroId, level);
    }
    return fates;
}

std::optional<HeroFate> FateInfo::getFate(int heroId, int fateId) const {
    const auto row = FatalismNewConfig::find(fateId);
    const int* level = findIn(getFates(heroId), fateId);
    return row && level ? std::optional<HeroFate>({*row, heroId, *level}) : std::nullopt;
}
