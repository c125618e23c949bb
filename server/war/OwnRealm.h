#pragma once

#include "war/Realm.h"

// Connects a player with the map on which he fights: a match (争霸赛) or the emperor war (皇帝战). While he is on a
// map, his attributes map_id and map_type tell the client which one.
Realm* realmOf(Peer& peer);        // null if he is on no map
RealmPlayer& selfOf(Peer& peer);   // his record on the map; refuses the request if he is on no map
RealmPlayer asRealmPlayer(Peer&);  // a new record for Realm::Setup
// Items that a player takes to the map. endRealm() returns them, or what is left on the map if this is less.
inline constexpr int kSilver = 108, kFood = 109;  // rows of ItemConfig
void enterRealm(Peer& peer, Realm& realm);
void endRealm(Peer& peer);  // ends the match or war for this player only
// After getting a hero's data, the client may mark him as free, although he is in a town or on a march. Does nothing if
// the player is on no map.
void sendHeroStates(Peer& peer);
