#pragma once

#include <cstdint>
#include <string>

class Node;

// Shows a winner in the halls of the palace. The layout needs his figure `icon`, his `name`, and the button `xin` for
// likes with the heart `aixin`. A tap on the figure opens the information about him.
namespace WinnerCard {
void show(Node& card, int64_t roleId, const std::string& name, int portraitId);
enum class Heart {
    kHidden,  // there is no winner, or he is from another server
    kFree,
    kGiven
};
void showHeart(Node& card, Heart heart);
void thank(Node& card);  // lets small hearts rise from the button
}  // namespace WinnerCard
