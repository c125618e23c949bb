#pragma once

#include <array>
#include <string>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/items/ItemKinds.h"

// For items of these types, the player's count includes only the copies that no hero wears.
inline constexpr std::array NeedAloneCountType{ItemCommonType::kTactics};

struct ItemConfig : Table<ItemConfig> {
    int id = 0;
    std::string name;
    int icon = 0;
    int quality = 1;
    ItemCommonType itype = ItemCommonType::kNone;
    std::string comment, get_way;
    std::string use_way;  // where the player can spend the item, if he can't use it in the bag
    int mtype = 0;        // item id of the currency or material of `price`; 0: can't be sold
    int price = 0;
    std::vector<int> is_use{10};  // where the item can be used (ItemUsageType); 10: unknown
    int drop_id = 0, target_id = 0, target_count = 0;
    FIELDS(id, name, icon, quality, itype, comment, get_way, use_way, mtype, price, is_use, drop_id, target_id,
           target_count);
};
