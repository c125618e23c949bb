#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/Texture.h"

// The painted land of a map, in map units with y upwards: rivers, woods and hills keep away from its cities and roads.
struct WarGround {
    using River = std::vector<Vec>;  // where it would like to flow
    static const std::vector<River>& largeRivers();

    Size size{4500, 4500};
    bool isSilk = false;  // blue peaks and golden rivers in place of a war's paper map
    std::vector<River> rivers = largeRivers();
    std::map<int, Vec> cities;
    std::vector<std::pair<Vec, Vec>> roads;

    void addRoads(const std::map<int, std::vector<int>>& neighbours);  // of each city
    std::shared_ptr<Texture> picture() const;
    // As it looks on a small map so wide, with marks for the cities.
    std::shared_ptr<Texture> pictureFromAfar(float width) const;
};

// What somebody holds, in his colour; CeilsConfig explains the cells.
struct HeldLand {
    // Sewn ones lie on silk, the player's own in gold; on a small map their towns are dots.
    enum class Border {
        kPlain,
        kSewn,
        kGolden
    };
    std::string tones;
    std::vector<int> cells;
    Border border = Border::kPlain;
    std::vector<Vec> towns = {};
};
// Lies over the ground; with a width over a small one.
std::shared_ptr<Texture> pictureOfLands(std::vector<HeldLand> lands, Size map, std::optional<float> width = {});
