/*
 * Plays the buffs of a replay: picks a buff's class from the effect type of its config row, shows
 * and hides its effect, and carries out its actions. The base work() first collects the living
 * targets of an action and then applies their effects together. One subclass revives the carrier
 * before that step; another hands the action to a combo skill instead.
 */
#include "Skill/AttrBuff.h"

#include "Battle/BattlePlayer.h"
#include "Skill/SkillCommon.h"

namespace {

// 复活: revives the troop. The effects of the same action restore its hit points.
class FuHuoBuff : public AttrBuff {
public:
    using AttrBuff::AttrBuff;
    // The revival comes first because AttrBuff::work() skips troops that aren't alive, so the
    // carrier would miss its own healing.
    void work(const ActionPtr& action) override {
        getTroops().getPlayer().troopsResurgence(getTroops());
        AttrBuff::work(action);
        getTroops().getView().showMark(TroopsMark::kFuHuo);
    }
};

// 连击: the troop attacks once more.
class LianJiBuff : public AttrBuff {
public:
    using AttrBuff::AttrBuff;
    void work(const ActionPtr& action) override { std::make_shared<Combo>(getTroops())->start(action); }

private:
    // Without an id it counts as skill 1, a common attack. The mark is set in doWork(), so it
    // appears after the walk to the target and not before it.
    class Combo : public SkillCommon {
    public:
        using SkillCommon::SkillCommon;

    protected:
        void doWork(const ActionPtr& action, bool isNeedBack, Done onEnd) override {
            getTroops().getView().showMark(TroopsMark::kLianJi);
            SkillCommon::doWork(action, isNeedBack, std::move(onEnd));
        }
    };
};

}  // namespace

// An effect id without a row has the type kNone and so gets a plain AttrBuff. The buff keeps a
// reference to the config row.
std::shared_ptr<AttrBuff> AttrBuff::create(BattlePerformer& troops, int buffId) {
    const auto config = BuffConfig::find(buffId);
    if (!config) return nullptr;
    switch (effectTypeOf(config->effect_id)) {
        case EffectType::kLianJi: return std::make_shared<LianJiBuff>(troops, *config);
        case EffectType::kFuHuo: return std::make_shared<FuHuoBuff>(troops, *config);
        default: return std::make_shared<AttrBuff>(troops, *config);
    }
}

void AttrBuff::appear(const BattleTarget& effect) {
    if (effect.effectResult != ActionResult::kTakeEffect) return m_troops.lostEffect(effect.effectResult);
    TroopsDisplay& view = m_troops.getView();
    // A value of 1 passes true, a larger one such as 2 passes false, and 0 or less plays no sound.
    if (m_config.buff_or_debuff > 0) view.playBuffSound(m_config.buff_or_debuff == 1);
    if (!m_config.effect_name.empty()) view.addBuffEffect(getId(), m_config.effect_name, m_config.timetype);
}

void AttrBuff::disappear() {
    if (!m_config.effect_name.empty()) m_troops.getView().removeBuffEffect(getId());
}

void AttrBuff::work(const ActionPtr& action) {
    BattlePlayer& player = m_troops.getPlayer();
    std::vector<std::pair<std::shared_ptr<BattlePerformer>, TargetPtr>> hits;
    for (const BattleEffect& effect : action->effect) {
        if (effect.effectResult != ActionResult::kTakeEffect) {
            m_troops.lostEffect(effect.effectResult);
            continue;
        }
        for (const BattleTarget& target : effect.target) {
            const auto troops = player.getTroops(target);
            if (troops && troops->isAlive()) hits.emplace_back(troops, TargetPtr(action, &target));
        }
    }
    // All hits begin at the same time. The observers are called after the last one in the list.
    for (size_t i = 0; i < hits.size(); ++i) {
        const auto& [troops, effect] = hits[i];
        // The other hits get a function that does nothing, because calling an empty std::function
        // throws.
        std::function<void()> onEnd = [] {};
        if (i + 1 == hits.size()) {
            // The observers receive the buff by reference and can ask it for its troop, so both
            // are kept alive until the hit has ended.
            onEnd = [&player, self = shared_from_this(), carrier = m_troops.shared_from_this()] {
                player.tell(&BattlePlayerObserver::onBuffActiveEnded, *self);
            };
        }
        troops->applyEffect(effect, m_troops, std::move(onEnd));
    }
}
