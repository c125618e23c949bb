/*
 * Builds the plate from a rim, a ground and a label, and makes it available to layouts as an
 * element. Every change of text goes through setString(), which fits the width.
 */
#include "Arena/PlacePlate.h"

#include "Serialize.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

static const Layout::NewElement placePlateElement(
    "PlacePlate", [](LayoutElement& e) { return std::make_shared<PlacePlate>(e.words()); }, true);

PlacePlate::PlacePlate(const std::string& text)
    : m_rim(std::make_shared<ThemeBox>(Look::Plaque)),
      m_ground(std::make_shared<ThemeBox>(Look::Tag)),
      m_number(std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 23, .color = "paleGold"})) {
    setAnchorPoint({0.5f, 0.5f});
    addChild(m_rim);
    addChild(m_ground);
    addChild(m_number);
    m_rim->setPlacement({0, 0, 0, 0, {}});
    // The ground lies 4 units inside the rim on each side, which leaves the rim visible as a
    // border.
    m_ground->setPlacement({4, 4, 4, 4, {}});
    m_number->setPlacement({});
    setString(text);
}

void PlacePlate::setString(const std::string& text) {
    constexpr float kAround = 30, kHeight = 34;
    // The label needs its new text before it is measured. A text 40 wide makes a plate 70 wide.
    m_number->setString(text);
    setContentSize({m_number->getContentSize().width + kAround, kHeight});
}

void PlacePlate::showPlace(int place) {
    setString(place > 0 ? std::to_string(place) : Serialize::text("PeakFight_unranked"));
}

bool showMedal(Art& medal, int place) {
    const bool hasMedal = place >= 1 && place <= 3;
    medal.setVisible(hasMedal);
    // Place 2 picks the art "place-2". Other places keep the old art, hidden.
    if (hasMedal) medal.setArt({"place-" + std::to_string(place)});
    return hasMedal;
}
