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
// Returns true if `ownPower` is at least 10 % higher than `power`. The player then wins nearly always. With equal fight
// power, he wins half of the fights.
bool isWeaker(int64_t power, int64_t ownPower);
// Shows the lord on `stand`. `view` shows whether he is stronger or weaker than the player's defence. `ownPower` is the
// fight power of this defence.
void show(Node& view, Node& stand, const Lord& lord, int64_t ownPower);
// Shows the button that challenges the lord. While the player has to wait, the button shows the price for ending the
// waiting time. Otherwise the button of the best target is highlighted.
void showButton(Button& button, const std::string& text, int64_t price, bool isBest);

}  // namespace Challenged
