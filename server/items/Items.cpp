/*
 * Books what the lord gains or loses, and sends changed values and bag entries to the client. An
 * item id leads to the lord's values in role().info, to the funds of the Bag or to entries under a
 * uid; giveItems() also hands on experience, heroes, beasts and legion funds. spend() checks the
 * whole price with lackOf() before it passes new values to setAttrs() and entries to takeItems().
 * Entries with an equip_card_id are worn by a hero, and are neither counted nor taken.
 */
#include "items/Items.h"

#include <algorithm>
#include <cstdio>
#include <map>

#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Recharge.h"
#include "heroes/Beasts.h"
#include "heroes/Heroes.h"
#include "heroes/Runes.h"
#include "items/Spending.h"
#include "legion/Legions.h"
#include "lord/Inscriptions.h"
#include "proto/Bag.pb.h"
#include "shared/heroes/BeastTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemConfig.h"
#include "shared/lord/PlayerFields.h"
#include "shared/lord/PlayerTables.h"
#include "war/Wars.h"

namespace {

enum ErrorCode {
    kDiamondLack = 3,
    kGoldLack = 4
};

struct Bag {
    std::map<int64_t, msg::msgbagitem> items;
    // The uid for the next new entry. 0 means that bagOf() hasn't filled the bag from the initial
    // data yet.
    int64_t nextUid = 0;
    // Currencies that aren't among the lord's values, for example food. The key is the item id.
    std::map<int, int64_t> funds;
    SAVED_SEPARATELY("Bag", items, nextUid, funds);
};

Bag& bagOf(Peer& peer) {
    constexpr int64_t kFirstUid = 1000;  // higher than the ids in the data files
    Bag& bag = peer.role().state<Bag>();
    if (bag.nextUid > 0) return bag;
    bag.nextUid = kFirstUid;
    for (const auto& message : readInitialData(peer.role(), "bag")) {
        for (const auto& item : static_cast<const msg::msgs10600&>(*message).bag_item_list())
            bag.items[item.id()] = item;
    }
    return bag;
}

// Returns which of the lord's values the currency is. On the server, silver isn't among these values, because msgs10200
// has no field for it.
std::optional<PlayerAttr> valueOfCurrency(int typeId) {
    const auto attr = attrOfCurrency(typeId);
    return attr == PlayerAttr::silver ? std::nullopt : attr;
}

int codeOfLack(int typeId) {
    switch (typeId) {
        case Item::diamond: return kDiamondLack;
        case Item::gold: return kGoldLack;
        case Item::power: return kPowerLack;
        default: return kItemLack;
    }
}

ItemCommonType kindOf(int typeId) {
    if (const auto row = ItemConfig::find(typeId)) return row->itype;
    std::printf("item %d has no row in ItemConfig\n", typeId);
    return ItemCommonType::kNone;
}

// False for items that have properties of their own. Each of them needs its own entry in the bag.
bool stacks(ItemCommonType kind) {
    using enum ItemCommonType;
    // A kind missing from this list stacks. If its items had properties of their own, giveItems()
    // would merge them into one entry.
    return kind != kEquip && kind != kFaBao && kind != kLordEquip && kind != kInscription && kind != kRune &&
           kind != kTactics;
}

// Raises the level while the row of the next level asks for no more than the exp at hand, and
// keeps the rest. With 90 exp, 160 gained and rows that ask for 100 and then 200, the lord rises
// one level and keeps 150. Without a next row, exp just grows.
void giveExp(Peer& peer, int64_t gained) {
    int64_t level = attrOf(peer, PlayerAttr::level), exp = attrOf(peer, PlayerAttr::exp) + gained;
    for (;;) {
        const auto next = RoleLevelConfig::find(level + 1);
        if (!next || exp < next->exp) break;
        exp -= next->exp;
        ++level;
    }
    setAttrs(peer, {{PlayerAttr::exp, exp}, {PlayerAttr::level, level}});
}

}  // namespace

int64_t countOf(Peer& peer, int typeId) {
    if (const auto attr = valueOfCurrency(typeId)) return attrOf(peer, *attr);
    if (kindOf(typeId) == ItemCommonType::kGameRes) return bagOf(peer).funds[typeId];
    int64_t count = 0;
    for (const auto& [uid, item] : bagOf(peer).items) {
        if (item.type_id() == typeId && item.equip_card_id() == 0) count += item.num();
    }
    return count;
}

