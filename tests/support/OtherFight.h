#pragma once

#include "Fight/StageFight.h"

// Starts a fight of another feature, which ends the current one without a result, and then leaves the new fight.
inline void endOtherFight() {
    StageFight fight{[](const StageFight::Result&) {}};
    fight.start({.report = std::make_shared<const msg::MSGReport>(), .playMode = PlayMode::kArena}, {});
    BattleDataManager& battle = BattleDataManager::instance();
    battle.prepareBattle(false, PlayMode::kArena);
    battle.startBattle();
    battle.exitBattle();
}
