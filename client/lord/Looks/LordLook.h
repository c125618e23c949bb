#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Player/GamePlayer.h"
#include "shared/lord/AppearanceTables.h"
#include "shared/lord/PlayerAttr.h"

// A look of any kind (portrait, title, frame, town or march), and whether the player has it.
struct LordLook {
    PlayerEffectType kind = PlayerEffectType::icon;
    int id = 0;
    const Appearance* row = nullptr;
    std::pair<int, int> price;  // an item and its count; count 0: not for sale
    std::string lasts;          // how long the look lasts, as a text; empty for towns and marches
    // When the look expires, in server seconds, or kPermanent. Empty if the player doesn't have the look.
    std::optional<int64_t> endTime;
    bool isWorn = false;

    bool isOver() const;              // true if the look has expired
    std::string getTimeText() const;  // the remaining time; empty if the player doesn't have the look
    void wear() const;                // uses the look; if it is for sale and the player doesn't have it, this buys it
};

// Returns the looks of a kind that players can choose: first the one in use, then those that the player has, then the
// others. Within a group, better qualities come first.
std::vector<LordLook> looksOf(PlayerEffectType kind);
// Returns the id of the look in use; 0: none.
int wornLook(PlayerEffectType kind);
