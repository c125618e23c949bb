/*
 * Fills one row layout in two ways, for a beast or for its fragments. Both ways set the visibility
 * of `growth` and `biaoqian`, so a row can be filled again with the other kind.
 */
#include "Beasts/BeastRow.h"

#include "Beasts/GodBeastManager.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "platform/Label.h"

void BeastRow::showBeast(const GameBeast& beast) {
    need<ItemNode>("item").initItem(beast.getId());
    showItemName(need<Label>("itemName"), beast.getId());
    need("growth").setVisible(true);
    need<Label>("growth.lv").setString(Serialize::format("Hero_saintLevel", beast.getLv()));
    showStars(need("growth"), beast.getStarLv());
    need("biaoqian").setVisible(GodBeastManager::instance().isHavePos(beast.getId()) > 0);
}

void BeastRow::showPieces(int itemId, int64_t count, int needed) {
    need<ItemNode>("item").initItem(itemId);
    auto& name = need<Label>("itemName");
    showItemName(name, itemId);
    // showItemName() has to run first, since its text is read back and extended: 12 of 50
    // fragments add (12/50) to the name.
    name.setString(Serialize::fill("%s(%d/%d)", name.getString(), count, needed));
    need("growth").setVisible(false);
    need("biaoqian").setVisible(false);
}

void BeastRow::showButton(const char* key, Button::Kind kind, std::function<void()> onTap) {
    auto& button = need<Button>("button");
    button.setString(Serialize::text(key));
    button.setKind(kind);
    button.onTap(std::move(onTap));
}
