#pragma once

#include <string_view>

typedef struct _cairo cairo_t;

enum class Font {
    K,   // looks like written with a brush; for titles, buttons, tabs and single characters
    S,   // for normal texts
    SB,  // bold; for numbers and important words
};

// Measures and draws text in the game's fonts, with Cairo. This also works without a window.
namespace Fonts {
float widthOf(Font font, float size, std::string_view text);
// Returns the distance from the middle of a line down to its baseline.
float baselineOf(Font font, float size);
// Selects the font for the text functions of Cairo.
void select(cairo_t* context, Font font, float size);
// Draws the text. (x, baseline) is its left end on the baseline. Font K is drawn twice with a tiny offset, which makes
// it bolder.
void show(cairo_t* context, Font font, float size, std::string_view text, double x, double baseline);
void outline(cairo_t* context, Font font, float size, std::string_view text, double x, double baseline, double width);
}  // namespace Fonts
