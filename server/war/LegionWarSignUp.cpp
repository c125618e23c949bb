/*
 * Ties the common war sign-up to the legion war. The rules for the player's messages, the news and
 * fightsInLegionWar go through runOf, which joins the peer, the kind of war and the sign-up state
 * kept with his role. Where the player's current war matters, it comes from legionWars().
 */
#include "war/LegionWarRules.h"

#include "Commands.h"
#include "Tables.h"

// The sign-up for the legion war (军团战).

namespace {

struct SignUp : WarSignUp {
    SAVED_NAME("SignUp")
};

WarSignUpRun runOf(Peer& peer) {
    return {peer, kLegionWar, argOf("legion_war_personal"),
            [](Peer& player) -> WarSignUp& { return player.role().state<SignUp>(); }};
}

msg::msgs13519 result(Peer& peer) { return runOf(peer).standing<msg::msgs13519>(legionWars().find(peer)); }

const WarNews<msg::msgs13518, msg::msgs13519> news({runOf,
                                                    [](Peer& peer) -> const WarMap* { return legionWars().find(peer); },
                                                    result});

const Rule info([](Peer& peer, const msg::msgc13517&) {
    peer.send(runOf(peer).info<msg::msgs13517>(legionWars().find(peer)));
    news.tell(peer);
});

const Rule respond([](Peer& peer, const msg::msgc13518&) {
    WarSignUpRun run = runOf(peer);
    run.respond();
    peer.send(run.responsesInfo<msg::msgs13518>());
});

const Rule standing([](Peer& peer, const msg::msgc13519&) { peer.send(result(peer)); });

// Limits how many computer-controlled members of the legion respond.
const Command comrades("comrades", [](Peer& peer, int count) { peer.role().state<SignUp>().comrades = count; });

}  // namespace

const WarsOfWeek<LegionWar>& legionWars() {
    // Built at the first call and shared afterwards. The start time is a function, so it is worked
    // out when asked for, from this week's fight_start_time.
    static const WarsOfWeek<LegionWar> ours{
        [] { return timeThisWeek(warWeekOf(kLegionWar).fight_start_time) + argOf("legion_city_propect_time"); }, runOf};
    return ours;
}
bool fightsInLegionWar(Peer& peer) { return runOf(peer).mayEnter(legionWars().find(peer)); }
