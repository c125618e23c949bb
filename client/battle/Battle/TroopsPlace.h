#pragma once

#include "Battle/BattlePerformer.h"
#include "Battle/BattleSceneConfig.h"

// Computes where troops stand and where attackers stop. The positions belong to the layers of BattleSceneView.
namespace TroopsPlace {

const BattleSceneConfig& sceneOf(int mapInfoId);  // returns the first battlefield for an unknown id
// Returns the places of the soldiers within the troop. Unknown troop types stand like the infantry.
const BattleSoilderConfig& formationOf(const BattlePerformer& troops);
// Returns null if the battlefield has no place for the troop.
const BattleSceneConfig::Troop* slotOf(const BattlePerformer& troops);

Vec getConfigPosition(const BattlePerformer& troops);  // where the troop stands between attacks
// Returns where the attacker stops to attack the troop.
Vec getAttackPoint(const BattlePerformer& troops, const BattlePerformer& attacker);

}  // namespace TroopsPlace
