/*
 * Shows a list of items as a row of cells and registers that row as a layout element. For a
 * layout, the sample text is parsed into a RewardList and passed to show, which reuses the cells
 * it already has.
 */
#include "Bag/ItemRow.h"

#include <cstdlib>

#include "Bag/ItemNode.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

namespace {

// "101:5000|1002:3"
RewardList readItems(LayoutElement& e) {
    RewardList items;
    const std::string text = e.sample("items");
    for (size_t begin = 0; begin < text.size();) {
        // The colon may belong to a later entry. In "101|1002:3" the first entry ends at 3 but the
        // colon is at 8, so item 101 gets the count 0.
        const size_t end = std::min(text.find('|', begin), text.size()), colon = text.find(':', begin);
        const int id = std::atoi(text.c_str() + begin);
        if (id <= 0) e.complain("items=\"" + text + "\" should be like 101:5000|1002:3");
        items.emplace_back(id, colon < end ? std::atoll(text.c_str() + colon + 1) : 0);
        begin = end + 1;
    }
    return items;
}

// The initializer of this constant performs the registration, so no other code has to call it.
const bool registered = [] {
    const auto make = [](LayoutElement& e) {
        auto row = create<ItemRow>(ItemRow::Look{.size = e.number("size", 60), .isNamed = e.flag("named")},
                                   e.number("gap", 8));
        row->show(readItems(e));
        return row;
    };
    Layout::addElement("ItemRow", make, true);
    return true;
}();

}  // namespace

void ItemRow::show(const RewardList& items) {
    constexpr float kName = 27;  // room below a cell
    while (getChildren().size() > items.size()) getChildren().back()->removeFromParent();
    while (getChildren().size() < items.size()) {
        auto place = std::make_shared<Node>();
        place->setContentSize({m_look.size, m_look.size + (m_look.isNamed ? kName : 0)});
        auto& cell = place->add(create<ItemNode>());
        cell.setName("item");
        cell.setCellSize(m_look.size);
        // Keeps the cell at the top, above the room for the name: with size 60 and a name, the
        // height is 87 and the centre is at 57.
        cell.setPosition(m_look.size / 2, place->getContentSize().height - m_look.size / 2);
        place->setName("cell" + std::to_string(getChildren().size() + 1));
        addChild(place);
    }
    for (size_t i = 0; i < items.size(); ++i) {
        auto& cell = getChildren()[i]->need<ItemNode>("item");
        // A count of 0 is passed as no count.
        cell.initItem(items[i].id, items[i].count > 0 ? std::optional(items[i].count) : std::nullopt);
        if (m_look.isNamed) cell.showName();
    }
}
