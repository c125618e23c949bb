/*
 * Shows a treasure's icon from given numbers or from the uid of an owned treasure, and registers
 * the layout element that creates it.
 */
#include "Treasures/FabaoItemView.h"

#include "Treasures/FabaoManager.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

static const Layout::NewElement fabaoItemElement("FabaoItem", [](LayoutElement& e) {
    auto cell = create<FabaoItemView>();
    if (const auto size = e.number("size")) cell->setCellSize(*size);
    return cell;
});

void FabaoItemView::setData(const Info& info) {
    initItem(info.itemId);
    setToFabao(info.level, info.jinglianDegree, info.starCount);
}

void FabaoItemView::setFabao(int64_t fabaoUid) {
    // An unknown uid leaves the icon as it was, so a reused view keeps its earlier content.
    if (const Fabao* fabao = FabaoManager::instance().getFabao(fabaoUid))
        setData({fabao->getItemId(), fabao->getJinglianDegree(), fabao->getLevel(), fabao->getStarLevel()});
}
