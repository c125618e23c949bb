#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/Geometry.h"

class Node;
class Sprite;
class Texture;

// Drawn figures of lords, mostly for the court. A figure shows the first character of the lord's name. It stands at the
// lower edge of `room` and is as large as possible.

// Returns the figure in the clothes of an office; the emperor sits on his throne. An empty name stands for a vacant
// office.
std::shared_ptr<Texture> officialPicture(std::string_view name, int office, Size room);
// `robe` is an entry of data/art/tones.json, `art` the picture, which includes the hat.
std::shared_ptr<Texture> courtierPicture(std::string_view name, const std::string& robe, Size room,
                                         const std::string& art = "courtier-plume");
std::shared_ptr<Texture> convictPicture(std::string_view name, Size room, bool isBeaten = false);
// Shows the player's lord, as the figure that belongs to his portrait.
void showLord(Sprite& image);

// Fits the width of the view's node `plate` to the words on it, which are the node `name` and its siblings. If the
// plate would be wider than `widest`, the words shrink.
void fitPlate(const Node& view, float widest);

// A tap on `place` opens the information about the emperor, if there is one.
void introduceEmperor(Node& place);
