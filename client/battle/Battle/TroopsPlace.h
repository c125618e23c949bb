#pragma once

#include "Battle/BattlePerformer.h"
#include "Battle/BattleSceneConfig.h"

// Computes where troops stand and where attackers stop, in screen coordinates. This needs only the tables, not the
// views.
namespace TroopsPlace {

const BattleSceneConfig& sceneOf(int mapInfoId);  // returns the first battlefield for an unknown id
// Returns the places of the soldiers within the troop. Troop types without an entry use that of the infantry.
const BattleSoilderConfig& formationOf(const BattlePerformer& troops);
// Returns null if the battlefield has no place for the troop.
const BattleSceneConfig::Troop* slotOf(const BattlePerformer& troops);

// Converts a position on a screen of the designed size to the real screen. The distance from the middle stays the same.
Vec onScreen(Vec designed);
Vec getConfigPosition(const BattlePerformer& troops);  // where the troop stands between attacks
// Returns where the attacker stops to attack the troop.
Vec getAttackPoint(const BattlePerformer& troops, const BattlePerformer& attacker);

}  // namespace TroopsPlace
