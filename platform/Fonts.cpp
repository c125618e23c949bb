#include "platform/Fonts.h"

#include <cairo-ft.h>
#include <cairo.h>
#include <fontconfig/fontconfig.h>

#include <array>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/Utf8.h"

namespace {

struct File {
    const char* path;
    int face;  // index in a font collection
    const char* package;
    const char* newerPath = path;  // path since Debian 13
};
constexpr File kFiles[] = {
    {"/usr/share/fonts/truetype/lxgw-wenkai/LXGWWenKai-Bold.ttf", 0, "fonts-lxgw-wenkai",
     "/usr/share/fonts/truetype/lxgw-wenkai/LXGWWenKai-Medium.ttf"},
    {"/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc", 2, "fonts-noto-cjk"},
    {"/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc", 2, "fonts-noto-cjk"},
};

cairo_font_face_t* faceOf(Font font) {
    static std::array<cairo_font_face_t*, std::size(kFiles)> faces{};
    cairo_font_face_t*& face = faces[static_cast<size_t>(font)];
    if (face) return face;
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    const File& file = kFiles[static_cast<size_t>(font)];
    FT_Face loaded = nullptr;
    if (FT_New_Face(library, file.path, file.face, &loaded) != 0 &&
        FT_New_Face(library, file.newerPath, file.face, &loaded) != 0)
        throw std::runtime_error(std::string("missing font ") + file.path + ": install the package " + file.package);
    return face = cairo_ft_font_face_create_for_ft_face(loaded, 0);
}

cairo_font_options_t* options() {
    static cairo_font_options_t* made = [] {
        cairo_font_options_t* o = cairo_font_options_create();
        cairo_font_options_set_antialias(o, CAIRO_ANTIALIAS_GRAY);
        cairo_font_options_set_hint_style(o, CAIRO_HINT_STYLE_SLIGHT);
        cairo_font_options_set_hint_metrics(o, CAIRO_HINT_METRICS_OFF);
        return o;
    }();
    return made;
}

// Characters that the game's font lacks, for example emoji, are drawn in another font. Returns the best installed font
// that has the character, or null.
cairo_font_face_t* otherFaceFor(FcChar32 character) {
    static const FcFontSet* const fonts = [] {
        FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>("emoji,sans:lang=zh-cn"));
        FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
        FcDefaultSubstitute(wanted);
        FcResult result;
        const FcFontSet* sorted = FcFontSort(nullptr, wanted, FcTrue, nullptr, &result);
        FcPatternDestroy(wanted);
        return sorted;
    }();
    for (int i = 0; fonts && i < fonts->nfont; ++i) {
        FcCharSet* characters = nullptr;
        if (FcPatternGetCharSet(fonts->fonts[i], FC_CHARSET, 0, &characters) == FcResultMatch &&
            FcCharSetHasChar(characters, character))
            return cairo_ft_font_face_create_for_pattern(fonts->fonts[i]);
    }
    return nullptr;
}

struct Glyph {
    std::string text;  // the character, or U+FFFD if Cairo can't draw the character
    cairo_font_face_t* face = nullptr;
    float width = 0;  // at font size 100
};

// Returns the font and the measures of a single character. The width of a text is the sum of its characters, and line
// breaks are calculated from them, too.
const Glyph& characterOf(Font font, std::string_view character) {
    constexpr std::string_view kReplacement = "\xEF\xBF\xBD";
    static std::unordered_map<std::string, Glyph> known[std::size(kFiles)];
    auto& characters = known[static_cast<size_t>(font)];
    const std::string key(character);
    if (const auto found = characters.find(key); found != characters.end()) return found->second;

    Glyph glyph{key, faceOf(font)};
    cairo_matrix_t size, identity;
    cairo_matrix_init_scale(&size, 100, 100);
    cairo_matrix_init_identity(&identity);
    cairo_scaled_font_t* scaled = cairo_scaled_font_create(glyph.face, &size, &identity, options());
    FcChar32 code = 0;
    FcUtf8ToUcs4(reinterpret_cast<const FcChar8*>(key.c_str()), &code, static_cast<int>(key.size()));
    const bool isMissing = FT_Get_Char_Index(cairo_ft_scaled_font_lock_face(scaled), code) == 0;
    cairo_ft_scaled_font_unlock_face(scaled);
    if (cairo_font_face_t* other = isMissing ? otherFaceFor(code) : nullptr) {
        cairo_scaled_font_destroy(scaled);
        scaled = cairo_scaled_font_create(glyph.face = other, &size, &identity, options());
    }
    // Emoji of people can be followed by the colour of their skin, which only changes the emoji.
    if (code >= 0x1F3FB && code <= 0x1F3FF) glyph.text.clear();
    cairo_text_extents_t extents;
    cairo_scaled_font_text_extents(scaled, glyph.text.c_str(), &extents);
    const bool isRefused = cairo_scaled_font_status(scaled) != CAIRO_STATUS_SUCCESS || key[0] == '\0';
    cairo_scaled_font_destroy(scaled);
    glyph.width = static_cast<float>(extents.x_advance);
    if (isRefused && character != kReplacement) glyph = characterOf(font, kReplacement);
    return characters[key] = glyph;
}

