#pragma once

#include <array>
#include <cstddef>

// How far a hero is refined, and how many items lie in the four positions towards the next level.
struct HeroRefine {
    static constexpr int kPositions = 4;
    int level = 0;
    std::array<int, kPositions> items{};

    int getItemNum(int pos) const { return items.at(static_cast<size_t>(pos - 1)); }
    friend bool operator==(const HeroRefine&, const HeroRefine&) = default;
};
