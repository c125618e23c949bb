#pragma once

#include <memory>
#include <vector>

#include "Action/DragScale.h"
#include "Action/SlideAction.h"

// Lets the player move a map node with one finger and zoom it with two. The map always covers the screen and never
// becomes larger than its own size. The owner must call update() in every frame, so that the map can slide on after a
// quick drag.
//
//   m_slideScale.emplace(*m_map, 0.8f);
//   m_slideScale->setSlideHandler([this](Vec) { updateMiniMap(); });
class SlideScaleContaner {
public:
    explicit SlideScaleContaner(Node& map, float scale = 1);
    ~SlideScaleContaner();
    SlideScaleContaner(const SlideScaleContaner&) = delete;
    SlideScaleContaner& operator=(const SlideScaleContaner&) = delete;

    // Switching off also stops a map that is still sliding.
    void setTouchEnable(bool enable) {
        m_enabled = enable;
        if (!enable) m_slide.setEnable(false);
    }
    // The handler is called with the map's new position while a finger moves the map and while it slides on. Zooming
    // can also move the map, but calls only the handler of setScaleHandler().
    void setSlideHandler(std::function<void(Vec)> handler) { m_slide.setSlideHandler(std::move(handler)); }
    void setScaleHandler(std::function<void(float)> handler) { m_scale.setScaleHandler(std::move(handler)); }
    void update(float dt);
    // Call this when the size of the screen has changed. `before` is the old size. Ends all movements of the map, and
    // keeps its middle.
    void fitScreen(Size before);

private:
    void onTouchesBegan(const std::vector<Touch>& touches);
    void onTouchesMoved(const std::vector<Touch>& touches);
    void onTouchesEnded(const std::vector<Touch>& touches);

    std::weak_ptr<Node> m_map;
    SlideAction m_slide;
    DragScale m_scale;
    std::vector<int> m_fingers;
    bool m_enabled = true;
};
