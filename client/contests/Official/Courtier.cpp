#include "Official/Courtier.h"

#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/ThemePictures.h"
#include "platform/Utf8.h"

std::shared_ptr<Texture> courtierPicture(std::string_view name, const std::string& robe, float height,
                                         const std::string& art) {
    constexpr float kHeight = 160, kWidth = 88, kFeet = 152, kTablet = 86;
    const float scale = height / kHeight;
    return picture(keyOf("courtier", Utf8::head(name, 1), robe, height, art), {kWidth * scale, height}, 0,
                   [=, surname = std::string(Utf8::head(name, 1))](Canvas& canvas) {
                       const float x = kWidth / 2 * scale;
                       Art::paint(canvas, {art, robe, scale}, x, kFeet * scale);
                       canvas.text(surname, x, kTablet * scale, 19 * scale, Palette::papInk,
                                   {.font = Font::K, .align = 0.5f});
                   });
}
