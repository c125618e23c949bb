#include <algorithm>

#include "Items.h"
#include "Legions.h"
#include "Tables.h"
#include "proto/Group1.pb.h"

namespace {

constexpr int kNotYet = 10712, kNoLegion = 12201, kNoPower = 12202, kNoFunds = 12205;

struct OwnSciences {
    std::map<int, int> levels;
};
std::map<int, int>& ownOf(Peer& peer) { return peer.role().state<OwnSciences>().levels; }

const Rule<msg::msgc12154> all([](Peer& peer, const msg::msgc12154&) {
    LegionState* legion = legionOf(peer);
    if (!legion) return refuse<msg::msgs12154>(peer, kNoLegion);
    msg::msgs12154 reply;
    for (const auto& troops : rowsOf("TechnologyStructureConfig")) {
        for (const int id : troops["subordinate"]) {
            const auto describe = [&](msg::msggrouptechnology& out, int level) {
                out.set_id(id);
                out.set_main_type(troops["id"]);
                out.set_level(level);
            };
            describe(*reply.add_group_technology(), legion->sciences[id]);
            describe(*reply.add_role_group_technology(), ownOf(peer)[id]);
        }
    }
    peer.send(reply);
});

const Rule<msg::msgc12155> researching([](Peer& peer, const msg::msgc12155& request) {
    LegionState* legion = legionOf(peer);
    if (!legion) return refuse<msg::msgs12155>(peer, kNoLegion);
    const auto& powers = rowsOf("LegionWarPowerConfig");
    const auto power =
        std::ranges::find_if(powers, [](const auto& row) { return row["name"] == "legion_technology_level_up"; });
    const auto& posts = (*power)["power_list"];
    if (std::count(posts.begin(), posts.end(), legion->members.at(peer.role().id).post) == 0)
        return refuse<msg::msgs12155>(peer, kNoPower);
    const auto row = rowOf("TechnologyResearchConfig", "id", request.id());
    if (row.is_null()) return refuse<msg::msgs12155>(peer, kNotYet);
    int& level = legion->sciences[request.id()];
    const auto& costs = row["Research_cost"];
    constexpr int kOffice = 4, kScience = 1009;
    const int limit = static_cast<int>(legion->prerogativeOf(kOffice, kScience));
    if (level >= std::min(limit, static_cast<int>(costs.size()))) return refuse<msg::msgs12155>(peer, kNotYet);
    const int64_t cost = costs[static_cast<size_t>(level)][2];
    if (legion->funds < cost) return refuse<msg::msgs12155>(peer, kNoFunds);
    legion->funds -= cost;
    msg::msgs12155 reply;
    reply.set_id(request.id());
    reply.set_level(++level);
    peer.send(reply);
});

const Rule<msg::msgc12156> raising([](Peer& peer, const msg::msgc12156& request) {
    LegionState* legion = legionOf(peer);
    if (!legion) return refuse<msg::msgs12156>(peer, kNoLegion);
    const auto row = rowOf("TechnologyUpgradeConfig", "id", request.id());
    if (row.is_null()) return refuse<msg::msgs12156>(peer, kNotYet);
    int& level = ownOf(peer)[request.id()];
    const auto next = static_cast<size_t>(level);
    if (next >= row["upgrade_cost"].size() || level >= legion->sciences[request.id()] ||
        attrOf(peer, PlayerAttr::level) < row["level"][next][1])
        return refuse<msg::msgs12156>(peer, kNotYet);
    const auto& cost = row["upgrade_cost"][next];
    if (const int error = spend(peer, {{cost[1], cost[2]}})) return refuse<msg::msgs12156>(peer, error);
    msg::msgs12156 reply;
    reply.set_id(request.id());
    reply.set_level(++level);
    peer.send(reply);
});

}  // namespace
