/*
 * Exchanges the items of a scroll list while keeping its upper left corner in place.
 */
#include "UI/ShowItems.h"

#include <algorithm>

#include "platform/ScrollView.h"

void showItems(ScrollView& list, const std::vector<std::shared_ptr<Node>>& items) {
    const bool remains = std::ranges::find_first_of(list.getItems(), items) != list.getItems().end();
    const auto upperLeft = [&list] { return list.getInnerPosition() + Vec{0, list.getInnerSize().height}; };
    const Vec before = upperLeft();
    list.clear(false);
    for (const auto& item : items) list.pushNode(item);
    // If only the inner height grows, from 500 to 600, y falls by 100.
    if (remains) list.setInnerPosition(list.getInnerPosition() + before - upperLeft());
}
