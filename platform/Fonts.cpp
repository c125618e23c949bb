#include "platform/Fonts.h"

#include <cairo-ft.h>
#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>

#include <array>
#include <stdexcept>

namespace {

struct Face {
    const char* family;
    const char* weight;
    const char* package;
};
constexpr Face kFaces[] = {
    // The boldest font of this family is called Bold in Debian 12 and Medium in Debian 13. Both are the nearest to this
    // weight. With "Bold", Debian 13 would thicken its font artificially.
    {"LXGW WenKai", "Semi-Bold", "fonts-lxgw-wenkai"},
    {"Noto Sans CJK SC", "Regular", "fonts-noto-cjk"},
    {"Noto Sans CJK SC", "Bold", "fonts-noto-cjk"},
};

// True if the font is installed. Pango can't tell this, because it knows each font only by its name in the player's
// language.
bool isInstalled(const char* family) {
    FcPattern* pattern = FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, family, nullptr);
    FcObjectSet* properties = FcObjectSetBuild(FC_FAMILY, nullptr);
    FcFontSet* fonts = FcFontList(nullptr, pattern, properties);
    const bool isFound = fonts && fonts->nfont > 0;
    if (fonts) FcFontSetDestroy(fonts);
    FcObjectSetDestroy(properties);
    FcPatternDestroy(pattern);
    return isFound;
}

PangoContext* contextOf(Font font) {
    static std::array<PangoContext*, std::size(kFaces)> contexts{};
    PangoContext*& context = contexts[static_cast<size_t>(font)];
    if (context) return context;
    const Face& face = kFaces[static_cast<size_t>(font)];
    PangoFontMap* fonts = pango_cairo_font_map_get_default();
    // Pango would silently take another font.
    if (!isInstalled(face.family))
        throw std::runtime_error(std::string("missing font ") + face.family + ": install the package " + face.package);
    context = pango_font_map_create_context(fonts);

    PangoFontDescription* description =
        pango_font_description_from_string((std::string(face.family) + " " + face.weight).c_str());
    pango_font_description_set_absolute_size(description, Fonts::kSize * PANGO_SCALE);
    pango_context_set_font_description(context, description);
    pango_font_description_free(description);

    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_SLIGHT);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    pango_cairo_context_set_font_options(context, options);
    cairo_font_options_destroy(options);

    pango_context_set_round_glyph_positions(context, FALSE);
    pango_context_set_base_dir(context, PANGO_DIRECTION_LTR);
    pango_context_set_language(context, pango_language_from_string("zh-cn"));
    return context;
}

// True if the characters of the font have their own colours, like emoji. Their outlines can't be drawn.
bool hasColors(PangoFont* font) {
    cairo_scaled_font_t* scaled = pango_cairo_font_get_scaled_font(PANGO_CAIRO_FONT(font));
    const FT_Face face = cairo_ft_scaled_font_lock_face(scaled);
    const bool isColored = face && FT_HAS_COLOR(face);
    if (face) cairo_ft_scaled_font_unlock_face(scaled);
    return isColored;
}

// Calls draw(run, x) for each part of the line that has one font and one colour. Meanwhile, the unit of the context is
// that of the layout, and its origin is the left end of the baseline.
template <typename Draw>
void drawRuns(cairo_t* context, float size, const PangoLayoutLine& line, double x, double baseline, const Draw& draw) {
    if (Fonts::areHidden) return;
    cairo_new_path(context);
    cairo_save(context);
    cairo_translate(context, x, baseline);
    cairo_scale(context, size / Fonts::kSize, size / Fonts::kSize);
    int width = 0;
    for (const GSList* i = line.runs; i; i = i->next) {
        const auto& run = *static_cast<const PangoLayoutRun*>(i->data);
        draw(run, pango_units_to_double(width));
        width += pango_glyph_string_get_width(run.glyphs);
    }
    cairo_restore(context);
}

// Font K draws each letter twice. This is how far each copy is from the letter's place, as a share of the font size.
constexpr double kDouble = 0.0125;

}  // namespace

std::string Fonts::clean(std::string_view text) {
    const std::unique_ptr<char, decltype(&g_free)> valid(
        g_utf8_make_valid(text.data(), static_cast<gssize>(text.size())), g_free);
    std::string clean = valid.get();
    std::erase(clean, '\r');
    // U+2028 to U+202E and U+2066 to U+2069 become U+2002, a space.
    for (size_t i = 0; (i = clean.find('\xE2', i)) != std::string::npos; i += 3) {
        const std::string_view character = std::string_view(clean).substr(i, 3);
        if ((character >= "\u2028" && character <= "\u202E") || (character >= "\u2066" && character <= "\u2069"))
            clean.replace(i, 3, "\u2002");
    }
    return clean;
}

