/*
 * Builds vector pictures on a Cairo image surface and converts the result to RGBA bytes. The
 * constructor sets up a transform from design units to pixels; path functions then collect
 * outlines, which the fill and stroke functions paint. Path, source, line width and transform live
 * in the one Cairo context, so each setting lasts until it is replaced or restore() brings back
 * the saved one. The path isn't part of what save() stores. take() only reads the surface, so
 * drawing can go on afterwards.
 */
#include "platform/Canvas.h"

#include <cairo.h>
#include <pango/pango.h>

#include <algorithm>
#include <cmath>

namespace {
void setInk(cairo_t* context, Ink ink) {
    cairo_set_source_rgba(context, ink.color.r / 255., ink.color.g / 255., ink.color.b / 255., ink.alpha);
}
void addStop(cairo_pattern_t* pattern, double at, Ink ink) {
    cairo_pattern_add_color_stop_rgba(pattern, at, ink.color.r / 255., ink.color.g / 255., ink.color.b / 255.,
                                      ink.alpha);
}
}  // namespace

Color mix(Color a, Color b, float share) {
    // The bytes are promoted to int, so the difference can be negative: from 200 to 100 with a
    // share of 0.25 gives 175. `share` must lie between 0 and 1, because a result above 255 would
    // wrap in the cast.
    const auto channel = [share](uint8_t from, uint8_t to) {
        return static_cast<uint8_t>(std::lround(from + (to - from) * share));
    };
    return {channel(a.r, b.r), channel(a.g, b.g), channel(a.b, b.b)};
}

Canvas::Canvas(Size size, float scale, float margin) {
    // For example, 10.4 x 5 units at scale 1.5 become 16 x 8 pixels. A margin of 3 units becomes 5
    // pixels, so the surface has 26 x 18. Even an empty picture gets one pixel.
    const int width = std::max(1, static_cast<int>(std::lround(size.width * scale)));
    const int height = std::max(1, static_cast<int>(std::lround(size.height * scale)));
    m_margin = static_cast<int>(std::ceil(margin * scale));
    cairo_surface_t* surface =
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width + 2 * m_margin, height + 2 * m_margin);
    m_context = cairo_create(surface);
    cairo_surface_destroy(surface);  // the context holds its own reference
    // This comes before the scaling, because the margin is already in pixels. In the other order,
    // it would be scaled twice.
    cairo_translate(m_context, m_margin, m_margin);
    // Pictures smaller than a pixel aren't enlarged to fill the pixel. Otherwise, they could contain lines that are too
    // long for Cairo.
    const float pixel = 1 / scale;
    // The factors come from the rounded size, so the picture ends exactly on a pixel edge: 16 /
    // 10.4 = 1.54 instead of 1.5. The lower limit also prevents a division by zero.
    cairo_scale(m_context, width / std::max(size.width, pixel), height / std::max(size.height, pixel));
}

Canvas::~Canvas() { cairo_destroy(m_context); }

void Canvas::newPath() { cairo_new_path(m_context); }
void Canvas::moveTo(float x, float y) { cairo_move_to(m_context, x, y); }
void Canvas::lineTo(float x, float y) { cairo_line_to(m_context, x, y); }
void Canvas::closePath() { cairo_close_path(m_context); }

void Canvas::box(float x, float y, float w, float h) {
    newPath();
    cairo_rectangle(m_context, x, y, w, h);
}

// Cairo joins consecutive arcs with straight lines, so these four calls also draw the edges. Two
// radii on the same edge must not add up to more than its length, or the outline crosses itself.
void Canvas::roundBox(float x, float y, float w, float h, float tl, float tr, float br, float bl) {
    newPath();
    cairo_arc(m_context, x + tl, y + tl, tl, kPi, 1.5 * kPi);
    cairo_arc(m_context, x + w - tr, y + tr, tr, 1.5 * kPi, 2 * kPi);
    cairo_arc(m_context, x + w - br, y + h - br, br, 0, kPi / 2);
    cairo_arc(m_context, x + bl, y + h - bl, bl, kPi / 2, kPi);
    closePath();
}

void Canvas::notchedBox(float x, float y, float w, float h, float r, float inset) {
    // With r = 2 and inset = 3, q is 5 and k is 4: there, the circle around the corner meets the
    // inset edge.
    const float q = r + inset;  // radius of the arcs
    // Distance along the edge from the corner to the end of the arc.
    const float k = std::sqrt(std::max(0.f, q * q - inset * inset));
    // The inset edges cut this angle off both ends of each quarter circle. It must stay below kPi
    // / 4, so inset must be less than about 2.4 r. Otherwise, cairo_arc_negative() would go almost
    // all the way round.
    const float a = std::asin(inset / q);
    newPath();
    cairo_move_to(m_context, x + k, y + inset);
    // Negative arcs run anticlockwise on the screen, which bends them into the box. The last one
    // ends at the starting point.
    cairo_arc_negative(m_context, x + w, y, q, kPi - a, kPi / 2 + a);
    cairo_arc_negative(m_context, x + w, y + h, q, -kPi / 2 - a, kPi + a);
    cairo_arc_negative(m_context, x, y + h, q, -a, -kPi / 2 + a);
    cairo_arc_negative(m_context, x, y, q, kPi / 2 - a, a);
    closePath();
}

