#pragma once

#include "Battle/BattlePerformer.h"
#include "Skill/SkillConfig.h"

// A buff or debuff on a troop. It shows itself, and acts when the report says so; it counts no rounds and changes no
// attribute by itself.
class AttrBuff : public std::enable_shared_from_this<AttrBuff> {
public:
    // Of the class that its effect asks for; null for an unknown one.
    static std::shared_ptr<AttrBuff> create(BattlePerformer& troops, int buffId);

    AttrBuff(BattlePerformer& troops, const BuffConfig& config) : m_troops(troops), m_config(config) {}
    virtual ~AttrBuff() = default;

    int getId() const { return m_config.id; }
    const BuffConfig& getConfig() const { return m_config; }
    BattlePerformer& getTroops() const { return m_troops; }

    void appear(const BattleTarget& effect);  // that brought it
    void disappear();
    virtual void work(const ActionPtr& action);

private:
    BattlePerformer& m_troops;
    const BuffConfig& m_config;
};
