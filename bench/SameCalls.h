#pragma once

#include <functional>
#include <vector>

// Computes and draws a frame of the game. The game itself draws it only if something has changed.
void drawFrame(float dt);

// Records the SDL drawing calls of a frame. The returned functions repeat these calls without the game, to compare the
// game's time with SDL's.
std::vector<std::function<void()>> callsOf(const std::function<void()>& frame);
