#include "Skill/ActionEffect.h"

#include "Skill/SkillConfig.h"

void ActionEffect::work(BattlePerformer& troops, const TargetPtr& effect, BattlePerformer&,
                        std::function<void()> onEnd) {
    using enum EffectType;
    const FinalValue final = effect->effectFinalValue;
    const int64_t value = effect->effectValue;
    if (effect->effectResult != ActionResult::kTakeEffect) {
        troops.lostEffect(effect->effectResult);
    } else {
        const EffectType type = effectTypeOf(effect->effectId);
        switch (type) {
            case kCommonAttack:
            case kCrit:
            case kPhyAttack:
            case kMagAttack:
            case kPhyDamage:
            case kMagDamage:
            case kLianJi:
            case kMonsterDamage: troops.reduceAttr(AttrType::kHp, value, final, type == kCrit); break;
            case kPhyTreat:
            case kMagTreat:
            case kFuHuo:
            case kMonsterLiao: troops.addAttr(AttrType::kHp, value, final); break;
            case kRecoverAnger: troops.addAttr(AttrType::kAngerValue, value, final); break;
            case kReduceAnger: troops.reduceAttr(AttrType::kAngerValue, value, final); break;
            case kAddBuff: troops.generateBuff(*effect); break;
            default: break;
        }
    }
    onEnd();
}
