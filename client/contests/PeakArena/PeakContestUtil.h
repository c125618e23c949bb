#pragma once

// The two sets of line-ups, as the server numbers them.
enum class TroopType {
    Attack = 1,
    Defened
};

// Its two shops: that of the day, and that for the best places ever reached.
enum class PeakContestShopType {
    Peak,
    Honor
};

// The pages of its rules.
enum class PeakContestRuleType {
    Rule = 1,
    Personal,
    Groud
};

// The boxes for challenges: of the day, of the week.
enum class PeakContestChallengeBoxRewardType {
    kDay = 1,
    kWeek
};
enum class PeakContestChallengeBoxRewardState {
    kCanReceive,
    kUnReceive,  // not yet
    kHasReceive
};
