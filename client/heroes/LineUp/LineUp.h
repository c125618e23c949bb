#pragma once

#include <google/protobuf/repeated_field.h>

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "shared/battle/BattleUtil.h"

class GameFetter;

// A line-up (阵容): the hero type ids by position, 1 to 6. Positions 1 to 3 are the front row.
using LineUp = std::map<int, int>;

// A line-up in the messages of the server: six hero uids, with 0 for an empty position. lineUpOf() leaves out heroes
// that the player no longer owns, and heroes that are deputies (副将).
using HeroCardList = google::protobuf::RepeatedField<int64_t>;
LineUp lineUpOf(const HeroCardList& cards);
HeroCardList cardsOf(const LineUp& lineUp);

// Several line-ups: the uids of the heroes in each line-up, without gaps. Each hero can be in only one of them.
using TroopList = std::vector<std::vector<int64_t>>;
// Removes heroes that the player no longer owns, and heroes that are deputies (副将).
TroopList withoutUnavailable(TroopList lineUps);
// Removes heroes that the player no longer owns, and deputies (副将), from a single line-up. Their positions are then
// empty.
LineUp withoutUnavailable(LineUp lineUp);
// Returns the hero's bonds (羁绊) that are active if all `heroes` fight together.
std::vector<std::unique_ptr<GameFetter>> activeFetters(int heroId, const std::vector<int>& heroes);
// Returns true if the first six of `heroes` are stronger than the line-up, or if the line-up has an empty position for
// one of them. By default, `heroes` are all heroes who can fight, best first.
bool hasBetterOnBench(const LineUp& lineUp, const std::vector<int>& heroes);
bool hasBetterOnBench(const LineUp& lineUp);
