/*
 * Replays one fighter's part of the report: an action becomes a skill or a buff, which then calls
 * back into the steps, hits and attribute changes here. Steps and effects pass their handlers
 * through once(), so the view, dead() and release() can all end the same step without running it
 * twice. The state, the list of open steps and the life counter together decide whether the troop
 * can take the next action and whether a late callback still counts.
 */
#include "Battle/BattlePerformer.h"

#include <algorithm>

#include "Battle/BattlePlayer.h"
#include "LogError.h"
#include "Skill/ActionEffect.h"
#include "Skill/AttrBuff.h"
#include "Skill/SkillCommon.h"
#include "shared/heroes/BeastTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"

namespace {
// Shared by all troops that have no view, so m_view is never null and callers need no check.
TroopsDisplay s_nothing;
constexpr double kLongestStep = 20;  // seconds after which a busy troop counts as stuck
}  // namespace

BattlePerformer::BattlePerformer(BattlePlayer& player, const BattleHero& info)
    : m_player(player),
      m_info(info),
      m_isMonster(info.isMonster || MythicalAnimalsAttributeConfig::find(info.heroId)),
      m_view(&s_nothing) {
    const auto hp = static_cast<double>(info.hp);
    m_attr.setAllAttr({{AttrType::kHp, hp}, {AttrType::kMaxHp, hp}, {AttrType::kAngerValue, info.anger}});
    m_attr.setAllAttr(info.attrList);
}

BattlePerformer::~BattlePerformer() = default;

int BattlePerformer::getX() const {
    // Positions count from 1 and fill row after row. With 3 columns, position 5 gives (5 - 1) / 3
    // + 1 = row 2 and, in getY(), (5 - 1) % 3 + 1 = column 2. The sign tells the sides apart.
    const int line = isWall() ? 1 : (getIndex() - 1) / TroopsFormate::COLUMN + 1;
    return isEnemy() ? line : -line;
}

int BattlePerformer::getY() const {
    return isWall() ? kWallSoilderIndex : (getIndex() - 1) % TroopsFormate::COLUMN + 1;
}

int BattlePerformer::getHeroQuality() const { return m_info.quality > 0 ? m_info.quality : Quality::kGreen; }

Found<ArmConfig> BattlePerformer::getSoilderConfig() const {
    // A missing type or level, stored as 0, is looked up as 1.
    return ArmConfig::of(std::max(m_info.forceType, 1), std::max(m_info.forceLv, 1));
}

void BattlePerformer::setState(TroopsState state) {
    if (isAlive()) m_state = state;
}

// --- view

void BattlePerformer::removeView(const TroopsDisplay& view) {
    if (m_view == &view) m_view = &s_nothing;
}

// A dead troop gets the empty view, so steps that are still requested after its death end without
// being shown.
TroopsDisplay& BattlePerformer::liveView() const { return isAlive() ? *m_view : s_nothing; }

// The handler lives in a shared slot, held by both m_steps and the returned function. Emptying the
// slot from either side turns the other into a call that does nothing.
BattlePerformer::Done BattlePerformer::once(Done onEnd) {
    std::erase_if(m_steps, [](const auto& step) { return !*step; });
    const auto step = m_steps.emplace_back(std::make_shared<Done>(std::move(onEnd)));
    return [step] {
        // The slot is emptied before the call, so a handler that leads back to itself isn't run a
        // second time.
        if (const Done end = std::exchange(*step, nullptr)) end();
    };
}

bool BattlePerformer::isIdle() const {
    return std::ranges::none_of(m_steps, [](const auto& step) { return bool(*step); });
}

void BattlePerformer::finishSteps() {
    // The list is taken out first because a handler may start a new step, which adds to m_steps.
    // Such new steps stay open and are not ended by this loop.
    for (const auto& step : std::exchange(m_steps, {})) {
        if (const Done end = std::exchange(*step, nullptr)) end();
    }
}

// --- attributes

bool BattlePerformer::isOutdated(int attrId, const std::optional<FinalValue>& final) {
    // Changes with a final value can arrive out of order. After order 7, a change with order 5 is
    // outdated, while another 7 is accepted. The accepted order is stored here, so call this once
    // per change.
    if (!final) return false;
    int64_t& last = m_lastOrder[attrId];
    if (final->order < last) return true;
    last = final->order;
    return false;
}

void BattlePerformer::addAttr(int attrId, int64_t value, std::optional<FinalValue> final) {
    if (!isOutdated(attrId, final)) {
        if (final)
            m_attr.setAttr(attrId, static_cast<double>(final->value));
        else
            m_attr.addAttr(attrId, static_cast<double>(value));
    }
    // The number is shown even if the change was outdated; only the stored value stays untouched.
    if (attrId == AttrType::kHp) m_view->showAddHp(value);
    if (attrId == AttrType::kAngerValue) m_view->refreshAnger();
}

