/*
 * Puts tactics cards on heroes and raises the levels of their slots. Each card is recorded twice,
 * as a uid in the hero's list and as a wearer in the bag, and the rules keep both in step by
 * releasing old cards before binding new ones.
 */
#include <algorithm>

#include "Heroes.h"
#include "Items.h"
#include "proto/Tactics.pb.h"

// Tactics: cards that heroes wear in slots of their own.

namespace {

constexpr int kTacticsSlots = 5;
const Rule tactics([](Peer& peer, const msg::msgc14801& request, msg::msgs14801&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    if (request.pos() < 1 || request.pos() > kTacticsSlots) refuse(kNoHero);
    auto& worn = *hero.mutable_tactics_info()->mutable_tactics_id_list();
    // Fills up with zeros, so that any position from 1 to 5 has a place to read and write.
    worn.Resize(kTacticsSlots, 0);
    wearItem(peer, worn[request.pos() - 1], 0);
    wearItem(peer, request.item_uid(), hero.id());
    worn[request.pos() - 1] = request.item_uid();
});
const Rule allTactics([](Peer& peer, const msg::msgc14802& request, msg::msgs14802& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    auto& worn = *hero.mutable_tactics_info()->mutable_tactics_id_list();
    // Releasing everything first keeps cards that appear in both the old and the new list bound to
    // the hero.
    for (const int64_t uid : worn) wearItem(peer, uid, 0);
    worn = request.item_uid_list();
    for (const int64_t uid : worn) wearItem(peer, uid, hero.id());
    *reply.mutable_item_uid_list() = worn;
});
const Rule tacticsSlots([](Peer& peer, const msg::msgc14804& request, msg::msgs14804& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    auto& levels = *hero.mutable_tactics_info()->mutable_tactics_pos_leve_list();
    levels.Resize(kTacticsSlots, 0);
    for (auto& level : levels) reply.add_pos_level(static_cast<int>(++level));
});

// Only the bag's side is released; the hero is const here. Nothing is handed back, hence the empty
// counts.
const HeroReset freeCards([](Peer& peer, const msg::msghero& hero) {
    for (const int64_t uid : hero.tactics_info().tactics_id_list()) wearItem(peer, uid, 0);
    return ItemCounts();
});

}  // namespace
