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
// touch ends. If the game takes the touch away, onCancelled is called instead of onEnded, for example when touches are
// locked, when a list begins to scroll, or when the node is removed. So a drag that scrolls a list doesn't count as a
// tap.
struct TouchHandler {
    // Called when the finger is lifted on the node, which is a tap, and at the end of a drag that the node has taken
    // over.
    std::function<void(const Touch&)> onEnded;
    std::function<bool(const Touch&)> onBegan;  // returns false to ignore the touch
    std::function<void(const Touch&)> onMoved;
    // Also called if the finger is lifted outside of the node, except after a drag that the node has taken over.
    std::function<void(const Touch&)> onCancelled;
    bool isSwallow = true;  // nodes below don't receive the touch
    bool isScale = true;    // the node shrinks a little while pressed
    Vec minArea{44, 44};    // the area that can be touched is at least this large
    std::string name;       // a name for the handler; no code reads it
    bool isHint = false;    // for tooltips: a mouse only has to rest on the node
};

// Receives the touches of all fingers, for maps that the player drags and zooms. Cancelled touches call onEnded.
struct TouchesHandler {
    using Touches = std::vector<Touch>;
    std::function<void(const Touches&)> onBegan, onMoved, onEnded;
};
