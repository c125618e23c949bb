#pragma once

// The rankings, with the numbers of the messages.
enum class RankType {
    Office = 1,  // the tier of the match
    Overlord = 2,
    Level = 3,
    Family = 4  // legions
};

inline constexpr int kRankTier = 10000;  // in the ranking of offices, a lord's value is tier × kRankTier + stars
