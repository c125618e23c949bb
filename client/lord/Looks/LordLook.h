#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Looks/AppearanceTables.h"
#include "Player/GamePlayer.h"
#include "Player/PlayerAttr.h"

// A look of any kind (portrait, title, frame, town or march), and whether the player has it.
struct LordLook {
    PlayerEffectType kind = PlayerEffectType::icon;
    int id = 0;
    const Appearance* row = nullptr;
    std::pair<int, int> price;       // an item and its count; 0: not for sale
    std::string lasts;               // how long a bought look lasts, as a text
    std::optional<int64_t> endTime;  // when it expires, in server seconds; empty: the player doesn't have the look
    bool isWorn = false;

    bool isOver() const;              // true if the look has expired
    std::string getTimeText() const;  // the remaining time; empty if the player doesn't have the look
    void wear() const;                // uses the look; if it is for sale and the player doesn't have it, this buys it
};

// Returns all looks of a kind: first the one in use, then those that the player has, then the others by quality.
std::vector<LordLook> looksOf(PlayerEffectType kind);
// Returns the id of the look in use; 0: none.
int wornLook(PlayerEffectType kind);