// Adds up the counts of the same id on the way. With 5 held, costs of 3 and 4 fail at the second
// entry, because only 2 are left. A count of 0 passes.
int lackOf(Peer& peer, const ItemCounts& costs) {
    std::map<int, int64_t> sums;
    for (const auto& [typeId, count] : costs) {
        // Also refuses negative counts, and counts whose sum would be too large for an int64_t.
        if (count < 0 || count > std::max<int64_t>(countOf(peer, typeId) - sums[typeId], 0)) return codeOfLack(typeId);
        sums[typeId] += count;
    }
    return 0;
}

int spend(Peer& peer, const ItemCounts& costs) {
    if (const int lack = lackOf(peer, costs)) return lack;
    // Merges entries of the same id, because purse holds new balances and not differences. With
    // 100 gold and costs of 30 and 20, separate entries would write 70 and then 80; the merged one
    // writes 50.
    std::map<int, int64_t> sums;
    for (const auto& [typeId, count] : costs) sums[typeId] += count;
    std::vector<std::pair<PlayerAttr, int64_t>> purse;
    std::vector<std::pair<int64_t, int64_t>> taken;
    for (auto [typeId, left] : sums) {
        if (const auto attr = valueOfCurrency(typeId)) {
            purse.emplace_back(*attr, attrOf(peer, *attr) - left);
            continue;
        }
        if (kindOf(typeId) == ItemCommonType::kGameRes) bagOf(peer).funds[typeId] -= left;
        // Collects from several entries, lowest uid first: a price of 5 takes 3 from an entry of 3
        // and 2 from the next one of 4. The filter must stay the same as in countOf(), or check
        // and taking would disagree.
        for (const auto& [uid, item] : bagOf(peer).items) {
            if (left == 0) break;
            if (item.type_id() != typeId || item.equip_card_id() != 0) continue;
            taken.emplace_back(uid, std::min(left, item.num()));
            left -= taken.back().second;
        }
    }
    setAttrs(peer, purse);
    for (const auto& [typeId, count] : sums) peer.role().today<Spending>().sums[typeId] += count;
    countDiamondsSpent(peer, valueIn(sums, Item::diamond));
    return takeItems(peer, taken);
}

void giveItems(Peer& peer, const ItemCounts& items) {
    Bag& bag = bagOf(peer);
    msg::msgs10601 push;
    const auto put = [&](int64_t uid, int typeId, int64_t count) {
        msg::msgbagitem& item = bag.items[uid];
        item.set_id(uid);
        item.set_type_id(typeId);
        item.set_num(item.num() + count);
        // The lord may have paid for the item. So he gets it even if a table lacks a row for its attributes.
        runGuarded([&item, typeId] {
            // Neither kind stacks, so each call has a fresh entry and these properties can't
            // replace older ones.
            if (kindOf(typeId) == ItemCommonType::kInscription)
                *item.mutable_msg_alabaster_info() = rollInscription(typeId);
            if (kindOf(typeId) == ItemCommonType::kRune) *item.mutable_msgrunestone_info() = castRune(typeId);
        });
        *push.add_bag_item_list() = item;
    };
    for (const auto& [typeId, count] : items) {
        if (count < 1) continue;
        if (typeId == Item::lordExp) {
            giveExp(peer, count);
        } else if (const auto attr = valueOfCurrency(typeId)) {
            setAttrs(peer, {{*attr, attrOf(peer, *attr) + count}});
        } else if (HeroConfig::find(typeId)) {
            for (int64_t i = 0; i < count; ++i) addHero(peer, typeId);
        } else if (const auto beast = MythicalAnimalsAttributeConfig::find(typeId)) {
            const auto& [pieceId, pieces] = beast->need_item;
            // If addBeast() takes the beast, it uses up one of the count, and the others become
            // pieces. For 3 beasts at 10 pieces each, that leaves 20 pieces, otherwise 30.
            const int64_t more = addBeast(peer, typeId) ? count - 1 : count;
            if (more > 0) givePieces(peer, pieceId, pieces * more);
        } else if (LegionState* legion = typeId == kFamilyFunds ? legionOf(peer) : nullptr) {
            // Without a legion, the pointer is null and the id falls through to the branches
            // below.
            legion->funds += count;
        } else if (kindOf(typeId) == ItemCommonType::kGameRes) {
            bag.funds[typeId] += count;
        } else if (stacks(kindOf(typeId))) {
            const int64_t held = uidOf(peer, typeId);
            put(held > 0 ? held : bag.nextUid++, typeId, count);
        } else {
            for (int64_t i = 0; i < count; ++i) put(bag.nextUid++, typeId, 1);
        }
    }
    if (push.bag_item_list_size() > 0) peer.send(push);
}

