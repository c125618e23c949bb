#pragma once

#include "Base/BaseModel.h"
#include "Simulation/BattleData.h"
#include "Simulation/TroopsActor.h"

struct BattleCreatorObserver {
    virtual void onTroopsDead(const TroopsActor&) {}

protected:
    ~BattleCreatorObserver() = default;
};

// Computes a fight, a troop's turn at a time, and writes its record. The sides take turns, in the order of their
// positions; who has more troops ends the round alone.
class BattleCreator : public TroopsScene, public Observers<BattleCreatorObserver> {
public:
    static constexpr int kCountPerTroops = 6;
    static constexpr int kMaxRounds = 100;  // of two sides that can't hurt each other; then the attackers have lost

    struct InitData {
        std::vector<TroopsActor::Info> troopsInfo;
        BattleSide attackerBaseInfo, defenderBaseInfo;  // the faster side begins
        double wallHp = 0;
    };
    void enterBattle(const InitData& initData);
    void exitBattle();
    // The next turn, or the end.
    void nextRound();
    void pauseBattle() { m_isPause = true; }
    void resumeBattle();  // with a turn

    bool isWarEnd() const { return m_isWarEnd; }
    int getRoundIndex() const override { return m_roundIndex; }
    int getRoundCount() const { return m_roundCount; }
    const BattleData& getBattleData() const { return m_record; }

    const Side& getAllTroops(bool isEnemy) const override { return m_sides[isEnemy].troops; }  // the living
    int getTroopsCount(bool isEnemy) const { return static_cast<int>(getAllTroops(isEnemy).size()); }
    double getTroopsLeftHp(bool isEnemy) const;                                     // with the wall
    double getTroopsTotalHp(bool isEnemy) const { return m_sides[isEnemy].total; }  // at the beginning
    void addTroops(std::shared_ptr<TroopsActor> troops);
    void removeTroops(const TroopsActor& troops);

    // --- what troops tell
    bool hasWall() const override { return m_wallHp > 0; }
    void onTroopsEnterAttack(TroopsActor& troops) override { m_record.setAttacker(troops); }
    void onTroopsActiveSkill(TroopsActor&, int skillId) override { m_record.setAttackerSkill(skillId); }
    void onTroopsHitted(TroopsActor& troops, double damage) override { m_record.addHitter(troops, damage); }
    void onTroopsBackEnd(TroopsActor&) override { m_record.pushBattleData(); }
    void onTroopsDead(TroopsActor& troops, double damage) override;
    void onTroopsCrit(TroopsActor& troops) override { m_record.setAttackerBehavior(troops, BehaviorType::kCrit); }
    void onTroopsDodge(TroopsActor& troops) override { m_record.setHitterBehavior(troops, BehaviorType::kDodge); }
    void onTroopsPenetrate(TroopsActor& troops) override {
        m_record.setHitterBehavior(troops, BehaviorType::kPenetrate);
    }
    void onTroopsImmuneDamage(TroopsActor& troops) override {
        m_record.setHitterBehavior(troops, BehaviorType::kImmuneDamage);
    }
    void onCreateTroopsBuff(TroopsActor& troops, int buffId) override { m_record.addBuffWithHitter(troops, buffId); }
    void onWallHitted(double damage) override;

private:
    struct Army {
        Side troops;
        int cursor = 0;  // the position of who acted last in this round
        double total = 0;
    };
    bool isDefenderFirst() const;
    std::shared_ptr<TroopsActor> nextTroops(bool isEnemy);  // of this side; null when all have had their turn
    std::shared_ptr<TroopsActor> nextTroops();
    void battleEnd(bool isWin);

    Army m_sides[2];                                       // attackers, defenders
    std::vector<std::shared_ptr<TroopsActor>> m_fighters;  // also the dead, whom buffs may still name
    BattleData m_record;
    double m_wallHp = 0;
    int m_roundIndex = 0, m_roundCount = 1;
    bool m_isEnemyNext = false;
    bool m_isWarEnd = false, m_isPause = false;
};
