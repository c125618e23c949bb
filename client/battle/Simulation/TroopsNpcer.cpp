/*
 * Plays recorded turns again by the rules of TroopsActor. After enterBattle(), each call of
 * BattleRecordPlayer::nextRound() can make the next recorded round current and start its
 * attacker's turn. The overrides answer the troop's decisions from that round, while the base
 * class still computes the damage. Steps go to the view with a handler that sets the troop free
 * again, and nextRound() starts nothing while a living troop is busy.
 */
#include "Simulation/TroopsNpcer.h"

#include <algorithm>

TroopsDisplay* TroopsNpcer::nothing() {
    // All troops without a view share this object, so m_view is never null and the steps need no
    // check.
    static TroopsDisplay none;
    return &none;
}

// ---------------------------------------------------------------- decisions from the record

TroopsActor::Targets TroopsNpcer::find(const std::vector<int>& ids) const {
    Targets targets;
    for (const int id : ids) {
        if (TroopsActor* troops = getGameScene().getTroopsById(id)) targets.push_back(troops->shared_from_this());
    }
    return targets;
}

std::shared_ptr<SkillActor> TroopsNpcer::checkSkill() const {
    // An id of 0 finds the common attack. If neither skill matches, the result is null and
    // enterAttack() ends the turn without a strike.
    const auto skill = std::ranges::find(m_skills, m_record.getRoundData()->skillId,
                                         [](const auto& candidate) { return candidate->getId(); });
    return skill == m_skills.end() ? nullptr : *skill;
}

TroopsActor::Targets TroopsNpcer::getSkillTargets(TargetSearchType) const {
    std::vector<int> ids;
    for (const BattleData::Hitter& hitter : m_record.getRoundData()->hitters) ids.push_back(hitter.id);
    return find(ids);
}

std::vector<const BuffConfig*> TroopsNpcer::getSkillBuffs(const SkillActor&) const {
    std::vector<const BuffConfig*> buffs;
    for (const BattleData::Landed& buff : m_record.getRoundData()->buffs) {
        if (const auto row = BuffConfig::find(buff.id)) buffs.push_back(row);
    }
    return buffs;
}

TroopsActor::Targets TroopsNpcer::getBuffTargets(const BuffConfig& buff, TargetSearchType) const {
    return find(m_record.getBuffTargets(buff.id));
}

bool TroopsNpcer::checkCrit() { return m_record.getRoundData()->behavior == BehaviorType::kCrit; }

bool TroopsNpcer::checkHitted(DamageType type) {
    const BattleData::Hitter* hit = m_record.getHitter(*this);
    // A troop that isn't among the recorded hitters avoids nothing by chance. Immunity isn't read
    // from the record but from the troop's current attributes.
    const BehaviorType behavior = hit ? hit->behavior : BehaviorType::kNone;
    if (getAttribute().IsImmuneDamage())
        m_view->showMark(TroopsMark::kImmune);
    else if (type == DamageType::kPhyDamage && behavior == BehaviorType::kDodge)
        m_view->showMark(TroopsMark::kDodge);
    else if (type == DamageType::kMagicDamage && behavior == BehaviorType::kPenetrate)
        m_view->showMark(TroopsMark::kPenetrate);
    else
        return true;
    return false;
}

// ---------------------------------------------------------------- steps on the screen

TroopsActor::Done TroopsNpcer::inState(TroopsState state, Done onEnd) {
    if (isAlive()) m_state = state;
    // `self` keeps the troop alive until the view calls the handler. The state is reset before
    // onEnd, because onEnd can begin the next step, which sets its own state. In the other order
    // that step would look finished, and nextRound() could start a turn too early. A dead troop
    // stays dead.
    return [self = shared_from_this(), this, onEnd = std::move(onEnd)] {
        if (isAlive()) m_state = TroopsState::kFree;
        if (onEnd) onEnd();
    };
}

void TroopsNpcer::active(const SkillActor& skill, Done onEnd) {
    if (skill.getId() == BattleData::kCommonAttack) return onEnd();
    m_view->skillActived(inState(TroopsState::kAttack, std::move(onEnd)));
}

void TroopsNpcer::forward(const TroopsActor& target, Done onEnd) {
    m_view->forward({static_cast<float>(target.getX()), static_cast<float>(target.getY())},
                    inState(TroopsState::kForward, std::move(onEnd)));
}

void TroopsNpcer::attack(Done onHit, Done onEnd) {
    m_view->attack({}, std::move(onHit), inState(TroopsState::kAttack, std::move(onEnd)));
}

void TroopsNpcer::back(Done onEnd) {
    // The end of the turn is reported only when the view has finished. `this` stays valid until
    // then, because the outer handler holds the troop.
    m_view->back(inState(TroopsState::kBack, [this, onEnd = std::move(onEnd)] { TroopsActor::back(onEnd); }));
}

void TroopsNpcer::showHit(double damage, bool isCrit) {
    m_view->hitted(damage != 0);
    m_view->showReduceHp(static_cast<int64_t>(damage), isCrit);
}

void TroopsNpcer::showBuff(const BuffBase& buff, bool isLoop) {
    m_view->playBuffSound(buff.isBuff());
    m_view->addBuffEffect(buff.getId(), buff.getConfig().effect_name, isLoop);
}

void TroopsNpcer::dead(double damage) {
    TroopsActor::dead(damage);
    // Nothing waits for the end of this step, as nextRound() ignores dead troops.
    m_view->dead([] {});
}

// ---------------------------------------------------------------- BattleRecordPlayer

void BattleRecordPlayer::enterBattle(const BattleData& record) {
    // The troops keep a reference to this member and not to the caller's record, so they don't
    // depend on how long that one exists.
    m_record = record;
    m_roundIndex = 0;
    for (Side& side : m_sides) side.clear();
    for (const auto& [id, state] : m_record.getInitTroopsData()) {
        const auto troops = std::make_shared<TroopsNpcer>(
            *this, TroopsActor::Info{.id = id, .heroId = state.heroId, .attr = state.attr}, m_record);
        m_sides[troops->isEnemy()][troops->getIndex()] = troops;
    }
    for (const Side& side : m_sides) {
        for (const auto& [position, troops] : side) m_record.writeTroops(*troops);
    }
}

bool BattleRecordPlayer::nextRound() {
    for (const Side& side : m_sides) {
        for (const auto& [position, troops] : side) {
            // Dead troops must not count as busy: they don't return to kFree and would hold up the
            // playback for good.
            if (troops->isAlive() && troops->getState() != TroopsState::kFree) return true;
        }
    }
    const BattleData::Round* round = m_record.nextRoundData();
    if (!round) return false;
    // Raised before the turn, because enterAttack() logs it. A round whose attacker isn't found is
    // counted and skipped, and the result is still true.
    ++m_roundIndex;
    if (TroopsActor* troops = getTroopsById(round->attackerId)) troops->enterAttack();
    return true;
}

void BattleRecordPlayer::onTroopsDead(TroopsActor& troops, double) {
    for (const Side& side : m_sides) {
        for (const auto& [position, other] : side) other->troopsDead(troops);
    }
}
