#include "war/RescueWar.h"

#include <algorithm>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "court/Palace.h"
#include "shared/war/PlayTypeConfig.h"
#include "war/WarClock.h"
#include "war/WarSignUp.h"

// The rescue war (勤王战), which takes place twice a week: the sign-up, and how players take part.

namespace {

using namespace msg;

constexpr int kPlayTypes[] = {3, 4};

// Returns the rescue war that is between the beginning of its preview and the end of its results. If there is none,
// returns the first war of the week.
int playTypeNow() {
    for (const int type : kPlayTypes) {
        if (warPhaseOf(type).state > KingWarBtnState::kNotStart) return type;
    }
    return kPlayTypes[0];
}

int64_t fightTimeNow() {
    const PlayTypeConfig& row = *PlayTypeConfig::find(playTypeNow());
    return timeThisWeek(row.fight_start_time) + row.protect_time;
}

struct RescueSignUp : WarSignUp {
    SAVED_NAME("RescueSignUp")
};
WarSignUpRun runOf(Peer& peer) {
    return {peer, playTypeNow(), argOf("response_member"),
            [](Peer& player) -> WarSignUp& { return player.role().state<RescueSignUp>(); }};
}

const WarsOfWeek<RescueWar> ours{fightTimeNow, runOf};

// ---------------------------------------------------------------- the sign-up

msgs13516 result(Peer& peer) {
    auto reply = runOf(peer).standing<msgs13516>(ours.find(peer));
    for (auto& ranking : *reply.mutable_role_rank_info()) {
        for (auto& role : *ranking.mutable_role_list()) {
            role.set_server_id(serverOf(peer, role.id()));
            role.set_server_name(serverName(role.server_id()));
        }
    }
    return reply;
}

// Adds the results of the wars to the rankings of the hall (勤王殿) in the palace.
void honour() {
    msgs13516 all;
    for (const auto& war : ours.all()) war->addStandings(all, 0);
    if (all.role_rank_info_size() > 0) honourLeaders(all);
}

const WorldRule clock([](int64_t after) { return wars<RescueWar>().next(after); }, [] { wars<RescueWar>().tick(); });
const WorldRule grouping[]{{whileGrouping(kPlayTypes[0]), [] { ours.begin(); }},
                           {whileGrouping(kPlayTypes[1]), [] { ours.begin(); }}};
const WorldRule leaders[]{{endOf(kPlayTypes[0]), honour}, {endOf(kPlayTypes[1]), honour}};

const WarNews<msgs13515, msgs13516> news({runOf, [](Peer& peer) -> const WarMap* { return ours.find(peer); }, result});

const Rule info([](Peer& peer, const msgc13514&) {
    peer.send(runOf(peer).info<msgs13514>(ours.find(peer)));
    news.tell(peer);
});

const Rule respond([](Peer& peer, const msgc13515&) {
    WarSignUpRun run = runOf(peer);
    run.respond();
    peer.send(run.responsesInfo<msgs13515>());
});

const Rule standing([](Peer& peer, const msgc13516&) { peer.send(result(peer)); });

// ---------------------------------------------------------------- the war

struct WarRule : Rule {
    template <class Request, class Reply>
    WarRule(void (RescueWar::*ask)(WarFighter&, const Request&, Reply&))
        : Rule([ask](Peer& peer, const Request& request, Reply& reply) {
              const auto [war, self] = ours.need(peer);
              (war.*ask)(self, request, reply);
              war.sendChanges();
          }) {}
};
const WarRule rules[]{&RescueWar::form,    &RescueWar::march,     &RescueWar::listFights, &RescueWar::investigate,
                      &RescueWar::takeBox, &RescueWar::showKills, &RescueWar::watchFight};
const Rule garrison([](Peer& peer, const msgc14005& request) {
    const auto [war, self] = ours.need(peer);
    war.garrison(self, request);
});
const Rule enter([](Peer& peer, const msgc14000& request, msgs14000& reply) {
    if (!runOf(peer).mayEnter(ours.find(peer))) refuse(kNotInWar);
    const auto [war, self] = ours.enter(peer);
    war.enter(self, request, reply);
});

// ---------------------------------------------------------------- commands; they let the player enter the war

// Makes formations of the player's best heroes with all their soldiers, and stations them in a city. Without a number,
// it is one formation.
const Command muster("rescue_muster", [](Peer& peer, int cityId, int squads) {
    const auto [war, self] = ours.enter(peer);
    for (int index = 1; index <= std::max(squads, 1); ++index) {
        const std::vector<int64_t> heroes = bestHeroes(peer, static_cast<size_t>(index));
        msgc14004 request;
        request.set_index(index);
        request.set_name("第" + std::to_string(index) + "队");
        request.mutable_card_list()->Add(heroes.begin(), heroes.end());
        Rules::handle(peer, 14004, request.SerializeAsString());
        war.placeFormation(self, index, cityId);
    }
});
const Command kills("rescue_kills", [](Peer& peer, int64_t soldiers) {
    const auto [war, self] = ours.enter(peer);
    war.addKills(self, soldiers);
});
// Eliminates this legion, or the player's legion if the id is 0.
const Command out("rescue_out", [](Peer& peer, int64_t legion) {
    const auto [war, self] = ours.enter(peer);
    war.eliminate(legion ? legion : self.legion());
});

}  // namespace
