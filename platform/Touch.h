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

// What a node does with a finger. A touch stays with the nodes that took it until it ends; one that the
// game takes away (a lock, a list that begins to scroll, a node that leaves) ends as cancelled.
// Inside a ScrollView a drag always scrolls and never counts as a tap.
struct TouchHandler {
    std::function<void(const Touch&)> onEnded;  // lifted inside the touch area: a tap
    std::function<bool(const Touch&)> onBegan;  // false lets the touch pass on
    std::function<void(const Touch&)> onMoved;
    std::function<void(const Touch&)> onCancelled;  // also: lifted outside the area
    bool isSwallow = true;                          // nodes below do not get the touch
    bool isScale = true;                            // the node shrinks a little while pressed
    Vec minArea{44, 44};                            // small nodes are touched around their edges too
    std::string name;                               // for the console and the tutorial
    bool isHint = false;                            // a mouse needn't hold the node: it is enough that it rests there
};

// All fingers at once, for maps that are dragged and zoomed. Cancelled touches are reported as ended.
struct TouchesHandler {
    using Touches = std::vector<Touch>;
    std::function<void(const Touches&)> onBegan, onMoved, onEnded;
};