// This is the bag itself and not a copy. takeItems() erases entries that reach 0, so callers must
// not take items while they loop over it.
const std::map<int64_t, msg::msgbagitem>& bagItems(Peer& peer) { return bagOf(peer).items; }

const msg::msgbagitem* findItem(Peer& peer, int64_t uid) {
    const auto& items = bagOf(peer).items;
    return findIn(items, uid);
}

int64_t uidOf(Peer& peer, int typeId) {
    for (const auto& [uid, item] : bagOf(peer).items) {
        if (item.type_id() == typeId && item.equip_card_id() == 0) return uid;
    }
    return 0;
}

int64_t addItem(Peer& peer, msg::msgbagitem item) {
    const int64_t uid = bagOf(peer).nextUid++;
    item.set_id(uid);
    if (item.num() == 0) item.set_num(1);
    bagOf(peer).items[uid] = item;
    changeItem(peer, uid, [](msg::msgbagitem&) {});
    return uid;
}

bool changeItem(Peer& peer, int64_t uid, const std::function<void(msg::msgbagitem&)>& change) {
    auto& items = bagOf(peer).items;
    const auto item = items.find(uid);
    if (item == items.end()) return false;
    // The entry is changed in place and read again below, so the callback must not erase it from
    // the bag.
    change(item->second);
    msg::msgs10601 push;
    *push.add_bag_item_list() = item->second;
    peer.send(push);
    if (item->second.equip_card_id() != 0) updateMaps(peer);
    return true;
}

int takeItems(Peer& peer, const std::vector<std::pair<int64_t, int64_t>>& uidsAndCounts) {
    auto& items = bagOf(peer).items;
    // Sums per uid catch a uid that is listed twice: 3 and 3 from an entry of 5 fail at the
    // second. Nothing is taken until the whole list has passed.
    std::map<int64_t, int64_t> sums;
    for (const auto& [uid, count] : uidsAndCounts) {
        const auto item = items.find(uid);
        if (item == items.end() || item->second.equip_card_id() != 0) return kItemLack;  // missing, or worn by a hero
        if (count < 1 || count > item->second.num() - sums[uid]) return kItemLack;
        sums[uid] += count;
    }
    msg::msgs10601 push;
    for (const auto& [uid, count] : sums) {
        msg::msgbagitem& item = items[uid];
        item.set_num(item.num() - count);
        *push.add_bag_item_list() = item;
        // The copy in push already has the count 0, so the client still learns that the entry is
        // used up.
        if (item.num() == 0) items.erase(uid);
    }
    if (push.bag_item_list_size() > 0) peer.send(push);
    return 0;
}

int64_t attrOf(Peer& peer, PlayerAttr attr) {
    return MessageFields::getNumber(peer.role().info, playerFields().at(attr));
}

// Expects new values, not differences, so callers start from attrOf(). In the push, type and value
// at the same position belong together.
void setAttrs(Peer& peer, const std::vector<std::pair<PlayerAttr, int64_t>>& values) {
    msg::msgs10200& info = peer.role().info;
    msg::msgs10201 push;
    for (const auto& [attr, value] : values) {
        MessageFields::setNumber(info, playerFields().at(attr), value);
        push.add_type(static_cast<int>(attr));
        push.add_value(value);
    }
    if (push.type_size() > 0) peer.send(push);
}

// Sends every entry, worn ones included, and also an empty bag. Changes travel as msgs10601 with
// just the entries concerned.
const RoleRule whole([](Peer& peer) {
    msg::msgs10600 push;
    for (const auto& [uid, item] : bagOf(peer).items) *push.add_bag_item_list() = item;
    peer.send(push);
    sendHeroes(peer);  // after the bag, because heroes wear items from it
});
