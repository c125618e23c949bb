#pragma once

#include <algorithm>

#include "platform/Node.h"

// Marches stand side by side: their panel is as wide as they are, three at most. Without any it has the full width.
inline void fitMarches(Node& panel, size_t marches) {
    constexpr size_t kMost = 3;
    constexpr float kCard = 250, kSides = 36;  // with the gap between them
    const auto shown = static_cast<float>(marches == 0 ? kMost : std::min(marches, kMost));
    panel.setContentSize({shown * kCard + kSides, panel.getContentSize().height});
}
