/*
 * Tells WearerView which layout and slot nodes a hero's row uses and which item lies in each slot,
 * with null for a slot without a piece.
 */
#include "Equip/EquipStrengthItemView.h"

#include "Bag/ItemModel.h"
#include "Equip/EquipManager.h"
#include "Hero/Hero.h"

EquipStrengthItemView::EquipStrengthItemView(Handlers handlers)
    : WearerView("GameScene/NodeUI/EquipStrengthenHero", {"weaponslot", "clothesslot", "horseslot"},
                 std::move(handlers)) {}

std::shared_ptr<BaseItemModel> EquipStrengthItemView::getWorn(const Hero& hero, int pos) const {
    const Equip* equip = EquipManager::instance().getEquip(hero.getEquipUid(pos));
    return equip ? equip->getItem() : nullptr;
}
