#pragma once

#include <memory>

#include "platform/Color.h"

class DrawnGround;

// Old stone with jade in its cracks: it carries what is chosen or learned, which lies in hollows of it.
namespace Stone {

// No text should lie over a crack. They begin at its edges: right, top, foot, left.
std::shared_ptr<DrawnGround> slab(int cracks = 0, bool hasClouds = false);
std::shared_ptr<DrawnGround> hollow();
std::shared_ptr<DrawnGround> vein(bool isLit);  // from one hollow to the next; it shines between what is learned
std::shared_ptr<DrawnGround> rim(Color color);  // says something of what lies in a hollow
std::shared_ptr<DrawnGround> gleam();           // around a hollow: what lies there is new

}  // namespace Stone
