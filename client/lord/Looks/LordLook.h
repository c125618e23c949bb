#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Looks/AppearanceTables.h"
#include "Player/GamePlayer.h"
#include "Player/PlayerAttr.h"

// A look that a lord can put on, of whichever kind, and how he stands to it now.
struct LordLook {
    PlayerEffectType kind = PlayerEffectType::icon;
    int id = 0;
    const Appearance* row = nullptr;
    std::pair<int, int> price;       // an item and its count; 0: not for sale
    std::string lasts;               // how long one has it, in words
    std::optional<int64_t> endTime;  // nothing: it isn't his
    bool isWorn = false;

    bool isOver() const;              // its time has passed; to put it on again would be to buy it
    std::string getTimeText() const;  // how long it stays his; empty when it doesn't
    void wear() const;                // a look that is sold is bought so
};

// All of a kind, as the wardrobe lists them: the one he wears, those that are his, the best of the others.
std::vector<LordLook> looksOf(PlayerEffectType kind);
// What he wears of it; 0: nothing.
int wornLook(PlayerEffectType kind);
