#pragma once

#include <cstdint>

#include "shared/lord/PlayerAttr.h"

class Peer;

// Gives the lord a look, for example a portrait or a frame, for the time in its table.
void grantLook(Peer& peer, PlayerEffectType kind, int id);
int frameOf(int64_t lord);  // the frame of his portrait; 0: none, also for computer-controlled lords
