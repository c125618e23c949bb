#pragma once

#include <functional>

#include "items/Items.h"
#include "proto/Bag.pb.h"
#include "shared/items/ItemConfig.h"

// Registers what happens when the player uses an item of a certain kind. Packs need no ItemUse: they give the items of
// their pool, or those that the player has chosen.
//
//   const ItemUse skins(ItemCommonType::kSkin, [](Peer& peer, const ItemConfig& skin, const msg::msgc10603& request) {
//       if (!wear(peer, skin.id)) refuse(kWorn);   // the item stays in the bag
//       return ItemCounts();                       // the items that the lord gets; the client shows them
//   });
//
// Each kind is registered in the file of its feature. The client lists only the kinds in
// DepotManager::getPropsItemList() among the props of the bag, and sends requests only for the kinds in
// DepotManager::useItem().
struct ItemUse {
    using Work = std::function<ItemCounts(Peer&, const ItemConfig&, const msg::msgc10603&)>;
    ItemUse(ItemCommonType kind, Work work);
};
