#pragma once

#include <string>
#include <vector>

#include "Server.h"
#include "proto/type.pb.h"

// Everybody else on the server, from data/people.json. Whatever shows other lords or legions takes them from here, so
// that the player meets the same names everywhere:
//
//   for (const Lord& lord : lords()) describe(lord, *reply.add_member_list());

struct Lord {
    int64_t id = 0;  // from 1; the first 11 are the computer's in ranked matches
    std::string name;
    int icon = 0, level = 0, tier = 0;
    int64_t power = 0;
    int64_t legion = 0;
    FIELDS(id, name, icon, level, tier, power, legion);
    // The fixed heroes of his country, strongest first.
    std::vector<int> heroes() const;
};
struct Legion {
    int64_t id = 0;
    std::string name;
    int level = 0;
    int64_t leader = 0;  // the lord who leads it
    std::vector<const Lord*> members() const;
};

const std::vector<Lord>& lords();  // those who are known everywhere; legions have more members
const std::vector<Legion>& legions();
// Null when there is none.
const Lord* findLord(int64_t id);
const Lord* findLoner(size_t number);  // somebody without a legion, by a running number
const Legion* findLegion(int64_t id);

// The player's own lord, as the others see him. His power is known to the client alone.
Lord lordOf(Peer& peer);

void describe(const Lord& lord, msg::msgrolebase& out);
// His place in his legion; nothing when he has none.
void describe(const Lord& lord, msg::msgrolegroup& out);
