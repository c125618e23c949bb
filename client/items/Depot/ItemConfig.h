#pragma once

#include <array>
#include <string>
#include <vector>

#include "Depot/ItemKinds.h"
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
    int mtype = 0;  // the currency it is sold for; 0: can't be sold
    int price = 0;
    std::vector<int> is_use{10};  // places; 10 is unknown, which isn't the same as none
    int drop_id = 0, target_id = 0, target_count = 0;

    static constexpr const char* kName = "ItemConfig";
    static void bind(Columns<ItemConfig>& c) {
        c("id", &ItemConfig::id)("name", &ItemConfig::name)("icon", &ItemConfig::icon)("quality", &ItemConfig::quality);
        c("itype", &ItemConfig::itype)("comment", &ItemConfig::comment)("get_way", &ItemConfig::get_way);
        c("mtype", &ItemConfig::mtype)("price", &ItemConfig::price)("is_use", &ItemConfig::is_use);
        c("drop_id", &ItemConfig::drop_id)("target_id", &ItemConfig::target_id)("target_count",
                                                                                &ItemConfig::target_count);
    }
};
