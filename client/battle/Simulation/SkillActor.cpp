/*
 * Carries out a common attack or a skill of a troop in a computed fight. work() settles the anger,
 * chooses the targets and sends the troop forward. The rest runs in callbacks: strike() deals the
 * damage, putBuffs() hands out the buffs, and then the troop goes back. Id 0 is the common attack,
 * which takes its settings from config row 1.
 */
#include "Simulation/SkillActor.h"

#include "Simulation/TroopsActor.h"

using namespace AttrType;

SkillActor::SkillActor(TroopsActor& troops, int id) : m_troops(troops), m_id(id) {
    constexpr int kCommonRow = 1;
    static const SkillConfig none;
    const auto row = SkillConfig::find(id > 0 ? id : kCommonRow);
    // An unknown skill gets the empty row, so m_config is not null.
    m_config = row ? &*row : &none;
}

bool SkillActor::isCanActive() const {
    const AttributeHelper& attr = m_troops.getAttribute();
    if (m_id == 0) return attr.IsCanCommonAttack();
    return m_config->id > 0 && attr.IsCanCastSkill() && attr.getAttr(kAngerValue) >= m_config->anger_cost;
}

void SkillActor::work() {
    AttributeHelper& attr = m_troops.getAttribute();
    // Paid before the targets are chosen, so a skill that finds none still costs anger.
    if (m_id > 0)
        attr.reduceAttr(kAngerValue, m_config->anger_cost);
    else if (attr.IsCanRecoverAnger())
        attr.addAttr(kAngerValue, 1);
    const auto targets = m_troops.getSkillTargets(m_config->damage_target_id);
    // Holding self keeps this object alive until the callbacks have run, so it must be owned by a
    // shared_ptr. The targets are fixed now, and strike() checks again whether they are alive.
    const auto attack = [self = shared_from_this(), targets] {
        self->m_troops.attack([self, targets] { self->strike(targets); }, [self] { self->m_troops.back(); });
    };
    if (targets.empty())
        attack();
    else
        m_troops.forward(*targets.front(), attack);
}

void SkillActor::strike(const std::vector<std::shared_ptr<TroopsActor>>& targets) {
    constexpr double kCritFactor = 1.5;
    const AttributeHelper& attr = m_troops.getAttribute();
    // A common attack on the open wall ends here, without hitting troops or adding buffs.
    if (m_id == 0 && m_troops.isWallOpen()) return m_troops.getGameScene().onWallHitted(m_troops.getDamageToWall());
    double total = 0;
    std::optional<bool> isCrit;  // decided once for all targets; stays empty if the skill hits no enemy
    for (const auto& target : targets) {
        // Troops of the own side take no damage, but putBuffs() can still give them buffs.
        if (target->isEnemy() == m_troops.isEnemy() || !target->isAlive()) continue;
        if (!isCrit) isCrit = m_troops.checkCrit();
        const AttributeHelper& defender = target->getAttribute();
        // A crit turns 200 into 300. The total counts the damage as computed here, whatever
        // hitted() makes of it.
        const double damage = (m_config->herooo == DamageType::kPhyDamage ? attr.caculatePhyDamage(defender)
                                                                          : attr.caculateMagicDamage(defender)) *
                              (*isCrit ? kCritFactor : 1);
        total += damage;
        target->hitted(damage, m_config->herooo, *isCrit);
    }
    putBuffs(total);
}

void SkillActor::putBuffs(double totalDamage) {
    for (const BuffConfig* row : m_troops.getSkillBuffs(*this)) {
        const auto targets = m_troops.getBuffTargets(*row, m_config->damage_target_id);
        std::vector<BuffCarrier*> hitters;
        // The list must be complete before the first buff is created, because each buff receives
        // all troops that get it.
        for (const auto& target : targets) hitters.push_back(target.get());
        for (const auto& target : targets) {
            const auto buff = BuffBase::create(*row, {.receiver = *target,
                                                      .attacker = &m_troops.getAttribute(),
                                                      .damageType = m_config->herooo,
                                                      .totalDamage = totalDamage,
                                                      .hitters = hitters});
            if (!buff) continue;
            buff->work();
            m_troops.getGameScene().onCreateTroopsBuff(*target, row->id);
        }
    }
}
