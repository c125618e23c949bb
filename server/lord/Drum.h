#pragma once

#include "People.h"

// Returns the level of a computer-controlled lord's war drum; 0 if his level is too low for a drum.
int drumLevelOf(const Lord& lord);
