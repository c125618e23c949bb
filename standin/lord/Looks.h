#pragma once

#include <cstdint>

#include "Player/PlayerAttr.h"

class Peer;

// A portrait, a frame or the like that he has earned, for the time that its row names.
void grantLook(Peer& peer, PlayerEffectType kind, int id);
int frameOf(int64_t lord);  // round his portrait; 0: none, as with all of the computer's
