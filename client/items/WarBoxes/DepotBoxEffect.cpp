/*
 * Plays the bag button's animation for one box quality, then closes; without a level or button it
 * closes at once.
 */
#include "WarBoxes/DepotBoxEffect.h"

#include "Home/MenuButton.h"

REGISTER_DIALOG(DepotBoxEffect, "Depot.DepotBoxEffect");

void DepotBoxEffect::onOpen() {
    Dialog::onOpen();
    MenuButton* bag = MenuBtnHelper::getButtonByName("prop");
    if (m_level <= 0 || !bag) return close();
    constexpr float kFast = 0.5f;
    bag->playSequenceAnimation({m_level}, kFast, [this] { close(); });
}
