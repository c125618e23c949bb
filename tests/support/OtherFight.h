#pragma once

#include "Fight/StageFight.h"

// The fight that was watched ends without a word, as when a push takes the player elsewhere; then another feature's is
// fought to its end.
inline void endOtherFight() {
    StageFight fight{[](const StageFight::Result&) {}};
    fight.start({.report = std::make_shared<const msg::MSGReport>(), .playMode = PlayMode::kArena}, {});
    BattleDataManager& battle = BattleDataManager::instance();
    battle.prepareBattle(false, PlayMode::kArena);
    battle.startBattle();
    battle.exitBattle();
}
