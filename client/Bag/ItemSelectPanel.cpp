/*
 * Lets the player pick one of the items a package holds, choose how many packages to use, and
 * sends that use to DepotManager. initNode() makes one cell for each option, and a cell's index in
 * m_options is the number that select() keeps in m_selected. The confirm button reads that index
 * back to find the item id, so cells must stay in the order in which they were pushed.
 */
#include "Bag/ItemSelectPanel.h"

#include <nlohmann/json.hpp>

#include "Bag/ItemNode.h"
#include "Bag/ItemTips.h"
#include "Depot/DepotManager.h"
#include "UI/ViewUtil.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(ItemSelectPanel, "Bag.ItemSelectPanel");

void from_json(const nlohmann::json& json, ItemSelectPanel::Args& args) { args.uid = json.value("uid", int64_t{0}); }

void ItemSelectPanel::initNode() {
    m_csNode->need("close").onTap([this] { close(); });
    m_csNode->need("confirm").setVisible(false);
    ViewUtil::blinkView(m_csNode->need("hint"), true);
    const auto pack = DepotManager::instance().getItemByUid(m_args.uid);
    const ItemPairs* options = pack ? ItemUtil::getPackageList(pack->getId()) : nullptr;
    // With no such stack, or no package list for its item, the panel stays up with its hint and a
    // working close button; m_selector is not made.
    if (!options) return;

    constexpr size_t kInOneRow = 4;
    constexpr float kGap = 10;
    auto& list = m_csNode->need<ScrollView>("scrollView");
    list.setGap(kGap);
    for (const auto& [id, count] : *options) {
        const auto cell = create<ItemNode>(id, count, false, false);
        const size_t option = m_options.size();
        m_options.push_back(cell);
        // Held, it tells what it is; let go, it is chosen.
        const auto tips = std::make_shared<std::weak_ptr<Node>>();
        // The tips dialog exists only after onBegan, so the handlers share one slot that it fills.
        // The slot holds a weak pointer: if the dialog is already gone, lock() gives null and
        // nothing is closed.
        const auto hide = [tips] {
            if (const auto dialog = std::dynamic_pointer_cast<Dialog>(tips->lock())) dialog->close();
        };
        // A cancelled touch closes the tips without selecting; only onEnded does both.
        cell->setTouch({.onEnded =
                            [this, option, hide](const Touch&) {
                                hide();
                                select(option);
                            },
                        .onBegan =
                            [tips, itemId = id, weak = std::weak_ptr<Node>(cell)](const Touch&) {
                                *tips =
                                    g_scene->openDialog<ItemTips>({.itemId = itemId, .node = weak}).weak_from_this();
                                return true;
                            },
                        .onCancelled = [hide](const Touch&) { hide(); },
                        .isSwallow = false});
    }
    // Five or more cells go into the scroll list; up to four are placed by hand as one centred
    // row.
    if (m_options.size() > kInOneRow) {
        for (const auto& cell : m_options) list.pushNode(cell);
    } else {
        const Size room = list.getContentSize();
        const float step = m_options.front()->getContentSize().width + kGap;
        // Offset of the first cell from the list's left edge. With a room of 500, cells 100 wide
        // and three options, step is 110 and first is 250 - 110 = 140, so the cells stand at 140,
        // 250 and 360.
        const float first = room.width / 2 - step * static_cast<float>(m_options.size() - 1) / 2;
        for (size_t i = 0; i < m_options.size(); ++i)
            list.getParent()
                ->add(m_options[i])
                .setPosition(list.getBoundingBox().x + first + step * static_cast<float>(i),
                             list.getBoundingBox().getCenterXY().y);
        // The cells were added to the list's parent, so they stay visible when the list itself is
        // hidden.
        list.setVisible(false);
    }
    m_selector.emplace(*m_csNode, pack->getCount());
    m_csNode->need("confirm").onTap([this] {
        if (m_selected)
            DepotManager::instance().useItem(m_args.uid, m_selector->getCount(), m_options[*m_selected]->getItemId());
        close();
    });
}

void ItemSelectPanel::select(size_t option) {
    // Only the first choice swaps the hint for the confirm button; later ones just move the mark.
    if (!m_selected) {
        ViewUtil::blinkView(m_csNode->need("hint"), false);
        m_csNode->need("confirm").setVisible(true);
    }
    m_selected = option;
    for (size_t i = 0; i < m_options.size(); ++i) m_options[i]->setSelected(i == option);
}
