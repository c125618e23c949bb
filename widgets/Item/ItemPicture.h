#pragma once

#include <memory>
#include <string>

class Texture;

// The drawing that replaces the missing picture of an item.
struct ItemPicture {
    std::shared_ptr<Texture> picture;
    std::string mark;  // text of a small mark in the corner, for items that otherwise look the same

    // `isNamed`: shows a hero's name at the bottom. `quality`: the quality of an upgraded hero, or 0 for the table's
    // value.
    static ItemPicture of(int itemId, bool isNamed = false, int quality = 0);
    // Returns a small picture that needs no cell, for example for a price. It is drawn in this width, because a large
    // picture would look rough there.
    static std::shared_ptr<Texture> icon(int itemId, float width);
};
