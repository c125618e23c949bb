#pragma once

#include <functional>

#include "war/LegionWar.h"
#include "war/WarSignUp.h"

inline constexpr int kLegionWar = 1;  // a row of PlayTypeConfig

bool fightsInLegionWar(Peer& peer);  // true while the map of the war is open, if the player's legion takes part
const WarsOfWeek<LegionWar>& legionWars();

// Calls `work` for a request of a player who has entered the war.
using LegionWarWork = std::function<void(LegionWar&, WarFighter&)>;
void readLegionWar(Peer& peer, const LegionWarWork& work);
void changeLegionWar(Peer& peer, const LegionWarWork& work);

// Registers the function of the war, or of one of its parts, that handles a request:
//
//   const LegionWarView views[]{{&LegionWar::shop, &LegionWarShop::show}};
//   const LegionWarAct acts[]{{&LegionWar::shop, &LegionWarShop::buyForSelf}, {&LegionWar::march}};
template <auto run>
struct LegionWarRule : Rule {
    template <class Request, class Reply>
    LegionWarRule(void (LegionWar::*answer)(WarFighter&, const Request&, Reply&))
        : Rule([answer](Peer& peer, const Request& request, Reply& reply) {
              run(peer, [&](LegionWar& war, WarFighter& self) { (war.*answer)(self, request, reply); });
          }) {}
    template <class Part, class Request, class Reply>
    LegionWarRule(Part LegionWar::* part, void (Part::*answer)(WarFighter&, const Request&, Reply&))
        : Rule([part, answer](Peer& peer, const Request& request, Reply& reply) {
              run(peer, [&](LegionWar& war, WarFighter& self) { ((war.*part).*answer)(self, request, reply); });
          }) {}
};
using LegionWarView = LegionWarRule<readLegionWar>;   // only reads; also allowed after the player's legion is out
using LegionWarAct = LegionWarRule<changeLegionWar>;  // changes the war
