#pragma once

#include <array>
#include <optional>

#include "Battle/BattleReport.h"
#include "Battle/TroopsDisplay.h"
#include "Metadatas/TableRows.h"
#include "shared/battle/AttributeHelper.h"

class AttrBuff;
class BattlePlayer;
class SkillCommon;
struct ArmConfig;

enum class TroopsState {
    kFree = 1,  // the next action of the report starts when all living troops are free
    kForward = 2,
    kAttack = 3,
    kBack = 4,
    kDead = 5
};

// The course of one hit, from the report to the number above the troop:
//   BattlePlayer::playAction()  waits until all living troops are free and passes the next action to its troop
//   performAction()             creates the SkillCommon that plays the action; active() plays the start of the skill
//   SkillCommon::work()         forward(): walks to the first target; archers, siege cars and hero skills skip this
//   doWork()                    attack(): plays the attack on all targets
//   strike()                    handles the effects of the action one after another and calls hitted() for each target
//   hitted()                    ActionEffect::work(): showEffect() plays the effect, which has one or more hits
//   reduceAttr(), addAttr(), generateBuff()  apply the result and show the number; without hit points: dead()
//   back()                      called after the last effect; then the troop is free for the next action
// Each step gets a handler from once(). It is called exactly once, even if the view is removed or the troop dies. Only
// clear() drops handlers.

// A fighter in a replay: a hero with his soldiers (called a troop), a beast or the city wall. It passes the actions of
// the report to skills and buffs, and stores hit points and anger. It computes no damage, because the report contains
// all results.
class BattlePerformer : public std::enable_shared_from_this<BattlePerformer> {
public:
    using Done = std::function<void()>;

    BattlePerformer(BattlePlayer& player, const BattleHero& info);
    virtual ~BattlePerformer();

    BattlePlayer& getPlayer() const { return m_player; }
    int getHeroId() const { return m_info.heroId; }
    bool isEnemy() const { return m_info.isEnemy; }
    int getIndex() const { return m_info.pos; }                       // position in its side's line-up
    int getId() const { return (isEnemy() ? 100 : 0) + getIndex(); }  // key of its place in BattleSceneConfig::troop
    // Position on the battlefield. getX() is the row: 1 is the front row of the defenders, -1 that of the attackers.
    // getY() is the column, from 1 to 3; for the wall it is kWallSoilderIndex.
    int getX() const;
    int getY() const;
    int getStar() const { return m_info.star; }
    int getHeroQuality() const;
    int getSoilderId() const { return m_info.forceType; }  // troop type
    Found<ArmConfig> getSoilderConfig() const;
    bool isMonster() const { return m_isMonster; }
    virtual bool isWall() const { return false; }

    TroopsState getState() const { return m_state; }
    // Has no effect on a dead troop. Only resurgence() revives it.
    void setState(TroopsState state);
    bool isAlive() const { return m_state != TroopsState::kDead; }

    // --- view
    void setView(TroopsDisplay& view) { m_view = &view; }
    void removeView(const TroopsDisplay& view);  // does nothing if the troop already has another view
    TroopsDisplay& getView() const { return *m_view; }

    // --- attributes
    double getAttr(int attrId) const { return m_attr.getAttr(attrId); }
    // With `final`, the attribute is set to this value, unless a later effect has already set it. Changed hit points
    // are shown as a number above the troop.
    void addAttr(int attrId, int64_t value, std::optional<FinalValue> final = {});
    void reduceAttr(int attrId, int64_t value, std::optional<FinalValue> final = {}, bool isCrit = false);

    // --- an action of the report
    void performAction(const ActionPtr& action);
    const ActionPtr& getAction() const { return m_action; }
    const std::shared_ptr<SkillCommon>& getSkill() const { return m_skill; }  // the last skill; null before the first
    void setSkill(std::shared_ptr<SkillCommon> skill) { m_skill = std::move(skill); }

    // --- the steps of a skill, a counter-attack or a combo
    // Each step calls its handler exactly once, even if the view is removed, unless clear() drops the handler. For a
    // dead troop, it calls the handler immediately.
    void forward(Vec point, Done onEnd);
    // `isAnimated` is true for common attacks, counter-attacks and combos. During a hero skill, the soldiers don't play
    // their attack animation.
    virtual void attack(const TroopsList& targets, bool isAnimated, Done onHit);
    void back(bool isNeedBack, Done onEnd = nullptr);  // sets the state to kFree at the end
    bool isIdle() const;                               // true if no step, effect or death is being played

    // --- being hit
    // Calls onEnd when the next effect may begin.
    void hitted(const TargetPtr& effect, BattlePerformer& attacker, Done onEnd);
    void applyEffect(const TargetPtr& effect, BattlePerformer& attacker, Done onEnd);
    // Plays the animation of an effect on this troop and calls onHit for each hit in it. If the troop has died and been
    // revived since then, onHit isn't called any more.
    void showEffect(int effectId, std::function<void(int count, int index)> onHit, Done onEnd);
    void lostEffect(ActionResult result);
    void dead();
    void resurgence();

    // --- buffs
    const std::map<int, std::shared_ptr<AttrBuff>>& getBuffs() const { return m_buffs; }
    void generateBuff(const BattleTarget& effect);

    // Returns true if the troop has been busy for so long that a handler has probably been lost. BattlePlayer then
    // calls release(), so that the fight continues.
    bool isStuck(double dt);
    void release();
    // Drops all handlers that haven't been called yet. Called when the fight is over or the next one is loaded.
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
    std::map<int, int64_t> m_lastOrder;  // FinalValue::order of the last change, by attribute
    TroopsState m_state = TroopsState::kFree;
    TroopsDisplay* m_view;
    ActionPtr m_action;
    std::shared_ptr<SkillCommon> m_skill;
    std::map<int, std::shared_ptr<AttrBuff>> m_buffs;
    std::vector<std::shared_ptr<Done>> m_steps;  // handlers of once(); null after the call
    int m_lives = 1;
    double m_busy = 0;  // seconds since the troop was last free
};

// The city wall. Every skill is shown as a volley of arrows.
class WallSoilder : public BattlePerformer {
public:
    WallSoilder(BattlePlayer& player, const BattleHero& info);
    bool isWall() const override { return true; }
    void attack(const TroopsList& targets, bool isAnimated, Done onHit) override;

protected:
    void castSkill(const ActionPtr& action) override;
};
