#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "battle/Fight.h"
#include "items/Items.h"
#include "proto/legiontype.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/social/ChatTypes.h"

enum class ProgressType;  // see MissionTypes.h

// Error codes that matches and all wars share. WarError and RealmError have the others.
enum WarStoreError {
    kNoFood = 11102,
    kNoCoins = 11103,
};

struct WarHero {
    msg::legioncard card;  // without the current number of soldiers
    FightHero fighter;
    int soldierPrice = 1;  // coins per soldier
};

// A player in a war or a match. The struct stores only his id and finds his data whenever a function is called, so a
// war can be saved with its players. All functions also work while he is offline, but then messages and chat lines are
// lost. Derived structs add the data of a war. RealmPlayer, for example, begins like this:
//
//   struct RealmPlayer : WarPlayer {
//       std::vector<int64_t> heroes = {};
//       ...
//       MORE_FIELDS(WarPlayer, heroes, ...);
//   };
struct WarPlayer {
    int64_t id = 0;
    FIELDS(id);

    void send(const google::protobuf::Message& message) const;
    // Writes a system message in his chat. A ChatType::kBroadcast also moves across the screen.
    void announce(std::string news, ChatType type = ChatType::kText) const;
    // A member writes in the legion's chat; only this player gets it.
    void say(const msg::msgrolebase& member, const std::string& text) const;

    std::optional<WarHero> hero(int64_t uid) const;  // nothing for a deputy or an unknown id
    void addTeamBonuses(FightSide& side) const;      // of his bonds, beast and drum

    int pay(int itemId, int64_t count) const;  // returns 0, or the error code for what is missing
    void give(const ItemCounts& items) const;
    void mail(const std::string& title, const std::string& text, const ItemCounts& rewards) const;
    void mailUnopened(const ItemCounts& boxes) const;  // rewards that he hasn't collected in time
    void addPrestige(int64_t prestige) const;          // for him and his legion
    void count(ProgressType progressType, int64_t key, int64_t amount) const;  // for his missions
    // Counts an achievement of a computer-controlled member for the missions that the legion shares.
    void countFromMember(ProgressType progressType, int64_t amount) const;
};

// Returns the six heroes with the highest levels, without deputies. Squad 2 consists of the next six, and so on.
std::vector<int64_t> bestHeroes(Peer& peer, size_t squad = 1);
// Returns the six heroes who guard neutral cities and towns.
std::vector<int> neutralGuards();
// True if HeroConfig contains all heroes of this list. A saved war can have others.
template <class Heroes>
bool areKnown(const Heroes& heroes) {
    return std::ranges::all_of(heroes, [](const auto& hero) { return HeroConfig::find(hero.card_type()) != nullptr; });
}
