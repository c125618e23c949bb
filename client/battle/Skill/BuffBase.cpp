/*
 * Computes what buffs do in a fight without a report. create() picks a class by kind: some act
 * once, and the others stay in the receiver's map until their turns run out or something stops
 * them. BuffBase::work() and stop() frame such a lasting buff and call change() with opposite
 * signs, so the attributes return to their former values. BuffCarrier forwards the events of the
 * fight to its buffs, which count turns, deal damage or spread it along a chain.
 */
#include "Skill/BuffBase.h"

#include <algorithm>

#include "platform/Log.h"

using namespace AttrType;

namespace {

// How a lasting buff changes an attribute of its receiver: `percent` is multiplied by the row's percentage, and `count`
// is added directly.
struct Change {
    BuffKind kind;
    int attrId;
    int percent, count;
};
// A kind can have several rows, and all of them apply. The rows with a count of 1 add up:
// kDizziness and kSilence together bring kIsCanCastSkill to 2, and when one of them stops, 1
// remains, so the other still counts.
constexpr Change kChanges[] = {
    {BuffKind::kBardArmor, kPhyDamageReduceRatio, 1, 0},
    {BuffKind::kAcePack, kMagicDamageReduceRatio, 1, 0},
    {BuffKind::kFlyGeneral, kIsImmuneDebuff, 0, 1},
    {BuffKind::kInvincible, kIsImmuneDamage, 0, 1},
    {BuffKind::kInvincible, kIsImmuneDebuff, 0, 1},
    {BuffKind::kDevilSeeks, kMagicDamageAddRatio, 1, 0},
    {BuffKind::kHappeneth, kPhyDamageAddRatio, 1, 0},
    {BuffKind::kEncouraging, kBothDamageAddRatio, 1, 0},
    {BuffKind::kResistEnemy, kCritRatio, 1, 0},
    {BuffKind::kEaseFatigue, kDodge, 1, 0},
    {BuffKind::kSeeThrough, kPenetrate, 1, 0},
    {BuffKind::kDizziness, kIsCanCastSkill, 0, 1},
    {BuffKind::kDizziness, kIsCanCommonAttack, 0, 1},
    {BuffKind::kConstraint, kIsCanCommonAttack, 0, 1},
    {BuffKind::kSilence, kIsCanCastSkill, 0, 1},
    {BuffKind::kBlockAnger, kIsCanRecoverAnger, 0, 1},
    {BuffKind::kSeriouslyInjured, kHpAddRatio, -1, 0},
    {BuffKind::kSunderArmor, kPhyDamageReduceRatio, -1, 0},
    {BuffKind::kBreakStratagem, kMagicDamageReduceRatio, -1, 0},
    {BuffKind::kWeaken, kBothDamageReduceRatio, -1, 0},
    {BuffKind::kTurnCripple, kPhyDamageAddRatio, -1, 0},
    {BuffKind::kFoolCrossbow, kMagicDamageAddRatio, -1, 0},
    {BuffKind::kBluntness, kBothDamageAddRatio, -1, 0},
};

// Every type except kMagicDamage uses the physical attack.
double attackOf(const AttributeHelper& troops, DamageType type) {
    return troops.getAttr(type == DamageType::kMagicDamage ? kMagicAttack : kPhyAttack);
}

class BuffState : public BuffBase {
public:
    using BuffBase::BuffBase;

protected:
    // With a percentage of 0.2, kSunderArmor adds -0.2 at the start and 0.2 at the end. Both calls
    // must see the same config values, or a remainder stays in the attribute. A kind without a row
    // changes nothing but still lasts its turns.
    void change(double direction) override {
        for (const Change& change : kChanges) {
            if (change.kind != m_config.type) continue;
            receiver().getAttribute().addAttr(change.attrId,
                                              direction * (change.percent * m_config.percent + change.count));
        }
    }
};

// A buff that has its effect once and doesn't last.
class BuffInstant : public BuffBase {
public:
    using BuffBase::BuffBase;
    // This doesn't call BuffBase::work(), so the buff never enters the receiver's map, counts no
    // turns and has nothing to undo.
    void work() override {
        AttributeHelper& attr = receiver().getAttribute();
        switch (m_config.type) {
            case BuffKind::kRecoverAnger: attr.addAttr(kAngerValue, m_config.percent); break;
            case BuffKind::kWeakenAnger: attr.addAttr(kAngerValue, m_config.percent * m_info.totalDamage); break;
            case BuffKind::kPurificate: stopAll(&BuffBase::isDebuff); break;
            case BuffKind::kToDisperse: stopAll(&BuffBase::isBuff); break;
            case BuffKind::kTreatment: {
                if (!m_info.attacker) break;
                const AttributeHelper& healer = *m_info.attacker;
                // An attack of 200, a percentage of 0.5 and a healer's kHpAddRatio of 0.1 restore
                // 200 * 0.5 * 1.1 = 110 hit points.
                attr.addAttr(
                    kHp, attackOf(healer, m_info.damageType) * m_config.percent * (1 + healer.getAttr(kHpAddRatio)));
                break;
            }
            default: break;
        }
        receiver().showBuff(*this, false);
    }

private:
    // Stops the receiver's buffs for which the given test is true. The loop needs a copy of the
    // map because stop() removes the buff from the original. A row whose is_buff is neither 0 nor
    // 1 passes neither test and stays.
    void stopAll(bool (BuffBase::*isMeant)() const) {
        for (const auto& [id, buff] : std::map(receiver().getBuffs())) {
            if ((*buff.*isMeant)()) buff->stop();
        }
    }
};

// Reduces the hit points of its receiver at the beginning of each of his turns.
class BuffDamage : public BuffBase {
public:
    using BuffBase::BuffBase;
    // The damage comes before the countdown, so the last turn hurts too: a buff with 2 turns
    // reduces the hit points twice and then stops.
    void receiverEnterAttack() override {
        AttributeHelper& attr = receiver().getAttribute();
        attr.reduceAttr(kHp, attackOf(attr, m_info.damageType) * m_config.percent);
        BuffBase::receiverEnterAttack();
    }
};

// Chains troops together. With kSpiritChain, the damage of the receiver is divided equally among the troops in the
// chain. With kIronChain, each of them takes the full damage.
class BuffGroupDmg : public BuffBase {
public:
    using BuffBase::BuffBase;
    // Works on the pending damage, before it reaches the hit points. With 90 pending and three
    // troops, kSpiritChain leaves 30 for each, and kIronChain gives each the full 90. The others
    // only have their pending values raised; their hitted() isn't called here, so the damage
    // doesn't travel around the chain again.
    void receiverHitted() override {
        const auto size = static_cast<double>(m_info.hitters.size());
        if (size == 0) return;
        const bool isShared = m_config.type == BuffKind::kSpiritChain;
        for (const int pending : {kPhyDamageValue, kMagicDamageValue}) {
            AttributeHelper& attr = receiver().getAttribute();
            const double part = attr.getAttr(pending) / (isShared ? size : 1);
            attr.setAttr(pending, part);
            for (BuffCarrier* other : m_info.hitters) {
                if (other != &receiver()) other->getAttribute().addAttr(pending, part);
            }
        }
    }
    // Each buff has its own list of the chain, so every carrier must be told of a death. With one
    // of three troops gone, 90 damage is split into 45 and 45. The receiver itself stays in its
    // list.
    void troopsDead(const BuffCarrier& dead) override {
        if (&dead != &receiver()) std::erase(m_info.hitters, &dead);
    }
};

}  // namespace

