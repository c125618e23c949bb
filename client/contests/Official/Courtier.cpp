/*
 * Draws figures at court as textures of any height. officialPicture() picks art and robe tones
 * from the office and hands everyone but the emperor to courtierPicture(); that one and
 * convictPicture() pass a fixed Pose to figure(), which does the scaling and drawing.
 */
#include "Official/Courtier.h"

#include "Official/GameOfficialPosition.h"
#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/ThemePictures.h"
#include "platform/Utf8.h"

namespace {

// The room that a figure takes, where in it he stands, and where his surname is written: all from the upper edge.
struct Pose {
    // Measures in units of the pose's own height; figure() scales them. For kStanding at a height
    // of 80 the scale is 0.5: 44 wide, feet at 76, surname at 43 in letters of 9.5.
    float width, height, feet, tablet, letter;
    Color ink;
};
constexpr Pose kStanding{88, 160, 152, 86, 19, Palette::papInk}, kEnthroned{174, 178, 165, 101, 20, rgb(0x0E3A2E)},
    kJailed{110, 177, 168, 67, 27, Palette::papInk};

std::shared_ptr<Texture> figure(const Pose& pose, std::string_view name, const std::string& art,
                                const std::string& tones, float height) {
    const float scale = height / pose.height;
    const std::string surname(Utf8::head(name, 1));
    // The key holds art, tones, surname and height but not the pose, so an art name has to stay
    // with one pose. The lambda copies what it draws with, even the Pose behind the reference.
    return picture(keyOf("court", art, tones, surname, height), {pose.width * scale, height}, 0, [=](Canvas& canvas) {
        const float middle = pose.width / 2 * scale;
        Art::paint(canvas, {art, tones, scale}, middle, pose.feet * scale);
        canvas.text(surname, middle, pose.tablet * scale, pose.letter * scale, pose.ink,
                    {.font = Font::K, .align = 0.5f});
    });
}

}  // namespace

std::shared_ptr<Texture> officialPicture(std::string_view name, int office, float height) {
    constexpr int kChancellor = 2;
    // Checked before the empty name, because a vacant throne has its own art. A vacant place of
    // any other office looks the same.
    if (office == OfficialType::kType1) return figure(kEnthroned, name, name.empty() ? "throne" : "emperor", "", height);
    if (name.empty()) return courtierPicture(name, "", height, "courtier-none");
    switch (office) {
        case OfficialType::kWuWang: return courtierPicture(name, "robe-martial", height);
        case OfficialType::kWenWang: return courtierPicture(name, "robe-civil", height, "courtier");
        case OfficialType::kType3: return courtierPicture(name, "", height, "courtier-lady");
        default: return courtierPicture(name, office == kChancellor ? "robe-high" : "robe-minister", height, "courtier");
    }
}

std::shared_ptr<Texture> courtierPicture(std::string_view name, const std::string& robe, float height,
                                         const std::string& art) {
    return figure(kStanding, name, art, robe, height);
}

std::shared_ptr<Texture> convictPicture(std::string_view name, float height) {
    return figure(kJailed, name, "convict", "", height);
}
