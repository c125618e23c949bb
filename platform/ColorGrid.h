#pragma once

#include <vector>

#include "platform/Color.h"
#include "platform/Geometry.h"

class Canvas;

// Colours in rows from the top. On a canvas, neighbouring colours blend, for example for the soil of a landscape.
struct ColorGrid {
    int columns = 0;
    std::vector<Color> colors;

    // Covers the area from (0, 0) to `size`. With an `alpha` below 1, what is below remains visible.
    void paint(Canvas& canvas, Size size, float alpha = 1) const;
};
