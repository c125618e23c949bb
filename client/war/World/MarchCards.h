#pragma once

#include <algorithm>

#include "platform/Node.h"

// Marches stand side by side: their panel is as wide as they are, three at most. Without any it has the full width.
inline void fitMarches(Node& panel, size_t marches) {
    constexpr size_t kMax = 3;
    constexpr float kCard = 250, kSides = 36;  // with the gap between them
    const auto shown = static_cast<float>(marches == 0 ? kMax : std::min(marches, kMax));
    panel.setContentSize({shown * kCard + kSides, panel.getContentSize().height});
}

// On the map they stand one below the other: their strip is as high as they are, and the others scroll.
inline void fitMarchStrip(Node& strip, size_t marches, size_t max) {
    constexpr float kRow = 30, kMargins = 6;
    strip.setContentSize({strip.getContentSize().width, kMargins + kRow * static_cast<float>(std::min(marches, max))});
}
