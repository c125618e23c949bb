#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/Theme.h"

// Pictures for item cells.
namespace Theme {

struct Person;

enum class ItemShape {
    Goods,
    Money,
    Equipment,
    Fragment,
    Treasure,
    Pack
};

// Returns a picture for an item that isn't drawn in data/art. It shows the emblem, see Art::emblemOf(), or else the
// character. A coin (ItemShape::Money) shows neither.
std::shared_ptr<Texture> itemPicture(ItemShape shape, int quality, std::string_view character,
                                     const std::string& emblem = "");
std::shared_ptr<Texture> itemFrame(int quality);  // 87 x 87
// Returns the picture of a hero's fragment (碎片), 58 x 62: torn paper with his head.
std::shared_ptr<Texture> heroPiece(const Person& person);
// Returns the picture of an item that is drawn in data/art, for an item cell, 87 x 87. Behind the item is a light in
// the colour of its quality.
std::shared_ptr<Texture> drawnItem(const std::string& art, int quality);
// Returns the picture of a skill for an item cell, 87 x 87: a stone in the colours of its quality with the emblem or,
// if that is empty, the character.
std::shared_ptr<Texture> skillPicture(int quality, std::string_view character, const std::string& emblem);
// Returns a mark for the upper right corner of an item cell, for example to distinguish items with the same drawing.
std::shared_ptr<Texture> cornerMark(std::string_view character);
// Returns the picture of a piece of equipment for a hero's card, 36 x 22. There is space for its level at the right.
std::shared_ptr<Texture> equipmentChip(std::string_view character, int quality);

}  // namespace Theme
