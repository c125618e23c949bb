#pragma once

#include <string>

#include "platform/Art.h"
#include "platform/Sprite.h"

class Label;
class LegionCity;
class WarMap;
struct WorldRole;

// Elements of layouts that show a city of a map: <CityPicture name="city"/> and <CityPlate name="plate"/>.

// The picture of a city's building in the colour of its owner. The anchor point is the foot of the building.
class CityPicture : public Sprite {
public:
    void show(const WarMap& map, const LegionCity& city);
    // `tones` are the owner's colours; empty: without an owner.
    void show(const std::string& file, const std::string& tones, float scale = 1);
    void showArt(const Art::Picture& picture);
};

// The name plate of a city. The owner's name comes first, on his colour. The plates of our own cities are light.
class CityPlate : public Node {
public:
    CityPlate();
    void show(const WarMap& map, const LegionCity& city);
    // Shows only one character of the owner's name. If `owner` is null, the plate shows no owner.
    void show(const WorldRole* owner, const std::string& name = "", bool isOurs = false);

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    void show(const std::string& owner, const std::string& tones, const std::string& name, bool isOurs);

    std::shared_ptr<Node> m_camp;
    std::shared_ptr<Label> m_legion, m_name;
    std::shared_ptr<Texture> m_ground;
};
