#pragma once

#include <memory>

#include "Server.h"

// Simulates a lord who plays one hour a day like a diligent player: he fights, recruits, improves his heroes, builds
// and takes his rewards. For nearly everything, he sends the requests that a client would send. If a client is
// connected, it shows the result after its next login.
//
//   for (int day = 0; day < 3; ++day) simulateDay(role);
//
// By default he leaves out most features that the player hasn't used yet, so that the player discovers them himself.
//
// `taughtUntil` is a chapter of the main line (主线) in which the player wants to continue. The lord then also uses the
// features that the earlier chapters introduce. Some of their missions need a visit to a special screen, for example
// for the first title; these count as done. The simulation stops when only the missions that introduce something new
// are left in this chapter.
struct SimulatedDay {
    double minutes = 0;  // minutes that he played
    int stage = 0;       // the last stage of the campaign that he has won
    int chapter = 0;     // the current chapter of the main line
    bool waits = false;  // the player has to continue, see `taughtUntil`
};
inline constexpr int kAllChapters = 99;  // a value for `taughtUntil`: he uses the features of all chapters
SimulatedDay simulateDay(const std::shared_ptr<Role>& role, int taughtUntil = 0);
