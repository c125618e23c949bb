#pragma once

#include "RewardItem.h"
#include "platform/Flow.h"

// Item cells side by side: rewards, contents. In a layout with samples: <ItemRow name="rewards"
// items="101:5000|1002:3"/>
class ItemRow : public Flow {
public:
    struct Look {
        float size = 60;  // of a cell
        bool isNamed = false;
    };
    explicit ItemRow(const Look& look, float gap = 8) : Flow(Kind::Row, gap), m_look(look) {}
    // Cells that are there show the new items.
    void show(const RewardList& items);

private:
    Look m_look;
};
