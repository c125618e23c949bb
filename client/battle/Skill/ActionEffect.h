#pragma once

#include "Battle/BattlePerformer.h"

// Plays an effect on one troop: the animation, the new hit points and anger from the report, and the reactions to the
// hit, for example a counter-attack.
namespace ActionEffect {
// Calls onEnd when the next effect may begin. The animation of this effect can still be running then.
void work(BattlePerformer& troops, const TargetPtr& effect, BattlePerformer& attacker, std::function<void()> onEnd);
}  // namespace ActionEffect
