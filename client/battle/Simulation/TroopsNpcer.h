#pragma once

#include "Simulation/BattleData.h"
#include "Simulation/TroopsActor.h"

// A troop that plays a recorded fight again. It reads random decisions from the record and computes everything else as
// before. A view can show the steps. Without a view, each step ends immediately.
class TroopsNpcer : public TroopsActor {
public:
    TroopsNpcer(TroopsScene& scene, const Info& info, const BattleData& record)
        : TroopsActor(scene, info), m_record(record) {}
    void setView(TroopsDisplay& view) { m_view = &view; }  // the view must exist longer than the troop

    Targets getSkillTargets(TargetSearchType rule) const override;
    std::vector<const BuffConfig*> getSkillBuffs(const SkillActor& skill) const override;
    Targets getBuffTargets(const BuffConfig& buff, TargetSearchType skillRule) const override;
    bool checkCrit() override;
    bool isWallOpen() const override { return m_record.isExistWallHitter(); }

    void active(const SkillActor& skill, Done onEnd) override;
    // Passes getX() and getY() of the target to the view, not a screen position.
    void forward(const TroopsActor& target, Done onEnd) override;
    void attack(Done onHit, Done onEnd) override;
    void back(Done onEnd = nullptr) override;
    void showBuff(const BuffBase& buff, bool isLoop) override;
    void hideBuff(const BuffBase& buff) override { m_view->removeBuffEffect(buff.getId()); }

protected:
    std::shared_ptr<SkillActor> checkSkill() const override;
    bool checkHitted(DamageType type) override;
    void showHit(double damage, bool isCrit) override;
    void dead(double damage) override;

private:
    Targets find(const std::vector<int>& ids) const;
    // Sets the state; the returned handler resets it at the end of the step.
    Done inState(TroopsState state, Done onEnd);

    const BattleData& m_record;
    TroopsDisplay* m_view = nothing();
    static TroopsDisplay* nothing();
};

// Plays a recorded fight (BattleData) again.
class BattleRecordPlayer : public TroopsScene {
public:
    void enterBattle(const BattleData& record);
    // Begins the next turn if all troops are free. Returns false at the end of the record.
    bool nextRound();

    const Side& getAllTroops(bool isEnemy) const override { return m_sides[isEnemy]; }
    int getRoundIndex() const override { return m_roundIndex; }
    void onTroopsDead(TroopsActor& troops, double damage) override;

private:
    BattleData m_record;
    Side m_sides[2];
    int m_roundIndex = 0;
};
