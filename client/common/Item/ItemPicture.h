#pragma once

#include <memory>
#include <string>

class Texture;

// What stands for an item whose picture is missing.
struct ItemPicture {
    std::shared_ptr<Texture> picture;
    std::string mark;  // on a paper mark in the cell's corner, where others look alike

    // `isNamed`: a hero has his name at the foot. `quality`: his own, if it isn't that of his kind.
    static ItemPicture of(int itemId, bool isNamed = false, int quality = 0);
};
