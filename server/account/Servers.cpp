/*
 * Assigns lords and legions to servers and looks up the servers' names. Players carry their server
 * in their role; for others the remainder of a number decides, so the answer needs no storage. A
 * lord's legion goes before his own number, which keeps its computer-controlled members together.
 */
#include "account/Servers.h"

#include <map>

#include "legion/Legions.h"
#include "proto/Login.pb.h"

static bool isElsewhere(int64_t number) { return number % 4 == 1; }
static int serverBy(Peer& viewer, int64_t number) {
    const int own = viewer.role().serverId, other = otherServer(own);
    // For example, 10 stays on the viewer's server, 9 (9 % 8 == 1) goes to `other`, and 13 (13 % 8
    // == 5) to otherServer(other).
    return !isElsewhere(number) ? own : number % 8 == 1 ? other : otherServer(other);
}

bool isOfAnotherServer(int64_t roleId) {
    const LegionState* legion = legionOf(roleId);
    return isElsewhere(legion ? legion->id : roleId);
}

int serverOfLegion(Peer& viewer, int64_t legionId) {
    if (const LegionState* own = legionOf(viewer); own && own->id == legionId) return viewer.role().serverId;
    const auto known = allLegions().find(legionId);
    const auto player = known != allLegions().end() && hasPlayer(known->second)
                            ? findRole(known->second.members.rbegin()->first)
                            : nullptr;
    return player ? player->serverId : serverBy(viewer, legionId);
}

int serverOf(Peer& viewer, int64_t roleId) {
    if (const auto player = findRole(roleId)) return player->serverId;
    const LegionState* legion = legionOf(roleId);
    return legion ? serverOfLegion(viewer, legion->id) : serverBy(viewer, roleId);
}

const std::string& serverName(int id) {
    static std::map<int, std::string> names;
    if (names.empty()) {
        for (const auto& message : readMessages("servers")) {
            for (const auto& server : static_cast<const msg::msgs10000&>(*message).server_list())
                names[server.id()] = server.name();
        }
    }
    // An unknown id gets an empty entry, so there is a string to refer to.
    return names[id];
}
