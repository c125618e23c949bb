#pragma once

#include "People.h"

// The level of the war drum of a lord whom nobody plays; 0: he has none yet.
int drumLevelOf(const Lord& lord);
