/*
 * Joins a SlideAction and a DragScale on the same node and passes each handler to the one it
 * concerns.
 */
#pragma once

#include "Action/DragScale.h"
#include "Action/SlideAction.h"

// Moves and zooms a map node: one finger drags, two zoom. The owner calls update() every frame.
class SlideScaleContaner {
public:
    SlideScaleContaner(Node& node, const DragScale::Limits& limits);
    // The node's touch callbacks hold this object's address, so it can't be copied and must
    // outlive their use.
    SlideScaleContaner(const SlideScaleContaner&) = delete;
    SlideScaleContaner& operator=(const SlideScaleContaner&) = delete;

    void setTouchEnable(bool enable) { m_enabled = enable; }
    void setSlideHandler(std::function<void(Vec)> handler) { m_slide.setSlideHandler(std::move(handler)); }
    void setScaleHandler(std::function<void(float)> handler) { m_scale.setScaleHandler(std::move(handler)); }
    void update(float dt) {
        // While disabled, a glide stands still but keeps its speed and goes on afterwards.
        if (m_enabled) m_slide.update(dt);
    }

private:
    void onTouchesBegan(const std::vector<Touch>& touches);
    void onTouchesMoved(const std::vector<Touch>& touches);
    void onTouchesEnded(const std::vector<Touch>& touches);

    SlideAction m_slide;
    DragScale m_scale;
    int m_fingers = 0;
    bool m_enabled = true;
};
