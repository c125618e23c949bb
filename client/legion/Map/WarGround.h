#pragma once

#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "platform/Texture.h"

class WarMap;
class WarMapScene;

// The painted land of a war, in map units with y upwards: rivers, woods and hills keep away from its cities and roads.
struct WarGround {
    static constexpr float kSize = 4500;
    std::map<int, Vec> cities;
    std::vector<std::pair<Vec, Vec>> roads;

    static WarGround of(const WarMapScene& scene);
    std::shared_ptr<Texture> picture() const;
    // As it looks on a small map so wide, with marks for the cities.
    std::shared_ptr<Texture> pictureFromAfar(float width) const;
};

// What each legion holds, in its colour. Lies over the ground, also over a small one.
std::shared_ptr<Texture> pictureOfLands(const WarMap& map, float width = WarGround::kSize);
