/*
 * Lets a lord study technologies, either over time or at once for diamonds. A technology is being
 * studied while its end_time is above 0, and finish() raises its level and clears the times. The
 * requests first work out an error code, which includes the payment, and pass it to answer(). That
 * refuses, or replies and then does the work, so the pushes of tell() follow the reply.
 */
#include <algorithm>
#include <map>

#include "Buildings.h"
#include "Items.h"
#include "Missions.h"
#include "Tables.h"
#include "proto/Building.pb.h"

// The academy studies one technology at a time. What changes goes out after the reply.

namespace {

constexpr int kBusy = 11511, kNotMet = 11512;

struct Academy {
    std::map<int, msg::msgtech> techns;
};

// The first access creates an entry at level 0 for each row of the table, so the others can look
// up any known id.
Academy& academyOf(Peer& peer) {
    Academy& academy = peer.role().state<Academy>();
    if (!academy.techns.empty()) return academy;
    for (const auto& row : rowsOf("TerrTechnsConfig")) academy.techns[row["id"]].set_id(row["id"]);
    return academy;
}

// Technology 101 at level 3 has the row 50000000 + 10100 + 3 = 50010103. The callers take a null
// result as a level that doesn't exist.
nlohmann::json levelOf(const msg::msgtech& techn, int level) {
    return rowOf("TerrTechnQueueConfig", "id", 50000000 + techn.id() * 100 + level);
}

// Layer 0 asks for a level of the building. Any other asks for the sum of all levels in that
// layer, which is the third and fourth digit of the id from the right: 10203 belongs to layer 2.
bool isMet(Peer& peer, const nlohmann::json& row) {
    const int layer = row["upcondition"][0], needed = row["upcondition"][1];
    if (layer == 0) return buildingLevel(peer, TerrBuildType::kTaiXueYuan) >= needed;
    int sum = 0;
    for (const auto& [id, techn] : academyOf(peer).techns) {
        if (id / 100 % 100 == layer) sum += techn.level();
    }
    return sum >= needed;
}

// Takes what the next level costs, and so many diamonds; gives the error when that can't be.
int payLevel(Peer& peer, const msg::msgtech& techn, int64_t diamonds = 0) {
    const auto next = levelOf(techn, techn.level() + 1);
    // Row 0 holds the condition of the technology itself, the next row that of the level. All is
    // checked before spend(), so a refusal here costs nothing.
    if (next.is_null() || techn.end_time() > 0 || !isMet(peer, levelOf(techn, 0)) || !isMet(peer, next)) return kNotMet;
    ItemCounts costs = next["upcost"];
    costs.emplace_back(Item::diamond, diamonds);
    return spend(peer, costs);
}

void tell(Peer& peer, const msg::msgtech& techn) {
    msg::msgs11513 push;
    *push.add_tech_list() = techn;
    peer.send(push);
}

void finish(Peer& peer, msg::msgtech& techn) {
    techn.set_level(techn.level() + 1);
    techn.set_state(0);
    techn.set_start_time(0);
    techn.set_end_time(0);
    tell(peer, techn);
}

void tellAll(Peer& peer) {
    msg::msgs11512 list;
    for (const auto& [id, techn] : academyOf(peer).techns) *list.add_tech_list() = techn;
    peer.send(list);
}

// Finishes what has run out in the meantime; the comparison with 0 leaves out technologies that
// nobody studies.
const RoleRule studies(nullptr, [](Peer& peer) {
    for (auto& [id, techn] : academyOf(peer).techns) {
        if (techn.end_time() > 0 && techn.end_time() <= now()) finish(peer, techn);
    }
});
const Rule<msg::msgc11512> asked([](Peer& peer, const msg::msgc11512&) { tellAll(peer); });

template <class Reply, class Work>
void answer(Peer& peer, int technId, int error, Work work) {
    if (error != 0) return refuse<Reply>(peer, error);
    Reply reply;
    reply.set_tech_id(technId);
    peer.send(reply);
    // at() finds the entry, because the callers give error 0 only for an id they have found.
    work(academyOf(peer).techns.at(technId));
}

const Rule<msg::msgc11511> study([](Peer& peer, const msg::msgc11511& request) {
    auto& techns = academyOf(peer).techns;
    const bool isBusy = std::ranges::any_of(techns, [](const auto& entry) { return entry.second.end_time() > 0; });
    const auto techn = techns.find(request.tech_id());
    // Payment is the last step of this chain, so a busy academy or an unknown id takes nothing.
    const int error = isBusy ? kBusy : techn == techns.end() ? kNotMet : payLevel(peer, techn->second);
    answer<msg::msgs11511>(peer, request.tech_id(), error, [&](msg::msgtech& begun) {
        begun.set_state(static_cast<int>(TerrObjectState::kUpdating));
        begun.set_start_time(now());
        // The next level has a row, since payLevel() has refused otherwise.
        begun.set_end_time(now() + levelOf(begun, begun.level() + 1)["uptime"].get<int64_t>());
        tell(peer, begun);
        countMission(peer, Deed::kStudied);
    });
});

// Pays for the seconds that are left. No mission is counted, because the study was counted when it
// began.
const Rule<msg::msgc11514> finishNow([](Peer& peer, const msg::msgc11514& request) {
    auto& techns = academyOf(peer).techns;
    const auto techn = techns.find(request.tech_id());
    const bool isStudied = techn != techns.end() && techn->second.end_time() > 0;
    const int64_t price = isStudied ? TerrFormula::kTechnAccSkipCost(techn->second.end_time() - now()) : 0;
    const int error = isStudied ? spend(peer, {{Item::diamond, price}}) : kNotMet;
    answer<msg::msgs11514>(peer, request.tech_id(), error, [&](msg::msgtech& done) { finish(peer, done); });
});

// Pays the usual costs and the skip price of the whole duration in one go. It doesn't ask whether
// the academy is busy, so it works beside another study, but payLevel() refuses the technology
// that is being studied itself.
const Rule<msg::msgc11525> studyNow([](Peer& peer, const msg::msgc11525& request) {
    auto& techns = academyOf(peer).techns;
    const auto techn = techns.find(request.tech_id());
    const auto next = techn == techns.end() ? nlohmann::json() : levelOf(techn->second, techn->second.level() + 1);
    const int error =
        next.is_null() ? kNotMet
                       : payLevel(peer, techn->second, TerrFormula::kTechnAccSkipCost(next["uptime"].get<int64_t>()));
    answer<msg::msgs11525>(peer, request.tech_id(), error, [&](msg::msgtech& done) {
        finish(peer, done);
        countMission(peer, Deed::kStudied);
    });
});

}  // namespace
