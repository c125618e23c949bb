/*
 * Keeps the map a lord is on during a match or the war for the throne, from beginRealm to
 * endRealm. Requests reach it through needRealm or realmOf, which first resumes a saved map. Food
 * and copper leave his store at the beginning and what is left returns at the end. The LivingMap
 * rule runs missed seconds and settles the end, while the attributes map_id and map_type tell
 * whether he is on a map.
 */
#include "war/Realm.h"

#include "Commands.h"
#include "Hero/HeroUtil.h"
#include "Match/MatchingConfig.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "contests/MatchTeam.h"
#include "contests/Tier.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "war/EmperorWar.h"
#include "war/KeptWar.h"
#include "war/LegionWar.h"
#include "war/OwnRealm.h"
#include "war/WarClock.h"

// Each lord has a map of his own while his match lasts, or the war for the throne.

namespace {

// Only the map is saved. The office is made anew before it is resumed, and a pending repeat of
// hero states is lost with a new start.
struct OwnRealm {
    std::shared_ptr<WarOffice> office;
    KeptWar<Realm> map;
    bool repeatsStates = false;
    KEPT("OwnRealm", map);
};

void begin(Peer& peer, const Realm::Setup& setup) {
    OwnRealm& own = peer.role().state<OwnRealm>();
    own.office = makeWarOffice(peer.role(), now, ReportType::kWorld);
    own.map.begin(std::make_shared<Realm>(*own.office, setup));
}

// After a new start of the server. A match that can't be read any more ends as a draw, and he has all that he brought.
void goOn(Peer& peer) {
    OwnRealm& own = peer.role().state<OwnRealm>();
    own.office = makeWarOffice(peer.role(), now, ReportType::kWorld);
    if (own.map.resume(*own.office)) return;
    // Taken out before end(), which clears what was saved.
    const nlohmann::json beginning = own.map.saved().value("m_setup", nlohmann::json());
    own.map.end();
    Realm::Setup setup;
    FieldReader("the beginning of a match").read(beginning, setup);
    // Without lords there is nothing to begin again. He is then on no map, and the clock rule
    // below clears his map_id.
    if (setup.lords.empty()) return;
    // Without a set end time, the start is moved back by a whole match: at second 10000 with a
    // match of 3600 it becomes 6400, so the time is already up.
    if (setup.endTime == 0) setup.startTime = now() - WorldRules::matchTime();
    begin(peer, setup);
}

// What his highest tier adds to the yield of buildings.
const auto& yieldsOf(Peer& peer) { return MatchingConfig::find(std::max(tierOf(peer).highest, 1))->level_power; }

void tellYields(Peer& peer) {
    msg::msgs11130 push;
    for (const auto& [building, attr, share] : yieldsOf(peer)) {
        msg::msgbuildingattr& entry = *push.add_attr_list();
        entry.set_building_type(static_cast<int>(building));
        entry.set_attr_type(static_cast<int>(attr));
        // Rounded, not cut: a share of 0.29 times 100 is slightly below 29 as a double and would
        // become 28.
        entry.set_percent(static_cast<int>(std::lround(share * 100)));
    }
    peer.send(push);
}

}  // namespace

Realm* realmOf(Peer& peer) {
    const KeptWar<Realm>& map = peer.role().state<OwnRealm>().map;
    // Happens once after a new start, since goOn leaves nothing waiting, whether it succeeds or
    // not. The reference then shows the new map.
    if (map.isWaiting()) goOn(peer);
    return map.get();
}

void beginRealm(Peer& peer, Realm::Setup setup) {
    std::vector<std::pair<int64_t, int64_t>> heroes;  // the strongest first
    const Muster muster(peer);
    // Negative power puts the strongest first in an ascending sort: -900 comes before -700. Equal
    // powers go by the lower id.
    for (const msg::msghero& hero : heroesOf(peer)) heroes.emplace_back(-muster.heroOf(hero).power(), hero.id());
    std::ranges::sort(heroes);
    for (const auto& [power, uid] : heroes) setup.heroes.push_back(uid);
    setup.citySkin = std::max(1, static_cast<int>(attrOf(peer, PlayerAttr::cityicon)));
    setup.marchSkin = std::max(1, static_cast<int>(attrOf(peer, PlayerAttr::mounticon)));
    setup.food = countOf(peer, kFood);
    setup.copper = countOf(peer, kSilver);
    // All he has goes with him. If it can't be spent, this refuses before a map is begun.
    refuseIf(spend(peer, {{kFood, setup.food}, {kSilver, setup.copper}}));
    setup.id = World::instance().now();
    if (!yieldsOf(peer).empty()) setup.yield += std::get<double>(yieldsOf(peer).front());
    begin(peer, setup);
    setAttrs(peer, {{PlayerAttr::map_id, setup.id}, {PlayerAttr::map_type, setup.mapType}});
}

