#pragma once

#include "Battle/BattlePerformer.h"
#include "shared/battle/SkillConfig.h"

// A buff or debuff on a troop in a replay. It shows its animation and plays its actions from the report. It doesn't
// count turns or change attributes by itself.
class AttrBuff : public std::enable_shared_from_this<AttrBuff> {
public:
    // Creates the buff. Its class depends on BuffConfig::effect_id. Returns null for an unknown buff.
    static std::shared_ptr<AttrBuff> create(BattlePerformer& troops, int buffId);

    AttrBuff(BattlePerformer& troops, const BuffConfig& config) : m_troops(troops), m_config(config) {}
    virtual ~AttrBuff() = default;

    int getId() const { return m_config.id; }
    const BuffConfig& getConfig() const { return m_config; }
    BattlePerformer& getTroops() const { return m_troops; }

    void appear(const BattleTarget& effect);  // `effect` is the effect that has added the buff
    void disappear();
    virtual void work(const ActionPtr& action);

private:
    BattlePerformer& m_troops;
    const BuffConfig& m_config;
};
