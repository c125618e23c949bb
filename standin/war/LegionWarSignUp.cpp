/*
 * Ties the shared sign-up for weekly wars to the legion war: runOf joins the lord, the play type
 * and his saved SignUp, and the rules answer from that. It also tells the war when fighting starts
 * and who may enter.
 */
#include "war/LegionWar.h"

#include "Commands.h"
#include "Tables.h"
#include "war/WarClock.h"
#include "war/WarSignUp.h"

// The legion war's sign-up.

namespace {

constexpr int kPlayType = 1;

// A type of its own, so that this sign-up has its own place in the role's state.
struct SignUp : WarSignUp {
    KEPT_AS("SignUp")
};

WarSignUpRun runOf(Peer& peer) {
    return {peer, kPlayType, argOf("legion_war_personal"),
            [](Peer& player) -> WarSignUp& { return player.role().state<SignUp>(); }};
}

msg::msgs13519 result(Peer& peer) {
    const WarSignUpRun run = runOf(peer);
    auto reply = run.standing<msg::msgs13519>(findWar(peer));
    for (auto& role : *reply.mutable_role_rank_info()->mutable_role_list()) {
        // The ranking gets his present level in place of the one it came with.
        if (role.id() == peer.role().id) role.set_level(lordOf(peer).level);
    }
    return reply;
}

const WarNews<msg::msgs13518, msg::msgs13519> news({runOf, result, [](Peer& peer) { return findWar(peer) != nullptr; },
                                                    [](Peer& peer) { warOf(peer); }});

const Rule info([](Peer& peer, const msg::msgc13517&) {
    peer.send(runOf(peer).info<msg::msgs13517>());
    news.tell(peer);
});

const Rule respond([](Peer& peer, const msg::msgc13518&) {
    WarSignUpRun run = runOf(peer);
    // Comes before the answer is put together, so that his response can be in it.
    run.respond();
    peer.send(run.responsesInfo<msg::msgs13518>());
});

const Rule standing([](Peer& peer, const msg::msgc13519&) { peer.send(result(peer)); });

// So many comrades respond.
const Command comrades("comrades", [](Peer& peer, int count) { peer.role().state<SignUp>().comrades = count; });

}  // namespace

int64_t legionWarFightTime() {
    // The fighting starts only when the cities' protection, counted from the week's start time,
    // has run out.
    return timeThisWeek(warWeekOf(kPlayType).fight_start_time) + argOf("legion_city_propect_time");
}
bool fightsInLegionWar(Peer& peer) {
    const WarSignUpRun run = runOf(peer);
    return run.state() == KingWarBtnState::kFight && run.isSignedUp();
}
