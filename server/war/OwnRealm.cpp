#include "war/OwnRealm.h"

#include "Commands.h"
#include "Storage.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "contests/MatchTeam.h"
#include "contests/Tier.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "shared/contests/MatchingConfig.h"
#include "shared/heroes/HeroUtil.h"
#include "war/Wars.h"

namespace {

struct OwnRealm {
    int64_t food = 0, silver = 0;  // what he has brought to the map
    SAVED_AS("OwnRealm", food, silver);
};
// In older versions, each player had a map of his own. Players who were on one leave it at login and get their items
// back.
const Migration oneMap("2026-12-26 one map for all", [](Migration::States& saved) {
    const auto own = saved.find("OwnRealm");
    if (own == saved.end()) return;
    const nlohmann::json beginning = own->second.value("/map/war/m_setup"_json_pointer, nlohmann::json::object());
    own->second = {{"food", beginning.value("food", int64_t{0})}, {"silver", beginning.value("copper", int64_t{0})}};
});

// Sends the bonus for the income of the player's buildings, which is the same for all of them.
void sendYield(Peer& peer) {
    msg::msgs11130 push;
    for (const BuildType type :
         {BuildType::kDwelling, BuildType::kFarmland, BuildType::kMarket, BuildType::kGovernment}) {
        msg::msgbuildingattr& entry = *push.add_attr_list();
        entry.set_building_type(static_cast<int>(type));
        entry.set_percent(static_cast<int>(std::lround((selfOf(peer).yield - 1) * 100)));
    }
    peer.send(push);
}

}  // namespace

Realm* realmOf(Peer& peer) { return wars<Realm>().of(peer.role().id); }
RealmPlayer& selfOf(Peer& peer) {
    Realm* realm = realmOf(peer);
    if (!realm) refuse(kNoRealm);
    return *realm->player(peer.role().id);
}

RealmPlayer asRealmPlayer(Peer& peer) {
    RealmPlayer self;
    self.id = peer.role().id;
    for (const auto& [power, uid] : strongestHeroes(peer)) self.heroes.push_back(uid);
    self.citySkin = std::max(1, static_cast<int>(attrOf(peer, PlayerAttr::cityicon)));
    self.marchSkin = std::max(1, static_cast<int>(attrOf(peer, PlayerAttr::mounticon)));
    const auto& bonuses = MatchingConfig::find(std::max(tierOf(peer).highest, 1))->level_power;
    if (!bonuses.empty()) self.yield += std::get<double>(bonuses.front());
    return self;
}

void enterRealm(Peer& peer, Realm& realm) {
    OwnRealm& own = peer.role().state<OwnRealm>();
    own.food = countOf(peer, kFood);
    own.silver = countOf(peer, kSilver);
    refuseIf(spend(peer, {{kFood, own.food}, {kSilver, own.silver}}));
    realm.come(*realm.player(peer.role().id), own.food, own.silver);
    setAttrs(peer, {{PlayerAttr::map_id, realm.id()}, {PlayerAttr::map_type, realm.mapType()}});
}

void endRealm(Peer& peer) {
    OwnRealm own = std::exchange(peer.role().state<OwnRealm>(), {});
    if (realmOf(peer)) {  // he gets back what he has brought, or what is left if this is less
        RealmPlayer& self = selfOf(peer);
        own.food = std::min(own.food, static_cast<int64_t>(self.food));
        own.silver = std::min(own.silver, static_cast<int64_t>(self.copper));
        self.isHere = false;
        self.mailUnopened(Realm::takeBoxes(self));
    }
    giveItems(peer, {{kFood, own.food}, {kSilver, own.silver}});
    setAttrs(peer, {{PlayerAttr::map_id, 0}, {PlayerAttr::map_type, 0}});
}

namespace {

using namespace msg;

struct RealmRule : Rule {
    template <class Request, class Reply>
    RealmRule(void (Realm::*ask)(RealmPlayer&, const Request&, Reply&))
        : Rule([ask](Peer& peer, const Request& request, Reply& reply) {
              RealmPlayer& self = selfOf(peer);
              Realm& realm = *realmOf(peer);
              (realm.*ask)(self, request, reply);
              realm.sendChanges();
          }) {}
};
const RealmRule rules[]{&Realm::scout,           &Realm::raise,       &Realm::build,       &Realm::raiseTown,
                        &Realm::setAutoUpgrades, &Realm::setAutoFill, &Realm::setSoldiers, &Realm::station,
                        &Realm::dismiss,         &Realm::openBoxes,   &Realm::march,       &Realm::apply,
                        &Realm::answer,          &Realm::surrender};

// Heroes who aren't in a town or on a march are free.
msgs11116 heroStatesOf(Peer& peer) {
    msgs11116 all;
    if (const Realm* realm = realmOf(peer)) realm->heroStates(selfOf(peer), all);
    for (const msghero& hero : heroesOf(peer)) {
        if (findIn(all.chagne_list(), hero.id(), &msgcardstate::id)) continue;
        msgcardstate& entry = *all.add_chagne_list();
        entry.set_id(hero.id());
        entry.set_state(static_cast<int>(HeroState::kInFree));
    }
    return all;
}

// A player who is on no map gets an empty reply.
const Rule enter([](Peer& peer, const msgc11100& request, msgs11100& reply) {
    Realm* realm = realmOf(peer);
    if (!realm) return;
    realm->enter(selfOf(peer), request, reply);
    *reply.mutable_card_state_list() = heroStatesOf(peer).chagne_list();
    sendYield(peer);
});
const Rule heroes([](Peer& peer, const msgc11116&, msgs11116& reply) { reply = heroStatesOf(peer); });

const WorldRule clock([](int64_t after) { return wars<Realm>().all().empty() ? kNever : after + 1; },
                      [] {
                          wars<Realm>().tick();
                          wars<Realm>().end([](const Realm& realm) { return realm.isOver(); });
                      });

const RoleRule lost(
    [](Peer& peer) {  // his map is gone, for example because it couldn't be loaded after a restart
        if (realmOf(peer) || attrOf(peer, PlayerAttr::map_id) == 0) return;
        const bool isMatch = attrOf(peer, PlayerAttr::map_type) != static_cast<int>(PlayerMapType::kKing);
        endRealm(peer);
        if (isMatch) drawMatch(peer);
    },
    nullptr, RoleRule::kRunsFirst);

// --- for developers and roads

Realm& needRealm(Peer& peer) {
    selfOf(peer);
    return *realmOf(peer);
}
const Command fight("world_fight", [](Peer& peer) { needRealm(peer).beginFight(); });
const Command town("world_town", [](Peer& peer, int town, int64_t lord) {
    needRealm(peer).giveTown(town, lord > 0 ? lord : peer.role().id);
});
// Gives the player this number of towns, but no lord's main town.
const Command towns("world_towns", [](Peer& peer, int count) { needRealm(peer).giveTowns(count, peer.role().id); });
// Without a town, the player's main town is attacked.
const Command attack("world_attack", [](Peer& peer, int town) {
    Realm& realm = needRealm(peer);
    realm.attack(town > 0 ? town : realm.mainTownOf(peer.role().id));
});
// The player loses his main town to this lord.
const Command fall("world_fall", [](Peer& peer, int64_t victor) { needRealm(peer).defeat(peer.role().id, victor); });
const Command approach("world_ask",
                       [](Peer& peer) { needRealm(peer).approach(selfOf(peer), MatchRelationType::kAlly); });

}  // namespace

void sendHeroStates(Peer& peer) {
    if (realmOf(peer)) peer.send(heroStatesOf(peer));
}
