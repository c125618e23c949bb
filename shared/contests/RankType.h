#pragma once

// The rankings, with the numbers of the messages.
enum class RankType {
    Office = 1,  // by the tier in the ranked match (官职)
    Overlord = 2,
    Level = 3,
    Family = 4  // legions
};

inline constexpr int kRankTier = 10000;  // in the ranking of offices, a lord's value is tier × kRankTier + stars
