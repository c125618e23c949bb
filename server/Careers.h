#pragma once

#include <map>

#include "People.h"
#include "activities/Missions.h"

// The progress of a lord: his level, his fight power and what he has done.
//
//   careerOf(lord).power
//   doneSince(lord, ProgressType::kDiamondsSpent, begin)  // how many diamonds he has spent since `begin`
//
// The progress of computer-controlled lords comes from server/data/careers.json. The command "careers" writes this
// file: it simulates a lord for many days (DailyLife.h) and records his progress.
struct Career {
    double days = 0;
    int level = 1, tier = 1;
    int64_t power = 0;  // of his best line-up
    // What he has done since his start, counted as for missions (see ProgressType). Contains only the kinds that
    // careerOf(Peer&) lists.
    std::map<ProgressType, int64_t> done;
    FIELDS(days, level, tier, power, done);

    int64_t timesDone(ProgressType progressType) const;
};

Career careerOf(const Lord& lord);
Career careerOf(Peer& peer);
int64_t doneSince(const Lord& lord, ProgressType progressType, int64_t time);

// Returns the progress of the simulated lord after a number of days.
Career careerAfter(double days);
// Returns the days until the simulated lord reached the level. For the highest level, this is the last recorded day.
double daysTo(int level);
// A factor for the strength of the legion boss and the exclusive bosses (专属首领). It grows with the age of the server
// and is 1 after a month.
double growthOfServer();
// Returns the simulated lord as he was after 30, 60 or 120 days, with nearly everything that he owned.
std::shared_ptr<Role> readLife(int days);
