#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "Item/ItemIds.h"
#include "Player/PlayerAttr.h"
#include "Server.h"
#include "proto/type2.pb.h"

// What the lord owns. Currencies, experience and heroes are items too; where each is kept is known here alone. Every
// function tells the client what changed, before it returns.
//
//   const Rule raise([](Peer& peer, const msg::msgc13601& request) {
//       const ArrayConfig* row = ArrayConfig::find(request.id());
//       refuseIf(row ? spend(peer, row->cost) : kUnknown);
//       ...
//       peer.send(reply);
//       giveItems(peer, {{Item::gold, 500}, {1002, 3}});  // a real server also tells things after the reply
//   });

// The ids of the commonest.
namespace Item {
inline constexpr int gold = ItemId::kGold, diamond = ItemId::kDiamond, power = 103, lordExp = 104, heroExp = 105;
}

// Item types and counts. Those of a table's row turn into them by themselves.
struct ItemCounts : std::vector<std::pair<int, int64_t>> {
    using vector::vector;
    template <class Count>
    ItemCounts(const std::vector<std::pair<int, Count>>& items) : vector(items.begin(), items.end()) {}
};

int64_t countOf(Peer& peer, int typeId);
// Takes all of it and gives 0, or takes nothing and gives the code of what is lacking, which has a text.
int spend(Peer& peer, const ItemCounts& costs);
// Lord experience raises his level; a hero or a beast who is there already comes as his pieces.
void giveItems(Peer& peer, const ItemCounts& items);

// --- single items of the bag, by their own ids

// Null when the lord doesn't have it.
const msg::msgbagitem* findItem(Peer& peer, int64_t uid);
const std::map<int64_t, msg::msgbagitem>& bagItems(Peer& peer);  // by uid
// The first one of a type, 0 when there is none.
int64_t uidOf(Peer& peer, int typeId);
// Adds one with properties of its own, and gives its id.
int64_t addItem(Peer& peer, msg::msgbagitem item);
// False when there isn't such an item.
bool changeItem(Peer& peer, int64_t uid, const std::function<void(msg::msgbagitem&)>& change);
// Takes all or nothing, as spend().
int takeItems(Peer& peer, const std::vector<std::pair<int64_t, int64_t>>& uidsAndCounts);
inline int takeItem(Peer& peer, int64_t uid, int64_t count = 1) { return takeItems(peer, {{uid, count}}); }

// --- the lord's own values

int64_t attrOf(Peer& peer, PlayerAttr attr);
void setAttrs(Peer& peer, const std::vector<std::pair<PlayerAttr, int64_t>>& values);
