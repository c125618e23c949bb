#pragma once

#include <cstdint>
#include <string>

class Node;

// Shows a winner in the halls of the palace. The layout needs these children: his figure `icon`, which opens the
// information about him, his `name`, and the button `xin` with the heart `aixin`, which likes him.
namespace WinnerCard {
void show(Node& card, int64_t roleId, const std::string& name, int portraitId);
enum class Heart {
    kHidden,  // the player can't like this winner
    kFree,
    kGiven
};
void showHeart(Node& card, Heart heart);
void thank(Node& card);  // lets small hearts rise from the button
}  // namespace WinnerCard
