#pragma once

#include "platform/Node.h"

class RectOutline;
class Sprite;

// The minimap of the current MapScene. It shows the cities, the colours of their owners, and a frame at the position of
// the visible part.
class LegionMinMapNode : public Node {
public:
    // `frame` is the size of the frame. `flat` reduces the height of the minimap: 0.5 makes it half as high.
    LegionMinMapNode(float width, Size frame, float flat = 1);
    // Creates a minimap that fills a node of a dialog. A tap on it moves the large map.
    static LegionMinMapNode& fill(Node& place);

    void refresh();         // redraws the colours of the cities' owners
    void updateViewport();  // moves the frame to the visible part of the map
    // Moves the large map to the point that the player has tapped, in this node's units.
    void focusePoint(Vec point);

private:
    Vec placeFrame(Vec middle);
    const float m_flat;
    Size m_land;  // size of the large map
    Sprite* m_lands;
    RectOutline* m_frame;
};
