#pragma once

#include "Report/Report.h"
#include "war/War.h"

class Peer;
struct Role;

// What a war needs of the game, as this lord has it. The fights in it are reports of that type.
std::shared_ptr<WarOffice> makeWarOffice(Role& role, int64_t (*fightTime)(), ReportType type);

// The legion war as one lord meets it this week.
int64_t legionWarFightTime();                     // when this week's fighting begins, after a while of peace on the map
bool fightsInLegionWar(Peer& peer);               // now: his legion was signed up
War& warOf(Peer& peer);                           // begins it
const War* findWar(Peer& peer);                   // null before it has begun
std::vector<WarLegion> warLegionsOf(Peer& peer);  // his own first
