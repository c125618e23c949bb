#pragma once

#include <algorithm>

#include "platform/Node.h"

// Sets the width of the dialog with marches, which shows them side by side. There is space for three; the others
// scroll. Without marches, the dialog has its full width. It doesn't become narrower while it is open, because its
// buttons would move away from the mouse.
inline void fitMarches(Node& panel, size_t marches, bool isOpen) {
    constexpr size_t kMax = 3;
    constexpr float kCard = 250, kSides = 36;  // kCard includes the gap between two marches
    const auto shown = static_cast<float>(marches == 0 ? kMax : std::min(marches, kMax));
    const Size before = panel.getContentSize();
    panel.setContentSize({std::max(shown * kCard + kSides, isOpen ? before.width : 0), before.height});
}

// Sets the height of the list of marches on the map. It shows at most `max` rows; the others scroll.
inline void fitMarchStrip(Node& strip, size_t marches, size_t max) {
    constexpr float kRow = 30, kMargins = 6;
    strip.setContentSize({strip.getContentSize().width, kMargins + kRow * static_cast<float>(std::min(marches, max))});
}
