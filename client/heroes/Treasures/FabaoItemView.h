#pragma once

#include "Item/ItemNode.h"

// The icon of a treasure with its level, stars and refinement. In layouts: <FabaoItem name="item" size="70"/>
class FabaoItemView : public ItemNode {
public:
    struct Info {
        int itemId = 0, jinglianDegree = 0, level = 0, starCount = 0;
    };
    void setData(const Info& info);
    void setFabao(int64_t fabaoUid);
};
