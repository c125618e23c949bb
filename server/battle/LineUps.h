#pragma once

#include <cstdint>
#include <vector>

#include "battle/Fight.h"

// Line-ups: checking those of players, forming them of the strongest heroes, and their fight power.

inline constexpr int kEmptyLineUp = 12253;  // error code: the line-up has no heroes
inline constexpr int kHeroTwice = 12254;    // error code: a hero appears twice, or there are too many heroes

int64_t powerOf(const std::vector<FightSide>& lineUps);
// Returns the fight power that the client shows. Bonds don't count.
int64_t powerOf(Peer& peer, const std::vector<FightSide>& lineUps);
int64_t powerOf(Peer& peer);                                       // fight power of the player's strongest line-up
std::vector<FightSide> armiesOf(const Lord& lord, int count = 1);  // his heroes in this number of line-ups
// Returns the strength of several line-ups together in fights. The best line-up alone has 1.
double strengthOf(int count);
// Estimates the damage of the lord's best line-up against a boss. With twice the fight power, the damage is four times
// as high.
int64_t strikeOf(const Lord& lord);
// Refuses heroes that the player doesn't have, deputies, heroes that appear twice, and too many positions. 0 is an
// empty position.
void checkLineUp(Peer& peer, const std::vector<int64_t>& cards);
// Returns the line-up for a fight. Refuses a line-up without any hero who can fight.
FightSide fightersOf(Peer& peer, const google::protobuf::RepeatedField<int64_t>& cards);
// Distributes the player's strongest heroes evenly over several line-ups.
std::vector<std::vector<int64_t>> strongestLineUps(Peer& peer, int count);
// Returns the result of the other strongestLineUps() as messages with a card_list.
template <class LineUp>
std::vector<LineUp> strongestLineUps(Peer& peer, int count) {
    std::vector<LineUp> lineUps;
    for (const std::vector<int64_t>& cards : strongestLineUps(peer, count))
        lineUps.emplace_back().mutable_card_list()->Assign(cards.begin(), cards.end());
    return lineUps;
}

// Adds the heroes of a line-up to a list of cards.
template <class List>
void describe(const FightSide& side, List& cards) {
    for (const FightHero& hero : side.heroes) {
        auto& card = *cards.Add();
        card.set_card_id(hero.heroId);
        card.set_card_type(hero.heroId);
        card.set_star(hero.star);
        card.set_level(hero.level);
        card.set_awake(hero.skill > 0);
    }
}
