#include "Skill/SkillCommon.h"

#include "Battle/BattlePlayer.h"

std::shared_ptr<SkillCommon> SkillCommon::create(BattlePerformer& troops, int skillId) {
    return std::make_shared<SkillCommon>(troops, skillId);
}

std::string SkillCommon::getName() const {
    const SkillConfig* row = SkillConfig::find(m_id);
    return row ? row->name : "";
}

std::string SkillCommon::getDescripe() const {
    const SkillConfig* row = SkillConfig::find(m_id);
    return row ? row->desp : "";
}

void SkillCommon::work(const ActionPtr& action) {
    TroopsList struck;
    for (const BattleEffect& effect : action->effect) {
        for (const BattleTarget& target : effect.target) {
            if (const auto troops = m_troops.getPlayer().getTroops(target)) struck.push_back(troops);
        }
    }
    m_troops.attack(struck, m_id <= 1, held([this, action] {
                        for (const BattleEffect& effect : action->effect) {
                            for (const BattleTarget& target : effect.target) {
                                const auto troops = m_troops.getPlayer().getTroops(target);
                                if (troops && troops->isAlive())
                                    troops->hitted(TargetPtr(action, &target), m_troops, [] {});
                            }
                        }
                        m_troops.back(false);
                    }));
}
