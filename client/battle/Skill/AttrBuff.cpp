#include "Skill/AttrBuff.h"

#include "Battle/BattlePlayer.h"

namespace {

// A second life: the troop is back on the field, and the effect says with how many men.
class FuHuoBuff : public AttrBuff {
public:
    using AttrBuff::AttrBuff;
    void work(const ActionPtr& action) override {
        getTroops().getPlayer().troopsResurgence(getTroops());
        AttrBuff::work(action);
        getTroops().getView().showMark(TroopsMark::kFuHuo);
    }
};

}  // namespace

std::shared_ptr<AttrBuff> AttrBuff::create(BattlePerformer& troops, int buffId) {
    const BuffConfig* config = BuffConfig::find(buffId);
    if (!config) return nullptr;
    if (effectTypeOf(config->effect_id) == EffectType::kFuHuo) return std::make_shared<FuHuoBuff>(troops, *config);
    return std::make_shared<AttrBuff>(troops, *config);
}

bool AttrBuff::hasActiveEffect() const {
    const EffectTimeConfig* row = EffectTimeConfig::find(m_config.effect_id);
    return row && !row->effect_name.empty();
}

void AttrBuff::appear(const BattleTarget& effect) {
    if (effect.effectResult != ActionResult::kTakeEffect)
        m_troops.lostEffect(effect.effectResult);
    else if (!m_config.effect_name.empty())
        m_troops.getView().addBuffEffect(getId(), m_config.effect_name, m_config.timetype);
}

void AttrBuff::disappear() {
    if (!m_config.effect_name.empty()) m_troops.getView().removeBuffEffect(getId());
}

void AttrBuff::work(const ActionPtr& action) {
    for (const BattleEffect& effect : action->effect) {
        for (const BattleTarget& target : effect.target) {
            const auto troops = m_troops.getPlayer().getTroops(target);
            if (troops && troops->isAlive()) troops->applyEffect(TargetPtr(action, &target), m_troops, [] {});
        }
    }
}
