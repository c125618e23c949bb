#include <algorithm>
#include <optional>

#include "Grades/RatingTables.h"
#include "Legion/FamilyPowerConfig.h"
#include "Tables.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "proto/Group1.pb.h"
#include "war/WarClock.h"

// What a legion pledges to do in the legion war. Each lord has a war of his own, so he has a pledge of his own, too.

namespace {

constexpr int kPledges = 11, kLegionWar = 1;
constexpr int kNotNow = 13086, kNotReached = 13089;
const std::vector<int> kOffer{1, 6, 11}, kEmperorOffer{101, 106, 111};  // one of each grade

struct Pledge {
    int id = 0;  // 0: none is chosen
    bool isPaid = false;
    // Whether there is a choice, and how the reward stands, as the client knows it; nothing before it has asked.
    std::optional<std::pair<bool, int>> told;
    KEPT("Pledge", id, isPaid);
};

bool isOffered() { return warPhaseOf(kLegionWar).state >= KingWarBtnState::kPrepare; }

enum RewardState {
    kReady = 1,
    kNotEarned = 2,
    kTaken = 3
};
RewardState stateOf(Peer& peer) {
    const Pledge& pledge = thisWeek<Pledge>(peer);
    if (pledge.isPaid) return kTaken;
    return pledge.id != 0 && missionState(peer, kPledges, pledge.id) == MissionState::kFinished ? kReady : kNotEarned;
}

void sendPledge(Peer& peer) {
    Pledge& pledge = thisWeek<Pledge>(peer);
    pledge.told = {isOffered(), stateOf(peer)};
    msg::msgs12150 reply;
    reply.set_id(pledge.id);
    reply.set_reward_state(pledge.told->second);
    if (pledge.told->first) {
        reply.mutable_task_list()->Assign(kOffer.begin(), kOffer.end());
        reply.mutable_task_list2()->Assign(kEmperorOffer.begin(), kEmperorOffer.end());
    }
    peer.send(reply);
}

const MissionLine pledges({.type = kPledges,
                           .hasOwnClaim = true,
                           .table = missionsOf<LegionAdvancedTaskConfig>,
                           .since = MissionLine::Since::ThisWeek,
                           .offer = [](Peer& peer) {
                               const int id = thisWeek<Pledge>(peer).id;
                               return id == 0 ? std::vector<int>() : std::vector<int>{id};
                           }});

// The choice and its reward come without a question.
const RoleRule news(nullptr, [](Peer& peer) {
    const auto& told = thisWeek<Pledge>(peer).told;
    if (told && *told != std::pair<bool, int>(isOffered(), stateOf(peer))) sendPledge(peer);
});

const Rule info([](Peer& peer, const msg::msgc12150&) { sendPledge(peer); });

const Rule choice([](Peer& peer, const msg::msgc12151& request, msg::msgs12151& reply) {
    refuseIf(lacksPower(peer, &FamilyPowerConfig::select));
    Pledge& pledge = thisWeek<Pledge>(peer);
    const bool isInTime = warPhaseOf(kLegionWar).state == KingWarBtnState::kPrepare;
    if (!isInTime || pledge.id != 0 || std::ranges::count(kOffer, request.id()) == 0) refuse(kNotNow);
    pledge.id = request.id();
    reply.set_id(pledge.id);
});

const Rule claim([](Peer& peer, const msg::msgc12152&, msg::msgs12152& reply) {
    if (stateOf(peer) != kReady) refuse(kNotReached);
    Pledge& pledge = thisWeek<Pledge>(peer);
    pledge.isPaid = true;
    pledge.told = {true, kTaken};
    const ItemCounts reward = LegionAdvancedTaskConfig::find(pledge.id)->reward;
    giveItems(peer, reward);
    describe(reward, *reply.mutable_reward_list());
    reply.set_reward_state(kTaken);
});

}  // namespace
