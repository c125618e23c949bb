#pragma once

#include "platform/Canvas.h"
#include "platform/Theme.h"

// How an element of the theme is drawn and stretched.
struct ElementStyle {
    Size size;         // usual size
    float margin = 0;  // width of the border outside of the box, for example for a shadow
    // Width of the two ends, which keep their width when the element is stretched. With 0, the element is drawn
    // separately for each width.
    float ends = 0;
    static constexpr float kRound = -1;  // the ends are half circles
    float endsAt(float height) const { return ends == kRound ? height / 2 + 1 : ends; }
    void (*draw)(Canvas& canvas, float width, float height) = nullptr;
};
const ElementStyle& elementStyle(Look look);
inline constexpr size_t kLookCount = static_cast<size_t>(Look::SelectedFrame) + 1;

// Draws a row of clouds, about 13 high. `y` is the middle of the row.
void drawCloudScroll(Canvas& canvas, float x, float y, float width, Ink ink, float line);
void drawDisc(Canvas& canvas, float x, float y, float r);
void drawStar(Canvas& canvas, float x, float y, float r, bool isOn);
