#pragma once

#include <functional>
#include <vector>

#include "Server.h"
#include "proto/Hero.pb.h"

// The lord's heroes.
const google::protobuf::RepeatedPtrField<msg::msghero>& heroesOf(Peer& peer);
// By his own id; null when he isn't the lord's.
const msg::msghero* findHero(Peer& peer, int64_t uid);
// Tells the client what became of him; false when there is no such hero.
bool changeHero(Peer& peer, int64_t uid, const std::function<void(msg::msghero&)>& change);
// One joins the lord. When he is there already, his pieces come in his place.
void addHero(Peer& peer, int heroId);
// Several who aren't there yet, in one message.
void addHeroes(Peer& peer, const std::vector<int>& heroIds);

constexpr int pieceOf(int heroId) { return heroId + 10000; }

// The whole list. They wear what is in the bag, so the client has to know that first.
void sendHeroes(Peer& peer);
