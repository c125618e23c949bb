#pragma once

#include <memory>

#include "Server.h"

// A lord who plays by himself, an hour a day: he fights, recruits, grows, builds and claims as a diligent player does,
// by the requests that a client sends, and has only what the game pays him. His client hears of it at its next login.
//
// He does what his player has done before. The rest waits for his player: each feature's first time is his.
//
//   for (int day = 0; day < 3; ++day) simulateDay(role);
//
// Who is to begin later on the main line has been taught what the chapters before that one teach. What only a tour
// through its own screens would do, such as the first title, then counts as done. The day ends when nothing is left in
// that chapter but what it teaches.
struct SimulatedDay {
    double minutes = 0;  // that he played
    int stage = 0;       // of the campaign, the last that he has won
    int chapter = 0;     // of the main line, the one he is in
    bool waits = false;  // for his player, who is to begin there
};
inline constexpr int kAllChapters = 99;  // nothing waits for his player
SimulatedDay simulateDay(const std::shared_ptr<Role>& role, int taughtUntil = 0);
