#pragma once

#include <array>

// How far a hero is refined, and the items put into the four slots towards the next level.
struct HeroRefine {
    int level = 0;
    std::array<int, 4> items{};
    friend bool operator==(const HeroRefine&, const HeroRefine&) = default;
};
