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
#include "platform/Texture.h"

typedef struct _cairo cairo_t;

inline constexpr float kPi = std::numbers::pi_v<float>;

// A colour with its opacity, 0 to 1.
struct Ink {
    Color color;
    float alpha = 1;
    constexpr Ink(Color c, float a = 1) : color(c), alpha(a) {}  // NOLINT: a colour is an ink
};
Color mix(Color a, Color b, float share);

// Draws the theme's pictures, in design units with y downwards. Shapes become the path; fill() and stroke()
// use it, and it stays for the next of them.
class Canvas {
public:
    // `margin`: room around the picture for shadows. The picture's box, and its margin, are whole pixels, so that
    // lines along its edges are crisp and even on all sides.
    Canvas(Size size, float scale, float margin = 0);
    ~Canvas();
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    void box(float x, float y, float w, float h);
    void roundBox(float x, float y, float w, float h, float r) { roundBox(x, y, w, h, r, r, r, r); }
    void roundBox(float x, float y, float w, float h, float topLeft, float topRight, float bottomRight,
                  float bottomLeft);
    // Its corners are cut inwards by quarter circles round the corner points; an inset line keeps their centres.
    void notchedBox(float x, float y, float w, float h, float r, float inset = 0);
    void circle(float x, float y, float r);
    void ellipse(float x, float y, float rx, float ry);
    void arc(float x, float y, float r, float from, float to, bool clockwise = true);  // radians, joined to the path
    void newPath();
    void moveTo(float x, float y);
    void lineTo(float x, float y);
    void closePath();
    void polygon(std::initializer_list<Vec> points) { polygon(std::vector<Vec>(points)); }
    void polygon(const std::vector<Vec>& points);

    void fill(Ink ink);
    // Downwards from y0 to y1, evenly spaced.
    void fillVerticalGradient(float y0, float y1, std::initializer_list<Ink> inks);
    void fillHorizontalGradient(float x0, float x1, std::initializer_list<std::pair<float, Ink>> stops);
    void wash(float x, float y, float rx, float ry, Ink ink);  // an ellipse that fades towards its edge
    void stroke(Ink ink, float width);
    void strokeDashed(Ink ink, float width, float dash, float gap);
    void line(float x0, float y0, float x1, float y1, Ink ink, float width, bool round = false);

    struct TextStyle {
        Font font = Font::S;
        float align = 0;  // 0 left, 0.5 centre, 1 right
        float outline = 0;
        float shadow = 0;  // how far down
        Ink shadowInk{rgb(0x0E0B0A), 0.75f};
        Ink outlineInk{rgb(0x0E0B0A), 0.95f};
        std::optional<Ink> foot;  // the letters go over to this colour downwards
    };
    static const TextStyle kCentered;
    // `middle`: the middle of the line.
    void text(std::string_view text, float x, float middle, float size, Ink ink, const TextStyle& style);

    void save();
    void clip();
    void restore();
    void translate(float x, float y);
    void scale(float factor) { scale(factor, factor); }
    void scale(float width, float height);
    void mirror();  // left becomes right
    cairo_t* context() { return m_context; }

    Pixels take();

private:
    cairo_t* m_context;
    int m_margin;  // in pixels
};

inline constexpr Canvas::TextStyle Canvas::kCentered{.font = Font::K, .align = 0.5f};
