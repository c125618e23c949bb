#pragma once

#include <cstdint>
#include <string>

class Button;
class Node;

// How both arenas show a lord who can be challenged.
namespace Challenged {

struct Lord {
    int icon = 0, level = 0, place = 0;
    int64_t power = 0;
};
// Whom one beats nearly always: with a tenth in hand. Of equals each wins half of the fights.
bool isWeaker(int64_t power, int64_t ownPower);
// He stands on his `stand`; beside it the view says whether he is stronger than those who defend one's own place, or
// weaker.
void show(Node& view, Node& stand, const Lord& lord, int64_t ownPower);
// While the player has to wait, the button ends that for `price`; else the best lord to challenge has the one that
// stands out.
void showButton(Button& button, const std::string& text, int64_t price, bool isBest);

}  // namespace Challenged
