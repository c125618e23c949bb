#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/Theme.h"

class Canvas;
struct HeroConfig;

// Pictures of people: portraits, cards and item cells.
namespace Theme {

enum class Country {
    None,
    Shu = 1,
    Wei = 2,
    Wu = 3,
    Qun = 4
};
// Where a person's head is in a picture of data/art: a square around the middle of the face.
struct Face {
    std::string art;
    float height = 0;         // distance from the picture's origin up to the middle of the face
    float side = 0;           // width of the square
    bool isOutdoors = false;  // background in the colours of a landscape, not of the quality
};
// A person on a card or in an item cell. Without a face, the picture shows the name or its first character.
struct Person {
    std::string name;
    int quality = 1;
    Country country = Country::None;
    Face face{};
};
// Returns a square picture of the person's head. If it is 100 wide or more, it also shows the name on a strip of paper,
// unless the name has only one character.
std::shared_ptr<Texture> portrait(const Person& person, float size);
// Returns a portrait whose head sticks out above the frame. The texture's box is the frame.
std::shared_ptr<Texture> risingPortrait(const Person& person, float size);
// Returns the picture of a hero for an item cell, 87 x 87, without the cell's frame. `isNamed` adds the name at the
// bottom.
std::shared_ptr<Texture> heroFace(const Person& person, bool isNamed = false);
std::shared_ptr<Texture> heroCard(const Person& person, Size size);
// Returns a small card for line-ups and lists. Its lower part is free for level, stars and fight power. `hasRows`
// leaves more space there.
std::shared_ptr<Texture> smallCard(const Person& person, Size size, bool hasRows = false);

}  // namespace Theme

// Returns a shared texture with a picture of a person. If he has a face, this is a slowPicture(). `form` distinguishes
// pictures of the same kind.
std::shared_ptr<Texture> picture(const char* kind, const Theme::Person& person, std::string_view form, Size size,
                                 float margin, Texture::Layers layers);
// Returns the position of a hero's face. Its `art` is empty if data/art has no picture of this hero.
Theme::Face faceOfHero(int heroId);
// The data with which the theme draws a hero. If `quality` is 0, uses the one in HeroConfig.
Theme::Person personOf(const HeroConfig& row, int quality = 0);
// Draws a face whose middle is at (x, y). With the scale 1, it is as large as in the picture of a hero.
void paintFace(Canvas& canvas, const Theme::Face& face, float x, float y, float scale);
