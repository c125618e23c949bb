#pragma once

// The rankings of the rescue war's players, as tables and messages number them.
enum class RescueRankType {
    kNone = 0,
    kShaDi = 4,    // soldiers killed
    kTuLu = 5,     // enemies killed
    kLianZhan = 6  // the longest row of victories
};
