#pragma once

#include <string>

#include "platform/Sprite.h"

class Label;
class LegionCity;
class WarMap;

// What layouts show of a war's cities: <CityPicture name="city"/> and <CityPlate name="plate"/>.

// Its building in the colours of its legion, on its own foot.
class CityPicture : public Sprite {
public:
    void show(const WarMap& map, const LegionCity& city);
};

// Its name, after that of its legion on the legion's colour; our own are written on paper.
class CityPlate : public Node {
public:
    CityPlate();
    void show(const WarMap& map, const LegionCity& city);

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    std::shared_ptr<Node> m_camp;
    std::shared_ptr<Label> m_legion, m_name;
    std::shared_ptr<Texture> m_ground;
};
