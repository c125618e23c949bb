/*
 * Makes a picture with one pixel for each colour, then stretches it over the area, so that Cairo's
 * filter does the blending.
 */
#include "platform/ColorGrid.h"

#include <cairo.h>

#include "platform/Canvas.h"

void ColorGrid::paint(Canvas& canvas, Size size, float alpha) const {
    // An incomplete last row is left out: 7 colours in 3 columns give 2 rows.
    const int rows = static_cast<int>(colors.size()) / columns;
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, columns, rows);
    unsigned char* data = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    for (int y = 0; y < rows; ++y) {
        // Cairo may pad its rows, so each one starts at a multiple of the stride, not of the
        // columns.
        auto* row = reinterpret_cast<uint32_t*>(data + y * stride);
        for (int x = 0; x < columns; ++x) {
            const Color c = colors[static_cast<size_t>(y * columns + x)];
            row[x] = static_cast<uint32_t>(c.r << 16 | c.g << 8 | c.b);
        }
    }
    cairo_surface_mark_dirty(surface);
    cairo_t* context = canvas.context();
    canvas.save();
    canvas.box(0, 0, size.width, size.height);
    canvas.clip();
    canvas.scale(size.width / static_cast<float>(columns), size.height / static_cast<float>(rows));
    cairo_set_source_surface(context, surface, 0, 0);
    // Without this, the filter would mix the outer colours with transparency, and the edges would
    // fade.
    cairo_pattern_set_extend(cairo_get_source(context), CAIRO_EXTEND_PAD);
    cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_BILINEAR);
    cairo_paint_with_alpha(context, alpha);
    canvas.restore();
    cairo_surface_destroy(surface);
}
