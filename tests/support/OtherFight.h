#pragma once

#include "Fight/StageFight.h"

// Ends the current fight without a result, as when a push takes the player to another screen. Then another feature
// plays a fight to its end.
inline void endOtherFight() {
    StageFight fight{[](const StageFight::Result&) {}};
    fight.start({.report = std::make_shared<const msg::MSGReport>(), .playMode = PlayMode::kArena}, {});
    BattleDataManager& battle = BattleDataManager::instance();
    battle.prepareBattle(false, PlayMode::kArena);
    battle.startBattle();
    battle.exitBattle();
}
