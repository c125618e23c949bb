#pragma once

#include <cstdint>
#include <string>

class Node;

// A winner in a hall of honour. Any layout has him that names these children: his figure `icon`, which opens his card,
// his `name`, and `xin`, a button with the heart `aixin` by which players like him.
namespace WinnerCard {
void show(Node& card, int64_t roleId, const std::string& name, int portraitId);
enum class Heart {
    kHidden,  // he isn't theirs to like
    kFree,
    kGiven
};
void showHeart(Node& card, Heart heart);
void thank(Node& card);  // small hearts rise from it
}  // namespace WinnerCard
