/*
 * Lets the player choose one reward from a pack and spend some of those packs on it. initNode()
 * finds the stack by its uid, builds a tappable option for each reward and keeps the cells in
 * m_options. A tap runs select(), which stores the cell's index in m_selected; the confirm button
 * turns that index back into an item id for useItem(). The order of m_options must therefore stay
 * as it was built.
 */
#include "Bag/ItemSelectPanel.h"

#include "Bag/DepotManager.h"
#include "Bag/OwnedNote.h"
#include "Item/CountSelector.h"
#include "Item/ItemNode.h"
#include "Item/ItemUtil.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(ItemSelectPanel, "Bag.ItemSelectPanel");

void ItemSelectPanel::initNode() {
    need("confirm").setVisible(false);
    ViewUtil::blinkView(need("hint"), true);
    const auto pack = DepotManager::instance().getItemByUid(m_args.uid);
    const ItemPairs* options = pack ? ItemUtil::getPackageList(pack->getId()) : nullptr;
    if (!options) return;

    constexpr size_t kInOneRow = 4;
    auto& list = need<ScrollView>("scrollView");
    // The visibility set here also decides below where the options go: four stay in the fixed row,
    // five go to the scroll view.
    list.setVisible(options->size() > kInOneRow);
    for (const auto& [id, count] : *options) {
        // The cell explains the item in a tooltip. A tap selects the item.
        const auto cell = create<ItemNode>(id, count);
        const auto option = std::make_shared<Node>();
        option->setName("option" + std::to_string(m_options.size() + 1));
        constexpr float kName = 24;
        const Size size = cell->getContentSize();
        // The name takes a strip of 24 at the low end of y: a cell 80 high gives an option of 104,
        // with the cell's centre at 64 and the name's at 10.
        option->setContentSize({size.width, size.height + kName});
        option->add(cell).setPosition(size.width / 2, size.height / 2 + kName);
        option
            ->add(std::make_shared<Label>(ItemUtil::getName(id), Label::Style{.size = 16, .maxWidth = size.width + 6}))
            .setPosition(size.width / 2, kName / 2 - 2);
        // `place` is copied before the push_back() below, so it equals the index that this cell is
        // about to get.
        option->onTap([this, place = m_options.size()] { select(place); });
        m_options.push_back(cell);
        if (list.isVisible())
            list.pushNode(option);
        else
            need("row").addChild(option);
    }
    auto& selector = need<CountSelector>("selector");
    selector.start(pack->getCount());
    need("confirm").onTap([this, &selector] {
        if (m_selected)
            DepotManager::instance().useItem(m_args.uid, selector.getCount(), m_options[*m_selected]->getItemId());
        close();
    });
}

void ItemSelectPanel::select(size_t option) {
    // Until the first tap the confirm button is hidden, so packs can't be used without a choice.
    if (!m_selected) {
        ViewUtil::blinkView(need("hint"), false);
        need("confirm").setVisible(true);
    }
    m_selected = option;
    need<Label>("hint").setString(getOwnedWarning(m_options[option]->getItemId()));
    for (size_t i = 0; i < m_options.size(); ++i) m_options[i]->setSelected(i == option);
}
