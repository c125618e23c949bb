#include "platform/Fonts.h"

#include <cairo-ft.h>
#include <cairo.h>

#include <array>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <utility>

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

struct Glyph {
    float width;     // at font size 100
    bool isRefused;  // Cairo can't draw the character; U+FFFD replaces it
};
constexpr std::string_view kReplacement = "\xEF\xBF\xBD";

// Returns the measures of a single character. The width of a text is the sum of its characters, and line breaks are
// calculated from them, too.
const Glyph& characterOf(Font font, std::string_view character) {
    static std::unordered_map<std::string, Glyph> known[std::size(kFiles)];
    auto& characters = known[static_cast<size_t>(font)];
    const std::string key(character);
    if (const auto found = characters.find(key); found != characters.end()) return found->second;
    static cairo_scaled_font_t* scaled[std::size(kFiles)] = {};
    cairo_scaled_font_t*& face = scaled[static_cast<size_t>(font)];
    if (!face) {
        cairo_matrix_t size, identity;
        cairo_matrix_init_scale(&size, 100, 100);
        cairo_matrix_init_identity(&identity);
        face = cairo_scaled_font_create(faceOf(font), &size, &identity, options());
    }
    cairo_text_extents_t extents;
    cairo_scaled_font_text_extents(face, key.c_str(), &extents);
    const bool isRefused = cairo_scaled_font_status(face) != CAIRO_STATUS_SUCCESS || key[0] == '\0';
    if (!isRefused) return characters[key] = {static_cast<float>(extents.x_advance), false};
    // After an error, Cairo measures nothing with this font object any more.
    cairo_scaled_font_destroy(std::exchange(face, nullptr));
    const float width = character == kReplacement ? 0 : characterOf(font, kReplacement).width;
    return characters[key] = {width, true};
}

// Returns the text with U+FFFD instead of the characters that Cairo can't draw.
std::string drawable(Font font, std::string_view text) {
    std::string drawn;
    for (size_t i = 0; i < text.size();) {
        const size_t end = Utf8::next(text, i);
        const std::string_view character = text.substr(i, end - i);
        drawn += characterOf(font, character).isRefused ? kReplacement : character;
        i = end;
    }
    return drawn;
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
    const std::string terminated = drawable(font, text);
    if (font != Font::K) {
        cairo_move_to(context, x, baseline);
        cairo_show_text(context, terminated.c_str());
        cairo_new_path(context);
        return;
    }
    // Draws both copies as a path. cairo_show_text() would move both to the same whole pixel, and their tiny distance
    // would be lost.
    cairo_new_path(context);
    for (const double apart : {-size * kDouble, size * kDouble}) {
        cairo_move_to(context, x + apart, baseline);
        cairo_text_path(context, terminated.c_str());
    }
    cairo_fill(context);
}

void Fonts::outline(cairo_t* context, Font font, float size, std::string_view text, double x, double baseline,
                    double width) {
    select(context, font, size);
    cairo_new_path(context);
    cairo_move_to(context, x, baseline);
    cairo_text_path(context, drawable(font, text).c_str());
    cairo_set_line_width(context, width * 2);
    cairo_set_line_join(context, CAIRO_LINE_JOIN_ROUND);
    cairo_stroke(context);
}
