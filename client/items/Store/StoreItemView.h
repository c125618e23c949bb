#pragma once

#include "NodeView.h"
#include "Store/StoreSlot.h"

class ScrollView;

// A good of a shop, as that shop shows them: on a card, hanging in a stall, behind doors.
class StoreItemView : public NodeView {
public:
    struct Args {
        StoreType store = StoreType::kZhangong;
        int slot = 0;
    };
    explicit StoreItemView(Args args);
    void refresh();
    int getSlot() const { return m_args.slot; }

protected:
    void refreshNode() override { refresh(); }
    void initTouchEvent() override;

private:
    void refreshGoods(const StoreSlot& slot);
    const Args m_args;
};

// The mark `discount` of a good, in tenths that are paid; none at the full price.
void showDiscount(const Node& goods, int discount);
// Shows the goods of a shop in a list: cells that are there stay where they are and show what is new.
void showGoods(ScrollView& list, StoreType store, int columns = 1);
