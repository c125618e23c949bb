/*
 * Converts line-ups between hero ids by position and the server's list of uids, removes heroes who
 * can't be used, and judges whether a better line-up is possible. The conversions go through
 * HeroManager, which knows heroes by id and by uid. hasBetterOnBench() compares two sets of heroes
 * by worthOf(), which in turn asks activeFetters() about their bonds.
 */
#include "LineUp/LineUp.h"

#include <algorithm>
#include <ranges>

#include "Hero/Fighters.h"
#include "Hero/GameFetter.h"
#include "Hero/HeroManager.h"
#include "shared/heroes/HeroTables.h"

LineUp lineUpOf(const HeroCardList& cards) {
    LineUp lineUp;
    // Cards beyond the sixth are ignored, and a shorter list leaves the last positions empty.
    for (int i = 0; i < std::min(cards.size(), kLineUpSize); ++i) {
        const Hero* hero = cards[i] > 0 ? HeroManager::instance().getHeroByUid(cards[i]) : nullptr;
        // Index 0 is position 1. A hero who is left out leaves a gap; the others keep their
        // positions.
        if (hero && !hero->isDeputy()) lineUp[i + 1] = hero->getId();
    }
    return lineUp;
}

HeroCardList cardsOf(const LineUp& lineUp) {
    HeroCardList cards;
    for (int pos = 1; pos <= kLineUpSize; ++pos) {
        const auto hero = lineUp.find(pos);
        // Writes 0 for an empty position, so the list always has six entries and lineUpOf() finds
        // the same positions again. The heroes must be known to HeroManager.
        cards.Add(hero == lineUp.end() ? 0 : HeroManager::instance().getHero(hero->second)->getUid());
    }
    return cards;
}

TroopList withoutUnavailable(TroopList lineUps) {
    for (auto& lineUp : lineUps) {
        std::erase_if(lineUp, [](int64_t uid) {
            const Hero* hero = HeroManager::instance().getHeroByUid(uid);
            return !hero || hero->isDeputy();
        });
    }
    return lineUps;
}

LineUp withoutUnavailable(LineUp lineUp) {
    std::erase_if(lineUp, [](const auto& place) {
        const Hero* hero = HeroManager::instance().getHero(place.second);
        // A lookup by id can find a hero whom the player hasn't got, so isGot() is checked too.
        return !hero || !hero->isGot() || hero->isDeputy();
    });
    return lineUp;
}

std::vector<std::unique_ptr<GameFetter>> activeFetters(int heroId, const std::vector<int>& heroes) {
    std::vector<std::unique_ptr<GameFetter>> active;
    for (const int fetterId : HeroManager::instance().getHero(heroId)->getConfig().fetter) {
        auto fetter = HeroManager::createFetter(heroId, fetterId);
        fetter->addFetterWithHero(heroes);
        if (fetter->isActive()) active.push_back(std::move(fetter));
    }
    return active;
}

// Returns the strength of a line-up. Heroes with an active bond count 20 % more, because the bond makes them stronger
// but isn't part of their fight power.
static int64_t worthOf(const std::vector<int>& heroes) {
    // Whole numbers in the ratio 6 to 5 give the 20 % without fractions: a fight power of 1000
    // counts 5000 alone and 6000 with a bond. The result is good for comparisons only.
    constexpr int kAlone = 5, kBound = 6;
    int64_t worth = 0;
    for (const int heroId : heroes) {
        const bool isBound = !activeFetters(heroId, heroes).empty();
        worth += HeroManager::instance().getHero(heroId)->getFightPower() * (isBound ? kBound : kAlone);
    }
    return worth;
}

bool hasBetterOnBench(const LineUp& lineUp, const std::vector<int>& heroes) {
    const auto now = std::views::values(lineUp);
    const auto best = heroes | std::views::take(kLineUpSize);
    // More heroes win at once, without comparing strength: 5 available against 4 placed is true.
    // With equal worth the answer is false, so a mere reordering isn't reported.
    return best.size() > now.size() || worthOf({best.begin(), best.end()}) > worthOf({now.begin(), now.end()});
}
bool hasBetterOnBench(const LineUp& lineUp) { return hasBetterOnBench(lineUp, getFighterIds()); }
