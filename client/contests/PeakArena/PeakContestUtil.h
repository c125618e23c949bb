#pragma once

// The two sets of line-ups, with the numbers of the messages.
enum class TroopType {
    Attack = 1,
    Defened
};

// The two shops of the peak arena: Peak has new goods every day, Honor has goods for players who have ever reached a
// certain rank.
enum class PeakContestShopType {
    Peak,
    Honor
};

// The pages of the rules.
enum class PeakContestRuleType {
    Rule = 1,
    Personal,
    Groud
};

// The reward boxes for the number of challenges: daily and weekly ones.
enum class PeakContestChallengeBoxRewardType {
    kDay = 1,
    kWeek
};
enum class PeakContestChallengeBoxRewardState {
    kCanReceive,
    kUnReceive,  // condition not met yet
    kHasReceive
};
