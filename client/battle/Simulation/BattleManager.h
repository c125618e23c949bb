#pragma once

#include "Base/Singleton.h"
#include "Simulation/BattleCreator.h"
#include "Simulation/TroopsNpcer.h"

// Computes fights in the client, for designers who try heroes: no fight of the game is decided here, that does the
// server (the small one in standin/battle/Fight.cpp, by rules of its own). It also plays what it has computed.
// BattleData.h has an example.
class BattleManager : public Singleton<BattleManager> {
public:
    BattleCreator& getBattleCreator() { return m_creator; }
    BattleRecordPlayer& getBattlePlayer() { return m_player; }

    void createBattle(const BattleCreator::InitData& initData) { m_creator.enterBattle(initData); }
    void playBattle(const BattleData& record) { m_player.enterBattle(record); }

private:
    BattleCreator m_creator;
    BattleRecordPlayer m_player;
};
