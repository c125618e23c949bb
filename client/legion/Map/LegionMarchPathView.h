#pragma once

#include "Map/WarMap.h"
#include "View.h"
#include "platform/Art.h"

class Texture;

// The way of a march on the map of a war: a row of arrows from city to city.
class LegionMarchPathView : public View {
public:
    struct Args {
        GameMapType map = GameMapType::kLegionMap;
        int64_t march = 0;
        Vec way;  // in units of its own
    };
    explicit LegionMarchPathView(Args args) : m_args(args) {}
    void init() override;
    // Another colour, if the target has changed hands.
    void refresh();

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    const Args m_args;
    Color m_color;
    std::shared_ptr<Texture> m_arrow;
};

// The troop that moves along it, under the banner of its legion.
class MarchPaoTuView : public Art {
public:
    struct Args {
        GameMapType map = GameMapType::kLegionMap;
        int64_t march = 0;
        Vec from, to;  // on the map
    };
    explicit MarchPaoTuView(Args args);
    void onEnter() override { updateSpeed(); }
    // From where it stands to its goal, in the time that is left.
    void updateSpeed();

private:
    const Args m_args;
};