// A part of a text that is drawn in one font.
struct Part {
    cairo_font_face_t* face;
    double x;  // distance from the beginning of the text
    std::string text;
};
std::vector<Part> partsOf(Font font, float size, std::string_view text) {
    std::vector<Part> parts;
    float width = 0;  // at font size 100
    for (size_t i = 0; i < text.size();) {
        const size_t end = Utf8::next(text, i);
        const Glyph& glyph = characterOf(font, text.substr(i, end - i));
        if (parts.empty() || parts.back().face != glyph.face) parts.push_back({glyph.face, width * size / 100, {}});
        parts.back().text += glyph.text;
        width += glyph.width;
        i = end;
    }
    return parts;
}

// True if the characters of the selected font have their own colours, like emoji. Their outlines can't be drawn.
bool hasColors(cairo_t* context) {
    cairo_scaled_font_t* font = cairo_get_scaled_font(context);
    const FT_Face face = cairo_ft_scaled_font_lock_face(font);
    const bool isColored = face && FT_HAS_COLOR(face);
    if (face) cairo_ft_scaled_font_unlock_face(font);
    return isColored;
}

// Font K draws each letter twice. This is how far each copy is from the letter's place, as a share of the font size.
constexpr double kDouble = 0.0125;

}  // namespace

float Fonts::widthOf(Font font, float size, std::string_view text) {
    float width = 0;
    for (size_t i = 0; i < text.size();) {
        const size_t end = Utf8::next(text, i);
        width += characterOf(font, text.substr(i, end - i)).width;
        i = end;
    }
    return width * size / 100;
}

float Fonts::baselineOf(Font font, float size) { return size * (font == Font::K ? 0.34f : 0.365f); }

void Fonts::select(cairo_t* context, Font font, float size) {
    cairo_set_font_face(context, faceOf(font));
    cairo_set_font_size(context, size);
    cairo_set_font_options(context, options());
}

void Fonts::show(cairo_t* context, Font font, float size, std::string_view text, double x, double baseline) {
    select(context, font, size);
    cairo_new_path(context);
    for (const Part& part : partsOf(font, size, text)) {
        cairo_set_font_face(context, part.face);
        if (font != Font::K || hasColors(context)) {
            cairo_move_to(context, x + part.x, baseline);
            cairo_show_text(context, part.text.c_str());
            cairo_new_path(context);
            continue;
        }
        // Draws both copies as a path. cairo_show_text() would move both to the same whole pixel, and their tiny
        // distance would be lost.
        for (const double apart : {-size * kDouble, size * kDouble}) {
            cairo_move_to(context, x + part.x + apart, baseline);
            cairo_text_path(context, part.text.c_str());
        }
        cairo_fill(context);
    }
}

void Fonts::outline(cairo_t* context, Font font, float size, std::string_view text, double x, double baseline,
                    double width) {
    select(context, font, size);
    cairo_new_path(context);
    for (const Part& part : partsOf(font, size, text)) {
        cairo_set_font_face(context, part.face);
        if (hasColors(context)) continue;
        cairo_move_to(context, x + part.x, baseline);
        cairo_text_path(context, part.text.c_str());
    }
    cairo_set_line_width(context, width * 2);
    cairo_set_line_join(context, CAIRO_LINE_JOIN_ROUND);
    cairo_stroke(context);
}
