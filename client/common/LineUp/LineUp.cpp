/*
 * Turns servers' lists of uids into line-ups and back, drops heroes who can't stand there, and
 * weighs a line-up against the bench. Heroes are looked up in HeroManager, by uid in the lists and
 * by type in a LineUp.
 */
#include "LineUp/LineUp.h"

#include <algorithm>
#include <limits>
#include <set>

#include "Hero/Fighters.h"
#include "Hero/HeroManager.h"

LineUp lineUpOf(const HeroCardList& cards) {
    LineUp lineUp;
    for (int i = 0; i < std::min(cards.size(), kLineUpSize); ++i) {
        // A 0 or a hero who is dropped leaves his position without an entry, and those behind him
        // don't move up: 7, 0, 9 fills positions 1 and 3.
        const Hero* hero = cards[i] > 0 ? HeroManager::instance().getHeroByUid(cards[i]) : nullptr;
        if (hero && !hero->isDeputy()) lineUp[i + 1] = hero->getId();
    }
    return lineUp;
}

HeroCardList cardsOf(const LineUp& lineUp) {
    HeroCardList cards;
    for (int pos = 1; pos <= kLineUpSize; ++pos) {
        const auto hero = lineUp.find(pos);
        cards.Add(hero == lineUp.end() ? 0 : HeroManager::instance().getHero(hero->second)->getUid());
    }
    return cards;
}

TroopList withoutAbsent(TroopList lineUps) {
    for (auto& lineUp : lineUps) {
        std::erase_if(lineUp, [](int64_t uid) {
            const Hero* hero = HeroManager::instance().getHeroByUid(uid);
            return !hero || hero->isDeputy();
        });
    }
    return lineUps;
}

LineUp withoutAbsent(LineUp lineUp) {
    std::erase_if(lineUp, [](const auto& place) {
        const Hero* hero = HeroManager::instance().getHero(place.second);
        return !hero || !hero->isGot() || hero->isDeputy();
    });
    return lineUp;
}

bool hasBetterOnBench(const LineUp& lineUp, const std::vector<int>& heroes) {
    // With a free place the bar is -1, so an unused hero of power 0 is enough. With six it sinks
    // to the weakest: at 50, a 60 on the bench counts, another 50 doesn't.
    int64_t weakest = lineUp.size() < kLineUpSize ? -1 : std::numeric_limits<int64_t>::max();
    std::set<int> chosen;
    for (const auto& [pos, heroId] : lineUp) {
        chosen.insert(heroId);
        weakest = std::min(weakest, HeroManager::instance().getHero(heroId)->getFightPower());
    }
    return std::ranges::any_of(heroes, [&](int heroId) {
        return !chosen.contains(heroId) && HeroManager::instance().getHero(heroId)->getFightPower() > weakest;
    });
}
bool hasBetterOnBench(const LineUp& lineUp) { return hasBetterOnBench(lineUp, getFighterIds()); }
