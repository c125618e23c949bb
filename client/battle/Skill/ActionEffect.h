#pragma once

#include "Battle/BattlePerformer.h"

// Plays what an effect does to one troop: its animation, hit points and anger as the report says them, and the
// reactions that the hit sets off.
namespace ActionEffect {
// The handler is called when the next effect may begin, whatever is still to be seen of this one.
void work(BattlePerformer& troops, const TargetPtr& effect, BattlePerformer& attacker, std::function<void()> onEnd);
}  // namespace ActionEffect
