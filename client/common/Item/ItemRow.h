#pragma once

#include "RewardItem.h"
#include "platform/Flow.h"

// Item cells side by side: rewards, contents. In a layout with samples: <ItemRow name="rewards"
// items="101:5000|1002:3"/>. named="1" writes their names below the cells, named="beside" to the right of them.
class ItemRow : public Flow {
public:
    enum class Names {
        None,
        Below,
        Beside
    };
    struct Look {
        float size = 60;  // of a cell
        Names names = Names::None;
        float maxWidth = 0;  // what it may take: names beside the cells are left out then, and more cells are smaller
    };
    explicit ItemRow(const Look& look, float gap = 8) : Flow(Kind::Row, gap), m_look(look), m_step(look.size + gap) {}
    // Cells that are there show the new items.
    void show(const RewardList& items);

private:
    void keepNamesApart();
    Look m_look;
    float m_step;  // from cell to cell
};
