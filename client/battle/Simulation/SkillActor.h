#pragma once

#include <memory>

#include "shared/battle/AttrType.h"
#include "shared/battle/SkillConfig.h"

class TroopsActor;

// A skill of a troop in a computed fight. The troop walks to the first target, hits the enemies among its targets, adds
// the skill's buffs and returns. A common attack adds one anger unless a buff prevents it; other skills cost anger.
class SkillActor : public std::enable_shared_from_this<SkillActor> {
public:
    SkillActor(TroopsActor& troops, int id);
    int getId() const { return m_id; }  // 0: the common attack
    const SkillConfig& getConfig() const { return *m_config; }
    bool isCanActive() const;
    void work();

private:
    void strike(const std::vector<std::shared_ptr<TroopsActor>>& targets);
    void putBuffs(double totalDamage);

    TroopsActor& m_troops;
    const int m_id;
    const SkillConfig* m_config;
};
