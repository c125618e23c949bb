/*
 * Sends the lord his own record, renames him, and pays the reward of a feature once after its
 * condition is met. All of it works on the info message of the role, which also holds the ids of
 * the features already paid, so the client learns them with the record.
 */
#include <algorithm>

#include "Buildings.h"
#include "Items.h"
#include "Tables.h"
#include "Tier.h"

namespace {

const Rule<msg::msgc10200> info([](Peer& peer, const msg::msgc10200&) {
    if (peer.hasRole()) peer.send(peer.role().info);
});

const Rule<msg::msgc10210> rename([](Peer& peer, const msg::msgc10210& request) {
    if (!peer.hasRole()) return;
    peer.role().info.set_name(request.name());
    msg::msgs10210 reply;
    reply.set_name(request.name());
    peer.send(reply);
});

// What a feature pays when it has opened, once.
bool isOpen(Peer& peer, const nlohmann::json& notice) {
    const int needed = notice["open_level"];
    // The kind decides what open_level is measured against: the lord's level, that of a building,
    // or the current tier.
    switch (notice["open_condition"].get<int>()) {
        case 1: return peer.role().info.level() >= needed;
        case 2: return buildingLevel(peer, TerrBuildType::kGuanfu) >= needed;
        case 3: return tierOf(peer).now >= needed;
        default: return true;  // by the day
    }
}
const Rule<msg::msgc10216> opening([](Peer& peer, const msg::msgc10216& request) {
    constexpr int kNotOpen = 10216;
    auto& taken = *peer.role().info.mutable_system_open_reward();
    const nlohmann::json notice = rowOf("FunctionNoticeConfig", "id", request.id());
    // The null test must come first, because isOpen reads columns of the row.
    if (notice.is_null() || !isOpen(peer, notice) || std::ranges::find(taken, request.id()) != taken.end())
        return refuse<msg::msgs10216>(peer, kNotOpen);
    // Noted even if the row has no reward, so a second request is refused either way.
    taken.Add(request.id());
    if (notice.contains("reward")) giveItems(peer, notice["reward"]);
    msg::msgs10216 reply;
    reply.set_id(request.id());
    peer.send(reply);
});

}  // namespace
