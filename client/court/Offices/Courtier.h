#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/Geometry.h"

class Node;
class Sprite;
class Texture;

// Who is at court and has no picture of his own stands there in his robe, his surname on the tablet that he holds. Each
// picture fills the room that it is meant for: he stands at its foot, as large as fits.

// As his office dresses him, the emperor on his throne. Without a name: who is still to come.
std::shared_ptr<Texture> officialPicture(std::string_view name, int office, Size room);
// `robe`: tones of data/art/tones.json; `art` has the hat.
std::shared_ptr<Texture> courtierPicture(std::string_view name, const std::string& robe, Size room,
                                         const std::string& art = "courtier-plume");
std::shared_ptr<Texture> convictPicture(std::string_view name, Size room, bool isBeaten = false);
// The lord who plays: as his portrait has him, else in full armour.
void showLord(Sprite& image);

// The view's `plate` becomes as wide as the words on it, which stand beside its `name`; they shrink when they are
// wider.
void fitPlate(const Node& view, float widest);

// A tap there tells who reigns, if anybody does.
void introduceEmperor(Node& place);
