#pragma once

#include <array>
#include <optional>

#include "Battle/AttributeHelper.h"
#include "Battle/BattleReport.h"
#include "Battle/TroopsDisplay.h"

class AttrBuff;
class BattlePlayer;
class SkillCommon;
struct ArmConfig;

enum class TroopsState {
    kFree = 1,  // the next action waits until every living troop is
    kForward = 2,
    kAttack = 3,
    kBack = 4,
    kDead = 5
};

// The way of one blow, from the report to the number that rises from a troop:
//   BattlePlayer::playAction()  once every living troop is free, gives the next action to the troop that acts
//   performAction()             makes the SkillCommon that plays it; active() shows what comes before the blow
//   SkillCommon::work()         forward(): up to the first target, unless the troop shoots or casts
//   doWork()                    attack(): the troop's weapons hit all targets
//   strike()                    takes the action's effects one after another, and calls for each of their targets
//   hitted()                    ActionEffect::work(): showEffect(), which lands one or several blows
//   reduceAttr(), addAttr(), generateBuff()  what the report says; the number rises, and who has none left is dead()
//   back()                      when the last effect is done; the troop is free, and the next action may begin
// Each step is a handler that once() calls once, also when view or troop are gone by then.

// One card of a report on the field: a hero's troop, a divine beast or the city wall. It gives the report's actions to
// skills and buffs, and holds hit points and anger as the report says them. It computes nothing.
class BattlePerformer : public std::enable_shared_from_this<BattlePerformer> {
public:
    using Done = std::function<void()>;

    BattlePerformer(BattlePlayer& player, const BattleHero& info);
    virtual ~BattlePerformer();

    BattlePlayer& getPlayer() const { return m_player; }
    int getHeroId() const { return m_info.heroId; }
    bool isEnemy() const { return m_info.isEnemy; }
    int getIndex() const { return m_info.pos; }                       // its position
    int getId() const { return (isEnemy() ? 100 : 0) + getIndex(); }  // of its place on the battlefield
    // On the grid: the line, 1 being the front and attackers below 0; and the lane.
    int getX() const;
    int getY() const;
    int getStar() const { return m_info.star; }
    int getHeroQuality() const;
    int getSoilderId() const { return m_info.forceType; }  // troop type
    const ArmConfig* getSoilderConfig() const;
    bool isMonster() const { return m_isMonster; }
    virtual bool isWall() const { return false; }

    TroopsState getState() const { return m_state; }
    // Only resurgence() wakes the dead.
    void setState(TroopsState state);
    bool isAlive() const { return m_state != TroopsState::kDead; }

    // --- what it shows
    void setView(TroopsDisplay& view) { m_view = &view; }
    void removeView(const TroopsDisplay& view);  // unless it has another one by now
    TroopsDisplay& getView() const { return *m_view; }

    // --- attributes
    double getAttr(int attrId) const { return m_attr.getAttr(attrId); }
    // With a final value the attribute becomes that, unless a later one is there already. Hit points show a number.
    void addAttr(int attrId, int64_t value, std::optional<FinalValue> final = {});
    void reduceAttr(int attrId, int64_t value, std::optional<FinalValue> final = {}, bool isCrit = false);

    // --- an action of the report
    void performAction(const ActionPtr& action);
    const ActionPtr& getAction() const { return m_action; }
    const std::shared_ptr<SkillCommon>& getSkill() const { return m_skill; }  // the last one; null before the first
    void setSkill(std::shared_ptr<SkillCommon> skill) { m_skill = std::move(skill); }

    // --- the steps of a skill, a counter-attack or a combo. Each calls its handler once, whatever happens to the view
    // or the troop; for the dead at once.
    void forward(Vec point, Done onEnd);
    // Common attacks, counter-attacks and combos are animated; of hero skills the effects alone are seen.
    virtual void attack(const TroopsList& targets, bool isAnimated, Done onHit);
    void back(bool isNeedBack, Done onEnd = nullptr);  // free again at its end
    bool isIdle() const;                               // none of its steps, effects or its fall is still to be seen

    // --- being hit
    // The handler is called when the next effect may begin.
    void hitted(const TargetPtr& effect, BattlePerformer& attacker, Done onEnd);
    void applyEffect(const TargetPtr& effect, BattlePerformer& attacker, Done onEnd);
    // Its animation, with as many blows as that has. None reaches a troop that has died and come back meanwhile.
    void showEffect(int effectId, std::function<void(int count, int index)> onHit, Done onEnd);
    void lostEffect(ActionResult result);
    void dead();
    void resurgence();

    // --- buffs
    const std::map<int, std::shared_ptr<AttrBuff>>& getBuffs() const { return m_buffs; }
    void generateBuff(const BattleTarget& effect);

    // A troop that stays busy far too long has lost an ending and would hold up the fight. The player frees it.
    bool isStuck(double dt);
    void release();
    // Nothing that is still under way reaches it any more: the fight is over.
    void clear();

protected:
    virtual void castSkill(const ActionPtr& action);
    Done once(Done onEnd);
    TroopsDisplay& liveView() const;

private:
    void updateBuff(const ActionPtr& action);
    void checkKeZhi(const BattlePerformer& attacker);
    bool isOutdated(int attrId, const std::optional<FinalValue>& final);
    void finishSteps();

    BattlePlayer& m_player;
    const BattleHero m_info;
    const bool m_isMonster;
    AttributeHelper m_attr;
    std::map<int, int64_t> m_lastOrder;  // by attribute
    TroopsState m_state = TroopsState::kFree;
    TroopsDisplay* m_view;
    ActionPtr m_action;
    std::shared_ptr<SkillCommon> m_skill;
    std::map<int, std::shared_ptr<AttrBuff>> m_buffs;
    std::vector<std::shared_ptr<Done>> m_steps;  // that the view has not ended yet
    int m_lives = 1;
    double m_busy = 0;  // seconds since it was free
};

// The city wall: it shoots volleys, whatever the skill.
class WallSoilder : public BattlePerformer {
public:
    WallSoilder(BattlePlayer& player, const BattleHero& info);
    bool isWall() const override { return true; }
    void attack(const TroopsList& targets, bool isAnimated, Done onHit) override;

protected:
    void castSkill(const ActionPtr& action) override;
};
