#pragma once

#include <memory>

#include "platform/Color.h"

class DrawnGround;

// The parts of a stone slab (see Slab): hollows for things that the player learns, and veins of jade between them.
namespace Stone {

std::shared_ptr<DrawnGround> hollow();
std::shared_ptr<DrawnGround> vein(bool isLit);  // connects two hollows; lit if both have been learned
std::shared_ptr<DrawnGround> rim(Color color);  // a coloured ring that marks the content of a hollow
std::shared_ptr<DrawnGround> gleam();           // a light around a hollow whose content is new

}  // namespace Stone
