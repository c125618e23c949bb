/*
 * Shows the name, place and soldiers of one waiting army, and redraws itself when setArmy() brings
 * other values.
 */
#include "Battle/BattleArmyItem.h"

#include "Serialize.h"
#include "World/WorldMapManager.h"
#include "platform/Label.h"

BattleArmyItem::BattleArmyItem(BattleArmy army, int place) : m_army(std::move(army)), m_place(place) {
    fileName = "GameScene/NodeUI/TeamList";
}

void BattleArmyItem::setArmy(const BattleArmy& army, int place) {
    // Skips the redraw if neither the army nor its place has changed.
    if (m_army == army && m_place == place) return;
    m_army = army;
    m_place = place;
    initNode();
}

void BattleArmyItem::initNode() {
    const bool isInWorld = BattleDataManager::instance().getPlayer().getPlayMode() == PlayMode::kWorld;
    // In world mode the name of the owner's role is preferred; an unknown role falls back to the
    // army's own name.
    const WorldRole* role = isInWorld ? WorldMapManager::instance().getRole(m_army.ownerId) : nullptr;
    need<Label>("name").setString(role ? role->name : m_army.name);
    need<Label>("team").setString(Serialize::format("Battle_ArmyItem_1", m_place));
    need<Label>("numeber").setString(Serialize::format("Battle_ArmyItem_2", m_army.totalHp));
}
