#pragma once

#include <functional>
#include <vector>

// Computes and draws a frame of the game. The game itself draws it only if something has changed.
void drawFrame(float dt);

// What a frame asks SDL to draw, to be asked again without the game: the same pictures in the same places.
std::vector<std::function<void()>> callsOf(const std::function<void()>& frame);
