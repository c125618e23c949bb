#pragma once

#include "NodeView.h"
#include "Store/StoreSlot.h"

class ScrollView;

// An item in a shop. Its layout depends on the kind of shop.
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
    void initNode() override;

private:
    void refreshGoods(const StoreSlot& slot);
    const Args m_args;
};

// Shows the mark `discount`. `discount` is the price in tenths: 8 means 80 % of the full price (8折). From 10 on, the
// mark is hidden.
void showDiscount(const Node& goods, int discount);
// Shows the items of a shop in a list. The cells up to the first difference are updated and not replaced.
void showGoods(ScrollView& list, StoreType store, int columns = 1);