void Canvas::circle(float x, float y, float r) {
    newPath();
    cairo_arc(m_context, x, y, r, 0, 2 * kPi);
}

// Cairo transforms points when they are added, so the ellipse keeps its shape after the restore,
// and a later stroke has an even width. Neither radius may be zero, because Cairo rejects such a
// scale and the context stays in an error state.
void Canvas::ellipse(float x, float y, float rx, float ry) {
    newPath();
    cairo_save(m_context);
    cairo_translate(m_context, x, y);
    cairo_scale(m_context, rx, ry);
    cairo_arc(m_context, 0, 0, 1, 0, 2 * kPi);
    cairo_restore(m_context);
}

// If there is a current point, Cairo first draws a line from it to the start of the arc. Call
// newPath() to avoid this.
void Canvas::arc(float x, float y, float r, float from, float to, bool clockwise) {
    (clockwise ? cairo_arc : cairo_arc_negative)(m_context, x, y, r, from, to);
}

void Canvas::polygon(const std::vector<Vec>& points) {
    newPath();
    // After newPath() there is no current point, so the first lineTo() acts as a moveTo().
    for (const Vec& p : points) lineTo(p.x, p.y);
    closePath();
}

void Canvas::fill(Ink ink) {
    setInk(m_context, ink);
    cairo_fill_preserve(m_context);
}

void Canvas::fillVerticalGradient(float y0, float y1, std::initializer_list<Ink> inks) {
    cairo_pattern_t* pattern = cairo_pattern_create_linear(0, y0, 0, y1);
    double at = 0;
    for (const Ink& ink : inks) {
        addStop(pattern, at, ink);
        // Three inks are placed at 0, 0.5 and 1. With a single ink the step is infinite, but it is
        // never used, and the area gets one plain colour.
        at += 1. / static_cast<double>(inks.size() - 1);
    }
    cairo_set_source(m_context, pattern);
    cairo_fill_preserve(m_context);
    // The context keeps its own reference to the pattern, so only ours is dropped here.
    cairo_pattern_destroy(pattern);
}

// The stops are shares of the way from x0 to x1: 0.25 between 10 and 50 is at x = 20. Outside this
// range, the colour at the nearer end continues.
void Canvas::fillHorizontalGradient(float x0, float x1, std::initializer_list<std::pair<float, Ink>> stops) {
    cairo_pattern_t* pattern = cairo_pattern_create_linear(x0, 0, x1, 0);
    for (const auto& [at, ink] : stops) addStop(pattern, at, ink);
    cairo_set_source(m_context, pattern);
    cairo_fill_preserve(m_context);
    cairo_pattern_destroy(pattern);
}

void Canvas::wash(float x, float y, float rx, float ry, Ink ink) {
    cairo_pattern_t* pattern = cairo_pattern_create_radial(0, 0, 0, 0, 0, 1);
    addStop(pattern, 0, ink);
    addStop(pattern, 0.5, {ink.color, ink.alpha * 0.5f});
    addStop(pattern, 1, {ink.color, 0});
    ellipse(x, y, rx, ry);
    cairo_save(m_context);
    cairo_translate(m_context, x, y);
    cairo_scale(m_context, rx, ry);
    // The pattern is a unit circle and is fixed to the transform in force at this call, so it must
    // be set while the scale applies. The fill must also precede the restore, which brings back
    // the old source.
    cairo_set_source(m_context, pattern);
    cairo_fill_preserve(m_context);
    cairo_restore(m_context);
    cairo_pattern_destroy(pattern);
}

// The line is centred on the path, so half its width lies outside. The width follows the current
// scale.
void Canvas::stroke(Ink ink, float width) {
    setInk(m_context, ink);
    cairo_set_line_width(m_context, width);
    cairo_stroke_preserve(m_context);
}

void Canvas::strokeDashed(Ink ink, float width, float dash, float gap) {
    const double dashes[] = {dash, gap};
    cairo_set_dash(m_context, dashes, 2, 0);
    stroke(ink, width);
    // Dashes stay set in the context, so without this, later strokes would be dashed too.
    cairo_set_dash(m_context, nullptr, 0, 0);
}