void BattlePerformer::reduceAttr(int attrId, int64_t value, std::optional<FinalValue> final, bool isCrit) {
    if (isOutdated(attrId, final)) return;
    if (final) {
        // The shown loss is computed from the stored value: 500 stored and 380 final show 120. If
        // the result isn't positive, the view is only refreshed.
        value = static_cast<int64_t>(m_attr.getStored(attrId)) - final->value;
        m_attr.setAttr(attrId, static_cast<double>(final->value));
    } else {
        m_attr.reduceAttr(attrId, static_cast<double>(value));
    }
    if (attrId == AttrType::kHp) {
        if (value > 0)
            m_view->showReduceHp(value, isCrit);
        else
            m_view->refresh();
        if (m_attr.getStored(AttrType::kHp) <= 0) dead();
    }
    if (attrId == AttrType::kAngerValue) m_view->refreshAnger();
}

// --- an action of the report

void BattlePerformer::performAction(const ActionPtr& action) {
    m_action = action;
    // Actions without a skill id belong to a buff.
    if (action->skillId <= 0)
        updateBuff(action);
    else if (action->actionResult == ActionResult::kTakeEffect)
        castSkill(action);
    else
        lostEffect(action->actionResult);
}

void BattlePerformer::castSkill(const ActionPtr& action) {
    const auto skill = m_skill = SkillCommon::create(*this, action->skillId);
    setState(TroopsState::kAttack);
    // This must happen before active(). Without a view, active() can play the whole skill before it returns.
    m_player.tell(&BattlePlayerObserver::onSkillActived, *this, *skill, *action);
    // The handler holds its own pointer to the skill, so the skill survives even if m_skill is
    // replaced meanwhile.
    skill->active(once([self = shared_from_this(), skill, action] { skill->work(action); }));
}

// --- steps

void BattlePerformer::forward(Vec point, Done onEnd) {
    m_player.tell(&BattlePlayerObserver::onTroopsForward, *this);
    setState(TroopsState::kForward);
    liveView().forward(point, once(std::move(onEnd)));
}

void BattlePerformer::attack(const TroopsList& targets, bool isAnimated, Done onHit) {
    (isAnimated ? liveView() : s_nothing).attack(targets, once(std::move(onHit)), [] {});
}

void BattlePerformer::back(bool isNeedBack, Done onEnd) {
    setState(TroopsState::kBack);
    (isNeedBack ? liveView() : s_nothing).back(once([self = shared_from_this(), onEnd = std::move(onEnd)] {
        // The troop becomes free before the observers and onEnd are called, so they may already
        // start something new with it. If it has died, setState() leaves it dead.
        self->setState(TroopsState::kFree);
        self->m_player.tell(&BattlePlayerObserver::onTroopsBack, *self);
        if (onEnd) onEnd();
    }));
}

// --- being hit

void BattlePerformer::hitted(const TargetPtr& effect, BattlePerformer& attacker, Done onEnd) {
    const auto row = EffectTimeConfig::find(effect->effectId);
    if (row && row->if_buckle) liveView().hitted(effect->effectValue != 0);
    applyEffect(effect, attacker, std::move(onEnd));
    if (effect->effectResult == ActionResult::kTakeEffect) checkKeZhi(attacker);
    m_player.tell(&BattlePlayerObserver::onTroopsHitted, *this);
}

void BattlePerformer::applyEffect(const TargetPtr& effect, BattlePerformer& attacker, Done onEnd) {
    // Once the fight is neither playing nor being prepared, the effect changes nothing and onEnd
    // is not called here.
    if (m_player.isPlaying() || m_player.isInPrepare()) ActionEffect::work(*this, effect, attacker, std::move(onEnd));
}

void BattlePerformer::showEffect(int effectId, std::function<void(int, int)> onHit, Done onEnd) {
    liveView().addSkillEffect(
        effectId,
        [self = shared_from_this(), life = m_lives, onHit = std::move(onHit)](int count, int index) {
            // Hits of an animation that began in an earlier life must not change the revived
            // troop.
            if (self->m_lives == life) onHit(count, index);
        },
        once(std::move(onEnd)));
}

void BattlePerformer::checkKeZhi(const BattlePerformer& attacker) {
    // Effects from the troop's own side never show this mark.
    if (attacker.isEnemy() != isEnemy() && isKeZhi(attacker.getSoilderId(), getSoilderId()))
        liveView().showMark(TroopsMark::kKeZhi);
}

void BattlePerformer::lostEffect(ActionResult result) {
    if (result == ActionResult::kTargetWuDi)
        liveView().showMark(TroopsMark::kImmune);
    else
        logLine("battle: troop " + std::to_string(getId()) + " fails, result " +
                std::to_string(static_cast<int>(result)));
}

