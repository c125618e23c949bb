#pragma once

#include <memory>

class Node;

// The speed of endless animations: repeatForever() and looping effects. They would otherwise change the screen in every
// frame, even while nobody plays. They advance only 20 times a second, all in the same frames, and stop while a
// dialog's dark mask covers them.
namespace Endless {
// Call this when the game opens, so that animations look the same each time.
void begin();
void passTime(float dt);  // call this once per frame; dt is in seconds
// Returns how many frames the animations advance at once, or 0 if they don't advance in this frame.
float countFrames();
// Returns another number from 0 to 1 for each figure, so that they don't all move alike.
float nextPhase();
// True if the mask is visible and drawn above the node.
bool isMasked(const Node& node);
void setMask(const std::shared_ptr<Node>& mask);
}  // namespace Endless
