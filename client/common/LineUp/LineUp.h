#pragma once

#include <google/protobuf/repeated_field.h>

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

class GameFetter;

// Who stands where: hero types by position, 1 to 6. Positions 1 to 3 are the front.
using LineUp = std::map<int, int>;
inline constexpr int kLineUpSize = 6;

// As servers have it: six uids by position, 0 for none. Who isn't owned any more is left out, and who has become a
// deputy since it was saved.
using HeroCardList = google::protobuf::RepeatedField<int64_t>;
LineUp lineUpOf(const HeroCardList& cards);
HeroCardList cardsOf(const LineUp& lineUp);

// Several line-ups: the uids of the heroes in each, without gaps. A hero stands in one of them at most.
using TroopList = std::vector<std::vector<int64_t>>;
// Without those who aren't owned any more or have become deputies.
TroopList withoutUnavailable(TroopList lineUps);
// Without those who can't fight any more: who was saved may be a deputy by now, or gone.
LineUp withoutUnavailable(LineUp lineUp);
// The hero's bonds that hold while these fight together.
std::vector<std::unique_ptr<GameFetter>> activeFetters(int heroId, const std::vector<int>& heroes);
// Whether the first six of these heroes, by default of all who can fight, are better than those who stand there, or a
// place is free for one.
bool hasBetterOnBench(const LineUp& lineUp, const std::vector<int>& heroes);
bool hasBetterOnBench(const LineUp& lineUp);
