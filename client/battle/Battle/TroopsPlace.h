#pragma once

#include "Battle/BattlePerformer.h"
#include "Battle/BattleSceneConfig.h"

// Where troops stand and meet, in units of the screen. It is all in the tables: no view is needed.
namespace TroopsPlace {

const BattleSceneConfig& sceneOf(int mapInfoId);  // an unknown battlefield is the first
// Troops of a type without a formation stand as infantry.
const BattleSoilderConfig& formationOf(const BattlePerformer& troops);
// Null for one that has no place on its battlefield.
const BattleSceneConfig::Troop* slotOf(const BattlePerformer& troops);

// A place of the designed screen: it lies as far from the middle on every screen.
Vec onScreen(Vec designed);
Vec getConfigPosition(const BattlePerformer& troops);  // its home
// Where an attacker stops to strike it.
Vec getAttackPoint(const BattlePerformer& troops, const BattlePerformer& attacker);

}  // namespace TroopsPlace
