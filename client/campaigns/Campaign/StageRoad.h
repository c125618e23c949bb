#pragma once

#include <memory>
#include <span>
#include <vector>

#include "platform/Geometry.h"
#include "platform/Texture.h"

// Draws the road on the map of a campaign or of the heroes' stories. The road leads through all stages or chapters on
// the map. Its golden part shows how far the player has come.
namespace StageRoad {

struct Tree {
    float x, y, size;
    bool isPine;
};
// `feet` are the positions of the stages or chapters, from the upper left corner. `won` is the number of those that the
// player has completed. The road is golden up to the next one.
std::shared_ptr<Texture> picture(Size size, const std::vector<Vec>& feet, int won, std::span<const Tree> trees = {});

}  // namespace StageRoad
