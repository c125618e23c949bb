#pragma once

#include <map>

#include "People.h"
#include "activities/Missions.h"

// How far a lord has come. Whoever shows or ranks others takes it from here, so that they are lords like the player:
//
//   for (const Lord& lord : lords()) compare(careerOf(lord).timesDone(ProgressType::kHeroRecruited), lord);
//   asEachPlayer([&](Peer& player) { compare(careerOf(player).timesDone(ProgressType::kHeroRecruited), lordOf(player));
//   });
//
// Of those whom nobody plays it is what one had who lived by himself so many days (DailyLife.h). The command "careers"
// lets him live, and writes data/careers.json anew.
struct Career {
    double days = 0;
    int level = 1, tier = 1;
    int64_t power = 0;                     // of his best line-up
    std::map<ProgressType, int64_t> done;  // since he began, what careerOf(Peer&) counts
    FIELDS(days, level, tier, power, done);

    int64_t timesDone(ProgressType progressType) const;
};

Career careerOf(const Lord& lord);
Career careerOf(Peer& peer);
int64_t doneSince(const Lord& lord, ProgressType progressType, int64_t time);

// One who does as well as most.
Career careerAfter(double days);
double daysTo(int level);  // that he needed
// Whom many fight grows with those who come; 1 a month after the server opened.
double growthOfServer();
// All that he had after 30, 60 or 120 days, as the command has kept it.
std::shared_ptr<Role> readLife(int days);
