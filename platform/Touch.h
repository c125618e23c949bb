#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/Geometry.h"

class Node;

struct Touch {
    static constexpr int kMouse = -1;
    int id = 0;
    Vec location;  // in design units from the lower left corner of the screen
    Vec previous;
    Vec start;
};

// What a node does when it is touched with a finger or the mouse. The node receives all events of a touch until the
// touch ends. If the game takes the touch away, onCancelled is called instead of onEnded. This happens when touches are
// locked, when a list begins to scroll, and when the node is removed. Inside a ScrollView, a drag always scrolls and
// never counts as a tap.
struct TouchHandler {
    std::function<void(const Touch&)> onEnded;  // the finger was lifted on the node: a tap
    std::function<bool(const Touch&)> onBegan;  // returns false to ignore the touch
    std::function<void(const Touch&)> onMoved;
    std::function<void(const Touch&)> onCancelled;  // also called if the finger was lifted outside of the node
    bool isSwallow = true;                          // nodes below don't receive the touch
    bool isScale = true;                            // the node shrinks a little while pressed
    Vec minArea{44, 44};                            // the area that can be touched is at least this large
    std::string name;                               // a name for the handler; no code reads it
    bool isHint = false;                            // for tooltips: a mouse only has to rest on the node
};

// Receives all fingers at once, for maps that the player drags and zooms. Cancelled touches call onEnded.
struct TouchesHandler {
    using Touches = std::vector<Touch>;
    std::function<void(const Touches&)> onBegan, onMoved, onEnded;
};
