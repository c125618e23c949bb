#pragma once

#include <initializer_list>
#include <memory>
#include <numbers>
#include <optional>
#include <string_view>
#include <vector>

#include "platform/Color.h"
#include "platform/Fonts.h"
#include "platform/Geometry.h"
#include "platform/Palette.h"
#include "platform/Texture.h"

typedef struct _cairo cairo_t;

inline constexpr float kPi = std::numbers::pi_v<float>;

// A colour with an opacity from 0 to 1.
struct Ink {
    Color color;
    float alpha = 1;
    constexpr Ink(Color c, float a = 1) : color(c), alpha(a) {}  // NOLINT: a colour is an ink
};
Color mix(Color a, Color b, float share);

// Draws pictures with Cairo, in design units; y grows downwards. Functions such as box() replace the current path.
// fill() and stroke() draw this path and leave it unchanged.
class Canvas {
public:
    // `margin` is extra space around the picture for shadows. Box and margin are rounded to whole pixels, so that lines
    // along the edges are sharp.
    Canvas(Size size, float scale, float margin = 0);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    void box(float x, float y, float w, float h);
    void roundBox(float x, float y, float w, float h, float r) { roundBox(x, y, w, h, r, r, r, r); }
    void roundBox(float x, float y, float w, float h, float topLeft, float topRight, float bottomRight,
                  float bottomLeft);
    // A box whose corners are cut out by quarter circles around the corner points. To draw a parallel line inside the
    // box, pass its distance as `inset`.
    void notchedBox(float x, float y, float w, float h, float r, float inset = 0);
    void circle(float x, float y, float r);
    void ellipse(float x, float y, float rx, float ry);
    // Angles in radians; continues the current path.
    void arc(float x, float y, float r, float from, float to, bool clockwise = true);
    void newPath();
    void moveTo(float x, float y);
    void lineTo(float x, float y);
    void closePath();
    void polygon(std::initializer_list<Vec> points) { polygon(std::vector<Vec>(points)); }
    void polygon(const std::vector<Vec>& points);

    void fill(Ink ink);
    // The colours are evenly spaced from y0 at the top to y1 at the bottom.
    void fillVerticalGradient(float y0, float y1, std::initializer_list<Ink> inks);
    void fillHorizontalGradient(float x0, float x1, std::initializer_list<std::pair<float, Ink>> stops);
    void wash(float x, float y, float rx, float ry, Ink ink);  // fills an ellipse that fades towards its edge
    void stroke(Ink ink, float width);
    void strokeDashed(Ink ink, float width, float dash, float gap);
    void line(float x0, float y0, float x1, float y1, Ink ink, float width, bool round = false);

    struct TextStyle {
        Font font = Font::S;
        float align = 0;  // 0: left, 0.5: centred, 1: right
        float outline = 0;
        float shadow = 0;  // offset downwards; 0: no shadow
        Ink shadowInk{Palette::ink, 0.75f};
        Ink outlineInk{Palette::ink, 0.95f};
        std::optional<Ink> foot;  // colour at the bottom of the letters, for a gradient
    };
    static const TextStyle kCentered;
    // `middle` is the y coordinate of the middle of the line.
    void text(std::string_view text, float x, float middle, float size, Ink ink, const TextStyle& style);
    void text(const PangoLayoutLine& line, float x, float middle, float size, Ink ink, const TextStyle& style);

    void save();
    void clip();
    void restore();
    void translate(float x, float y);
    void scale(float factor) { scale(factor, factor); }
    void scale(float width, float height);
    void mirror();  // flips left and right
    cairo_t* context() { return m_context; }

    Pixels take();

private:
    cairo_t* m_context;
    int m_margin;  // in pixels
};

inline constexpr Canvas::TextStyle Canvas::kCentered{.font = Font::K, .align = 0.5f};
