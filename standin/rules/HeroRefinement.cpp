/*
 * Keeps a hero's refinement, a level and a list of filled positions, inside his own message.
 * Positions are filled singly or all at once, and refining raises the level and empties them
 * again.
 */
#include "Heroes.h"
#include "proto/Refinemen.pb.h"

// Refinement: four positions to fill for each level.

namespace {

// Adds an entry without checking whether the position is already there.
void fillRefineSlot(msg::msghero& hero, int pos) {
    msg::msgrefinemenpos& item = *hero.mutable_refinemen_info()->add_item_list();
    item.set_pos(pos);
    item.set_cur_num(1);
}
const Rule refineSlot([](Peer& peer, const msg::msgc14201& request, msg::msgs14201& reply) {
    msg::msghero& hero = needHero(peer, request.hero_id());
    fillRefineSlot(hero, request.pos());
    *reply.mutable_refinemen_info() = hero.refinemen_info();
});
const Rule refineAllSlots([](Peer& peer, const msg::msgc14203& request, msg::msgs14203& reply) {
    msg::msghero& hero = needHero(peer, request.hero_id());
    // Without this, positions filled singly before would be listed twice.
    hero.mutable_refinemen_info()->clear_item_list();
    for (int pos = 1; pos <= 4; ++pos) fillRefineSlot(hero, pos);
    *reply.mutable_refinemen_info() = hero.refinemen_info();
});
const Rule refine([](Peer& peer, const msg::msgc14202& request, msg::msgs14202& reply) {
    msg::msghero& hero = needHero(peer, request.hero_id());
    // The level rises by one and the list is emptied in the same step, so filling begins anew for
    // the next level.
    hero.mutable_refinemen_info()->set_level(hero.refinemen_info().level() + 1);
    hero.mutable_refinemen_info()->clear_item_list();
    *reply.mutable_refinemen_info() = hero.refinemen_info();
});

}  // namespace
