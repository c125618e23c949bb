#pragma once

#include <string>

#include "platform/Grounds.h"

// A framed landscape. A dark one is the background of something light. `plate` is the height of an area at the bottom
// for a text; 0 for none.
class Painting : public DrawnGround {
public:
    explicit Painting(const std::string& art = "field-tall", float plate = 0, bool isDark = false);
};

// A dark background for a reward or another special object, in the colour of its quality. Rays of light start halfway
// between its left and right edge.
class Shine : public DrawnGround {
public:
    // `from` is the vertical position of the light: 0 is the top, 1 the bottom.
    explicit Shine(int quality = 5, float from = 0.5f);
    void setQuality(int quality);

private:
    const float m_from;
};

// A tall card with a frame in the colour of a quality, for example for a tier or a grade.
class Crest : public DrawnGround {
public:
    struct Style {
        float from = 0.33f;    // vertical position of the rays; 0: top, 1: bottom
        std::string art = "";  // name of a landscape at the top, whose height is `land`
        float land = 0;
    };
    explicit Crest(int quality, Style style);
    void setQuality(int quality, bool isShining = false);  // isShining: draws rays of light

private:
    const Style m_style;
};
