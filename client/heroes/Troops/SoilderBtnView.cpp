/*
 * Draws one troop type of a hero as a carousel button and reports its selection. setModel() does
 * the drawing and reads the flag that setSelect() stored.
 */
#include "Troops/SoilderBtnView.h"

#include "Hero/Hero.h"
#include "Troops/TroopStand.h"
#include "Util/Text.h"
#include "platform/Label.h"

void SoilderBtnView::setModel(const Hero& hero) {
    const Soilder& troop = hero.getSoilder(m_type);
    // The comparison is by address, so it is false for all types if the hero leads none.
    const bool isLed = hero.getCurSoilder() == &troop, isOpen = troop.isUnlock();
    need<TroopStand>("stand").show({.type = m_type,
                                    .tones = TroopStand::tonesOf(hero),
                                    .isLit = m_isSelected,
                                    .standard = isLed ? Text::getChar(hero.getName(), 1) : ""});
    need("stand").setOpacity(isOpen ? 255 : 128);
    need("lock").setVisible(!isOpen);
    need("plate.light").setVisible(m_isSelected);
    auto& name = need<Label>("plate.name");
    name.setString(troop.getName());
    name.setColorId(m_isSelected ? "paperInk" : isOpen ? "A0" : "Gray");
}

void SoilderBtnView::setSelect(bool isSelected) {
    // The flag has to be set before the handler runs, because the handler can lead to a redraw
    // that reads it. Losing the selection calls no handler.
    m_isSelected = isSelected;
    if (isSelected && m_onSelect) m_onSelect();
}

// The carousel scales its items. The name keeps its size.
void SoilderBtnView::onScale(float scale) { need("plate").setScale(1 / scale); }
