/*
 * Shows a boss's picture and prepares a painted one as its substitute. paintBoss() works in the
 * coordinates of a room of 340 x 215 and multiplies them by the scale, so the scene keeps its
 * proportions at any size. It paints from back to front: soldiers, flags, then the general.
 */
#include "Boss/BossPicture.h"

#include <algorithm>

#include "Hero/HeroTables.h"
#include "UI/Warlord.h"
#include "Util/Text.h"
#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/Sprite.h"
#include "platform/ThemePictures.h"

namespace {

constexpr Size kRoom{340, 215};

void paintBoss(Canvas& canvas, const HeroConfig& hero, float scale) {
    constexpr float kMiddle = kRoom.width / 2, kFoot = 209, kHeight = 186;
    const std::string tones = "country" + std::to_string(hero.country);
    const auto paint = [&](const char* art, float x, float y, float size, bool isMirrored = false) {
        canvas.save();
        canvas.translate(x * scale, y * scale);
        // Mirroring follows the move, so the art flips about its own position and not about the
        // canvas's edge.
        if (isMirrored) canvas.mirror();
        Art::paint(canvas, {art, tones, size * scale}, 0, 0);
        canvas.restore();
    };
    // Ranks of soldiers, the last one first.
    constexpr int kRanks = 3, kMen = 12;
    // Twelve men, 24 apart, reach from -132 to 132 around the middle. The second rank is shifted
    // by 11 to stand in the gaps, and each rank nearer the viewer is lower and larger.
    constexpr float kRankFoot = 121, kRankStep = 13, kStep = 24, kShift = 11;
    for (int rank = 0; rank < kRanks; ++rank) {
        for (int man = 0; man < kMen; ++man) {
            const float x =
                (static_cast<float>(man) - (kMen - 1) / 2.f) * kStep + static_cast<float>(rank % 2) * kShift;
            paint("soldier-foot", kMiddle + x, kRankFoot + static_cast<float>(rank) * kRankStep,
                  0.92f + 0.06f * static_cast<float>(rank));
        }
    }
    constexpr float kFlagAway = 104, kFlagFoot = 195, kFlag = 1.52f;
    const std::string surname(Text::getChar(hero.name, 1));
    // The flags stand at x = 66 and x = 274. Only the left one is mirrored, while the surname is
    // written unmirrored on both.
    for (const float side : {-1.f, 1.f}) {
        const float x = kMiddle + side * kFlagAway;
        paint("boss-flag", x, kFlagFoot, kFlag, side < 0);
        canvas.text(surname, (x + side * 16 * kFlag) * scale, (kFlagFoot - 76 * kFlag) * scale, 20 * kFlag * scale,
                    Palette::lit, {.font = Font::K, .align = 0.5f});
    }
    paint(warlordArtOf(hero.id), kMiddle, kFoot, kHeight / 160);
}

}  // namespace

void showBoss(Sprite& image, const std::string& file, int heroId) {
    const Size room = image.getContentSize();
    if (const HeroConfig* hero = HeroConfig::find(heroId)) {
        // The smaller ratio makes the whole scene fit: a sprite of 680 x 215 gives min(2, 1) = 1.
        const float scale = std::min(room.width / kRoom.width, room.height / kRoom.height);
        const Size size{kRoom.width * scale, kRoom.height * scale};
        // The key includes the scale, so each size has its own picture. The painter captures a
        // pointer to the table's row, which has to stay valid until the painting is done. Without
        // a row for the hero there is no substitute.
        image.setMissing(picture(keyOf("boss", heroId, scale), size, 0,
                                 [hero, scale](Canvas& canvas) { paintBoss(canvas, *hero, scale); }));
    }
    // Keeps the size that the sprite had on entry, whatever the image's own size is.
    image.setFixedSize(room);
    image.setImage(file);
}