// Kinds that aren't named here become a BuffState. The buff keeps a reference to the config, which
// must therefore outlive it.
std::shared_ptr<BuffBase> BuffBase::create(const BuffConfig& config, AttackInfo info) {
    switch (config.type) {
        case BuffKind::kNone: return nullptr;
        case BuffKind::kRecoverAnger:
        case BuffKind::kPurificate:
        case BuffKind::kTreatment:
        case BuffKind::kWeakenAnger:
        case BuffKind::kToDisperse: return std::make_shared<BuffInstant>(config, std::move(info));
        case BuffKind::kCalcination: return std::make_shared<BuffDamage>(config, std::move(info));
        case BuffKind::kSpiritChain:
        case BuffKind::kIronChain: return std::make_shared<BuffGroupDmg>(config, std::move(info));
        default: return std::make_shared<BuffState>(config, std::move(info));
    }
}

void BuffBase::work() {
    const auto& buffs = receiver().getBuffs();
    // Only the turns are added: 1 remaining turn and 2 new ones make 3. The attributes don't
    // change again, and this new object isn't stored.
    if (const auto same = buffs.find(getId()); same != buffs.end()) {
        same->second->m_roundCount += m_roundCount;
        return;
    }
    m_isRunning = true;
    receiver().showBuff(*this, true);
    change(1);
    receiver().addBuff(shared_from_this());
}

void BuffBase::stop() {
    // stop() and removeBuff() call each other, so a fight can begin with either. The flag ends the
    // recursion and makes sure that the change is undone only once.
    if (!std::exchange(m_isRunning, false)) return;
    logLine("buff " + std::to_string(getId()) + " stops");
    receiver().hideBuff(*this);
    change(-1);
    receiver().removeBuff(getId());
}

void BuffBase::receiverEnterAttack() {
    // A buff with 2 turns survives the first call and stops in the second. One that starts with 0
    // stops at the receiver's next turn.
    if (--m_roundCount <= 0) stop();
}

void BuffCarrier::removeBuff(int id) {
    // The extracted node keeps the buff alive while stop() runs. The nested removeBuff() then
    // finds nothing under this id.
    if (const auto buff = m_buffs.extract(id)) buff.mapped()->stop();
}

// This uses a copy, because buffs can stop during the loop.
void BuffCarrier::enterAttack() {
    for (const auto& [id, buff] : std::map(m_buffs)) buff->receiverEnterAttack();
}

// Unlike enterAttack(), this loops over the map itself, so receiverHitted() must not add or remove
// buffs of this troop.
void BuffCarrier::hitted() {
    for (const auto& [id, buff] : m_buffs) buff->receiverHitted();
}

void BuffCarrier::troopsDead(const BuffCarrier& dead) {
    for (const auto& [id, buff] : m_buffs) buff->troopsDead(dead);
}
