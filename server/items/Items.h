#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "Server.h"
#include "proto/type2.names.h"
#include "shared/items/ItemIds.h"
#include "shared/lord/PlayerAttr.h"

// What the lord owns. Currencies, experience, heroes and beasts have item ids, too, and giveItems() adds each of them
// in the right place. The functions send the changes to the client before they return. Currencies that aren't among the
// lord's values, for example food, aren't sent.
//
//   const Rule lordEquipment([](Peer& peer, const msg::msgc10609& request, msg::msgs10609&) {
//       const auto row = LordEquipShopConfig::find(request.pos());
//       if (!row) refuse(kOtherGoods);
//       refuseIf(spend(peer, {{row->cost_id, row->cost_num}}));
//       giveItems(peer, {{row->item_id, row->item_num}});
//   });

// The ids of the most common items.
namespace Item {
inline constexpr int gold = ItemId::kGold, diamond = ItemId::kDiamond;
inline constexpr int power = 103, lordExp = 104, heroExp = 105;  // rows of ItemConfig
}  // namespace Item

// Item ids and counts. The item columns of tables convert to this type.
struct ItemCounts : std::vector<std::pair<int, int64_t>> {
    using vector::vector;
    template <class Count>
    ItemCounts(const std::vector<std::pair<int, Count>>& items) : vector(items.begin(), items.end()) {}
};

int64_t countOf(Peer& peer, int typeId);
// Returns 0 if the lord has all items, or the error code for the missing item.
int lackOf(Peer& peer, const ItemCounts& costs);
// Takes all items and returns 0. If something is missing, it takes nothing and returns the error code for the missing
// item. If the rule fails afterwards, the items are lost. So the rule must first read the table rows that it needs,
// draw the rewards and fight.
int spend(Peer& peer, const ItemCounts& costs);
// Experience can raise the lord's level. If the lord already has a hero or beast, he gets fragments instead.
void giveItems(Peer& peer, const ItemCounts& items);

// --- single items in the bag, by uid

// Returns null if the lord doesn't have the item.
const msg::msgbagitem* findItem(Peer& peer, int64_t uid);
const std::map<int64_t, msg::msgbagitem>& bagItems(Peer& peer);  // by uid
// Returns the uid of the first item of a type that no hero wears, or 0.
int64_t uidOf(Peer& peer, int typeId);
// Adds an item with its own properties and returns its uid.
int64_t addItem(Peer& peer, msg::msgbagitem item);
// Returns false if the lord doesn't have the item.
bool changeItem(Peer& peer, int64_t uid, const std::function<void(msg::msgbagitem&)>& change);
// Takes all items or none. Returns an error code like spend().
int takeItems(Peer& peer, const std::vector<std::pair<int64_t, int64_t>>& uidsAndCounts);
inline int takeItem(Peer& peer, int64_t uid, int64_t count = 1) { return takeItems(peer, {{uid, count}}); }

// --- the lord's values, such as his level

int64_t attrOf(Peer& peer, PlayerAttr attr);
void setAttrs(Peer& peer, const std::vector<std::pair<PlayerAttr, int64_t>>& values);
