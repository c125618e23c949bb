#pragma once

#include "Battle/BattleDataManager.h"
#include "proto/type.pb.h"

// The fight that was watched ends without a word, as when a push takes the player elsewhere; then another feature's is
// fought to its end.
inline void endOtherFight() {
    BattleDataManager& battle = BattleDataManager::instance();
    battle.clear();
    msg::MSGReport other;
    other.set_id(78);
    battle.loadReport(other);
    battle.prepareBattle(false, PlayMode::kArena);
    battle.startBattle();
    battle.exitBattle();
}
