#pragma once

#include <deque>
#include <memory>

#include "platform/Node.h"
#include "platform/Palette.h"

class Texture;

// Small nodes that are drawn by code instead of pictures.

// Shows a percentage as a ring, which starts at the top and grows clockwise. If the line is so wide that there is no
// hole, it shows a sector that ends at the top. This suits a cooling time: the sector shrinks clockwise.
class ProgressRing : public Node {
public:
    explicit ProgressRing(float diameter = 56, Color color = Palette::jade2, float line = 5);
    float getPercent() const { return m_percent; }  // 0 to 100
    void setPercent(float percent);
    void setContentSize(Size size) override;

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    float m_percent = 0, m_line;
    std::shared_ptr<Texture> m_texture;
};

// A rectangular outline, for example around the visible part of a map on the small map.
class RectOutline : public Node {
public:
    explicit RectOutline(Size size, Color color = Palette::gold, float line = 1.5f);

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    float m_line;
};

// A small light. While an action moves it, it leaves a tail.
//
//   auto& light = add(std::make_shared<MovingLight>());
//   light.setPosition(from);
//   light.runAction(sequence(moveTo(0.85f, to).eased(Ease::SineInOut), removeSelf()));
class MovingLight : public Node {
public:
    explicit MovingLight(float radius = 16, Color color = rgb(0xFFE9A6));
    void onEnter() override;
    void update(float dt) override;

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    std::shared_ptr<Texture> m_texture;
    std::deque<Vec> m_tail;  // the positions in the last frames, the latest first
};
