#pragma once

#include "RewardItem.h"
#include "platform/Flow.h"

// A row of item cells, for example for rewards. In a layout, with sample items:
//   <ItemRow name="rewards" items="101:5000|1002:3"/>
// named="1" shows the names below the cells, named="beside" to the right of them.
class ItemRow : public Flow {
public:
    enum class Names {
        None,
        Below,
        Beside
    };
    struct Look {
        float size = 60;  // size of each item cell
        Names names = Names::None;
        // 0: no limit. If there is too little room, the cells become smaller, and names beside the cells are hidden.
        float maxWidth = 0;
    };
    explicit ItemRow(const Look& look, float gap = 8) : Flow(Kind::Row, gap), m_look(look), m_step(look.size + gap) {}
    // Existing cells are reused for the new items.
    void show(const RewardList& items);

private:
    void keepNamesApart();
    Look m_look;
    float m_step;  // size of a cell plus the gap
};
