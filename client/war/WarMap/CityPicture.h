#pragma once

#include <string>

#include "platform/Art.h"
#include "platform/Sprite.h"

class Label;
class LegionCity;
class WarMap;
struct WorldRole;

// What layouts show of the cities on a map: <CityPicture name="city"/> and <CityPlate name="plate"/>.

// Its building in the colours of its legion, on its own foot.
class CityPicture : public Sprite {
public:
    void show(const WarMap& map, const LegionCity& city);
    void showArt(const Art::Picture& picture);
};

// Its name, after that of its owner on his colour; our own are written on paper.
class CityPlate : public Node {
public:
    CityPlate();
    void show(const WarMap& map, const LegionCity& city);
    // On the open world, where a lord has but one character; null: nobody's.
    void show(const WorldRole* owner, const std::string& name = "", bool isOurs = false);

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    void show(const std::string& owner, const std::string& tones, const std::string& name, bool isOurs);

    std::shared_ptr<Node> m_camp;
    std::shared_ptr<Label> m_legion, m_name;
    std::shared_ptr<Texture> m_ground;
};
