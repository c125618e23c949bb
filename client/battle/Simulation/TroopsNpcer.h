#pragma once

#include "Simulation/BattleData.h"
#include "Simulation/TroopsActor.h"

// A troop that plays the record of a fight. Wherever chance decided, the record tells; all else comes out the same by
// itself. What can be seen of it, its view shows; without one every step ends at once.
class TroopsNpcer : public TroopsActor {
public:
    TroopsNpcer(TroopsScene& scene, const Info& info, const BattleData& record)
        : TroopsActor(scene, info), m_record(record) {}
    void setView(TroopsDisplay& view) { m_view = &view; }  // which must outlive it

    Targets getSkillTargets(TargetSearchType rule) const override;
    std::vector<const BuffConfig*> getSkillBuffs(const SkillActor& skill) const override;
    Targets getBuffTargets(const BuffConfig& buff, TargetSearchType skillRule) const override;
    bool checkCrit() override;
    bool isWallOpen() const override { return m_record.isExistWallHitter(); }

    void active(const SkillActor& skill, Done onEnd) override;
    void forward(const TroopsActor& target, Done onEnd) override;  // the view is given its place on the grid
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
    Done inState(TroopsState state, Done onEnd);  // until the step is over

    const BattleData& m_record;
    TroopsDisplay* m_view = nothing();
    static TroopsDisplay* nothing();
};

// Plays the record of a computed fight again.
class BattleRecordPlayer : public TroopsScene {
public:
    void enterBattle(const BattleData& record);
    // Begins the next turn unless one is still to be seen. False once the record is over.
    bool nextRound();

    const Side& getAllTroops(bool isEnemy) const override { return m_sides[isEnemy]; }
    int getRoundIndex() const override { return m_roundIndex; }
    void onTroopsDead(TroopsActor& troops, double damage) override;

private:
    BattleData m_record;
    Side m_sides[2];
    int m_roundIndex = 0;
};
