#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Server.h"
#include "proto/type.pb.h"

// Everybody else on the server, from data/people.json. Whatever shows other lords takes them from here, so that the
// player meets the same names everywhere:
//
//   for (const Lord& lord : lords()) describe(lord, *reply.add_member_list());
//
// Who belongs to which legion changes while the server runs: Legions.h knows it, of players and of everybody else.

struct Lord {
    int64_t id = 0;
    std::string name;
    int icon = 0;
    double days = 0;  // that he has played; what follows from them says careerOf() in Careers.h
    int level = 0, tier = 0;
    int64_t power = 0;
    FIELDS(id, name, icon, days, level, tier, power);
    // His own six; of five line-ups no two share one.
    std::vector<int> heroes(int lineUp = 1) const;
    // Of a day how much he plays. Every third lord only comes to talk, so that newcomers meet some of their own level
    // in later months, too, and every third one plays each day.
    double pace() const { return static_cast<double>(id % 3) / 2; }
};
// A legion as the server begins with it.
struct FirstLegion {
    int64_t id = 0;
    std::string name;
    int level = 0;
    int64_t leader = 0;  // the lord who leads it
    std::vector<const Lord*> members;
};

const std::vector<Lord>& lords();  // those who are known everywhere; legions have more members
// Whom beginners meet in ranked matches. They belong to no legion and stay as their table has them.
const std::vector<Lord>& warlords();
std::vector<const Lord*> allLords();  // with the others of legions and matches
const std::vector<FirstLegion>& firstLegions();
// Null when there is none.
const Lord* findComputerLord(int64_t id);
std::string commonName(size_t number);  // of somebody nobody knows; 5600 differ
int commonPortrait(size_t number);      // his; neighbours look different
inline constexpr size_t kLordsWithoutLegion = 40;
const Lord* findLordWithoutLegion(size_t number);  // somebody who began without a legion, by a running number
std::shared_ptr<Role> findRole(int64_t id);        // a player's lord, whether he plays or not
// Does something as that lord, who may be away; false when no player has one of this id.
bool asPlayer(int64_t id, const std::function<void(Peer&)>& work);
void asEachPlayer(const std::function<void(Peer&)>& work);   // the same as each of them
void forEachPlayer(const std::function<void(Peer&)>& work);  // now

int otherServer(int own);  // one of those that are listed

Lord lordOf(Peer& peer);                   // as the others see him, but for his power: powerOf() in contests/Ladder.h
std::optional<Lord> findLord(int64_t id);  // a player's, too

// Whom the lord has made friends with and hasn't blocked.
std::vector<Lord> friendsOf(Peer& peer);
bool hasBlocked(int64_t id, int64_t other);  // a player's lord has
bool hasGone(int64_t id);  // a player who has closed the game, and doesn't only look for his connection
// Everybody has his hours: most come in the evening, few at night.
bool isOnline(int64_t id, int64_t time = now());

void describe(const Lord& lord, msg::msgrolebase& out);
