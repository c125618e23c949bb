/*
 * Develops the troops a hero leads. Each troop type has a record inside the hero's message,
 * created by troopOf when first touched, with a level, an awakening level and four training
 * points. The rules change that record directly, while the developers' command goes through
 * changeHero.
 */
#include <algorithm>

#include "Commands.h"
#include "Hero/HeroTables.h"
#include "Hero/HeroUtil.h"
#include "Heroes.h"
#include "proto/hero2.pb.h"

// The troops that heroes lead: trained, promoted, awakened.

namespace {

// Never fails: an unknown type gets a new record at level 1. The reference stays within the hero's
// message, so callers needn't write it back.
msg::msgforcetype& troopOf(msg::msghero& hero, int type) {
    for (msg::msgforcetype& troop : *hero.mutable_force_type_list()) {
        if (troop.type() == type) return troop;
    }
    msg::msgforcetype& troop = *hero.add_force_type_list();
    troop.set_type(type);
    troop.set_level(1);
    return troop;
}

const Rule train([](Peer& peer, const msg::msgc10411& request, msg::msgs10411& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    auto& trained = *troopOf(hero, request.type()).mutable_point_list();
    while (trained.size() < 4) trained.Add(0);
    // Training goes to the weakest of the four points, which keeps them even: 0, 0, 0, 0 becomes
    // 2, 1, 1, 1 after five.
    for (int i = 0; i < request.card_time(); ++i) ++*std::ranges::min_element(trained);
    reply.mutable_point_list()->Assign(trained.begin(), trained.end());
});
const Rule phase([](Peer& peer, const msg::msgc10412& request, msg::msgs10412&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    msg::msgforcetype& troop = troopOf(hero, request.type());
    troop.set_level(std::min(troop.level() + 1, 10));
});
const Rule lead([](Peer& peer, const msg::msgc10413& request, msg::msgs10413&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    hero.set_force_type(request.type());
    // Without an index the awakened form chosen earlier is kept.
    if (request.awake_force_index() > 0) hero.set_awake_force_index(request.awake_force_index());
});
const Rule troopAwakening([](Peer& peer, const msg::msgc10443& request, msg::msgs10443& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    msg::msgforcetype& troop = troopOf(hero, request.force_type());
    troop.set_awake_level(troop.awake_level() + 1);
    reply.set_awake_force_index(1);
});

// For developers: a troop at a phase and an awakening, with all points of the phases before. Its hero leads it.
const Command troop("troop", [](Peer& peer, int heroId, int type, int phase, int awakening) {
    const auto& heroes = heroesOf(peer);
    const auto hero = std::ranges::find(heroes, heroId, &msg::msghero::type_id);
    // Type and phase make the key, so type 2 at phase 3 is row 2003. A missing row refuses the
    // command.
    const ArmConfig* row = ArmConfig::find(type * 1000 + phase);
    if (hero == heroes.end() || !row || awakening < 0 || awakening > HeroUtil::kSoilderAwakeMaxPhase)
        refuse(kNoCommand);
    // The phase before has the id one lower. It may be missing, and then the points start at 0.
    const ArmConfig* before = ArmConfig::find(row->id - 1);
    changeHero(peer, hero->id(), [&](msg::msghero& changed) {
        msg::msgforcetype& record = troopOf(changed, type);
        record.set_level(phase);
        record.set_awake_level(awakening);
        record.clear_point_list();
        // An awakened troop has finished its own phase and gets that row's points. Otherwise it
        // gets those of the phase before: 2003 without awakening takes the values of 2002.
        for (size_t i = 0; i < row->arms_progress.size(); ++i)
            record.add_point_list(awakening > 0 ? row->arms_progress[i] : before ? before->arms_progress[i] : 0);
        changed.set_force_type(type);
    });
});

}  // namespace
