#pragma once

#include <memory>

#include "platform/Color.h"

class DrawnGround;

// What is let into a slab: hollows for what is learned, and the jade between them.
namespace Stone {

std::shared_ptr<DrawnGround> hollow();
std::shared_ptr<DrawnGround> vein(bool isLit);  // from one hollow to the next; it shines between what is learned
std::shared_ptr<DrawnGround> rim(Color color);  // says something of what lies in a hollow
std::shared_ptr<DrawnGround> gleam();           // around a hollow: what lies there is new

}  // namespace Stone
