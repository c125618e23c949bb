#pragma once

#include "Battle/BattlePerformer.h"
#include "Skill/SkillConfig.h"

// Plays one action of one troop: whether it walks up, when its blows land and in which order the effects reach their
// targets. At its end it sends the troop back, which frees it for the next action. This is the common attack; the
// others derive from it.
class SkillCommon : public std::enable_shared_from_this<SkillCommon> {
public:
    using Done = std::function<void()>;

    // The one that plays this skill for this troop.
    static std::shared_ptr<SkillCommon> create(BattlePerformer& troops, int skillId);

    explicit SkillCommon(BattlePerformer& troops, int id = 1) : m_troops(troops), m_id(id) {}
    virtual ~SkillCommon() = default;

    int getId() const { return m_id; }
    BattlePerformer& getTroops() const { return m_troops; }
    std::string getName() const;
    virtual bool isPassive() const { return false; }

    // What is seen before the skill begins.
    virtual void active(Done onEnd) { onEnd(); }
    virtual void work(const ActionPtr& action);

    // Counter-attacks and combos are cast by nobody: the troop is busy with them from here on.
    void start(const ActionPtr& action);
    // Who shoots stays where he is.
    bool isNeedForward() const;

protected:
    // The blows. One effect follows another when it has struck all its targets; then the troop returns.
    virtual void doWork(const ActionPtr& action, bool isNeedBack, Done onEnd = nullptr);
    // The effect as a whole fails, whatever its targets say.
    virtual bool isLost(const BattleEffect&) const { return false; }

    // A handler that keeps the skill and its troop alive: the troop may have a new skill by then, or be gone.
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
