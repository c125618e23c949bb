/*
 * Answers a player's requests about the rescue war and keeps one war for each player and run. A
 * run is known by its fight time: the kept war counts while its stored time equals fightTimeNow(),
 * and otherwise the player has none. Requests about the sign-up go through a WarSignUpRun built
 * anew for each call. Those about the war itself go to the player's RescueWar, which entering
 * begins if there is none yet, and without which they are refused.
 */
#include "war/RescueWar.h"

#include <algorithm>

#include "Commands.h"
#include "Tables.h"
#include "WarWeek/PlayTypeConfig.h"
#include "court/Palace.h"
#include "war/KeptWar.h"
#include "war/LegionWar.h"
#include "war/WarClock.h"
#include "war/WarSignUp.h"

// The rescue war, which runs twice a week: its sign-up, and a war of his own for each lord, which begins when he enters
// it.

namespace {

using namespace msg;

constexpr int kPlayTypes[] = {3, 4};

// The run that is on, else the last of the week that has ended, else the first.
int playTypeNow() {
    for (const int type : kPlayTypes) {
        if (warPhaseOf(type).state > KingWarBtnState::kNotStart) return type;
    }
    return kPlayTypes[0];
}

// Besides being a time, this is the mark by which a kept war is matched to its run, so changing
// how it is reckoned ends the wars that are going on. The row is used unchecked: PlayTypeConfig
// must have one for each of kPlayTypes.
int64_t fightTimeNow() {
    const PlayTypeConfig& row = *PlayTypeConfig::find(playTypeNow());
    return timeThisWeek(row.fight_start_time) + row.protect_time;
}

struct RescueSignUp : WarSignUp {
    KEPT_AS("RescueSignUp")
};
WarSignUpRun runOf(Peer& peer) {
    return {peer, playTypeNow(), argOf("response_member"),
            [](Peer& player) -> WarSignUp& { return player.role().state<RescueSignUp>(); }};
}

// The office isn't among the kept fields, so it is made again after loading. A fightTime of 0
// belongs to a player who has begun no war yet.
struct OwnRescueWar {
    int64_t fightTime = 0;
    KeptWar<RescueWar> war;
    std::shared_ptr<WarOffice> office;
    KEPT("OwnRescueWar", fightTime, war);
};
OwnRescueWar& ownRescueWarOf(Peer& peer) {
    OwnRescueWar& own = peer.role().state<OwnRescueWar>();
    // The office must be there before resume(), since the war is given a reference to it.
    if (!own.office) own.office = makeWarOffice(peer.role(), fightTimeNow, ReportType::kRescue);
    if (!own.war.resume(*own.office)) own.war.end();  // it costs nothing, and begins anew
    return own;
}
// Null before it has begun.
RescueWar* findRescueWar(Peer& peer) {
    const OwnRescueWar& own = ownRescueWarOf(peer);
    // A war of an earlier run may still be kept here; its time differs then, and callers get null
    // as if there were none.
    return own.fightTime == fightTimeNow() ? own.war.get() : nullptr;
}
RescueWar& rescueWarOf(Peer& peer) {
    if (RescueWar* war = findRescueWar(peer)) return *war;
    OwnRescueWar& own = ownRescueWarOf(peer);
    // Without the new time, findRescueWar() would go on taking this war for one of another run,
    // and each call would begin it anew.
    own.fightTime = fightTimeNow();
    own.war.begin(std::make_shared<RescueWar>(*own.office));
    return *own.war.get();
}

// ---------------------------------------------------------------- the sign-up

msgs13516 result(Peer& peer) {
    const WarSignUpRun run = runOf(peer);
    auto reply = run.standing<msgs13516>(findRescueWar(peer));
    for (auto& ranking : *reply.mutable_role_rank_info()) {
        for (auto& role : *ranking.mutable_role_list()) {
            // The ranking names a role's legion but not its server, so the server is looked up in
            // the group list by the legion's name. A role whose legion isn't listed stays as it
            // is.
            const auto legion = std::ranges::find(reply.group_list(), role.group_name(),
                                                  [](const auto& group) { return group.group_name(); });
            if (legion == reply.group_list().end()) continue;
            role.set_server_id(legion->server_id());
            role.set_server_name(legion->server_name());
        }
    }
    return reply;
}

const LivingMap map([](Peer& peer) {
    OwnRescueWar& own = ownRescueWarOf(peer);
    // Called before the run is compared, so that a war whose run is past still gets this last call
    // before it ends.
    own.war.live();
    if (own.fightTime != fightTimeNow()) own.war.end();
});

// Their leaders come into the hall.
void honour() {
    msgs13516 all;
    asEachPlayer([&all](Peer& peer) {
        // MergeFrom appends repeated fields, so the rankings of several players' wars stand one
        // after another in a single message.
        if (findRescueWar(peer)) all.MergeFrom(result(peer));
    });
    if (all.role_rank_info_size() > 0) honourLeaders(all);
}
const WorldRule leaders[]{{endOf(kPlayTypes[0]), honour}, {endOf(kPlayTypes[1]), honour}};

const WarNews<msgs13515, msgs13516> news({runOf, result, [](Peer& peer) { return findRescueWar(peer) != nullptr; },
                                          [](Peer& peer) { rescueWarOf(peer); }});

const Rule info([](Peer& peer, const msgc13514&) {
    peer.send(runOf(peer).info<msgs13514>());
    news.tell(peer);
});

const Rule respond([](Peer& peer, const msgc13515&) {
    WarSignUpRun run = runOf(peer);
    run.respond();
    peer.send(run.responsesInfo<msgs13515>());
});

const Rule standing([](Peer& peer, const msgc13516&) { peer.send(result(peer)); });

// ---------------------------------------------------------------- the war

// Only who has entered it takes part.
RescueWar& needWar(Peer& peer) {
    RescueWar* war = findRescueWar(peer);
    // Must not return, as the pointer is dereferenced right after it.
    if (!war) refuse(kNotInWar);
    return *war;
}
// Request and Reply are deduced from the method's pointer, so a new request needs just its method
// in the list below. The changes are told while the reply is still being handled, and so go out
// ahead of it.
struct WarRule : Rule {
    template <class Request, class Reply>
    WarRule(void (RescueWar::*ask)(const Request&, Reply&))
        : Rule([ask](Peer& peer, const Request& request, Reply& reply) {
              RescueWar& war = needWar(peer);
              (war.*ask)(request, reply);
              war.tellChanges();
          }) {}
};
const WarRule rules[]{&RescueWar::form,    &RescueWar::march,     &RescueWar::listFights, &RescueWar::investigate,
                      &RescueWar::takeBox, &RescueWar::showKills, &RescueWar::watchFight};
// Stands apart from the list because garrison() takes no reply to fill in and tells the changes by
// itself.
const Rule garrison([](Peer& peer, const msgc14005& request) { needWar(peer).garrison(request); });
const Rule enter([](Peer& peer, const msgc14000& request, msgs14000& reply) {
    const WarSignUpRun run = runOf(peer);
    if (run.state() != KingWarBtnState::kFight || !run.isSignedUp()) refuse(kNotInWar);
    // Begun first, so that liveOnMaps() finds a war to bring up to now. It is fetched again
    // afterwards rather than held by reference, because the map's rule may end a war.
    rescueWarOf(peer);
    liveOnMaps(peer);  // until now
    rescueWarOf(peer).enter(request, reply);
});

// ---------------------------------------------------------------- for developers and roads

// The lord's best squads, full of soldiers, in a city; the first alone when no number is given.
const Command muster("rescue_muster", [](Peer& peer, int cityId, int squads) {
    // The squads below are formed through the ordinary request, which needWar() refuses to a
    // player without a war.
    rescueWarOf(peer);
    for (int index = 1; index <= std::max(squads, 1); ++index) {
        const std::vector<int64_t> heroes = bestHeroes(peer, static_cast<size_t>(index));
        msgc14004 request;
        request.set_index(index);
        request.set_name("第" + std::to_string(index) + "队");
        request.mutable_card_list()->Add(heroes.begin(), heroes.end());
        Rules::handle(peer, 14004, request.SerializeAsString());
        rescueWarOf(peer).muster(index, cityId);
    }
});
const Command enemy("rescue_enemy", [](Peer& peer, int cityId) { rescueWarOf(peer).attack(cityId); });
const Command kills("rescue_kills", [](Peer& peer, int64_t soldiers) { rescueWarOf(peer).addKills(soldiers); });
// That legion has lost its main city, the player's if 0.
const Command out("rescue_out", [](Peer& peer, int64_t legion) {
    RescueWar& war = rescueWarOf(peer);
    war.putOut(legion ? legion : war.playersLegion());
});

}  // namespace
