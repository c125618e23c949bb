/*
 * Handles what a player does with things in his bag. The handlers share one order: work out the
 * gains while the item can still be read, take the item or the price, which refuses the request if
 * it fails, and only then give. What a thing is worth comes from the tables through priceOf, add
 * and addReturns, which collect into a list that giveItems pays. Rebirth is the exception that
 * keeps the item and clears its growth.
 */
#include <algorithm>
#include <map>

#include "Heroes.h"
#include "Items.h"
#include "Missions.h"
#include "Tables.h"
#include "Washing.h"
#include "proto/Bag.pb.h"
#include "proto/Tactics.pb.h"
#include "proto/hero2.pb.h"

// The bag: selling, using, putting together and taking apart. What changes is pushed before the reply.

namespace {

constexpr int kInvalid = 10601;

// Gives 0 for an item that isn't in the bag, so callers go on to a table lookup with 0 instead of
// a null pointer.
int typeOf(Peer& peer, int64_t uid) {
    const msg::msgbagitem* item = findItem(peer, uid);
    return item ? static_cast<int>(item->type_id()) : 0;
}

// What so many of an item are sold for.
std::pair<int, int64_t> priceOf(int typeId, int64_t count) {
    const nlohmann::json row = rowOf("ItemConfig", "id", typeId);
    // Currency 0 and price 0, which sell refuses as an unknown currency and addReturns skips.
    if (row.is_null()) return {};
    // The price is widened before it is multiplied, so large counts don't overflow an int. At 500
    // apiece, 3 items make 1500.
    return {row["mtype"], row["price"].get<int64_t>() * count};
}

const Rule sell([](Peer& peer, const msg::msgc10602& request, msg::msgs10602& reply) {
    // From the currency's item type to the number that the reply uses for it. It also limits what
    // can be sold: a currency not listed here is refused before anything is taken.
    const std::map<int, int> moneyTypes{{101, 8}, {102, 10}, {107, 12}, {110, 13}};
    const auto [currency, price] = priceOf(typeOf(peer, request.id()), request.num());
    if (!moneyTypes.contains(currency)) refuse(kInvalid);
    refuseIf(takeItem(peer, request.id(), request.num()));
    giveItems(peer, {{currency, price}});
    reply.add_money_type(moneyTypes.at(currency));
    reply.add_money_num(price);
});

const Rule use([](Peer& peer, const msg::msgc10603& request, msg::msgs10603& reply) {
    constexpr int kStone = 1002;
    const msg::msgbagitem* item = findItem(peer, request.id());
    // Read before the item is taken, since the pointer may not outlast that. 0 means that no hero
    // came out of it.
    const int hero = item ? drawFromPack(static_cast<int>(item->type_id())) : 0;
    refuseIf(takeItem(peer, request.id(), request.num()));
    const int got = hero > 0 ? hero : request.type_id() > 0 ? request.type_id() : kStone;
    // Stones come ten for each item used, so 3 items give 30; anything else comes one for one.
    const int64_t count = request.num() * (got == kStone ? 10 : 1);
    giveItems(peer, {{got, count}});
    countMission(peer, Deed::kItemUsed);
    reply.add_get_item_id(got);
    reply.add_get_item_num(count);
});

const Rule synthesize([](Peer& peer, const msg::msgc10604& request, msg::msgs10604& reply) {
    const nlohmann::json recipe = rowOf("TargetConfig", "id", request.target_id());
    // Only the first material of a recipe counts. An unknown recipe or one without materials gets
    // cost 0, which the next line refuses before it could divide by it.
    const int64_t cost = recipe.is_null() || recipe["need_item"].empty() ? 0 : recipe["need_item"][0][1].get<int64_t>();
    // Only whole batches are made: at a cost of 10, 30 items make 3 and 25 are refused.
    if (cost < 1 || request.use_num() % cost != 0) refuse(kInvalid);
    refuseIf(takeItem(peer, uidOf(peer, request.target_id()), request.use_num()));
    const int made = recipe["target_item"][0][0];
    const int64_t count = request.use_num() / cost;
    giveItems(peer, {{made, count}});
    auto& item = *reply.add_get_item();
    item.set_id(made);
    item.set_num(static_cast<int>(count));
});

// What a column of the client's tables gives back, so many times.
void add(ItemCounts& gains, const std::string& table, int id, const char* column, int64_t times = 1) {
    const nlohmann::json row = rowOf(table, "id", id);
    // No row means nothing to give back, so callers needn't check a level for its row first.
    if (row.is_null()) return;
    // Entries are appended, not merged; a type may stand in the list more than once.
    for (const auto& [typeId, count] : row[column].get<ItemCounts>()) gains.emplace_back(typeId, count * times);
}

// Taken apart, things give what their row says, or their price.
void addReturns(ItemCounts& gains, int typeId, int64_t count) {
    const auto price = priceOf(typeId, count);
    // A return row takes precedence over the price; the two are never both given.
    if (!rowOf("ItemReturnConfig", "id", typeId).is_null())
        add(gains, "ItemReturnConfig", typeId, "return_id", count);
    else if (price.second > 0)
        gains.push_back(price);
}

const Rule resolveMany([](Peer& peer, const msg::msgc10606& request, msg::msgs10606&) {
    ItemCounts gains;
    std::vector<std::pair<int64_t, int64_t>> taken;
    // The two lists run in parallel. If one is longer, its surplus is ignored.
    for (int i = 0; i < std::min(request.item_id_size(), request.item_count_size()); ++i) {
        addReturns(gains, typeOf(peer, request.item_id(i)), request.item_count(i));
        taken.emplace_back(request.item_id(i), request.item_count(i));
    }
    // All items go in one call, after the gains were worked out from their types, which couldn't
    // be looked up once they are gone.
    refuseIf(takeItems(peer, taken));
    giveItems(peer, gains);
    countMission(peer, Deed::kRecycled);
});

// Counted separately and for good, since each count sets the price of the next rebirth of its
// sort.
struct Reborns {
    int equip = 0, fabao = 0;
};

// The price of a rebirth, by how many there were.
int64_t priceOfReborn(int id, int times) {
    const nlohmann::json row = rowOf("RecoveryConfig", "id", id);
    // Times starts at 1, so one is subtracted for the index. Past the end the last price holds:
    // with 3 prices the fifth rebirth costs the third. The list mustn't be empty.
    return row["price"][std::min<size_t>(static_cast<size_t>(times), row["price"].size()) - 1];
}

// What an item's growth has cost.
ItemCounts growthOf(const msg::msgbagitem& item) {
    ItemCounts gains;
    const int typeId = static_cast<int>(item.type_id());
    const nlohmann::json equip = rowOf("EquipConfig", "id", typeId);
    if (!equip.is_null()) {
        // Rows are numbered by type and level: type 2 at strength 7 is row 2007.
        const int place = equip["type"].get<int>() * 1000;
        if (item.strength_level() > 0)
            add(gains, "EquipUpConfig", place + static_cast<int>(item.strength_level()), "return_item");
        if (item.level() > 0) add(gains, "EquipLevelUpConfig", place + static_cast<int>(item.level()), "return_item");
        return gains;
    }
    // What has no row in EquipConfig is treated as a magic weapon, whose rows go by the item's own
    // type times 1000. That product is an int, so type ids must stay below about two million.
    const auto& grown = item.msg_magic_weapon_info();
    add(gains, "MagicWeaponLevelConfig", typeId * 1000 + grown.level(), "return_item");
    add(gains, "MagicWeaponRefineConfig", typeId * 1000 + grown.refine_level(), "return_item");
    add(gains, "MagicWeaponStartConfig", typeId * 1000 + grown.star(), "return_item");
    return gains;
}

const Rule recycleOne([](Peer& peer, const msg::msgc10442& request, msg::msgs10442& reply) {
    constexpr int kEquipReborn = 1, kFabaoReborn = 2;
    Reborns& reborns = peer.role().state<Reborns>();
    const msg::msgbagitem* item = findItem(peer, request.item_id());
    if (!item) refuse(kInvalid);
    if (request.type() == kEquipReborn || request.type() == kFabaoReborn) {
        int& times = request.type() == kEquipReborn ? reborns.equip : reborns.fabao;
        // The price is for the rebirth about to happen, hence one more than were made. The count
        // itself goes up only after the payment went through.
        const int64_t price = priceOfReborn(request.type() == kEquipReborn ? 102 : 103, times + 1);
        refuseIf(spend(peer, {{Item::diamond, price}}));
        ++times;
        // The growth has to be paid out before changeItem below clears the levels that it is
        // reckoned from.
        giveItems(peer, growthOf(*item));
        // Only equipment is washed. This also resets the washing that is kept outside the item.
        if (request.type() == kEquipReborn) giveItems(peer, undoWashing(peer, *item));
        changeItem(peer, request.item_id(), [](msg::msgbagitem& grown) {
            grown.clear_strength_level();
            grown.clear_level();
            grown.clear_wash_attribute();
            grown.clear_msg_magic_weapon_info();
        });
    } else {
        ItemCounts gains;
        // Worked out while the item is still in the bag, as it is read through a pointer into it.
        addReturns(gains, static_cast<int>(item->type_id()), 1);
        takeItem(peer, request.item_id());
        giveItems(peer, gains);
        for (const auto& [typeId, count] : gains) {
            auto& reward = *reply.add_reward_list();
            reward.set_id(typeId);
            reward.set_num(count);
        }
    }
    countMission(peer, Deed::kRecycled);
    reply.set_equip_reborn_num(reborns.equip);
    reply.set_jewelry_reborn_num(reborns.fabao);
});

const Rule raiseTactics([](Peer& peer, const msg::msgc14803& request, msg::msgs14803&) {
    // A piece of type 3004 becomes 3005 if TacticsConfig has that row. Without one the highest
    // star is reached and the request is refused.
    const int next = typeOf(peer, request.item_id()) + 1;  // a row for each star
    if (rowOf("TacticsConfig", "id", next).is_null()) refuse(kInvalid);
    changeItem(peer, request.item_id(), [next](msg::msgbagitem& item) { item.set_type_id(next); });
});

}  // namespace
