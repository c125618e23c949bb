#pragma once

#include <memory>
#include <string>
#include <string_view>

typedef struct _cairo cairo_t;
typedef struct _PangoAttrList PangoAttrList;
typedef struct _PangoColor PangoColor;
typedef struct _PangoGlyphItem PangoGlyphItem;
typedef struct _PangoLayout PangoLayout;
typedef struct _PangoLayoutLine PangoLayoutLine;

enum class Font {
    K,   // looks like written with a brush; for titles, buttons, tabs and single characters
    S,   // for normal texts
    SB,  // bold; for numbers and important words
};

// Lays out text in the game's fonts with Pango, and draws it with Cairo. This also works without a window.
namespace Fonts {
// Pango lays out every text at this size, and the text is scaled when it is drawn. Otherwise, Pango would have to
// measure all characters again for each size.
inline constexpr float kSize = 100;

// While this is true, texts keep their size, but aren't drawn. Tests that compare pictures use it, because letters look
// different in each version of a font.
inline bool areHidden = false;

// Returns the text as valid UTF-8 without "\r". Spaces replace the invisible characters that would begin a new line or
// reverse the rest of the line.
std::string clean(std::string_view text);
// The text must be clean. `colors` contains the colours of its parts, and the layout takes possession of it. Null: the
// whole text has the colour with which it is drawn.
std::shared_ptr<PangoLayout> layOut(Font font, const std::string& text, PangoAttrList* colors = nullptr);
// Returns the own colour of a part of a line, or null.
const PangoColor* colorOf(const PangoGlyphItem& run);
float widthOf(const PangoLayoutLine& line, float size);
float widthOf(Font font, float size, std::string_view text);
// Returns the distance from the middle of a line down to its baseline.
float baselineOf(Font font, float size);

// Draws the line. (x, baseline) is its left end on the baseline. Font K is drawn twice with a tiny offset, which makes
// it bolder. Without `inColors`, the parts with their own colours are drawn like the rest, for example in a shadow.
void show(cairo_t* context, Font font, float size, const PangoLayoutLine& line, double x, double baseline,
          bool inColors);
void outline(cairo_t* context, float size, const PangoLayoutLine& line, double x, double baseline, double width);
}  // namespace Fonts
