/*
 * Calculates the fight power of line-ups, divides heroes among several line-ups and checks the
 * cards that a player sends. Players' heroes are ranked by strongestHeroes() and dealt out in
 * turn, while a lord's line-ups come from his own list and are weakened by strengthOf().
 */
#include "battle/LineUps.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "heroes/Heroes.h"

// Includes each hero's factor, so the reduced armies from armiesOf() count with their reduced
// strength. The sum is rounded only once, at the end.
int64_t powerOf(const std::vector<FightSide>& lineUps) {
    double sum = 0;
    for (const FightSide& side : lineUps) {
        for (const FightHero& hero : side.heroes) sum += static_cast<double>(hero.power()) * hero.strength;
    }
    return std::llround(sum);
}

// Uses the line-ups only to see who takes part. The heroes are built anew from their cards, and a
// hero in several line-ups counts once.
int64_t powerOf(Peer& peer, const std::vector<FightSide>& lineUps) {
    const FightHeroFactory factory(peer);
    int64_t sum = 0;
    for (const msg::msghero& card : heroesOf(peer)) {
        const bool isChosen = std::ranges::any_of(lineUps, [&card](const FightSide& side) {
            return std::ranges::count(side.heroes, card.type_id(), &FightHero::heroId) > 0;
        });
        if (isChosen) sum += factory.heroOf(card).power();
    }
    return sum;
}

int64_t powerOf(Peer& peer) {
    const std::vector<int64_t> best = strongestLineUps(peer, 1).front();
    return powerOf({sideOf(peer, {best.begin(), best.end()})});
}

// Two line-ups have about 1.36 times the strength of one, three about 1.62 times.
double strengthOf(int count) {
    constexpr double kFurther = 0.44;  // each further line-up adds less
    return std::pow(count, kFurther);
}

std::vector<FightSide> armiesOf(const Lord& lord, int count) {
    std::vector<FightSide> armies;
    for (int number = 1; number <= count; ++number) {
        // Divides the common strength evenly: each of two armies fights with 1.36 / 2 = 0.68 of
        // its strength.
        for (FightHero& hero : armies.emplace_back(sideOf(lord, number)).heroes)
            hero.strength *= strengthOf(count) / count;
    }
    return armies;
}

int64_t strikeOf(const Lord& lord) {
    constexpr int64_t kPower = 43'000;  // at this fight power, the damage is equal to the fight power
    // A fight power of 86,000 gives 86,000 * 86,000 / 43,000 = 172,000.
    return lord.power * lord.power / kPower;
}

void checkLineUp(Peer& peer, const std::vector<int64_t>& cards) {
    constexpr size_t kMax = 60;  // for ten line-ups against the cross-server boss
    if (cards.size() > kMax) refuse(kHeroTwice);
    std::set<int64_t> found;
    for (const int64_t uid : cards) {
        if (uid == 0) continue;
        if (needHero(peer, uid).primary() != 0) refuse(kNoHero);
        if (!found.insert(uid).second) refuse(kHeroTwice);
    }
}

FightSide fightersOf(Peer& peer, const google::protobuf::RepeatedField<int64_t>& cards) {
    FightSide side = sideOf(peer, cards);
    if (side.heroes.empty()) refuse(kEmptyLineUp);
    return side;
}

std::vector<std::vector<int64_t>> strongestLineUps(Peer& peer, int count) {
    constexpr size_t kPlaces = 6;
    const auto heroes = strongestHeroes(peer);
    std::vector<std::vector<int64_t>> lineUps(static_cast<size_t>(count));
    // Deals the heroes out like cards: of two line-ups, the first gets ranks 1, 3, 5 and the
    // second 2, 4, 6. With too few heroes, line-ups stay shorter than six.
    for (size_t i = 0; i < std::min(kPlaces * lineUps.size(), heroes.size()); ++i)
        lineUps[i % lineUps.size()].push_back(heroes[i].second);
    return lineUps;
}
