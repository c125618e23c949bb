#pragma once

#include <map>

#include "People.h"
#include "activities/Missions.h"

// The progress of a lord. Rankings and comparisons use it for players and for computer-controlled lords:
//
//   for (const Lord& lord : lords()) compare(careerOf(lord).timesDone(ProgressType::kHeroRecruited), lord);
//   asEachPlayer([&](Peer& one) { compare(careerOf(one).timesDone(ProgressType::kHeroRecruited), lordOf(one)); });
//
// The progress of computer-controlled lords comes from data/careers.json. The command "careers" writes this file: it
// simulates a lord for many days (DailyLife.h) and records his progress.
struct Career {
    double days = 0;
    int level = 1, tier = 1;
    int64_t power = 0;  // of his best line-up
    // How often he has done things since his start; only the kinds that careerOf(Peer&) lists.
    std::map<ProgressType, int64_t> done;
    FIELDS(days, level, tier, power, done);

    int64_t timesDone(ProgressType progressType) const;
};

Career careerOf(const Lord& lord);
Career careerOf(Peer& peer);
int64_t doneSince(const Lord& lord, ProgressType progressType, int64_t time);

// Returns the progress of the simulated lord after a number of days.
Career careerAfter(double days);
double daysTo(int level);  // days until the simulated lord reached the level
// A factor for the strength of bosses that many players fight together. It grows with the age of the server and is 1
// after a month.
double growthOfServer();
// Returns the simulated lord as he was after 30, 60 or 120 days, with nearly everything that he owned.
std::shared_ptr<Role> readLife(int days);
