/*
 * Draws a city as a building and a name plate, both in the owner's colours. Overloads that take a
 * city or a role reduce it to plain strings, and one function of each class then does the work.
 * For the plate, it fills and measures the labels, sizes the node and builds the ground texture
 * that draw puts on the screen. Nothing here watches the city, so a change shows only after
 * another call of show.
 */
#include "WarMap/CityPicture.h"

#include "WarMap/WarMap.h"
#include "World/WorldMapManager.h"
#include "platform/Art.h"
#include "platform/Canvas.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Palette.h"
#include "platform/Renderer.h"

namespace {

constexpr float kHeight = 24;

const Layout::NewElement cityElements[] = {{"CityPicture", [](LayoutElement&) { return create<CityPicture>(); }},
                                           {"CityPlate", [](LayoutElement&) { return create<CityPlate>(); }}};

std::shared_ptr<Texture> plate(float width, float legionWidth, Color color, bool isOurs) {
    const auto paint = [=](Canvas& canvas) {
        constexpr float kNotch = 4;
        canvas.notchedBox(0, 0, width, kHeight, kNotch);
        canvas.fillVerticalGradient(
            0, kHeight, {isOurs ? Palette::paper0 : Palette::lacquer3, isOurs ? Palette::paper1 : Palette::lacquer1});
        if (legionWidth > 0) {
            // The notched outline is still the current path, so clipping to it keeps the owner's
            // rectangle inside the cut corners. The clip is lifted again before the border is
            // drawn.
            canvas.save();
            canvas.clip();
            canvas.box(0, 0, legionWidth, kHeight);
            canvas.fillVerticalGradient(0, kHeight, {mix(color, Palette::ink, 0.12f), mix(color, Palette::ink, 0.42f)});
            canvas.restore();
        }
        canvas.notchedBox(0, 0, width, kHeight, kNotch, 0.6f);
        canvas.stroke(isOurs ? Palette::bronze0 : Palette::bronze1, 1);
    };
    return std::make_shared<Texture>(Texture::Layers{paint}, Size{width, kHeight}, 2);
}

}  // namespace

void CityPicture::show(const WarMap& map, const LegionCity& city) {
    show(city.getImage(), map.getLegionColor(city.getLegionId()));
}

void CityPicture::show(const std::string& file, const std::string& tones, float scale) {
    constexpr std::string_view kFree = "-free";
    Art::Picture art = Art::Picture::read(Art::drawingOf(file));  // the town without an owner
    art.file = file;
    art.tones = tones;
    art.scale = scale;
    art.hasFlags = !tones.empty();
    // With an owner, "town-free" becomes "town". This must come before showArt, which also takes
    // the anchor point from the name.
    if (art.hasFlags && art.name.ends_with(kFree)) art.name.resize(art.name.size() - kFree.size());
    showArt(art);
}

void CityPicture::showArt(const Art::Picture& picture) {
    setTexture(Art::texture(picture));
    setAnchorPoint(Art::originOf(picture.name));
}

CityPlate::CityPlate()
    : m_camp(std::make_shared<Node>()),
      m_legion(std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 15, .exact = true})),
      m_name(std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 16})) {
    setAnchorPoint({0.5f, 0.5f});
    m_camp->setName("camp");
    m_legion->setName("name");
    m_name->setName("cityname");
    m_camp->addChild(m_legion);
    addChild(m_camp);
    addChild(m_name);
}

void CityPlate::show(const WarMap& map, const LegionCity& city) {
    const LegionGroup* legion = map.getLegion(city.getLegionId());
    show(legion ? legion->getName() : "", map.getLegionColor(city.getLegionId()), city.getName(), city.isOur());
}

void CityPlate::show(const WorldRole* owner, const std::string& name, bool isOurs) {
    show(owner ? owner->mark : "", owner ? owner->getTones() : "", name, isOurs);
}

void CityPlate::show(const std::string& owner, const std::string& tones, const std::string& name, bool isOurs) {
    constexpr float kLegionPadding = 14, kPadding = 18;
    m_camp->setVisible(!owner.empty());
    m_legion->setString(owner);
    m_name->setString(name);
    m_name->setColor(isOurs ? Palette::paperInk : Palette::text1);
    // The labels need their texts before this line, because their sizes decide the layout. If the
    // owner's label is 30 wide and the city's 50, left is 44 and width is 112, so the labels are
    // centred at 22 and 78. Without an owner, left is 0 and the name is centred on the whole
    // plate.
    const float left = !owner.empty() ? m_legion->getContentSize().width + kLegionPadding : 0;
    const float width = left + (name.empty() ? 0 : m_name->getContentSize().width + kPadding);
    setContentSize({width, kHeight});
    m_legion->setAnchorPoint({0.5f, 0.5f});
    m_legion->setPosition(left / 2, kHeight / 2);
    m_name->setAnchorPoint({0.5f, 0.5f});
    m_name->setPosition((left + width) / 2, kHeight / 2);
    // The widths and colours are painted into the texture, so each call builds a new one.
    m_ground = plate(width, left, Art::colorOf(tones), isOurs);
}

void CityPlate::draw(Renderer& renderer, const DrawState& state) {
    const Size size = getContentSize();
    // There is no ground until show has been called.
    if (m_ground) renderer.drawTexture(state, *m_ground, {0, 0, size.width, size.height});
}
