#include "war/LegionWar.h"

#include "Commands.h"
#include "Tables.h"
#include "war/WarClock.h"
#include "war/WarSignUp.h"

// The legion war's sign-up.

namespace {

constexpr int kPlayType = 1;

struct SignUp : WarSignUp {
    KEPT_AS("SignUp")
    // What he knows since his login: the phase, how many responded, how the war stands.
    std::optional<std::tuple<KingWarBtnState, int, int>> told;
};

WarSignUpRun runOf(Peer& peer) {
    return {peer, kPlayType, argOf("legion_war_personal"),
            [](Peer& player) -> WarSignUp& { return player.role().state<SignUp>(); }};
}

msg::msgs13519 result(Peer& peer) {
    const WarSignUpRun run = runOf(peer);
    auto reply = run.standing<msg::msgs13519>(findWar(peer));
    for (auto& role : *reply.mutable_role_rank_info()->mutable_role_list()) {
        if (role.id() == peer.role().id) role.set_level(lordOf(peer).level);
    }
    return reply;
}

// Who didn't enter the war of his legion sees how it has ended, too.
void lookOn(Peer& peer) {
    if (findWar(peer) || runOf(peer).state() != KingWarBtnState::kEnd || !runOf(peer).isSignedUp()) return;
    warOf(peer);
    liveOnMaps(peer);
}

// What no screen asks for. The number of responses only counts while the legion signs up.
void tell(Peer& peer) {
    lookOn(peer);
    const WarSignUpRun run = runOf(peer);
    const msg::msgs13519 standing = result(peer);
    peer.role().state<SignUp>().told = {run.state(), run.responses(), standing.can_fight()};
    if (run.state() == KingWarBtnState::kSignUp) peer.send(run.responsesInfo<msg::msgs13518>());
    if (run.state() >= KingWarBtnState::kPrepare) peer.send(standing);
}

const RoleRule news(tell, [](Peer& peer) {
    lookOn(peer);
    const auto& told = peer.role().state<SignUp>().told;
    const WarSignUpRun run = runOf(peer);
    if (told && *told != std::tuple(run.state(), run.responses(), result(peer).can_fight())) tell(peer);
});

const Rule info([](Peer& peer, const msg::msgc13517&) {
    peer.send(runOf(peer).info<msg::msgs13517>());
    tell(peer);
});

const Rule respond([](Peer& peer, const msg::msgc13518&) {
    WarSignUpRun run = runOf(peer);
    run.respond();
    peer.send(run.responsesInfo<msg::msgs13518>());
});

const Rule standing([](Peer& peer, const msg::msgc13519&) { peer.send(result(peer)); });

// So many comrades respond.
const Command comrades("comrades", [](Peer& peer, int count) { peer.role().state<SignUp>().comrades = count; });

}  // namespace

int64_t legionWarFightTime() {
    return timeThisWeek(warWeekOf(kPlayType).fight_start_time) + argOf("legion_city_propect_time");
}
bool fightsInLegionWar(Peer& peer) {
    const WarSignUpRun run = runOf(peer);
    return run.state() == KingWarBtnState::kFight && run.isSignedUp();
}
