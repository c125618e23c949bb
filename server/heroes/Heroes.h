#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "Server.h"
#include "items/Items.h"
#include "proto/Hero.names.h"
#include "proto/herotype.pb.h"
#include "shared/heroes/HeroTables.h"

// Returns all heroes of the lord.
const google::protobuf::RepeatedPtrField<msg::msghero>& heroesOf(Peer& peer);
// Returns the hero with this uid, or null if the lord doesn't have him.
msg::msghero* findHero(Peer& peer, int64_t uid);
// Changes a hero and sends him to the client. Returns false if there is no such hero.
bool changeHero(Peer& peer, int64_t uid, const std::function<void(msg::msghero&)>& change);
// Gives a new hero to the lord. If he already has the hero, he gets fragments instead.
void addHero(Peer& peer, int heroId);
// Gives fragments instead of a hero or a beast that the lord already has, and sends a message that announces them.
void givePieces(Peer& peer, int pieceId, int64_t count);
// Gives several heroes in one message. The lord must not have any of them yet.
void addHeroes(Peer& peer, const std::vector<int>& heroIds);

// Replaces each id that isn't in HeroConfig with the nearest one that is there and not in the list. An empty position
// stays 0, and an id becomes 0 if no hero is left. Call this for heroes from server/data, from saved worlds and from
// code, because the final tables can have other heroes.
std::vector<int> nearestHeroes(std::vector<int> ids);

constexpr int pieceOf(int heroId) { return heroId + 10000; }

// --- a single hero; a rule that changes him directly can send him with pushHero()

inline constexpr int kNoHero = 10401;
// Returns the hero. Refuses the request if the lord doesn't have him.
msg::msghero& needHero(Peer& peer, int64_t uid);
void pushHero(Peer& peer, const msg::msghero& hero);
struct ArmDetailsConfig;
// Returns the awakened troop that the hero leads, or null.
Found<ArmDetailsConfig> armOf(const msg::msghero& hero);
// Returns the price of one soldier of the hero's troop type.
int soldierPriceOf(const msg::msghero& hero);
// Stores in the bag which hero wears the item; 0: none.
void wearItem(Peer& peer, int64_t itemUid, int64_t heroUid);
// Sets the value of a position. A hero stores positions and their values in two parallel lists.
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

// The part of a feature in the reset of a hero. The function runs before the hero loses his growth. It returns the
// items that the lord gets back. It can also take off items that the hero can't keep. An example:
//
//   const HeroReset growth([](Peer&, const msg::msghero& hero) { return costOf(hero); });
struct HeroReset {
    using Work = std::function<ItemCounts(Peer&, const msg::msghero&)>;
    explicit HeroReset(Work work);
};

// --- slots for skills and runes

template <class Table>
Found<Table> soltOf(const msg::msghero& hero, int64_t pos) {
    return Table::of(HeroConfig::find(hero.type_id())->quality, pos);
}
// Takes the price for opening a slot. Refuses the request if there is no such slot or if the hero doesn't meet its
// conditions.
void payForSolt(Peer& peer, const msg::msghero& hero, Found<SoltRow> row, int refusal);

// --- the list of heroes

// Returns the message with all heroes, which also contains counters such as the number of resets.
msg::msgs10400& heroListOf(Peer& peer);
struct SkillMoves {
    int times = 0;  // transfers of passive skills in this week
    SAVED_AS("SkillMoves", times);
};
struct PointWash {
    bool isDone = false;  // whether today's free reset of the points has been used
    SAVED_AS("PointWash", isDone);
};
// Sends all heroes. The client must already have the bag, because the heroes refer to the items that they wear.
void sendHeroes(Peer& peer);
