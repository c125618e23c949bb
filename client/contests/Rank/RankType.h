#pragma once

// The boards, as the server numbers them.
enum class RankType {
    Office = 1,  // the tier of the ranked match
    Overlord = 2,
    Level = 3,
    Family = 4  // legions
};

inline constexpr int kRankTier = 10000;  // on the board of offices a lord counts tier * this + stars
