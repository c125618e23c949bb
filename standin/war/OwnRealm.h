#pragma once

#include "war/Realm.h"

// A lord's way to the open world. While he is there his client knows the map's id and type.
Realm* realmOf(Peer& peer);        // null: he is on no map
RealmPlayer& selfOf(Peer& peer);   // on it; refuses who is on none
RealmPlayer asRealmPlayer(Peer&);  // as he is when it begins
// What a lord holds of these comes with him to the map, and what is left of it comes back.
inline constexpr int kSilver = 108, kFood = 109;
void enterRealm(Peer& peer, Realm& realm);
void endRealm(Peer& peer);  // for him
// A hero's card makes him free in the client. Who is out is told to be so again, behind it.
void repeatHeroStates(Peer& peer);