void Canvas::line(float x0, float y0, float x1, float y1, Ink ink, float width, bool round) {
    newPath();
    moveTo(x0, y0);
    lineTo(x1, y1);
    // Round caps add half the width at both ends: a line of width 4 from 0 to 10 covers -2 to 12.
    // The cap is reset below, because other strokes don't set it.
    cairo_set_line_cap(m_context, round ? CAIRO_LINE_CAP_ROUND : CAIRO_LINE_CAP_BUTT);
    stroke(ink, width);
    cairo_set_line_cap(m_context, CAIRO_LINE_CAP_BUTT);
}

void Canvas::text(std::string_view text, float x, float middle, float size, Ink ink, const TextStyle& style) {
    const auto layout = Fonts::layOut(style.font, Fonts::clean(text));
    // Only the first line of the layout is drawn. It belongs to the layout, which must therefore
    // live until this call returns.
    Canvas::text(*pango_layout_get_line_readonly(layout.get(), 0), x, middle, size, ink, style);
}

void Canvas::text(const PangoLayoutLine& line, float x, float middle, float size, Ink ink, const TextStyle& style) {
    const float left = x - style.align * Fonts::widthOf(line, size);
    // Puts the baseline on a whole pixel, which makes the letters sharp.
    double across = 0, baseline = middle + Fonts::baselineOf(style.font, size);
    // At scale 1.5 without a margin, a baseline of 11 is at pixel 16.5, is rounded to 17 and
    // becomes 11.33 units. `across` is only needed because Cairo converts whole points.
    cairo_user_to_device(m_context, &across, &baseline);
    baseline = std::round(baseline);
    cairo_device_to_user(m_context, &across, &baseline);
    if (style.shadow > 0) {
        setInk(m_context, style.shadowInk);
        Fonts::show(m_context, style.font, size, line, left, baseline + style.shadow, false);
    }
    if (style.outline > 0) {
        setInk(m_context, style.outlineInk);
        Fonts::outline(m_context, size, line, left, baseline, style.outline);
    }
    if (style.foot) {
        // At size 20 and middle 50, the gradient runs from 42 to 58.
        cairo_pattern_t* pattern = cairo_pattern_create_linear(0, middle - size * 0.4, 0, middle + size * 0.4);
        addStop(pattern, 0, ink);
        addStop(pattern, 1, *style.foot);
        cairo_set_source(m_context, pattern);
        cairo_pattern_destroy(pattern);
    } else {
        setInk(m_context, ink);
    }
    Fonts::show(m_context, style.font, size, line, left, baseline, true);
}

void Canvas::save() { cairo_save(m_context); }
// A clip can only shrink the area further, so put it between save() and restore(). The path
// remains and can still be painted.
void Canvas::clip() { cairo_clip_preserve(m_context); }
void Canvas::restore() { cairo_restore(m_context); }
void Canvas::translate(float x, float y) { cairo_translate(m_context, x, y); }
void Canvas::scale(float width, float height) { cairo_scale(m_context, width, height); }
// This flips around x = 0. To mirror a picture of width 40 in place, call translate(40, 0) first;
// x = 10 then lands at 30.
void Canvas::mirror() { cairo_scale(m_context, -1, 1); }

Pixels Canvas::take() {
    cairo_surface_t* surface = cairo_get_target(m_context);
    cairo_surface_flush(surface);
    const int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    const unsigned char* data = cairo_image_surface_get_data(surface);
    // The size includes the margin on both sides. The bytes start as zero, so transparent pixels
    // can be skipped below.
    Pixels pixels{width, height, std::vector<uint8_t>(size_t(width) * size_t(height) * 4), m_margin};
    uint8_t* out = pixels.rgba.data();
    for (int y = 0; y < height; ++y) {
        // Rows are found by the stride, which may be longer than the pixels of a row.
        const auto* row = reinterpret_cast<const uint32_t*>(data + size_t(y) * size_t(stride));
        for (int x = 0; x < width; ++x, out += 4) {
            const uint32_t pixel = row[x], alpha = pixel >> 24;
            if (alpha == 0) continue;
            // Cairo stores colours multiplied by their alpha. This reverses it.
            const auto channel = [&](int shift) {
                const uint32_t value = (pixel >> shift) & 255;
                // Half of alpha is added to round to the nearest value: 64 stored at alpha 128
                // gives 128.
                return static_cast<uint8_t>(alpha == 255 ? value
                                                         : std::min<uint32_t>(255, (value * 255 + alpha / 2) / alpha));
            };
            out[0] = channel(16);
            out[1] = channel(8);
            out[2] = channel(0);
            out[3] = static_cast<uint8_t>(alpha);
        }
    }
    return pixels;
}
