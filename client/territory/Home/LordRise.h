#pragma once

#include <memory>
#include <string>

class Node;

// An animation for a new level of the lord or a new title of nobility (爵位). The upper part of the screen shows the
// lord or the seal of the title in front of the sky, and the level or the title on a silk banner. The game continues
// below. Then the text flies to the lord's portrait or to the seal in the dialog of the titles. Any touch starts this
// flight immediately, and is still handled by the game.
namespace LordRise {
// Shows the lord's level when no dialog is open on the home screen. If he has gained several levels by then, only the
// last one is shown.
void announce();
// Shows the text `reached` on the banner immediately, even if dialogs are open. `figure` stands on the banner, and
// `goal` is the path of the node to which the text flies.
Node* show(std::shared_ptr<Node> figure, const std::string& reached, const std::string& goal);
}  // namespace LordRise
