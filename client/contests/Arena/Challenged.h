#pragma once

#include <cstdint>
#include <string>

class Button;
class Node;

// Functions with which both arenas show a lord whom the player can challenge.
namespace Challenged {

struct Lord {
    int icon = 0, level = 0, place = 0;
    int64_t power = 0;
};
// Returns true if `ownPower` is at least 10 % higher than `power`.
bool isWeaker(int64_t power, int64_t ownPower);
// Shows the lord on `stand`. A mark in `view` appears if his fight power is higher than `ownPower` or clearly lower,
// see isWeaker().
void show(Node& view, Node& stand, const Lord& lord, int64_t ownPower);
// Shows the button that challenges the lord. While the player has to wait, the button shows the price for ending the
// waiting time. Otherwise the button of the best target is highlighted.
void showButton(Button& button, const std::string& text, int64_t price, bool isBest);

}  // namespace Challenged