void endRealm(Peer& peer) {
    // What is left must be read before the state is reset, which lets go of the map. Without a map
    // only the attributes are cleared.
    if (const Realm* realm = realmOf(peer))
        giveItems(peer, {{kFood, realm->foodLeft()}, {kSilver, realm->copperLeft()}});
    peer.role().state<OwnRealm>() = {};
    setAttrs(peer, {{PlayerAttr::map_id, 0}, {PlayerAttr::map_type, 0}});
}

// Only sets a mark; the clock rule sends the states later, so several calls before that make one
// message.
void repeatHeroStates(Peer& peer) { peer.role().state<OwnRealm>().repeatsStates = true; }

namespace {

using namespace msg;

Realm& needRealm(Peer& peer) {
    Realm* realm = realmOf(peer);
    if (!realm) refuse(kNoRealm);
    return *realm;
}

struct RealmRule : Rule {
    template <class Request, class Reply>
    RealmRule(void (Realm::*ask)(const Request&, Reply&))
        : Rule([ask](Peer& peer, const Request& request, Reply& reply) {
              Realm& realm = needRealm(peer);
              (realm.*ask)(request, reply);
              // Comes after the request's work, so that what it changed on the map is told.
              realm.tellChanges();
          }) {}
};
const RealmRule rules[]{&Realm::scout,       &Realm::raise,      &Realm::build,       &Realm::raiseTown,
                        &Realm::raiseBySelf, &Realm::fillBySelf, &Realm::setSoldiers, &Realm::station,
                        &Realm::dismiss,     &Realm::openBoxes,  &Realm::march,       &Realm::apply,
                        &Realm::answer,      &Realm::surrender};

// Who isn't out is free.
msgs11116 heroStatesOf(Peer& peer) {
    // The map's own entries come first, and the loop adds only heroes who have none, so nobody is
    // listed twice. Without a map all are free.
    msgs11116 all;
    if (const Realm* realm = realmOf(peer)) realm->heroStates(all);
    for (const msghero& hero : heroesOf(peer)) {
        if (findIn(all.chagne_list(), hero.id(), &msgcardstate::id)) continue;
        msgcardstate& entry = *all.add_chagne_list();
        entry.set_id(hero.id());
        entry.set_state(static_cast<int>(HeroState::kInFree));
    }
    return all;
}

// Who is on no map gets an empty one.
const Rule enter([](Peer& peer, const msgc11100& request, msgs11100& reply) {
    Realm* realm = realmOf(peer);
    if (!realm) return;
    realm->enter(request, reply);
    *reply.mutable_card_state_list() = heroStatesOf(peer).chagne_list();
    tellYields(peer);
});
const Rule heroes([](Peer& peer, const msgc11116&, msgs11116& reply) { reply = heroStatesOf(peer); });

// It ends for him as in its last second, whether he is there or not.
const LivingMap map([](Peer& peer) {
    if (!realmOf(peer)) return;
    KeptWar<Realm>& own = peer.role().state<OwnRealm>().map;
    own.live();
    // Settled at the last second lived, not at the present one: a match over at 5000 ends at 5000,
    // even if this runs at 9000. While there is no end, nothing happens.
    World::instance().during(own.lived(), [&] {
        const Realm& realm = *own.get();
        if (const auto end = realm.end()) realm.isForThrone() ? leaveThrone(peer, *end) : endMatch(peer, *end);
    });
});

const RoleRule clock(
    [](Peer& peer) {
        if (!realmOf(peer) && attrOf(peer, PlayerAttr::map_id) > 0) endRealm(peer);  // its match is gone
    },
    [](Peer& peer) {
        // The exchange comes first, so the mark is cleared even when he is on no map.
        if (std::exchange(peer.role().state<OwnRealm>().repeatsStates, false) && realmOf(peer))
            peer.send(heroStatesOf(peer));
    },
    RoleRule::kMissed);

// --- for developers and roads

const Command fight("world_fight", [](Peer& peer) { needRealm(peer).beginFight(); });
const Command town("world_town", [](Peer& peer, int town, int64_t lord) { needRealm(peer).giveTown(town, lord); });
const Command attack("world_attack", [](Peer& peer, int town) { needRealm(peer).attack(town); });
const Command approach("world_ask", [](Peer& peer) { needRealm(peer).approach(MatchRelationType::kAlly); });

}  // namespace
