#pragma once

// The rankings of the lords in the rescue war. The numbers are the same in messages.
enum class RescueRankType {
    kNone = 0,
    kShaDi = 4,    // killed soldiers
    kTuLu = 5,     // defeated troops
    kLianZhan = 6  // most victories in a row
};
