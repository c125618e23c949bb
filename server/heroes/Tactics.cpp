/*
 * Lets heroes wear tactics items, raises the stars of items and the levels of slots, and turns
 * both into battle strength. tacticsOf() copies a hero's record into a HeroTactics, and changes to
 * that copy have no effect until they are written back to the hero. Both wearing rules build a
 * full set of slots and hand it to wear(), which checks it and then updates the bag items and the
 * hero. Levels belong to the slot, so they stay when its item changes.
 */
#include <algorithm>
#include <set>

#include "Tables.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Tactics.pb.h"
#include "proto/type2.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/heroes/TacticsWorth.h"
#include "shared/items/ItemTables.h"

// The tactics items (战法) that heroes wear in five slots.

namespace {

enum ErrorCode {
    kNotWearable = 14801,
    kNoStar = 14803,
    kNoLevel = 14804
};
constexpr int kSlots = HeroTactics::kSlots;

HeroTactics tacticsOf(const msg::msghero& hero) {
    HeroTactics tactics;
    tactics.updateOneKeyWear(hero.tactics_info().tactics_id_list());
    tactics.updateAllPosLv(hero.tactics_info().tactics_pos_leve_list());
    return tactics;
}
// Returns the type of the item, or 0 if the lord doesn't have it or if it is no tactics item.
int cardOf(Peer& peer, int64_t uid) {
    const msg::msgbagitem* item = findItem(peer, uid);
    return item && TacticsConfig::find(item->type_id()) ? static_cast<int>(item->type_id()) : 0;
}

// Puts the items into the hero's slots. Refuses the request if he can't wear them, for example because another hero
// wears one of them, because two have the same type, or because a slot is closed.
void wear(Peer& peer, msg::msghero& hero, const std::array<int64_t, kSlots>& uids) {
    const std::array<int64_t, kSlots> worn = tacticsOf(hero).items;
    if (hero.quality() < Quality::kBlue) refuse(kNotWearable);
    std::set<int> types;
    for (int pos = 1; pos <= kSlots; ++pos) {
        const int64_t uid = uids[static_cast<size_t>(pos - 1)];
        if (uid == 0) continue;
        const int card = cardOf(peer, uid);
        const int64_t wearer = card > 0 ? findItem(peer, uid)->equip_card_id() : 0;
        const bool isFree = wearer == 0 || wearer == hero.id();
        // An item that already sits in this slot passes without the level check, so it doesn't
        // block a change in the other slots.
        const bool isOpen = hero.level() >= TacticsWorth::getUnlockLv(pos) || worn[static_cast<size_t>(pos - 1)] == uid;
        // insert() reports a type that is already in the set, which also catches one uid sent for
        // two slots.
        if (card == 0 || !isFree || !isOpen || !types.insert(TacticsWorth::getTacticsType(card)).second)
            refuse(kNotWearable);
    }
    // Nothing changes before the whole set has passed the checks. Items missing from the new set
    // are taken off first. An item that just moves to another slot keeps its wearer and doesn't
    // count for the mission.
    for (const int64_t uid : worn) {
        if (uid != 0 && std::ranges::count(uids, uid) == 0) wearItem(peer, uid, 0);
    }
    for (const int64_t uid : uids) {
        if (uid == 0 || std::ranges::count(worn, uid) > 0) continue;
        wearItem(peer, uid, hero.id());
        countMission(peer, ProgressType::kTacticsWorn);
    }
    hero.mutable_tactics_info()->mutable_tactics_id_list()->Assign(uids.begin(), uids.end());
}
const Rule wearOne([](Peer& peer, const msg::msgc14801& request, msg::msgs14801&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    if (request.pos() < 1 || request.pos() > kSlots) refuse(kNotWearable);
    HeroTactics tactics = tacticsOf(hero);
    tactics.updateWear(request.pos(), request.item_uid());
    wear(peer, hero, tactics.items);
});
const Rule wearAll([](Peer& peer, const msg::msgc14802& request, msg::msgs14802& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    // Starts from an empty set and not, like wearOne, from the worn items, so those that the
    // request leaves out are taken off.
    HeroTactics tactics;
    tactics.updateOneKeyWear(request.item_uid_list());
    wear(peer, hero, tactics.items);
    *reply.mutable_item_uid_list() = hero.tactics_info().tactics_id_list();
});

const Rule raiseStar([](Peer& peer, const msg::msgc14803& request, msg::msgs14803&) {
    const auto card = TacticsConfig::find(cardOf(peer, request.item_id()));
    if (!card || card->star >= argOf("tactics_starlevel") || !TacticsConfig::find(card->id + 1)) refuse(kNoStar);
    // The item that gets the star doesn't count as its own material.
    const auto [material, needed] = card->starUpTactics;
    // The item is subtracted if it has the type of the material and no hero wears it. With 2
    // needed, 3 pieces including the item itself are enough, but 2 are not.
    const bool isItself = findItem(peer, request.item_id())->equip_card_id() == 0 && material == card->id;
    if (countOf(peer, material) - isItself < needed || countOf(peer, card->starUpItem.first) < card->starUpItem.second)
        refuse(kNoStar);
    // The item changes its type before the payment, so that spend() can't use it up as material.
    // That is why the price has to be checked above.
    changeItem(peer, request.item_id(), [next = card->id + 1](msg::msgbagitem& item) { item.set_type_id(next); });
    refuseIf(spend(peer, {{material, needed}, {card->starUpItem.first, card->starUpItem.second}}));
});

const Rule strengthen([](Peer& peer, const msg::msgc14804& request, msg::msgs14804& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    HeroTactics tactics = tacticsOf(hero);
    // The request doesn't name a slot; getRefineIdx() picks it. Slot numbers start at 1, but the
    // array of levels starts at 0.
    const int pos = TacticsWorth::getRefineIdx(tactics), level = tactics.getPosLv(pos) + 1;
    const auto [itemId, count] = TacticsWorth::getStrengthenCost(static_cast<int>(hero.quality()), pos, level);
    // The hero needs the level that opens the last slot, even if the chosen slot is an earlier
    // one. An item id of 0 counts as a missing price.
    if (hero.level() < TacticsWorth::getUnlockLv(kSlots) || itemId == 0) refuse(kNoLevel);
    refuseIf(spend(peer, {{itemId, count}}));
    tactics.levels[static_cast<size_t>(pos - 1)] = level;
    hero.mutable_tactics_info()->mutable_tactics_pos_leve_list()->Assign(tactics.levels.begin(), tactics.levels.end());
    for (const int each : tactics.levels) reply.add_pos_level(each);
});

const HeroReset reset([](Peer&, const msg::msghero& hero) {
    const auto spent = TacticsWorth::getAllStrengthenCost(tacticsOf(hero), static_cast<int>(hero.quality()));
    return ItemCounts(spent.begin(), spent.end());
});

TacticsWorth::Cards cardsOf(Peer& peer, const msg::msghero& hero) {
    TacticsWorth::Cards cards{};
    std::ranges::transform(tacticsOf(hero).items, cards.begin(), [&peer](int64_t uid) { return cardOf(peer, uid); });
    return cards;
}
const HeroBonus strength([](Peer& peer, const msg::msghero& card, FightHero& hero) {
    SharedAttr all;
    AttrByReach own;
    // The sets of the lord's other heroes are visited too, because their shared bonuses can reach
    // this hero through his country. The single bonus comes from his own set alone.
    for (const msg::msghero& other : heroesOf(peer)) {
        if (other.tactics_info().tactics_id_list().empty()) continue;
        const int typeId = static_cast<int>(other.type_id());
        AttrByReach given = TacticsWorth::getActivateAttrs(typeId, cardsOf(peer, other));
        // Copied before the move below, after which the content of `given` can't be relied on.
        if (other.id() == card.id()) own = given;
        all.update(typeId, std::move(given));
    }
    const TacticsWorth::Cards cards = cardsOf(peer, card);
    hero.add(TacticsWorth::getTotalItemAttr(cards, tacticsOf(card), hero.quality));
    hero.add(TacticsWorth::getSkillAttr(hero.heroId, cards));
    hero.add(own[HeroAddType::Single]);
    hero.add(all.getAttr(HeroConfig::find(hero.heroId)->country));
});

}  // namespace
