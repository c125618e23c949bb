#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

// Nine soldiers round their standard, with a word on its cloth, for layouts: <Company text="蜀" tones="country1"
// height="118" mirrored="1"/>. The foot of the standard stands on the given place.
static const bool registered = [] {
    Layout::addElement("Company", [](LayoutElement& e) {
        const std::string tones = e.text("tones");
        const float height = e.limited("height", 400).value_or(118);
        const bool isMirrored = e.flag("mirrored");
        const float side = isMirrored ? -height : height;
        auto company = std::make_shared<Node>();
        const auto add = [&](const char* art, float scale, Vec place) {
            auto& picture = company->add(std::make_shared<Art>(Art::Picture{art, tones, scale}));
            picture.setMirrored(isMirrored);
            picture.setPosition(place);
        };
        add("standard", height / 118, {});
        auto& word =
            company->add(std::make_shared<Label>(e.text("text"), Label::Style{Font::K, height * 0.26f, "FFF3DF"}));
        word.setPosition(0.19f * side, 0.785f * height);
        constexpr Vec kPlaces[] = {{-0.2f, 0.15f}, {0.04f, 0.15f},  {0.28f, 0.15f},  {-0.32f, 0.06f}, {-0.08f, 0.06f},
                                   {0.16f, 0.06f}, {-0.2f, -0.03f}, {0.04f, -0.03f}, {0.28f, -0.03f}};
        for (const Vec place : kPlaces) add("soldier-foot", height / 150, {place.x * side, place.y * height});
        return company;
    });
    return true;
}();
