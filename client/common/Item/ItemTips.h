#pragma once

#include "Item/ItemConfig.h"
#include "UI/HelpTips.h"

// What an item is and where it comes from, beside the node that is pressed. Its texts can be replaced, for what looks
// like an item and is none.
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
