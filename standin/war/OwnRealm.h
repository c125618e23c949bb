#pragma once

#include "war/Realm.h"

// The open world as one lord meets it. While he is there his client knows the map's id and type.
Realm* realmOf(Peer& peer);  // null: he is on no map
// What a lord holds of these comes with him to his next map, and what is left of it comes back.
inline constexpr int kSilver = 108, kFood = 109;
void beginRealm(Peer& peer, Realm::Setup setup);
void endRealm(Peer& peer);
// A hero's card makes him free in the client. Who is out is told to be so again, behind it.
void repeatHeroStates(Peer& peer);
