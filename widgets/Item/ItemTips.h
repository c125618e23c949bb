#pragma once

#include "UI/HelpTips.h"
#include "shared/items/ItemConfig.h"

// A small dialog with the description of an item. It appears next to the pressed node. `strName`, `strCommon` and
// `strGetWays` replace the item's own texts, for cells that don't show a real item.
class ItemTips : public HelpTips {
public:
    struct Args {
        int itemId = 0;
        ItemCommonType itemType = ItemCommonType::kNone;
        std::weak_ptr<Node> node;
        int index = 0;
        std::string strName, strCommon, strGetWays;
        int quality = 0;
        FIELDS(itemId, strName, strCommon, strGetWays, quality);
    };
    explicit ItemTips(Args args);
};
