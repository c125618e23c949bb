#pragma once

#include <string>
#include <utility>

#include "Player/GamePlayer.h"
#include "Standings/WarStandingsPanel.h"

// Returns the player's own row for a ranking that doesn't contain him.
inline WarStanding ownStanding(std::string from = "") {
    const GamePlayer& player = GamePlayer::instance();
    return {.level = player.getLevel(), .name = player.getRoleName(), .from = std::move(from)};
}
