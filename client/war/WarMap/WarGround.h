#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/Texture.h"

// The painted background of a map: rivers, roads, woods and hills. Rivers keep a distance from cities. Woods and hills
// keep a distance from cities, roads and rivers. Positions are in map units, and y points up.
struct WarGround {
    using River = std::vector<Vec>;  // the points of its course; the painted river avoids cities
    static const std::vector<River>& largeRivers();

    Size size{4500, 4500};
    bool isSilk = false;  // paints a map on silk with blue mountains instead of the usual background
    std::vector<River> rivers = largeRivers();
    std::map<int, Vec> cities;
    std::vector<std::pair<Vec, Vec>> roads;

    // `neighbours` contains, for each city, the cities that a road connects with it.
    void addRoads(const std::map<int, std::vector<int>>& neighbours);
    std::shared_ptr<Texture> picture() const;
    // Returns a simpler picture with marks for the cities. It is for minimaps with this width.
    std::shared_ptr<Texture> pictureFromAfar(float width) const;
};

// The area of one owner. CityCeils explains the cells.
struct HeldLand {
    // kSewn and kGolden are for maps on silk, kGolden for the player's own area. The minimap shows such areas as dots
    // at the positions in `towns`.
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
// Paints the areas as a transparent picture that covers the background. With `width`, the picture is for a minimap with
// this width.
std::shared_ptr<Texture> pictureOfLands(std::vector<HeldLand> lands, Size map, std::optional<float> width = {});
