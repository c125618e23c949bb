/*
 * Shows a list of items as a row of cells, called from code or through the layout element, where
 * makeRow reads the sample items and passes them to show. show first adjusts the number of places
 * to the items, then fills each place and fits it to the width limit, and last deals with names
 * that need too much room. Each place holds its ItemNode under the name `item`.
 */
#include "Item/ItemRow.h"

#include <algorithm>
#include <cstdlib>

#include "Item/ItemNode.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

namespace {

// Reads the attribute `items`, such as "101:5000|1002:3".
RewardList readItems(LayoutElement& e) {
    RewardList items;
    const std::string text = e.sample("items");
    for (size_t begin = 0; begin < text.size();) {
        // For "101:5000|1002:3" the first round gets end 8 and colon 3, and atoi and atoll stop at
        // the colon and the bar. The last entry has no bar, so min sets end to the length of the
        // text.
        const size_t end = std::min(text.find('|', begin), text.size()), colon = text.find(':', begin);
        const int id = std::atoi(text.c_str() + begin);
        if (id <= 0) e.reportProblem("items=\"" + text + "\" should be like 101:5000|1002:3");
        // An entry without a colon gets count 0. A colon found beyond `end` belongs to a later
        // entry.
        items.emplace_back(id, colon < end ? std::atoll(text.c_str() + colon + 1) : 0);
        begin = end + 1;
    }
    return items;
}

std::shared_ptr<Node> makeRow(LayoutElement& e) {
    const auto names = e.choice<ItemRow::Names>("named", {"0", "1", "beside"});
    auto row =
        create<ItemRow>(ItemRow::Look{.size = e.number("size", 60), .names = names, .maxWidth = e.number("most", 0)},
                        e.number("gap", 8));
    row->show(readItems(e));
    return row;
}
const Layout::NewElement itemRowElement("ItemRow", makeRow, true);

}  // namespace

void ItemRow::show(const RewardList& items) {
    constexpr float kBelow = 27, kBeside = 8;  // room for a name below a cell, and gap before a name beside a cell
    while (getChildren().size() > items.size()) getChildren().back()->removeFromParent();
    while (getChildren().size() < items.size()) {
        auto place = std::make_shared<Node>();
        place->setContentSize({m_look.size, m_look.size + (m_look.names == Names::Below ? kBelow : 0)});
        auto& cell = place->add(create<ItemNode>());
        cell.setName("item");
        cell.setCellSize(m_look.size);
        cell.setPosition(m_look.size / 2, place->getContentSize().height - m_look.size / 2);
        if (m_look.names == Names::Beside) {
            auto& name = place->add(std::make_shared<Label>("", Label::Style{.size = 16}));
            name.setName("name");
            name.setPlacement({.left = m_look.size + kBeside});
        }
        // The place isn't a child yet, hence the + 1: the first one is `cell1`. resetScoolItemNode
        // finds its cells by this name.
        place->setName("cell" + std::to_string(getChildren().size() + 1));
        addChild(place);
    }
    for (size_t i = 0; i < items.size(); ++i) {
        auto& cell = getChildren()[i]->need<ItemNode>("item");
        if (m_look.maxWidth > 0) {
            // All cells and the gaps between them must fit into maxWidth. With 4 items, size 60,
            // gap 8 and maxWidth 200, room is 208 / 4 = 52 and a cell gets 44: 4 * 44 + 3 * 8 =
            // 200. Each call starts from the size in the Look, so cells grow again when there are
            // fewer items.
            const float gap = m_step - m_look.size, room = (m_look.maxWidth + gap) / static_cast<float>(items.size());
            const float size = std::min(m_look.size, room - gap);
            getChildren()[i]->setContentSize({size, size});
            cell.setCellSize(size);
            cell.setPosition(size / 2, size / 2);
        }
        cell.initItem(items[i].id, items[i].count > 0 ? std::optional(items[i].count) : std::nullopt);
        if (m_look.names == Names::Below) cell.showName();
        if (m_look.names != Names::Beside) continue;
        auto& name = getChildren()[i]->need<Label>("name");
        name.setString(cell.getItemName());
        name.setColorId("Q" + std::to_string(cell.getQuality()));
        // An earlier call may have hidden the name of a reused place, see below.
        name.setVisible(true);
        getChildren()[i]->setContentSize({m_look.size + kBeside + name.getContentSize().width, m_look.size});
    }
    if (m_look.names == Names::Beside && m_look.maxWidth > 0 && getContentSize().width > m_look.maxWidth) {
        for (const auto& place : getChildren()) {
            place->need("name").setVisible(false);
            place->setContentSize({m_look.size, m_look.size});
        }
    }
    if (m_look.names == Names::Below) keepNamesApart();
}

// If two neighbouring names overlap, the longer one is wrapped.
void ItemRow::keepNamesApart() {
    std::vector<ItemNode*> cells;
    for (const auto& place : getChildren()) cells.push_back(&place->need<ItemNode>("item"));
    for (size_t i = 1; i < cells.size(); ++i) {
        const float left = cells[i - 1]->getNameWidth(), right = cells[i]->getNameWidth();
        // Two centred names need half of their total width between their centres. With a step of
        // 68, widths of 90 and 60 need 75, so the left name is wrapped at 68. If both are equally
        // wide, the right one is wrapped.
        if ((left + right) / 2 > m_step) cells[left > right ? i - 1 : i]->showName(m_step);
    }
}
