/*
 * Turns bag items into money, pack contents, combined items or parts. The rules check the request,
 * work out the gains while the item is still in the bag, take the item or the price, and then give
 * the gains, so a failed payment ends the request before anything is given. Using an item leads
 * either to openPack() or to the function that an ItemUse object has registered for the item's
 * kind. Recycling can also reset an item and leave it in the bag; saved counters of these resets
 * set the next price.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>

#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "heroes/Equip.h"
#include "heroes/Heroes.h"
#include "items/Bag.h"
#include "items/Pool.h"
#include "proto/Bag.pb.h"
#include "proto/hero2.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemTables.h"

// The bag (背包): selling, using, combining and recycling items. The server pushes the changed items before it sends
// the reply.

namespace {

constexpr int kUnsellable = 10602;

int typeOf(Peer& peer, int64_t uid) {
    const msg::msgbagitem* item = findItem(peer, uid);
    return item ? static_cast<int>(item->type_id()) : 0;
}

void needItems(Peer& peer, int64_t uid, int64_t count) {
    const msg::msgbagitem* item = findItem(peer, uid);
    if (!item || count < 1 || count > item->num()) refuse(kItemLack);
}

// Returns the currency and the amount for selling `count` items.
std::pair<int, int64_t> priceOf(int typeId, int64_t count) {
    // An unknown type gives currency 0, which sell() refuses because its map doesn't contain it.
    const auto row = ItemConfig::find(typeId);
    return row ? std::pair(row->mtype, row->price * count) : std::pair(0, int64_t{0});
}

const Rule sell([](Peer& peer, const msg::msgc10602& request, msg::msgs10602& reply) {
    // Maps the currency to the number that the reply uses for it, and also serves as the list of
    // allowed currencies. A price in item 101 is reported as 8; a price in an unlisted item is
    // refused.
    const std::map<int, int> moneyTypes{{101, 8}, {102, 10}, {107, 12}, {110, 13}};
    needItems(peer, request.id(), request.num());
    const auto [currency, price] = priceOf(typeOf(peer, request.id()), request.num());
    if (!moneyTypes.contains(currency)) refuse(kUnsellable);
    refuseIf(takeItem(peer, request.id(), request.num()));
    giveItems(peer, {{currency, price}});
    reply.add_money_type(moneyTypes.at(currency));
    reply.add_money_num(price);
});

std::map<ItemCommonType, ItemUse::Work>& uses() {
    // Created on the first call, because constructors of static ItemUse objects can run before the
    // other statics of this file are ready.
    static std::map<ItemCommonType, ItemUse::Work> all;
    return all;
}

ItemCounts openPack(const ItemConfig& pack, const msg::msgc10603& request) {
    ItemCounts gains;
    // An entry in OptionConfig goes before the random pool. The request names the wanted reward by
    // its type.
    if (const auto choice = OptionConfig::find(pack.id)) {
        const auto* chosen = findIn(choice->reward, request.type_id(), &std::pair<int, int>::first);
        if (!chosen) refuse(kConditionNotMet);
        gains.emplace_back(chosen->first, chosen->second * request.num());
        return gains;
    }
    // Each pack is drawn separately, and equal items are added up: three packs that give 2 of the
    // same item yield one entry of 6.
    std::map<int, int64_t> sums;
    for (int64_t i = 0; i < request.num(); ++i) {
        for (const auto& [id, count] : drawFromPool(pack.drop_id)) sums[id] += count;
    }
    gains.assign(sums.begin(), sums.end());
    return gains;
}

const Rule use([](Peer& peer, const msg::msgc10603& request, msg::msgs10603& reply) {
    const msg::msgbagitem* held = findItem(peer, request.id());
    const auto row = held ? ItemConfig::find(held->type_id()) : nullptr;
    if (!row || request.num() < 1 || request.num() > held->num()) refuse(kItemLack);
    const bool isPack = row->drop_id > 0 || OptionConfig::find(row->id);
    const ItemUse::Work* work = findIn(uses(), row->itype);
    if (!isPack && !work) refuse(kConditionNotMet);
    // Worked out before the item is taken, so that a refusal in here doesn't use up the item.
    const ItemCounts gains = isPack ? openPack(*row, request) : (*work)(peer, *row, request);
    refuseIf(takeItem(peer, request.id(), request.num()));
    giveItems(peer, gains);
    countMission(peer, ProgressType::kItemUsed);
    for (const auto& [id, count] : gains) {
        if (HeroConfig::find(id)) continue;  // the client has already shown the new hero or his fragments
        reply.add_get_item_id(id);
        reply.add_get_item_num(count);
    }
});

const Rule synthesize([](Peer& peer, const msg::msgc10604& request, msg::msgs10604& reply) {
    const auto recipe = TargetConfig::find(request.target_id());
    // A missing or empty recipe leaves the cost at 0. The check below tests this first, because a
    // remainder by 0 is undefined. With a cost of 30, 60 pieces make 2 items, while 45 are
    // refused.
    const int64_t cost = recipe && !recipe->need.empty() ? recipe->need[0].second : 0;
    if (cost < 1 || request.use_num() % cost != 0) refuse(kConditionNotMet);
    const int made = recipe->target.at(0).first;
    const int64_t count = request.use_num() / cost;
    // A hero can be made only once. A second one would become fragments, for most heroes more of them than he costs.
    const bool isHero = HeroConfig::find(made) != nullptr;
    if (isHero && (count > 1 || findIn(heroesOf(peer), made, &msg::msghero::type_id))) refuse(kConditionNotMet);
    // target_id is the type of the item that is used up, so it finds both the recipe and the bag
    // entry.
    refuseIf(takeItem(peer, uidOf(peer, request.target_id()), request.use_num()));
    giveItems(peer, {{made, count}});
    auto& item = *reply.add_get_item();
    item.set_id(made);
    item.set_num(static_cast<int>(count));
});

const LevelRequirement opening([] { return openLevelOf(ProgressType::kRecycled); }, {10442, 10606});

// Adds what the player gets for recycling items: the items in ItemReturnConfig, or else the selling price.
void addParts(ItemCounts& gains, int typeId, int64_t count) {
    const auto price = priceOf(typeId, count);
    // A row here replaces the selling price even if it lists no parts. An item with neither adds
    // nothing to the gains.
    if (const auto row = ItemReturnConfig::find(typeId)) {
        for (const auto& [part, number] : row->returns) gains.emplace_back(part, number * count);
    } else if (price.second > 0) {
        gains.push_back(price);
    }
}

const Rule resolveMany([](Peer& peer, const msg::msgc10606& request, msg::msgs10606&) {
    ItemCounts gains;
    std::vector<std::pair<int64_t, int64_t>> taken;
    // Entries without a partner in the other list are ignored.
    for (int i = 0; i < std::min(request.item_id_size(), request.item_count_size()); ++i) {
        needItems(peer, request.item_id(i), request.item_count(i));
        addParts(gains, typeOf(peer, request.item_id(i)), request.item_count(i));
        taken.emplace_back(request.item_id(i), request.item_count(i));
    }
    refuseIf(takeItems(peer, taken));
    giveItems(peer, gains);
    countMission(peer, ProgressType::kRecycled);
});

struct Reborns {
    int equip = 0, fabao = 0;
    SAVED_AS("Reborns", equip, fabao);
};

void describe(const Reborns& reborns, msg::msgs10442& reply) {
    reply.set_equip_reborn_num(reborns.equip);
    reply.set_jewelry_reborn_num(reborns.fabao);
}
// Sends how often the lord has reset items, because the client needs the numbers for the next prices and doesn't
// request them.
const RoleRule login([](Peer& peer) {
    constexpr int kBoth = 4;
    msg::msgs10442 push;
    push.set_type(kBoth);
    describe(peer.role().state<Reborns>(), push);
    peer.send(push);
});

// Types 1 and 2 reset the growth of an item for diamonds and leave the item in the bag. Any other
// type takes the item and gives its parts. A locked item is refused in both cases.
const Rule recycleOne([](Peer& peer, const msg::msgc10442& request, msg::msgs10442& reply) {
    constexpr int kEquipReborn = 1, kFabaoReborn = 2;
    Reborns& reborns = peer.role().state<Reborns>();
    const msg::msgbagitem* item = findItem(peer, request.item_id());
    if (!item) refuse(kItemLack);
    if (item->lock()) refuse(kConditionNotMet);
    if (request.type() == kEquipReborn || request.type() == kFabaoReborn) {
        // A reference, so that raising it after the payment changes the saved counter.
        int& times = request.type() == kEquipReborn ? reborns.equip : reborns.fabao;
        const auto target = request.type() == kEquipReborn ? RecycleTargetType::kEquip : RecycleTargetType::kFabao;
        const int64_t price = mustExist(stepOf(RecoveryConfig::of(RecycleType::kReborn, target)->price, times));
        // Has to see the item before its growth is cleared below.
        const ItemCounts growth = growthOf(peer, *item, GrowthEnd::kReborn);
        refuseIf(spend(peer, {{Item::diamond, price}}));
        ++times;
        giveItems(peer, growth);
        endWashing(peer, request.item_id());
        changeItem(peer, request.item_id(), [](msg::msgbagitem& grown) {
            grown.clear_strength_level();
            grown.clear_level();
            grown.clear_wash_attribute();
            grown.clear_msg_magic_weapon_info();
        });
    } else {
        ItemCounts gains;
        addParts(gains, static_cast<int>(item->type_id()), 1);
        refuseIf(takeItem(peer, request.item_id()));
        giveItems(peer, gains);
        describe(gains, *reply.mutable_reward_list());
    }
    countMission(peer, ProgressType::kRecycled);
    describe(reborns, reply);
});

}  // namespace

// Registers the function for one kind of item. emplace() keeps the present entry if the kind is
// taken, so a second function would be dropped unnoticed; the program stops instead.
ItemUse::ItemUse(ItemCommonType kind, Work work) {
    if (uses().emplace(kind, std::move(work)).second) return;
    std::fprintf(stderr, "two features use items of the kind %d\n", static_cast<int>(kind));
    std::abort();
}
