#pragma once

#include <array>
#include <functional>
#include <optional>

#include "Battle/BattlePerformer.h"
#include "Simulation/SkillActor.h"
#include "Skill/BuffBase.h"

class Hero;
class TroopsActor;

// The fight to which a TroopsActor belongs. Troops use it to find each other, and call it when something happens to
// them.
class TroopsScene {
public:
    using Side = std::map<int, std::shared_ptr<TroopsActor>>;  // by position
    virtual const Side& getAllTroops(bool isEnemy) const = 0;
    TroopsActor* getTroopsById(int id) const;  // null if there is no such troop
    virtual int getRoundIndex() const = 0;     // the number of the turn, from 1
    virtual bool hasWall() const { return false; }

    virtual void onTroopsEnterAttack(TroopsActor&) {}
    virtual void onTroopsActiveSkill(TroopsActor&, int /*skillId*/) {}
    virtual void onTroopsHitted(TroopsActor&, double /*damage*/) {}
    virtual void onTroopsBackEnd(TroopsActor&) {}  // the turn has ended
    virtual void onTroopsDead(TroopsActor&, double /*damage*/) {}
    virtual void onTroopsCrit(TroopsActor&) {}
    virtual void onTroopsDodge(TroopsActor&) {}
    virtual void onTroopsPenetrate(TroopsActor&) {}
    virtual void onTroopsImmuneDamage(TroopsActor&) {}
    virtual void onCreateTroopsBuff(TroopsActor&, int /*buffId*/) {}
    virtual void onWallHitted(double /*damage*/) {}

protected:
    virtual ~TroopsScene() = default;
};

// A hero with his soldiers (a troop) in a computed fight. In its turn, the troop chooses a skill and hits other troops.
// Here all steps end immediately; the subclass TroopsNpcer shows them.
class TroopsActor : public BuffCarrier, public std::enable_shared_from_this<TroopsActor> {
public:
    using Done = std::function<void()>;
    using Targets = std::vector<std::shared_ptr<TroopsActor>>;
    static constexpr int kEnemyIds = 100;

    struct Info {
        int id = 0;      // 1 to 6, or 101 to 106
        int heroId = 0;  // can also be a beast
        const Hero* hero = nullptr;
        AttributeMap attr = {};  // used if `hero` is null
    };
    TroopsActor(TroopsScene& scene, const Info& info);

    int getId() const { return m_id; }
    int getHeroId() const { return m_heroId; }
    int getIndex() const { return isEnemy() ? m_id - kEnemyIds : m_id; }  // position in the line-up
    bool isEnemy() const { return m_id > kEnemyIds; }
    // Position on the battlefield. getX() is the row: 1 is the front row of the defenders, -1 that of the attackers.
    // getY() is the column, from 1 to 3.
    int getX() const;
    int getY() const { return (getIndex() - 1) % TroopsFormate::COLUMN + 1; }
    TroopsScene& getGameScene() const { return m_scene; }
    double getAttr(int attrId) { return getAttribute().getAttr(attrId); }
    TroopsState getState() const { return m_state; }
    bool isAlive() const { return m_state != TroopsState::kDead; }

    void enterAttack();  // plays the troop's turn

    // --- decisions of a skill, some of them random. TroopsNpcer reads them from the record instead.
    virtual Targets getSkillTargets(TargetSearchType rule) const;
    virtual std::vector<const BuffConfig*> getSkillBuffs(const SkillActor& skill) const;
    virtual Targets getBuffTargets(const BuffConfig& buff, TargetSearchType skillRule) const;
    virtual bool checkCrit();
    // True if a common attack of this troop hits the wall, because no living defender is in its column.
    virtual bool isWallOpen() const;
    double getDamageToWall() { return getAttr(AttrType::kPhyAttack); }

    // --- the steps of a skill. onEnd is called at the end of the step.
    virtual void active(const SkillActor& /*skill*/, Done onEnd) { onEnd(); }
    virtual void forward(const TroopsActor& /*target*/, Done onEnd) { onEnd(); }
    virtual void attack(Done onHit, Done onEnd);
    virtual void back(Done onEnd = nullptr);
    void hitted(double damage, DamageType type, bool isCrit);

protected:
    virtual std::shared_ptr<SkillActor> checkSkill() const;  // null if the troop can't act
    virtual bool checkHitted(DamageType type);               // false if the troop avoids the hit or is immune
    virtual void showHit(double /*damage*/, bool /*isCrit*/) {}
    virtual void dead(double damage);
    void log(const char* what) const;

    std::array<std::shared_ptr<SkillActor>, 2> m_skills;  // the common attack and the hero's own skill
    TroopsState m_state = TroopsState::kFree;

private:
    double getDamage(double damage, DamageType type);
    void takeDamage(double damage);
    void takeChainedDamage();

    TroopsScene& m_scene;
    const int m_id, m_heroId;
};
