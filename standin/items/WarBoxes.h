#pragma once

#include "Server.h"

// The boxes that matches and missions pay with lie in six slots until they are opened.
inline constexpr int kWarBoxSlots = 6;

// A row of WarBoxConfig, into the first free slot. False when there is none. The client asks for them by itself.
bool addWarBox(Peer& peer, int id);
void leaveWarBox(Peer& peer, int id);  // without a free slot it waits for the next one
