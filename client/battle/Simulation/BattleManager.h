#pragma once

#include "Base/Singleton.h"
#include "Simulation/BattleCreator.h"
#include "Simulation/TroopsNpcer.h"

// A tool for developers that computes fights in the client and plays them again. All fights of the game are decided by
// the server; for the development server see server/battle/Fight.cpp, which has different rules. BattleData.h has an
// example.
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