void BattlePerformer::dead() {
    if (!isAlive()) return;
    // The state changes first: a repeated call then returns at once, and steps started by the
    // handlers in finishSteps() get the empty view. The death animation is registered after
    // finishSteps(), which would otherwise end it immediately. It uses m_view directly because
    // liveView() is already empty.
    m_state = TroopsState::kDead;
    for (const auto& [id, buff] : m_buffs) buff->disappear();
    finishSteps();
    // The troop may be revived before the animation ends.
    m_view->dead(once([self = shared_from_this(), life = m_lives] {
        if (self->m_lives == life) self->m_player.removeTroops(*self);
    }));
    m_player.tell(&BattlePlayerObserver::onTroopsDead, *this);
}

void BattlePerformer::resurgence() {
    // Must come before finishSteps(). That call may end the death animation, whose handler removes
    // the troop unless the life number has changed.
    ++m_lives;
    finishSteps();
    // Hit points start at 0 and have to be raised by a later change. The troop also stays without
    // a picture until setView() is called.
    m_attr.setAttr(AttrType::kHp, 0);
    m_action = nullptr;
    m_view = &s_nothing;
    // Set directly, because setState() ignores a dead troop.
    m_state = TroopsState::kFree;
}

// --- buffs

void BattlePerformer::generateBuff(const BattleTarget& effect) {
    // For this kind of effect, the value is the id of the buff. A buff that the troop already has
    // is kept as it is, not restarted.
    const int id = static_cast<int>(effect.effectValue);
    if (!isAlive() || m_buffs.contains(id)) return;
    if (const auto buff = AttrBuff::create(*this, id)) {
        m_buffs[id] = buff;
        buff->appear(effect);
    } else {
        logLine("battle: no buff " + std::to_string(id));
    }
}

void BattlePerformer::updateBuff(const ActionPtr& action) {
    const auto found = m_buffs.find(action->buffId);
    if (action->actionResult == ActionResult::kTakeEffect) {
        // Some actions use a buff that the troop doesn't have, for example the healing of a treasure. Then a temporary
        // buff plays the action.
        const auto buff = found == m_buffs.end() ? AttrBuff::create(*this, action->buffId) : found->second;
        if (!buff) return;
        buff->work(action);
        m_player.tell(&BattlePlayerObserver::onBuffActived, *this, *buff, *action);
    } else if (found == m_buffs.end()) {
        logLine("battle: troop " + std::to_string(getId()) + " has no buff " + std::to_string(action->buffId));
    } else if (action->actionResult == ActionResult::kBuffDisappear) {
        const std::shared_ptr<AttrBuff> buff = found->second;
        buff->disappear();
        m_buffs.erase(found);
    }
}

// --- the end

bool BattlePerformer::isStuck(double dt) {
    // A troop counts as busy while a step is open, or while it is alive but not free. A dead troop
    // without open steps is therefore never stuck. The time adds up over calls and returns to 0 as
    // soon as the troop is at rest.
    m_busy = (m_state == TroopsState::kFree || !isAlive()) && isIdle() ? 0 : m_busy + dt;
    return m_busy > kLongestStep;
}

void BattlePerformer::release() {
    m_busy = 0;
    logError("battle: troop ", getId(), " of hero ", getHeroId(), " does not end its state ",
             static_cast<int>(m_state));
    // Without an open step, nothing would ever free the troop, so it is sent back. Otherwise
    // ending the open steps lets their handlers continue the action. The timer was reset, so the
    // troop gets the full time again.
    if (isIdle())
        back(true);
    else
        finishSteps();
}

void BattlePerformer::clear() {
    // Clearing the list alone isn't enough, because the view may still hold the returned
    // functions. Emptying the slots makes those do nothing and releases the pointers to this troop
    // that the handlers hold.
    for (const auto& step : m_steps) *step = nullptr;
    m_steps.clear();
    m_buffs.clear();
    m_skill = nullptr;
    m_action = nullptr;
}

// --- the wall

WallSoilder::WallSoilder(BattlePlayer& player, const BattleHero& info)
    : BattlePerformer(player, {.heroId = info.heroId,
                               .isEnemy = true,
                               .pos = kWallSoilderIndex,
                               .hp = info.hp,
                               .anger = info.anger,
                               .attrList = info.attrList}) {}

// Unlike other troops, the wall skips active() and goes straight to work(), and it doesn't report
// onSkillActived to the observers.
void WallSoilder::castSkill(const ActionPtr& action) {
    setState(TroopsState::kAttack);
    setSkill(SkillCommon::create(*this, action->skillId));
    getSkill()->work(action);
}

void WallSoilder::attack(const TroopsList& targets, bool, Done onHit) {
    // The wall ignores isAnimated, so its volley is also shown for hero skills.
    liveView().attack(targets, once(std::move(onHit)), [] {});
}
