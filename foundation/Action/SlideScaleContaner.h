#pragma once

#include <memory>
#include <vector>

#include "Action/DragScale.h"
#include "Action/SlideAction.h"

// Moves and zooms a map node: one finger drags, two zoom. The map always covers the screen and gets at most as large as
// it is by itself. For the glide after a fling its owner calls update() every frame.
//
//   m_slideScale.emplace(*m_map, 0.8f);
//   m_slideScale->setSlideHandler([this](Vec) { updateMiniMap(); });
class SlideScaleContaner {
public:
    explicit SlideScaleContaner(Node& map, float scale = 1);
    ~SlideScaleContaner();
    SlideScaleContaner(const SlideScaleContaner&) = delete;
    SlideScaleContaner& operator=(const SlideScaleContaner&) = delete;

    // Off, it ends a glide too.
    void setTouchEnable(bool enable) {
        m_enabled = enable;
        if (!enable) m_slide.setEnable(false);
    }
    // With the map's new position, after every step of a drag or a glide.
    void setSlideHandler(std::function<void(Vec)> handler) { m_slide.setSlideHandler(std::move(handler)); }
    void setScaleHandler(std::function<void(float)> handler) { m_scale.setScaleHandler(std::move(handler)); }
    void update(float dt);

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
