#pragma once

#include <functional>
#include <vector>

// What a frame asks SDL to draw, to be asked again without the game: the same pictures in the same places.
std::vector<std::function<void()>> callsOf(const std::function<void()>& frame);
