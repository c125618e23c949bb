#pragma once

#include <map>
#include <memory>
#include <vector>

#include "shared/battle/AttributeHelper.h"
#include "shared/battle/SkillConfig.h"

// Buffs for fights that the client computes (see BattleData). They change attributes and count turns. For the buffs of
// a replay see AttrBuff.

class BuffCarrier;

class BuffBase : public std::enable_shared_from_this<BuffBase> {
public:
    struct AttackInfo {
        BuffCarrier& receiver;
        const AttributeHelper* attacker = nullptr;  // a healing depends on this troop's attack
        DamageType damageType = DamageType::kPhyDamage;
        double totalDamage = 0;  // damage of the attack that adds the buff
        // The troops that get the buff at the same time, including the receiver; a chain connects them.
        std::vector<BuffCarrier*> hitters{};
    };
    // Creates the buff. Its class depends on BuffConfig::type. Returns null for BuffKind::kNone.
    static std::shared_ptr<BuffBase> create(const BuffConfig& config, AttackInfo info);

    BuffBase(const BuffConfig& config, AttackInfo info)
        : m_config(config), m_info(std::move(info)), m_roundCount(config.last_round_num) {}
    virtual ~BuffBase() = default;

    int getId() const { return m_config.id; }
    const BuffConfig& getConfig() const { return m_config; }
    bool isBuff() const { return m_config.is_buff == 1; }
    bool isDebuff() const { return m_config.is_buff == 0; }
    bool isRunning() const { return m_isRunning; }
    const AttackInfo& getInfo() const { return m_info; }
    int getRoundCount() const { return m_roundCount; }  // remaining turns of the receiver

    // Starts the buff. If the receiver already has a buff with this id, that buff lasts longer instead.
    virtual void work();
    void stop();

    // --- called by the receiver
    virtual void receiverEnterAttack();  // the receiver's turn begins
    virtual void receiverHitted() {}     // the damage is known, but the hit points haven't changed yet
    virtual void troopsDead(const BuffCarrier&) {}

protected:
    virtual void change(double /*direction*/) {}  // 1 when it starts, -1 when it stops
    BuffCarrier& receiver() const { return m_info.receiver; }

    const BuffConfig& m_config;
    AttackInfo m_info;

private:
    int m_roundCount;
    bool m_isRunning = false;
};

// Base class of a troop in a computed fight: its attributes and buffs. It must exist longer than its buffs and the
// chains to which it belongs.
class BuffCarrier {
public:
    virtual ~BuffCarrier() = default;

    AttributeHelper& getAttribute() { return m_attr; }
    const std::map<int, std::shared_ptr<BuffBase>>& getBuffs() const { return m_buffs; }
    void addBuff(const std::shared_ptr<BuffBase>& buff) { m_buffs[buff->getId()] = buff; }
    void removeBuff(int id);  // also stops the buff

    // These functions inform the buffs. Call them when the troop's turn begins, when the troop is hit, and when any
    // troop dies.
    void enterAttack();
    void hitted();
    void troopsDead(const BuffCarrier& dead);

    // Called when a buff starts and stops. Troops with a view show it.
    virtual void showBuff(const BuffBase&, bool /*isLoop*/) {}
    virtual void hideBuff(const BuffBase&) {}

private:
    AttributeHelper m_attr;
    std::map<int, std::shared_ptr<BuffBase>> m_buffs;  // by id
};
