#pragma once

#include <functional>

#include "Item/ItemConfig.h"
#include "items/Items.h"
#include "proto/Bag.pb.h"

// What using an item brings. Packs give what their pool holds or what the player chose; all else goes by its kind:
//
//   const ItemUse skins(ItemCommonType::kSkin, [](Peer& peer, const ItemConfig& skin, const msg::msgc10603& request) {
//       if (!wear(peer, skin.id)) refuse(kWorn);   // then it stays in the bag
//       return ItemCounts();                       // what the reply shows, and the lord gets
//   });
//
// Each kind stands in the file of its feature. The client's bag shows and uses only the kinds that
// DepotManager::getPropsItemList and useItem name.
struct ItemUse {
    using Work = std::function<ItemCounts(Peer&, const ItemConfig&, const msg::msgc10603&)>;
    ItemUse(ItemCommonType kind, Work work);
};
