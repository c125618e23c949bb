#pragma once

#include "View.h"
#include "WarMap/MapScene.h"
#include "platform/Art.h"

class Skeleton;

// The line of arrows between two cities that shows a march on the map.
class LegionMarchPathView : public View {
public:
    LegionMarchPathView(Vec way, Color color) : m_way(way) { setWayColor(color); }
    // The colour can change when one of the two cities gets a new owner.
    void setWayColor(Color color);

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    const Vec m_way;  // from the first to the second city, in this node's units
    Color m_color;
    std::shared_ptr<Texture> m_arrow;
};

// The moving figure of a march: a soldier below the banner of his lord.
class MarchPaoTuView : public Art {
public:
    MarchPaoTuView(const MapMarch& march, Vec from, Vec to);  // positions of the cities on the map
    void onEnter() override { continueMarch(m_leftTime); }
    void setColor(Color color) override;
    // Moves the figure from its current position to the target within this number of seconds.
    void continueMarch(int64_t leftTime);

private:
    const Vec m_to;
    const std::shared_ptr<Skeleton> m_soldier;
    int64_t m_leftTime;
};
