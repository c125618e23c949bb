/*
 * Manages the passive skills of heroes, kept as two parallel lists: position numbers and the skill
 * at each, 0 for an empty slot. Every rule here must keep both lists equally long. Apart from
 * closing slots, the rules push the changed heroes to the client.
 */
#include <algorithm>

#include "Heroes.h"

// Passive skills: learned from books, moved to another hero, their slots.

namespace {

const Rule learn([](Peer& peer, const msg::msgc10418& request, msg::msgs10418& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    // An empty slot, else the first that isn't locked.
    int chosen = -1;
    // Searches from the end so that the lowest fitting index remains. An empty slot beats one in
    // use, even if the latter comes earlier.
    for (int i = hero.pos_size() - 1; i >= 0; --i) {
        const bool isFree = hero.skill_id_list(i) == 0;
        if (isFree || (hero.pos(i) != request.lock_pos() && (chosen < 0 || hero.skill_id_list(chosen) != 0)))
            chosen = i;
    }
    if (chosen < 0) refuse(kNoHero);
    hero.set_skill_id_list(chosen, request.item_type_id());
    reply.set_skill_pos(static_cast<int>(hero.pos(chosen)));
    pushHero(peer, hero);
});
const Rule openSlot([](Peer& peer, const msg::msgc10419& request, msg::msgs10419&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    setAt(*hero.mutable_pos(), *hero.mutable_skill_id_list(), request.skill_pos(), 0);
    pushHero(peer, hero);
});
const Rule moveSkills([](Peer& peer, const msg::msgc10423& request, msg::msgs10423&) {
    msg::msghero &source = needHero(peer, request.source_cardid()), &target = needHero(peer, request.target_cardid());
    // The shorter hero sets the limit, so with 5 slots against 3 the last two skills stay with the
    // source.
    for (int i = 0; i < std::min(source.pos_size(), target.pos_size()); ++i) {
        target.set_skill_id_list(i, source.skill_id_list(i));
        source.set_skill_id_list(i, 0);
    }
    pushHero(peer, source);
    pushHero(peer, target);
});

const Rule closeSlots([](Peer& peer, const msg::msgc10437& request, msg::msgs10437&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    // Erasing from the back leaves the indices still to be visited unchanged.
    for (int i = hero.pos_size() - 1; i >= 0; --i) {
        if (hero.skill_id_list(i) != 0) continue;
        hero.mutable_pos()->erase(hero.pos().begin() + i);
        hero.mutable_skill_id_list()->erase(hero.skill_id_list().begin() + i);
    }
});

}  // namespace
