#pragma once

#include <memory>
#include <span>
#include <vector>

#include "platform/Geometry.h"
#include "platform/Texture.h"

// The road on a painted map: it leads through the feet of what stands there, golden as far as it is won.
namespace StageRoad {

struct Tree {
    float x, y, size;
    bool isPine;
};
// Points from the upper left corner.
std::shared_ptr<Texture> picture(Size size, const std::vector<Vec>& feet, int won, std::span<const Tree> trees);

}  // namespace StageRoad
