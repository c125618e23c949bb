#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Battle/BattleReport.h"

class TroopsActor;

// Most classes in this folder compute fights in the client, without a server. They are a tool for developers. In the
// game itself, the server computes all fights.
//
//   BattleManager& battles = BattleManager::instance();
//   battles.createBattle({.troopsInfo = {{.id = 1, .heroId = 10001, .attr = ...}, {.id = 101, ...}}});
//   BattleCreator& fight = battles.getBattleCreator();
//   while (!fight.isWarEnd()) fight.nextRound();            // writes every turn to the log
//   battles.playBattle(fight.getBattleData());              // prepares the replay
//   while (battles.getBattlePlayer().nextRound()) {}        // plays it turn by turn
//
// Attackers have the ids 1 to 6, by their positions, and defenders 101 to 106. To watch a simulated fight:
//
//   ./play --show Simulation.SimulationScene '{"seed": 7}'

enum class BehaviorType {
    kNone = 1,
    kCrit = 2,
    kDodge = 3,
    kPenetrate = 4,  // 识破: avoids a stratagem
    kImmuneDamage = 5
};

// The record of a computed fight: the troops at the beginning, all turns, and the result. It also contains the results
// of random decisions, so BattleRecordPlayer can play the same fight again.
class BattleData {
public:
    static constexpr int kNoSkill = -1, kCommonAttack = 0, kWall = 0;

    struct Buff {
        int id = 0, roundCount = 0;
        int attackerId = 0, receiverId = 0;
        std::vector<int> hitterIds;  // ids of the troops that get the buff at the same time; see BuffBase
    };
    struct Troops {
        int id = 0, heroId = 0;
        AttributeMap attr;
        std::vector<Buff> buffs;
    };
    struct Hitter {
        int id = 0;
        BehaviorType behavior = BehaviorType::kNone;
        double damage = 0;
    };
    struct Landed {
        int id = 0;
        std::vector<int> targets;
    };
    // A turn of one troop.
    struct Round {
        int attackerId = 0, heroId = 0;
        BehaviorType behavior = BehaviorType::kNone;
        int skillId = kNoSkill;
        std::vector<Hitter> hitters;
        std::vector<Landed> buffs;
    };

    void clear() { *this = {}; }

    // --- writing
    void readTroops(TroopsActor& troops);
    void setAttackerBaseInfo(const BattleSide& info) { m_attackerInfo = info; }
    void setDefenderBaseInfo(const BattleSide& info) { m_defenderInfo = info; }
    void setAttacker(const TroopsActor& troops);  // begins a turn
    void setAttackerSkill(int skillId) { m_current.skillId = skillId; }
    void setAttackerBehavior(const TroopsActor& troops, BehaviorType behavior);
    // Adds an entry for a troop that is attacked in this turn. If the troop already has one, returns it unchanged.
    Hitter& addHitter(const TroopsActor& troops, double damage = 0);
    void addWallHitter(double damage) { m_current.hitters.push_back({.id = kWall, .damage = damage}); }
    void setHitterBehavior(const TroopsActor& troops, BehaviorType behavior) { addHitter(troops).behavior = behavior; }
    void addBuffWithHitter(const TroopsActor& troops, int buffId);
    void pushBattleData() { m_rounds.push_back(std::exchange(m_current, {})); }
    void troopsDeadth(const TroopsActor& troops);
    void battleEnd(bool isWin) { m_isWin = isWin; }

    // --- reading
    const std::map<int, Troops>& getInitTroopsData() const { return m_initTroops; }
    const std::vector<Round>& getBattleRoundData() const { return m_rounds; }
    const BattleSide& getAttackerBaseInfo() const { return m_attackerInfo; }
    const BattleSide& getDefenderBaseInfo() const { return m_defenderInfo; }
    int getTroopsDeadth(bool isEnemy) const { return isEnemy ? m_enemyDeadCount : m_friendDeadCount; }
    bool isWin() const { return m_isWin; }  // true if the attackers have won
    void writeTroops(TroopsActor& troops) const;

    // Both return the turn that is being played, or null before the first and after the last turn. nextRoundData()
    // moves to the next turn first.
    const Round* nextRoundData();
    const Round* getRoundData() const;
    const Hitter* getHitter(const TroopsActor& troops) const;  // null if the troop isn't attacked in this turn
    bool isExistWallHitter() const;
    std::vector<int> getBuffTargets(int buffId) const;

private:
    std::map<int, Troops> m_initTroops;
    std::vector<Round> m_rounds;
    Round m_current;
    size_t m_cursor = 0;  // number of the turn that is being played; 0: before the first
    BattleSide m_attackerInfo, m_defenderInfo;
    bool m_isWin = false;
    int m_enemyDeadCount = 0, m_friendDeadCount = 0;
};
