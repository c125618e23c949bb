/*
 * Makes the pictures of lords at court and of convicts by writing the first character of a name on
 * a drawn figure. The public functions choose the pose, the art and the colours, and figure()
 * combines them into one texture. The remaining functions prepare nodes of the court's screens:
 * the player's own figure, the plate behind a name and the tap on the emperor's place.
 */
#include "Offices/Courtier.h"

#include <algorithm>

#include "Looks/PlayerPictures.h"
#include "Offices/GameOfficialPosition.h"
#include "Offices/OfficialManager.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "UI/ViewUtil.h"
#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/Sprite.h"
#include "platform/ThemePictures.h"
#include "platform/Utf8.h"

namespace {

// The size of a figure. `feet` and `tablet` are the positions of the feet and of the name's first character, measured
// from the upper edge. `letter` is the size of this character.
struct Pose {
    // All measures are in the units of the unscaled figure. figure() multiplies them by its scale.
    float width, height, feet, tablet, letter;
    Color ink;
    float lean = 0;  // distance of the feet from the middle, to the left
};
constexpr Pose kStanding{88, 160, 152, 86, 19, Palette::paperInk}, kEnthroned{174, 178, 165, 101, 20, rgb(0x0E3A2E)},
    kJailed{110, 177, 168, 67, 27, Palette::paperInk}, kBeaten{110, 203, 194, 93, 27, Palette::paperInk, 7};

std::shared_ptr<Texture> figure(const Pose& pose, std::string_view name, const std::string& art,
                                const std::string& tones, Size room, const std::string& seat = "") {
    // The smaller ratio keeps the whole figure inside the room. A standing figure of 88 x 160 in a
    // room of 176 x 240 gets min(2, 1.5) = 1.5.
    const float scale = std::min(room.width / pose.width, room.height / pose.height);
    // Spare height is left above the figure, so it stands at the lower edge of the room.
    const float middle = room.width / 2, top = room.height - pose.height * scale;
    const float x = middle - pose.lean * scale, y = top + pose.feet * scale;
    // Takes a whole character, as a Chinese one has several bytes in UTF-8.
    const std::string surname(Utf8::head(name, 1));
    Texture::Layers layers = Art::subject({art, tones, scale}, x, y);
    // The old painter is copied into `paint` before the new one replaces it. The pose is copied
    // too, so the painting doesn't depend on the caller's object.
    layers.subject = [=, paint = layers.subject](Canvas& canvas) {
        paint(canvas);
        canvas.text(surname, middle, top + pose.tablet * scale, pose.letter * scale, pose.ink,
                    {.font = Font::K, .align = 0.5f});
    };
    // The seat goes into the ground layer, at the same feet and scale as the figure, so that the
    // two fit together.
    if (!seat.empty()) layers.ground = Art::subject({seat, "", scale}, x, y).subject;
    layers.isTemplate = false;  // the final picture is the lord in his own clothes
    // The key contains only the first character of the name, so lords who share it can share a
    // picture.
    const auto texture =
        picture(keyOf("court", art, tones, surname, room.width, room.height), room, 0, std::move(layers));
    texture->name = art;
    return texture;
}

}  // namespace

std::shared_ptr<Texture> officialPicture(std::string_view name, int office, Size room) {
    constexpr int kChancellor = 2;
    // Without an emperor, the empty throne is the figure itself. Otherwise it is the seat behind
    // him.
    if (office == OfficialType::kEmperor)
        return name.empty() ? figure(kEnthroned, "", "throne", "", room)
                            : figure(kEnthroned, name, "emperor", "", room, "throne");
    // A vacant office has the same picture whatever the office is.
    if (name.empty()) return courtierPicture(name, "", room, "courtier-none");
    const std::string own = "courtier-" + std::to_string(office);
    const auto show = [&](const char* robe, const char* shared = "courtier") {
        // Art for a particular office takes precedence: office 5 uses `courtier-5` if it exists,
        // or else the shared figure. The robe is the same in both cases.
        return courtierPicture(name, robe, room, Art::exists(own) ? own : shared);
    };
    switch (office) {
        case OfficialType::kWuWang: return show("robe-martial", "courtier-plume");
        case OfficialType::kWenWang: return show("robe-civil");
        case OfficialType::kEmpress: return show("", "courtier-lady");
        default: return show(office == kChancellor ? "robe-high" : "robe-minister");
    }
}

std::shared_ptr<Texture> courtierPicture(std::string_view name, const std::string& robe, Size room,
                                         const std::string& art) {
    return figure(kStanding, name, art, robe, room);
}

std::shared_ptr<Texture> convictPicture(std::string_view name, Size room, bool isBeaten) {
    return isBeaten ? figure(kBeaten, name, "convict-hit", "", room) : figure(kJailed, name, "convict", "", room);
}

void showLord(Sprite& image) { setPlayerFigure(image, GamePlayer::instance().getIcon()); }

// The words must shrink before the plate is measured. With a limit of 160, words 200 wide shrink
// to 136 and the plate becomes 160. Words 60 wide stay as they are and get a plate of 84.
void fitPlate(const Node& view, float widest) {
    constexpr float kRim = 24;
    Node &plate = view.need("plate"), &words = *view.need("name").getParent();
    ViewUtil::shrinkToWidth(words, widest - kRim);
    plate.setContentSize({words.getBoundingBox().width + kRim, plate.getContentSize().height});
}

void introduceEmperor(Node& place) {
    // Whether there is an emperor is checked at each tap, so this can be set up before one is
    // known.
    place.onTap([] {
        if (OfficialManager::instance().isHaveEmperor()) g_scene->openDialog("Official.OfficialPersonPanel");
    });
}
