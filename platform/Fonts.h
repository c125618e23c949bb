#pragma once

#include <string_view>

typedef struct _cairo cairo_t;

enum class Font {
    K,   // brush-like: titles, buttons, tabs, single characters
    S,   // everything else
    SB,  // numbers
};

// The game's fonts, drawn with Cairo and measured without a window.
namespace Fonts {
float widthOf(Font font, float size, std::string_view text);
// Where the baseline lies below the middle of a line.
float baselineOf(Font font, float size);
// Adds the text to the path's current point and moves on; the caller fills or strokes it.
void select(cairo_t* context, Font font, float size);
// Fills the text from a point of its baseline. K is set twice, a hair apart, which makes it bolder.
void show(cairo_t* context, Font font, float size, std::string_view text, double x, double baseline);
void outline(cairo_t* context, Font font, float size, std::string_view text, double x, double baseline, double width);
}  // namespace Fonts