namespace {
// The fonts of the game draw "Ⅰ" without serifs, so it looks like a line. Sets a font with serifs for the Roman
// numerals U+2160 to U+217F.
void addSerifs(PangoAttrList* attributes, std::string_view text) {
    for (size_t i = 0; (i = text.find("\xE2\x85", i)) != std::string_view::npos; i += 3) {
        if (text.substr(i, 3) < "\u2160" || text.substr(i, 3) > "\u217F") continue;
        PangoAttribute* family = pango_attr_family_new("Noto Serif CJK SC");
        family->start_index = static_cast<guint>(i);
        family->end_index = static_cast<guint>(i + 3);
        pango_attr_list_insert(attributes, family);
    }
}
}  // namespace

std::shared_ptr<PangoLayout> Fonts::layOut(Font font, const std::string& text, PangoAttrList* colors) {
    std::shared_ptr<PangoLayout> layout(pango_layout_new(contextOf(font)), g_object_unref);
    PangoAttrList* attributes = colors ? colors : pango_attr_list_new();
    // Without these, long words would break too early, because of the space for a hyphen, and "Lv." would be narrower.
    pango_attr_list_insert(attributes, pango_attr_insert_hyphens_new(FALSE));
    pango_attr_list_insert(attributes, pango_attr_font_features_new("kern=0"));
    addSerifs(attributes, text);
    pango_layout_set_attributes(layout.get(), attributes);
    pango_attr_list_unref(attributes);
    pango_layout_set_auto_dir(layout.get(), FALSE);
    pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
    pango_layout_set_text(layout.get(), text.data(), static_cast<int>(text.size()));
    return layout;
}

const PangoColor* Fonts::colorOf(const PangoGlyphItem& run) {
    for (const GSList* i = run.item->analysis.extra_attrs; i; i = i->next) {
        if (const auto* attribute = pango_attribute_as_color(static_cast<PangoAttribute*>(i->data)))
            return &attribute->color;
    }
    return nullptr;
}

float Fonts::widthOf(const PangoLayoutLine& line, float size) {
    int width = 0;
    for (const GSList* i = line.runs; i; i = i->next)
        width += pango_glyph_string_get_width(static_cast<const PangoLayoutRun*>(i->data)->glyphs);
    return static_cast<float>(pango_units_to_double(width)) * size / kSize;
}

float Fonts::widthOf(Font font, float size, std::string_view text) {
    return widthOf(*pango_layout_get_line_readonly(layOut(font, clean(text)).get(), 0), size);
}

float Fonts::baselineOf(Font font, float size) { return size * (font == Font::K ? 0.34f : 0.365f); }

void Fonts::show(cairo_t* context, Font font, float size, const PangoLayoutLine& line, double x, double baseline,
                 bool inColors) {
    drawRuns(context, size, line, x, baseline, [&](const PangoLayoutRun& run, double left) {
        PangoFont* face = run.item->analysis.font;
        cairo_save(context);
        if (const PangoColor* color = inColors ? colorOf(run) : nullptr)
            cairo_set_source_rgb(context, color->red / 65535., color->green / 65535., color->blue / 65535.);
        if (font != Font::K || hasColors(face)) {
            cairo_move_to(context, left, 0);
            pango_cairo_show_glyph_string(context, face, run.glyphs);
        } else {
            // Draws both copies as a path. Otherwise, Cairo would move both to the same whole pixel, and their tiny
            // distance would be lost.
            for (const double apart : {-kSize * kDouble, kSize * kDouble}) {
                cairo_move_to(context, left + apart, 0);
                pango_cairo_glyph_string_path(context, face, run.glyphs);
            }
            cairo_fill(context);
        }
        cairo_restore(context);
    });
}

void Fonts::outline(cairo_t* context, float size, const PangoLayoutLine& line, double x, double baseline,
                    double width) {
    drawRuns(context, size, line, x, baseline, [&](const PangoLayoutRun& run, double left) {
        if (hasColors(run.item->analysis.font)) return;
        cairo_move_to(context, left, 0);
        pango_cairo_glyph_string_path(context, run.item->analysis.font, run.glyphs);
    });
    cairo_set_line_width(context, width * 2);
    cairo_set_line_join(context, CAIRO_LINE_JOIN_ROUND);
    cairo_stroke(context);
}
