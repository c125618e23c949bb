#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "Hero/HeroTables.h"
#include "Server.h"
#include "items/Items.h"
#include "proto/Hero.pb.h"

// The lord's heroes.
const google::protobuf::RepeatedPtrField<msg::msghero>& heroesOf(Peer& peer);
// By his own id; null when he isn't the lord's.
msg::msghero* findHero(Peer& peer, int64_t uid);
// Tells the client what became of him; false when there is no such hero.
bool changeHero(Peer& peer, int64_t uid, const std::function<void(msg::msghero&)>& change);
// One joins the lord. When he is there already, his pieces come in his place.
void addHero(Peer& peer, int heroId);
// Several who aren't there yet, in one message.
void addHeroes(Peer& peer, const std::vector<int>& heroIds);

constexpr int pieceOf(int heroId) { return heroId + 10000; }

// --- for rules about one hero. They change him in place, and their reply or a push tells what he is like now.

inline constexpr int kNoHero = 10401;
// Refuses when the lord doesn't have him.
msg::msghero& needHero(Peer& peer, int64_t uid);
void pushHero(Peer& peer, const msg::msghero& hero);
// The awakened arm that he leads; null for none.
struct ArmDetailsConfig;
const ArmDetailsConfig* armOf(const msg::msghero& hero);
// What one soldier of the troops that he leads costs.
int soldierPriceOf(const msg::msghero& hero);
// Puts an item of the bag on a hero, 0 for none.
void wearItem(Peer& peer, int64_t itemUid, int64_t heroUid);
// A hero has pairs of lists that belong together: positions and what stands there.
template <class List>
void setAt(List& positions, List& values, int64_t pos, int64_t value) {
    const auto found = std::ranges::find(positions, pos);
    if (found != positions.end()) {
        values[static_cast<int>(found - positions.begin())] = value;
    } else {
        positions.Add(pos);
        values.Add(value);
    }
}

// A feature's part in a reset, before the hero begins anew: it gives back what he has cost there, and takes off what he
// wore.
//
//   const HeroReset training([](Peer&, const msg::msghero& hero) { return trainingCostOf(hero); });
struct HeroReset {
    using Work = std::function<ItemCounts(Peer&, const msg::msghero&)>;
    explicit HeroReset(Work work);
};

// --- slots for skills and runes

template <class Table>
const Table* soltOf(const msg::msghero& hero, int64_t pos) {
    return Table::of(HeroConfig::find(static_cast<int>(hero.type_id()))->quality, pos);
}
// Takes what opening a slot costs. Refuses where there is none, or it is too early.
void payForSolt(Peer& peer, const msg::msghero& hero, const SoltRow* row, int refusal);

// --- the list

// With the counters of what was done with heroes.
msg::msgs10400& heroListOf(Peer& peer);
struct SkillMoves {
    int times = 0;  // from one hero to another, this week
    SAVED_AS("SkillMoves", times);
};
struct PointWash {
    bool isDone = false;  // the day's free one
    SAVED_AS("PointWash", isDone);
};
// The whole list. They wear what is in the bag, so the client has to know that first.
void sendHeroes(Peer& peer);
