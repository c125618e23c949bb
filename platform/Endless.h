#pragma once

#include <memory>

class Node;

// The pace of endless animations: repeatForever() and looping effects. They would otherwise change the screen in every
// frame of a game that is left alone. They advance only 20 times a second, all in the same frames, and stand still
// below the dark mask of a dialog.
namespace Endless {
void passTime(float dt);  // once a frame, in seconds
// Returns 0 in frames in which they don't advance. In the others, they advance by the time of so many frames like this.
float countFrames();
// True if the node is drawn below the mask, and the mask can be seen.
bool isMasked(const Node& node);
void setMask(const std::shared_ptr<Node>& mask);
}  // namespace Endless
