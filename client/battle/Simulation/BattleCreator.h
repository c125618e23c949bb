#pragma once

#include "Base/BaseModel.h"
#include "Simulation/BattleData.h"
#include "Simulation/TroopsActor.h"

struct BattleCreatorObserver {
    virtual void onTroopsDead(const TroopsActor&) {}

protected:
    ~BattleCreatorObserver() = default;
};

// Computes a fight one turn at a time and records it. The two sides take turns, and the troops of a side act in the
// order of their positions. If one side has more troops, its remaining troops act at the end of the round.
class BattleCreator : public TroopsScene, public Observers<BattleCreatorObserver> {
public:
    static constexpr int kCountPerTroops = 6;
    // The attackers lose a fight that takes more rounds. Without a limit, a fight between two sides that can't hurt
    // each other would never end.
    static constexpr int kMaxRounds = 100;

    struct InitData {
        std::vector<TroopsActor::Info> troopsInfo;
        BattleSide attackerBaseInfo, defenderBaseInfo;  // the side with the higher speed begins
        double wallHp = 0;
    };
    void enterBattle(const InitData& initData);
    void exitBattle();
    // Computes the next turn, or ends the fight.
    void nextRound();
    void pauseBattle() { m_isPause = true; }
    void resumeBattle();  // also computes the next turn

    bool isWarEnd() const { return m_isWarEnd; }
    int getRoundIndex() const override { return m_roundIndex; }
    int getRoundCount() const { return m_roundCount; }
    const BattleData& getBattleData() const { return m_record; }

    const Side& getAllTroops(bool isEnemy) const override { return m_sides[isEnemy].troops; }  // living troops
    int getTroopsCount(bool isEnemy) const { return static_cast<int>(getAllTroops(isEnemy).size()); }
    double getTroopsLeftHp(bool isEnemy) const;                                     // including the wall
    double getTroopsTotalHp(bool isEnemy) const { return m_sides[isEnemy].total; }  // at the beginning
    void addTroops(std::shared_ptr<TroopsActor> troops);
    void removeTroops(const TroopsActor& troops);

    // --- called by the troops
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
        int cursor = 0;  // the troops up to this position have acted in this round
        double total = 0;
    };
    bool isDefenderFirst() const;
    std::shared_ptr<TroopsActor> nextTroops(bool isEnemy);  // null if all troops of this side have acted in this round
    std::shared_ptr<TroopsActor> nextTroops();
    void battleEnd(bool isWin);

    Army m_sides[2];  // attackers, defenders
    // Includes dead troops, because buffs can still refer to them.
    std::vector<std::shared_ptr<TroopsActor>> m_fighters;
    BattleData m_record;
    double m_wallHp = 0;
    int m_roundIndex = 0, m_roundCount = 1;
    bool m_isEnemyNext = false;
    bool m_isWarEnd = false, m_isPause = false;
};
