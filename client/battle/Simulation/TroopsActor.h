#pragma once

#include <array>
#include <functional>
#include <optional>

#include "Battle/BattlePerformer.h"
#include "Simulation/SkillActor.h"
#include "Skill/BuffBase.h"

class Hero;
class TroopsActor;

// Who holds the troops of a computed fight. They find each other through it and tell it what happens.
class TroopsScene {
public:
    using Side = std::map<int, std::shared_ptr<TroopsActor>>;  // by position
    virtual const Side& getAllTroops(bool isEnemy) const = 0;
    TroopsActor* getTroopsById(int id) const;  // null for one that isn't there
    virtual int getRoundIndex() const = 0;     // the number of the turn
    virtual bool hasWall() const { return false; }

    virtual void onTroopsEnterAttack(TroopsActor&) {}
    virtual void onTroopsActiveSkill(TroopsActor&, int /*skillId*/) {}
    virtual void onTroopsHitted(TroopsActor&, double /*damage*/) {}
    virtual void onTroopsBackEnd(TroopsActor&) {}  // the turn is over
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

// A hero's troop in a computed fight. In its turn it chooses a skill, which strikes the others; each of them finds out
// by itself what that does to it. Here all steps end at once; TroopsNpcer plays them.
class TroopsActor : public BuffCarrier, public std::enable_shared_from_this<TroopsActor> {
public:
    using Done = std::function<void()>;
    using Targets = std::vector<std::shared_ptr<TroopsActor>>;
    static constexpr int kEnemyIds = 100;

    struct Info {
        int id = 0;      // 1 to 6, or 101 to 106
        int heroId = 0;  // also a mythical beast
        const Hero* hero = nullptr;
        AttributeMap attr = {};  // in place of a hero's
    };
    TroopsActor(TroopsScene& scene, const Info& info);

    int getId() const { return m_id; }
    int getHeroId() const { return m_heroId; }
    int getIndex() const { return isEnemy() ? m_id - kEnemyIds : m_id; }  // its position
    bool isEnemy() const { return m_id > kEnemyIds; }
    // On the grid: the line, 1 being the front and attackers below 0; and the lane.
    int getX() const;
    int getY() const { return (getIndex() - 1) % TroopsFormate::COLUMN + 1; }
    TroopsScene& getGameScene() const { return m_scene; }
    double getAttr(int attrId) { return getAttribute().getAttr(attrId); }
    TroopsState getState() const { return m_state; }
    bool isAlive() const { return m_state != TroopsState::kDead; }

    void enterAttack();  // its turn

    // --- what its skills ask, and chance decides
    virtual Targets getSkillTargets(TargetSearchType rule) const;
    virtual std::vector<const BuffConfig*> getSkillBuffs(const SkillActor& skill) const;
    virtual Targets getBuffTargets(const BuffConfig& buff, TargetSearchType skillRule) const;
    virtual bool checkCrit();
    virtual bool isWallOpen() const;  // nobody stands in its way there
    double getDamageToWall() { return getAttr(AttrType::kPhyAttack); }

    // --- the steps of a skill, each of which calls its handler at its end
    virtual void active(const SkillActor& /*skill*/, Done onEnd) { onEnd(); }
    virtual void forward(const TroopsActor& /*target*/, Done onEnd) { onEnd(); }
    virtual void attack(Done onHit, Done onEnd);
    virtual void back(Done onEnd = nullptr);
    void hitted(double damage, DamageType type, bool isCrit);

protected:
    virtual std::shared_ptr<SkillActor> checkSkill() const;  // null when it can't do anything
    virtual bool checkHitted(DamageType type);               // false when it avoids the hit
    virtual void showHit(double /*damage*/, bool /*isCrit*/) {}
    virtual void dead(double damage);
    void log(const char* what) const;

    std::array<std::shared_ptr<SkillActor>, 2> m_skills;  // the common attack and its own
    TroopsState m_state = TroopsState::kFree;

private:
    double getDamage(double damage, DamageType type);
    void takeDamage(double damage);
    void takeChainedDamage();

    TroopsScene& m_scene;
    const int m_id, m_heroId;
};
