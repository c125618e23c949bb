#pragma once

#include "View.h"
#include "WarMap/MapScene.h"
#include "platform/Art.h"

// The way of a march on a map: a row of arrows from city to city.
class LegionMarchPathView : public View {
public:
    LegionMarchPathView(Vec way, Color color) : m_way(way) { setWayColor(color); }
    // Another one, if the target has changed hands.
    void setWayColor(Color color);

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    const Vec m_way;  // in units of its own
    Color m_color;
    std::shared_ptr<Texture> m_arrow;
};

// The troop that moves along it, under its banner.
class MarchPaoTuView : public Art {
public:
    MarchPaoTuView(const MapMarch& march, Vec from, Vec to);  // on the map
    void onEnter() override { continueMarch(m_leftTime); }
    // From where it stands to its goal, in so many seconds.
    void continueMarch(int64_t leftTime);

private:
    const Vec m_to;
    int64_t m_leftTime;
};
