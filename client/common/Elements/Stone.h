#pragma once

#include <memory>

#include "platform/Color.h"

class DrawnGround;

// Pictures for the slots of a hero's passive skills and runes. The slots look like hollows in stone, and veins of jade
// connect some of them.
namespace Stone {

std::shared_ptr<DrawnGround> hollow();
std::shared_ptr<DrawnGround> vein(bool isLit);  // connects two hollows; lit if both are filled
std::shared_ptr<DrawnGround> rim(Color color);  // a coloured frame, for example around the content of a hollow
std::shared_ptr<DrawnGround> gleam();           // a light around a hollow whose content is new

}  // namespace Stone
