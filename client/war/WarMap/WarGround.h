#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/Art.h"
#include "platform/Texture.h"

// The land of a map: soil, rivers and roads in one picture, and the drawings of mountains, woods and fields on it.
// Positions are in map units, and y points up.
struct WarGround {
    Size size{4500, 4500};
    bool isSilk = false;  // paints a map on silk instead of the usual background
    // The whole realm has the long wall in the north and the sea in the east. If false, the map shows the area of the
    // rescue war, which has neither, and its own rivers.
    bool isRealm = true;
    std::map<int, Vec> cities;
    std::vector<Vec> passes;  // the cities that stand between cliffs
    std::vector<Vec> mines;
    std::vector<std::pair<Vec, Vec>> roads;

    // `neighbours` contains, for each city, the cities that a road connects with it.
    void addRoads(const std::map<int, std::vector<int>>& neighbours);
    std::shared_ptr<Texture> picture() const;
    // Returns a paler picture with marks for the cities. It is for minimaps with this width.
    std::shared_ptr<Texture> pictureFromAfar(float width) const;

    // A drawing on the land, with its origin at `place`.
    struct Sight {
        Art::Picture picture;
        Vec place;
    };
    // Returns the drawings in the order in which they are drawn, from north to south. They cover no city with its name
    // and numbers, no road, river or mine.
    std::vector<Sight> sights() const;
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
