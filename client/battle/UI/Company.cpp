/*
 * Draws a standard with a word on its cloth and nine foot soldiers around its foot, and registers
 * this as the layout element "Company". Sizes and offsets are derived from the height, so the
 * group scales as a whole. show() starts by removing the old children, so it can be called again
 * with another word.
 */
#include "UI/Company.h"

#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

static const bool registered = [] {
    Layout::addElement("Company", [](LayoutElement& e) {
        const float height = e.limited("height", 400).value_or(118);
        auto company = std::make_shared<Company>(height, e.flag("mirrored"));
        company->show(e.text("text"), e.text("tones"));
        return company;
    });
    return true;
}();

void Company::show(const std::string& word, const std::string& tones) {
    removeAllChildren();
    // Only x offsets use this sign. At height 100 the cloth's label is at x 19, or -19 when
    // mirrored, and at y 78.5 both times.
    const float side = m_isMirrored ? -m_height : m_height;
    const auto addPicture = [&](const char* art, float scale, Vec place) {
        add(std::make_shared<Art>(Art::Picture{art, tones, scale, m_isMirrored})).setPosition(place);
    };
    addPicture("standard", m_height / 118, {});
    auto& cloth = add(std::make_shared<Label>(word, Label::Style{Font::K, m_height * 0.26f, "FFF3DF"}));
    cloth.setPosition(0.19f * side, 0.785f * m_height);
    // Three rows of three, from the highest to the lowest. The middle row is shifted by 0.12, half
    // the gap between two men.
    constexpr Vec kPlaces[] = {{-0.2f, 0.15f}, {0.04f, 0.15f},  {0.28f, 0.15f},  {-0.32f, 0.06f}, {-0.08f, 0.06f},
                               {0.16f, 0.06f}, {-0.2f, -0.03f}, {0.04f, -0.03f}, {0.28f, -0.03f}};
    for (const Vec place : kPlaces) addPicture("soldier-foot", m_height / 150, {place.x * side, place.y * m_height});
}
