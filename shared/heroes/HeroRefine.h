#pragma once

#include <array>
#include <cstddef>

// A hero's refinement (精进): the level that he has reached, and the number of items that he already wears in each
// position for the next level.
struct HeroRefine {
    static constexpr int kPositions = 4;
    int level = 0;
    std::array<int, kPositions> items{};

    int getItemNum(int pos) const { return items.at(static_cast<size_t>(pos - 1)); }
    friend bool operator==(const HeroRefine&, const HeroRefine&) = default;
};
