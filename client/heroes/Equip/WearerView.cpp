/*
 * Draws a hero with his slots and passes taps on to the handlers, with the hero's id and the
 * slot's position. What a slot holds comes from getWorn(), which the derived class supplies.
 * Positions count from 1, one more than the index in m_slots, because a selectedPos of 0 means no
 * choice.
 */
#include "Equip/WearerView.h"

#include "Bag/ItemModel.h"
#include "Hero/HeroManager.h"
#include "Item/ItemNode.h"
#include "platform/Label.h"
#include "platform/Theme.h"

WearerView::WearerView(const char* layout, std::vector<const char*> slots, Handlers handlers)
    : m_slots(std::move(slots)), m_handlers(std::move(handlers)) {
    fileName = layout;
}

void WearerView::setModel(const Info& info) {
    m_info = info;
    refreshNode();
}

void WearerView::initNode() {
    for (size_t i = 0; i < m_slots.size(); ++i) {
        const int pos = static_cast<int>(i) + 1;
        Node& slot = need(m_slots[i]);
        slot.need<ItemNode>("icon").setTouchEnable(false);
        // Captures `this` rather than the hero's id: m_info is read at the tap, so these handlers
        // still fit after setModel() has put another hero into the row.
        slot.onTap([this, pos] { tap(pos); });
        slot.need("jianhao").onTap([this, pos] { m_handlers.takeOff(m_info.heroId, pos); });
    }
    need<ItemNode>("hero").setTouchEnable(false);
    setTouch({.onEnded = [this](const Touch&) { tapHero(); }, .isScale = false});
}

// With slots 1 and 2 empty and 3 filled, this taps 3. If all are empty, nothing happens.
void WearerView::tapHero() {
    const Hero* hero = HeroManager::instance().getHero(m_info.heroId);
    if (!hero || m_info.selectedPos > 0) return;
    for (int pos = 1; pos <= static_cast<int>(m_slots.size()); ++pos) {
        if (getWorn(*hero, pos)) return tap(pos);
    }
}

void WearerView::refreshNode() {
    const Hero* hero = HeroManager::instance().getHero(m_info.heroId);
    if (!hero) return;
    need<ThemeBox>("bg").setLook(m_info.selectedPos > 0 ? Look::ListRowSelected : Look::ListRow);
    need<ItemNode>("hero").initItem(hero->getId());
    auto& name = need<Label>("name");
    name.setString(hero->getName());
    name.setColorId("Q" + std::to_string(hero->getQuality()));
    for (size_t i = 0; i < m_slots.size(); ++i) {
        const int pos = static_cast<int>(i) + 1;
        const bool isSelected = pos == m_info.selectedPos;
        const auto worn = getWorn(*hero, pos);
        Node& slot = need(m_slots[i]);
        slot.need("add").setVisible(!worn);
        slot.need("jianhao").setVisible(worn && isSelected);
        auto& cell = slot.need<ItemNode>("icon");
        cell.setVisible(worn != nullptr);
        // The cell is hidden by now, and there is no item to draw into it.
        if (!worn) continue;
        worn->showIn(cell);
        cell.setSelected(isSelected);
    }
}
