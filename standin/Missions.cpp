#include "Missions.h"

void countMission(Peer&, Deed, int64_t, int64_t) {}
