#pragma once

#include "platform/Node.h"

class RectOutline;
class Sprite;

// The map of the running scene in small: its cities, what each side holds, and a frame round what the screen shows.
class LegionMinMapNode : public Node {
public:
    // `flat`: its height, as a share of what the land's would be.
    LegionMinMapNode(float width, Size frame, float flat = 1);
    // Fills a place of a dialog; a tap there leads there.
    static LegionMinMapNode& fill(Node& place);

    void refresh();         // the lands
    void updateViewport();  // the frame
    // The player has tapped here, in this node's units.
    void focusePoint(Vec point);

private:
    Vec placeFrame(Vec middle);
    const float m_flat;
    Size m_land;  // of the large map
    Sprite* m_lands;
    RectOutline* m_frame;
};
