#pragma once

#include <array>
#include <string>
#include <vector>

#include "Item/ItemKinds.h"
#include "Metadatas/TableRows.h"

// Each copy of these lies in the bag by itself; how many the player holds are those that nobody wears.
inline constexpr std::array NeedAloneCountType{ItemCommonType::kTactics};

struct ItemConfig : Table<ItemConfig> {
    int id = 0;
    std::string name;
    int icon = 0;
    int quality = 1;
    ItemCommonType itype = ItemCommonType::kNone;
    std::string comment, get_way;
    std::string use_way;  // where it is spent, if not from the bag
    int mtype = 0;        // the currency it is sold for; 0: can't be sold
    int price = 0;
    std::vector<int> is_use{10};  // places; 10 is unknown, which isn't the same as none
    int drop_id = 0, target_id = 0, target_count = 0;
    FIELDS(id, name, icon, quality, itype, comment, get_way, use_way, mtype, price, is_use, drop_id, target_id,
           target_count);
};
