#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Metadatas/TableRows.h"
#include "Server.h"
#include "proto/type.names.h"

// The other lords on the server. Most are computer-controlled: some come from server/data/people.json and
// MatchNpcConfig, the others are generated. Features that show other lords use these functions, so that the player
// meets the same names everywhere:
//
//   for (const Lord& lord : lords()) describe(lord, *reply.add_member_list());
//
// legion/Legions.h tells which legion a lord belongs to, because lords can change their legion.

struct Lord {
    int64_t id = 0;
    std::string name;
    int icon = 0;
    // Days of progress, from which careerOf() in Careers.h derives level, tier and power; 0 for players' lords.
    double days = 0;
    int level = 0, tier = 0;
    int64_t power = 0;
    FIELDS(id, name, icon, days, level, tier, power);
    // Returns the six heroes of one of his line-ups, from 1 to 5. No hero is in two line-ups.
    std::vector<int> heroes(int lineUp = 1) const;
    // Returns how many days of progress he makes per day: 0, 0.5 or 1. A third of the lords make no progress, so that
    // newcomers still meet lords of their own level after months.
    double pace() const { return static_cast<double>(id % 3) / 2; }
    bool operator==(const Lord&) const = default;
};
// A legion as it is when the server opens.
struct FirstLegion {
    int64_t id = 0;
    std::string name;
    int level = 0;
    int64_t leader = 0;  // id of a lord
    std::vector<const Lord*> members;
};

const std::vector<Lord>& lords();  // the lords in server/data/people.json
// Opponents of beginners in ranked matches, from MatchNpcConfig. They belong to no legion and make no progress.
const std::vector<Lord>& warlords();
std::vector<const Lord*> allLords();  // lords() and the generated lords
const std::vector<FirstLegion>& firstLegions();
Found<Lord> findComputerLord(int64_t id);
std::string commonName(size_t number);  // one of 5600 names, for generated lords and guards
int commonPortrait(size_t number);      // neighbouring numbers have different portraits
inline constexpr size_t kLordsWithoutLegion = 40;
const Lord* findLordWithoutLegion(size_t number);  // a lord who was in no legion when the server opened
std::shared_ptr<Role> findRole(int64_t id);        // a player's lord, also while he is offline; null if there is none
// Runs `work` for a player's lord, even if he is offline. Returns false if no player has a lord with this id.
bool asPlayer(int64_t id, const std::function<void(Peer&)>& work);
void asEachPlayer(const std::function<void(Peer&)>& work);   // like asPlayer(), for the lords of all players
void forEachPlayer(const std::function<void(Peer&)>& work);  // only for players who are online

int otherServer(int own);  // returns another server of the server list

// As other players see him, but without his fight power; for that, see powerOf() in battle/LineUps.h.
Lord lordOf(Peer& peer);
std::optional<Lord> findLord(int64_t id);  // also finds players' lords
std::optional<Lord> findLord(const std::string& name);
// Returns the current data of a lord that was stored earlier. Since then, a player can have renamed him, for example.
// Returns `stored` if the lord no longer exists.
Lord currentLord(const Lord& stored);
std::string currentName(int64_t id, const std::string& stored);  // like currentLord(), if only the name was stored

// Returns the lord's friends, without those whom he has blocked.
std::vector<Lord> friendsOf(Peer& peer);
bool hasBlocked(int64_t id, int64_t other);  // true if the player's lord `id` has blocked `other`
// True if a player has been offline for 30 seconds; until then, he may only have lost his connection.
bool hasGone(int64_t id);
// For computer-controlled lords, this depends on the time of day: most are online in the evening, few at night.
bool isOnline(int64_t id, int64_t time = now());

void describe(const Lord& lord, msg::msgrolebase& out);
