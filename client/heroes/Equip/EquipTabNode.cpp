/*
 * Holds what the tabs for equipment share. The chosen piece is looked up by its uid on each use
 * and not kept as a pointer, so a removed piece simply hides the tab at the next refresh().
 */
#include "Equip/EquipTabNode.h"

#include "Equip/EquipClearMasterPanel.h"
#include "Item/ItemNode.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "shared/heroes/HeroUtil.h"

void EquipTabNode::onEnter() {
    NodeUI::onEnter();
    observe(EquipManager::instance());
}

void EquipTabNode::refresh() {
    const Equip* equip = getEquip();
    setVisible(equip != nullptr);
    if (equip) show(*equip);
}

void EquipTabNode::showCell(const char* name, const Equip& equip, int equipId) {
    auto& cell = need<ItemNode>(name);
    cell.initItem(equipId > 0 ? equipId : equip.getEquipId());
    // The levels come from the piece even if `equipId` replaces the picture.
    cell.setToEquip(equip.getStrengthLv(), equip.getLevel());
}

void EquipTabNode::openMaster(EquipMasterType type, const char* unwornKey) {
    const Equip* equip = getEquip();
    // Without a piece the id is 0, which is handled like a piece nobody wears.
    const int heroId = equip ? equip->getHeroId() : 0;
    if (heroId <= 0)
        tell(Serialize::text(unwornKey));
    else if (GamePlayer::instance().getLevel() < HeroUtil::MasterOpenLevel)
        tell(Serialize::format("equip_levelLock", HeroUtil::MasterOpenLevel));
    else
        g_scene->openDialog<EquipClearMasterPanel>({.heroId = heroId, .tabType = type});
}
