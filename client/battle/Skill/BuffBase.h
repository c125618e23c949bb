#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Battle/AttributeHelper.h"
#include "Skill/SkillConfig.h"

// The buffs of fights that the client computes by itself, which only developers' tools do. They change attributes and
// count turns. What the server's reports say of buffs is played by AttrBuff.

class BuffCarrier;

class BuffBase : public std::enable_shared_from_this<BuffBase> {
public:
    struct AttackInfo {
        BuffCarrier& receiver;
        const AttributeHelper* attacker = nullptr;  // whose attack a healing is worth
        DamageType damageType = DamageType::kPhyDamage;
        double totalDamage = 0;               // of the attack that brings it
        std::vector<BuffCarrier*> hitters{};  // who are chained together, the receiver among them
    };
    // Of the class that the row's kind asks for; null if it has none.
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
    int getRoundCount() const { return m_roundCount; }  // turns of its receiver that are left

    // Starts it. If the receiver has one of this id already, that lasts longer instead.
    virtual void work();
    void stop();

    // --- what its receiver tells it
    virtual void receiverEnterAttack();  // his turn begins
    virtual void receiverHitted() {}     // the damage is known, but not yet taken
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

// A troop of such a fight, as its buffs see it. It must outlive them and the chains that it is in.
class BuffCarrier {
public:
    virtual ~BuffCarrier() = default;

    AttributeHelper& getAttribute() { return m_attr; }
    const std::map<int, std::shared_ptr<BuffBase>>& getBuffs() const { return m_buffs; }
    void addBuff(const std::shared_ptr<BuffBase>& buff) { m_buffs[buff->getId()] = buff; }
    void removeBuff(int id);  // stops it

    // For whoever computes the fight, at the moments that BuffBase names.
    void enterAttack();
    void hitted();
    void troopsDead(const BuffCarrier& dead);

    // What a troop on a screen shows: the row's effect_name, and whether it helps or harms.
    virtual void showBuff(const BuffBase&, bool /*isLoop*/) {}
    virtual void hideBuff(const BuffBase&) {}

private:
    AttributeHelper m_attr;
    std::map<int, std::shared_ptr<BuffBase>> m_buffs;  // by id
};
