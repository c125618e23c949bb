/*
 * Builds a flag and a small troop around it from pictures, all scaled from one height. show()
 * removes the old children first, so it can be called again with another word or other colours.
 */
#include "Figures/Company.h"

#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

static const Layout::NewElement companyElement("Company", [](LayoutElement& e) {
    const float height = e.limited("height", 400).value_or(118);
    auto company = std::make_shared<Company>(height, e.flag("mirrored"));
    company->show(e.text("text"), e.text("tones"));
    return company;
});

std::shared_ptr<Node> makeStandard(const std::string& word, const std::string& tones, float height, bool isMirrored) {
    auto standard = std::make_shared<Node>();
    standard->add(std::make_shared<Art>(Art::Picture{"standard", tones, height / 118, isMirrored}));
    auto& cloth = standard->add(std::make_shared<Label>(word, Label::Style{Font::K, height * 0.26f, "lit"}));
    cloth.setPosition((isMirrored ? -0.19f : 0.19f) * height, 0.785f * height);
    return standard;
}

void Company::show(const std::string& word, const std::string& tones) {
    removeAllChildren();
    addChild(makeStandard(word, tones, m_height, m_isMirrored));
    const float side = m_isMirrored ? -m_height : m_height;
    // Shares of the height, measured from the foot of the pole. The rows run from back to front,
    // so that later soldiers cover earlier ones. With a height of 118, {0.28, 0.15} becomes 33 to
    // the right and 17.7 up, or 33 to the left if mirrored.
    constexpr Vec kPlaces[] = {{-0.2f, 0.15f}, {0.04f, 0.15f},  {0.28f, 0.15f},  {-0.32f, 0.06f}, {-0.08f, 0.06f},
                               {0.16f, 0.06f}, {-0.2f, -0.03f}, {0.04f, -0.03f}, {0.28f, -0.03f}};
    for (const Vec place : kPlaces) {
        add(std::make_shared<Art>(Art::Picture{"soldier-foot", tones, m_height / 150, m_isMirrored}))
            .setPosition(place.x * side, place.y * m_height);
    }
}
