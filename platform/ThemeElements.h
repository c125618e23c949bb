#pragma once

#include "platform/Canvas.h"
#include "platform/Theme.h"

// How an element is drawn and how it stretches.
struct ElementStyle {
    Size size;         // its own size
    float margin = 0;  // how far shadows reach beyond the box
    // Its middle is stretched to the box's width, these ends stay; 0: it is drawn for each width.
    float ends = 0;
    static constexpr float kRound = -1;  // half circles
    float endsAt(float height) const { return ends == kRound ? height / 2 + 1 : ends; }
    void (*draw)(Canvas& canvas, float width, float height) = nullptr;
};
const ElementStyle& elementStyle(Look look);
inline constexpr size_t kLookCount = static_cast<size_t>(Look::SelectedFrame) + 1;

// Clouds running along a line, 14 high; also on hero cards.
void drawCloudScroll(Canvas& canvas, float x, float y, float width, Ink ink, float line);
void drawDisc(Canvas& canvas, float x, float y, float r);
void drawStar(Canvas& canvas, float x, float y, float r, bool isOn);
