#pragma once

#include <array>
#include <cstddef>

// The progress of a hero's refinement (精进): his level, and the number of items in each of the four positions for the
// next level.
struct HeroRefine {
    static constexpr int kPositions = 4;
    int level = 0;
    std::array<int, kPositions> items{};

    int getItemNum(int pos) const { return items.at(static_cast<size_t>(pos - 1)); }
    friend bool operator==(const HeroRefine&, const HeroRefine&) = default;
};
