#pragma once

#include <memory>

#include "platform/Color.h"
#include "platform/Grounds.h"

// Pictures for the slots of a hero's passive skills and runes. The slots look like hollows in stone, and veins of jade
// connect some of them.
namespace Stone {

std::shared_ptr<DrawnGround> hollow();
std::shared_ptr<DrawnGround> vein(bool isLit);  // connects two hollows; lit if both are filled
std::shared_ptr<DrawnGround> rim(Color color);  // a coloured frame, for example around the content of a hollow
std::shared_ptr<DrawnGround> gleam();           // a light around a hollow whose content is new

}  // namespace Stone

// An old stone slab with jade in its cracks, for example behind things that the player can choose or learn.
class Slab : public DrawnGround {
public:
    struct Style {
        // Position of the crack at the top, as a share of the width; 0: no cracks. The crack at the bottom is equally
        // far from the right edge.
        float crack = 0;
        int scrolls = 0;     // rows of clouds; 1: at the top, 2: also at the bottom
        float light = 0.5f;  // horizontal position of the rays that a chosen slab shows, as a share of the width
    };
    explicit Slab(Style style);
    void setChosen(bool chosen);

private:
    const Style m_style;
};
