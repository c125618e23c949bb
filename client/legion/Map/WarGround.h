#pragma once

#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "platform/Texture.h"

class WarMap;

// The painted land of a war, in map units with y upwards: rivers, woods and hills keep away from its cities and roads.
struct WarGround {
    static constexpr float kSize = 4500;
    std::map<int, Vec> cities;
    std::vector<std::pair<Vec, Vec>> roads;

    std::shared_ptr<Texture> picture() const;
};

// What each legion holds, in its colour. Lies over the ground.
std::shared_ptr<Texture> pictureOfLands(const WarMap& map);
