#pragma once

#include <memory>
#include <string>

class Node;

// An animation for a new level of the lord. The upper part of the screen shows a figure in front of the sky and the new
// level on a silk banner, while the game continues below. Then the level flies to its usual place on the screen. Any
// touch starts this flight immediately, and is still handled by the game.
namespace LordRise {
// Shows the lord's level when no dialog is open on the home screen. If he has gained several levels, only the last one
// is shown.
void announce();
// Shows the text `reached` on the banner immediately, above all dialogs. `figure` stands on the banner, and `goal` is
// the path of the node to which the text flies.
Node* show(std::shared_ptr<Node> figure, const std::string& reached, const std::string& goal);
}  // namespace LordRise
