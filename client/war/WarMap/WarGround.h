#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/Texture.h"

// The painted background of a map: rivers, woods and hills. Rivers keep a distance from cities. Woods and hills also
// keep a distance from roads and rivers. Positions are in map units, and y points up.
struct WarGround {
    using River = std::vector<Vec>;  // the points of its course; the painted river avoids cities
    static const std::vector<River>& largeRivers();

    Size size{4500, 4500};
    bool isSilk = false;  // paints blue mountains and golden rivers on silk instead of a paper map
    std::vector<River> rivers = largeRivers();
    std::map<int, Vec> cities;
    std::vector<std::pair<Vec, Vec>> roads;

    void addRoads(const std::map<int, std::vector<int>>& neighbours);  // the cities that a road connects with each city
    std::shared_ptr<Texture> picture() const;
    // Returns a simpler picture with marks for the cities. It is for minimaps with this width.
    std::shared_ptr<Texture> pictureFromAfar(float width) const;
};

// The area that one owner has, in his colour. CeilsConfig explains the cells.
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
