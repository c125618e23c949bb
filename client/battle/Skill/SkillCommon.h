#pragma once

#include "Battle/BattlePerformer.h"
#include "shared/battle/SkillConfig.h"

// Plays one action of a troop in a replay. It decides whether the troop walks to its target, when the hits happen, and
// in which order the effects are played. At the end, the troop is free for its next action. This class plays common
// attacks, and its subclasses play all other skills.
class SkillCommon : public std::enable_shared_from_this<SkillCommon> {
public:
    using Done = std::function<void()>;

    // Returns the object that plays this skill for this troop.
    static std::shared_ptr<SkillCommon> create(BattlePerformer& troops, int skillId);

    explicit SkillCommon(BattlePerformer& troops, int id = 1) : m_troops(troops), m_id(id) {}
    virtual ~SkillCommon() = default;

    int getId() const { return m_id; }
    BattlePerformer& getTroops() const { return m_troops; }
    std::string getName() const;
    virtual bool isPassive() const { return false; }

    // Plays the animation before the skill.
    virtual void active(Done onEnd) { onEnd(); }
    virtual void work(const ActionPtr& action);

    // Plays a counter-attack or a combo. These don't begin with BattlePerformer::castSkill(), so this function sets the
    // troop's state and skill itself.
    void start(const ActionPtr& action);
    // False for archers and siege cars, which attack from their places. Also false while BattlePlayer::isInPrepare() is
    // true.
    bool isNeedForward() const;

protected:
    // Plays the attack and then its effects one after another. Afterwards the troop is free. If `isNeedBack` is true,
    // it walks back to its place first.
    virtual void doWork(const ActionPtr& action, bool isNeedBack, Done onEnd = nullptr);
    // True if the troop skips this effect, whatever the results for the effect's targets are.
    virtual bool isLost(const BattleEffect&) const { return false; }

    // Wraps a handler so that the skill and its troop exist until it is called. The troop may have another skill by
    // then.
    template <class F>
    auto held(F handler) {
        return [skill = shared_from_this(), troops = m_troops.shared_from_this(), handler = std::move(handler)](
                   auto&&... arguments) { handler(std::forward<decltype(arguments)>(arguments)...); };
    }

private:
    void strike(const ActionPtr& action, size_t index, const Done& onEnd);

    BattlePerformer& m_troops;
    const int m_id;
};
