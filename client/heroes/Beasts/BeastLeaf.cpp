/*
 * Builds a panel from layers: the silk, a framed node with the figure, the name, and a shade over
 * them all. The constructor lays them out in scaled units, show() fills them for a beast, and
 * setSide() and spreadOn() place the silk. Call setSide() before spreadOn(), because it positions
 * the silk in the panel's own coordinates.
 */
#include "Beasts/BeastLeaf.h"

#include "Beasts/GodBeastManager.h"
#include "Pictures/ThemeCards.h"
#include "platform/Art.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Palette.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

namespace {

constexpr Size kSize{278, 334};
constexpr float kFrame = 10;

const Layout::NewElement beastLeafElement("BeastLeaf",
                                          [](LayoutElement& e) { return create<BeastLeaf>(e.number("size", 1)); });

}  // namespace

BeastLeaf::BeastLeaf(float scale)
    : m_scale(scale),
      m_silk(std::make_shared<Art>("leaf")),
      m_inside(std::make_shared<Node>()),
      m_shade(std::make_shared<ColorLayer>(Palette::ink, 140.f)),
      m_animal(std::make_shared<Node>()),
      m_name(std::make_shared<Sprite>()) {
    constexpr float kStand = 48, kNameX = 31, kNameTop = 27;
    setAnchorPoint({0.5f, 0.5f});
    setContentSize({kSize.width * scale, kSize.height * scale});
    addChild(m_silk);
    const float frame = kFrame * scale;
    addChild(m_inside);
    m_inside->setPlacement({.left = frame, .right = frame, .top = frame, .bottom = frame});
    // The position is relative to m_inside, which starts one frame further in, so the frame is
    // subtracted: at scale 1, x is 139 - 10 = 129 and y is 48 - 10 = 38.
    m_animal->setPosition(kSize.width * scale / 2 - frame, kStand * scale - frame);
    m_inside->addChild(m_animal);
    m_name->setName("name");
    m_name->setAnchorPoint({0.5f, 1});
    m_name->setPosition(kNameX * scale, (kSize.height - kNameTop) * scale);
    addChild(m_name);
    m_shade->setVisible(false);
    addChild(m_shade);
    m_shade->setPlacement({.left = 0, .right = 0, .top = 0, .bottom = 0});
    setSide(Side::Middle);
}

void BeastLeaf::setSide(Side side) {
    const Size size = getContentSize();
    m_silk->setPosition(side == Side::Right ? size.width : 0, size.height);
    m_silk->setArt({side == Side::Middle ? "leaf" : "leaf-side", "silk", m_scale, side == Side::Right});
}

void BeastLeaf::spreadOn(Node& ground) {
    // The silk's position is in the panel's space, so it goes through world space into that of
    // `ground`; the panel must already be in its final place.
    const Vec place = ground.convertToNodeSpace(convertToWorldSpace(m_silk->getPosition()));
    m_silk->removeFromParent();
    m_silk->setPosition(place);
    ground.addChild(m_silk);
}

void BeastLeaf::show(const GameBeast* beast, bool isOwned) {
    constexpr float kLarge = 1.14f;
    m_silk->setTones(beast ? beast->getTones() : "silk");
    // Id 0 clears the figure of the previous beast.
    GodBeastManager::instance().createEffectCharacter(*m_animal, beast ? beast->getId() : 0, kLarge * m_scale);
    m_inside->setClipping(!isOwned);
    m_shade->setVisible(!isOwned);
    m_name->setVisible(beast != nullptr);
    if (!beast) return;
    m_name->setImage(beast->getNamePic(), inscription(beast->getName(), beast->getQuality(), m_scale));
}
