/*
 * Keeps the content of one slot in step with the hero's lock and with each skill's list of heroes,
 * and reads conditions and prices from a table. Rune slots override findConfig(), so the shared
 * methods use the rune table for them.
 */
#include "Skills/PsvSkillSolt.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Hero/Hero.h"
#include "Hero/HeroManager.h"
#include "LogError.h"
#include "Serialize.h"
#include "Skills/HeroPsvSkill.h"
#include "Util/Number.h"
#include "shared/heroes/SoltCost.h"

PsvSkillSolt::PsvSkillSolt(Hero& hero, int quality, int solt) : m_hero(hero), m_quality(quality), m_solt(solt) {}

Found<SoltRow> PsvSkillSolt::findConfig() const { return PassiveSoltConfig::of(m_quality, m_solt); }
Found<SoltRow> RuneSolt::findConfig() const { return RuneSoltConfig::of(getQualit(), getIndex()); }

int RuneSolt::getMaxSolt() {
    int max = 1;
    for (const RuneSoltConfig& row : RuneSoltConfig::rows()) max = std::max(max, row.slot_id);
    return max;
}

// Null for a rune slot, since m_held is then a uid and not a skill id.
HeroPsvSkill* PsvSkillSolt::getPsvSkill() const {
    return isPsvSkill() ? HeroManager::instance().getPsvSkill(static_cast<int>(m_held)) : nullptr;
}

void PsvSkillSolt::setPsvSkill(int64_t id) {
    if (id == m_held) return;
    // Must come before m_held changes: unlock() ignores an empty slot, so removing a locked skill
    // would otherwise leave the lock behind.
    unlock();
    HeroPsvSkill* old = getPsvSkill();
    m_held = id;
    if (!m_hero.isRegistered()) return;
    // The hero may already have the old skill in another slot.
    if (old && !m_hero.getSoltByPsvSkillId(old->getId())) old->removeHero(m_hero.getUid());
    if (HeroPsvSkill* skill = getPsvSkill()) skill->addHero(m_hero.getUid());
}

// Returns the first unmet condition. A slot without a table row has no conditions.
std::optional<std::string> PsvSkillSolt::getLockReason() const {
    enum {
        kLevel = 1,
        kStar = 2
    };
    const auto config = findConfig();
    for (const auto& [kind, value] : config ? config->condition : decltype(config->condition){}) {
        if (kind == kLevel && m_hero.getLevel() < value) return Serialize::format("Hero_levelUnlock", value);
        // The table counts phases, the text stars: if kPhases were 5, a value of 15 would show as
        // 3.
        if (kind == kStar && m_hero.getTotalPhase() < value)
            return Serialize::format("Hero_starUnlock", Number::numberToWord(value / HeroUtil::kPhases));
    }
    return {};
}

RewardList PsvSkillSolt::getUnlockCost() const {
    const auto config = findConfig();
    return config ? rewardsOf(SoltCost::ofOpening(*config, m_hero.getId())) : RewardList();
}

RewardList PsvSkillSolt::getResetReturn() const {
    const auto config = findConfig();
    return config ? rewardsOf(SoltCost::ofClosing(*config, m_hero.getId())) : RewardList();
}

bool PsvSkillSolt::isUnlockCostEnough() const { return DepotManager::instance().getItemOrResEnought(getUnlockCost()); }

bool PsvSkillSolt::isFree() const { return isUnlock() ? isEmpty() : isCanUnlock() && isUnlockCostEnough(); }

void PsvSkillSolt::lock() {
    if (isEmpty()) return;
    // The hero stores a single slot number, so this also ends a lock on another slot, without a
    // call of onUnlockPsvSkill().
    m_hero.setPsvSlotLock(m_solt);
    if (m_hero.isRegistered()) HeroManager::instance().notifyObservers(&HeroObserver::onLockPsvSkill, m_hero.getId());
}

void PsvSkillSolt::unlock() {
    if (isEmpty() || !hasLuckyLock().isHere) return;
    m_hero.setPsvSlotLock(0);
    if (m_hero.isRegistered()) HeroManager::instance().notifyObservers(&HeroObserver::onUnlockPsvSkill, m_hero.getId());
}

// If slot 3 is locked, slot 2 returns {false, true}.
PsvSkillSolt::LuckyLock PsvSkillSolt::hasLuckyLock() const {
    const int locked = m_hero.getPsvSlotLock();
    return {locked == m_solt, locked > 0};
}
