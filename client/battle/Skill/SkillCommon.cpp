/*
 * Plays one action of a report as a chain of callbacks: a walk if needed, the attack, the effects
 * one by one, and the way back. create() chooses the class, and the classes differ mainly in what
 * happens before doWork(), where their paths meet. From there, strike() goes through the effects,
 * and back() ends the action. Since each step starts in a callback of the step before, the
 * handlers are wrapped in held() to keep the skill and the troop alive.
 */
#include "Skill/SkillCommon.h"

#include "Battle/BattlePlayer.h"
#include "Battle/TroopsPlace.h"
#include "Skill/SkillMonster.h"
#include "shared/heroes/HeroUtil.h"

namespace {

// A hero skill: an animation, a banner with the skill's name, and then the hits. The hero doesn't leave his place.
class SkillSpecial : public SkillCommon {
public:
    using SkillCommon::SkillCommon;
    void active(Done onEnd) override { getTroops().getView().skillActived(std::move(onEnd)); }
    void work(const ActionPtr& action) override {
        BattlePlayer& player = getTroops().getPlayer();
        player.tell(&BattlePlayerObserver::onTroopsAttack, getTroops(), *this);
        player.after(kSkillShowTime - kSkillActiveTime, held([this, action] { doWork(action, false); }));
    }
};

// Begins its attack at once, without a walk, a delay or a message to the observers.
class SkillPassive : public SkillCommon {
public:
    using SkillCommon::SkillCommon;
    bool isPassive() const override { return true; }
    void work(const ActionPtr& action) override { doWork(action, false); }
};

// A volley of arrows from the city wall.
class SkillWallSoilder : public SkillCommon {
public:
    using SkillCommon::SkillCommon;
    void work(const ActionPtr& action) override { doWork(action, false); }

protected:
    // One failed result drops the whole effect: strike() reports it once and hits none of its
    // targets. In the other skills here, each living target is hit whatever the result of the
    // effect is.
    bool isLost(const BattleEffect& effect) const override { return effect.effectResult != ActionResult::kTakeEffect; }
};

}  // namespace

// The order of the checks matters. A wall shoots arrows whatever the id is, and a beast uses
// SkillMonster even for id 1, unless the skill is passive. The guard skill counts as passive even
// if it has no row.
std::shared_ptr<SkillCommon> SkillCommon::create(BattlePerformer& troops, int skillId) {
    constexpr int kCommonAttack = 1, kGuard = 1000;
    if (troops.isWall()) return std::make_shared<SkillWallSoilder>(troops, skillId);
    const auto row = SkillConfig::find(skillId);
    const bool isPassive = skillId == kGuard || (row && row->skill_type == SkillConfig::Type::kPassive);
    if (troops.isMonster() && !isPassive) return std::make_shared<SkillMonster>(troops, skillId);
    if (skillId == kCommonAttack) return std::make_shared<SkillCommon>(troops);
    // An unknown skill has no animation, but its effects must still be played.
    if (isPassive || !row) return std::make_shared<SkillPassive>(troops, skillId);
    return std::make_shared<SkillSpecial>(troops, skillId);
}

std::string SkillCommon::getName() const {
    const auto row = SkillConfig::find(m_id);
    return row ? row->name : "";
}

void SkillCommon::start(const ActionPtr& action) {
    m_troops.setState(TroopsState::kAttack);
    m_troops.setSkill(shared_from_this());
    work(action);
}

bool SkillCommon::isNeedForward() const {
    const int type = m_troops.getSoilderId();
    const BattlePlayer& player = m_troops.getPlayer();
    return type != SoilderType::kArcher && type != SoilderType::kSapperCar && !player.isInPrepare();
}

void SkillCommon::work(const ActionPtr& action) {
    const bool isNeedForward = this->isNeedForward();
    if (isNeedForward && !action->effect.empty()) {
        // The first target of the first effect that has a troop decides where to walk. Targets of
        // later effects don't matter for the position.
        for (const BattleTarget& target : action->effect.front().target) {
            if (const auto troops = m_troops.getPlayer().getTroops(target))
                return m_troops.forward(TroopsPlace::getAttackPoint(*troops, m_troops),
                                        held([this, action] { doWork(action, true); }));
        }
    }
    doWork(action, isNeedForward);
}

void SkillCommon::doWork(const ActionPtr& action, bool isNeedBack, Done onEnd) {
    // This is prepared before the check for effects, because an action without any must also free
    // the troop.
    Done home = held([this, isNeedBack, onEnd = std::move(onEnd)] { m_troops.back(isNeedBack, onEnd); });
    if (action->effect.empty()) return home();
    TroopsList struck;
    for (const BattleEffect& effect : action->effect) {
        if (isLost(effect)) continue;
        // A troop that is a target of two effects is in this list twice.
        for (const BattleTarget& target : effect.target) {
            const auto troops = m_troops.getPlayer().getTroops(target);
            if (troops && troops->isAlive()) struck.push_back(troops);
        }
    }
    m_troops.attack(struck, m_id <= 1, held([this, action, home = std::move(home)] { strike(action, 0, home); }));
}

void SkillCommon::strike(const ActionPtr& action, size_t index, const Done& onEnd) {
    if (index == action->effect.size()) return onEnd();
    const BattleEffect& effect = action->effect[index];
    // Targets for which `done` hasn't been called yet, plus 1 until this function ends.
    const auto left = std::make_shared<size_t>(1);
    // With two living targets the counter rises from 1 to 3. The call at the end of strike() and
    // the two finished hits bring it to 0, and the next effect begins. Without the extra 1, a hit
    // that ends immediately would start the next effect while this loop is still running.
    const Done done = held([this, action, index, onEnd, left] {
        if (--*left == 0) strike(action, index + 1, onEnd);
    });
    if (isLost(effect)) {
        m_troops.lostEffect(effect.effectResult);
    } else {
        for (const BattleTarget& target : effect.target) {
            const auto troops = m_troops.getPlayer().getTroops(target);
            if (!troops) logLine("battle: no troop of hero " + std::to_string(target.heroId) + " to strike");
            if (!troops || !troops->isAlive()) continue;
            ++*left;
            troops->hitted(TargetPtr(action, &target), m_troops, done);
        }
    }
    // Gives up the extra 1. If the effect is lost or has no living target, this moves on to the
    // next effect at once.
    done();
}
