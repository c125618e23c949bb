#pragma once

#include <functional>
#include <map>
#include <vector>

#include "platform/Node.h"

// Zooms a map node with two fingers, around the point between them. The smallest size just covers the screen, the
// largest is the node's own size.
class DragScale {
public:
    explicit DragScale(Node& node, float scale = 1);

    bool isEnable() const { return m_enabled; }
    void setEnable(bool enable) { m_enabled = enable; }
    void setScaleHandler(std::function<void(float)> handler) { m_onScale = std::move(handler); }
    // Scales the node around `center`, a point of the screen. Then moves it if necessary, so that it covers the screen.
    void refreshNode(Vec center, float scale);
    // Call this when the size of the screen has changed. `before` is the old size. The middle of the screen still shows
    // the same point of the map, if the edges of the map allow this.
    void fitScreen(Size before);

    void onTouchesBegan(const std::vector<Touch>& touches);
    void onTouchesMoved(const std::vector<Touch>& touches);
    void onTouchesEnded(const std::vector<Touch>& touches);

private:
    float limit(float scale) const;
    float spread() const;

    Node& m_node;
    std::map<int, Vec> m_touches;
    Vec m_center;
    float m_spread = 0;
    // If the map had to grow to cover a larger screen: its scale before and after that.
    float m_wanted = 0, m_fitted = 0;
    bool m_enabled = true;
    std::function<void(float)> m_onScale;
};

// Returns the position nearest to `position` at which the node covers the whole screen.
Vec coverScreen(const Node& node, Vec position);
