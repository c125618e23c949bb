#pragma once

// The rankings of players in the rescue war. The numbers are the same in tables and messages.
enum class RescueRankType {
    kNone = 0,
    kShaDi = 4,    // killed soldiers
    kTuLu = 5,     // defeated formations
    kLianZhan = 6  // most victories in a row
};
