#include "Skill/ActionEffect.h"

#include "Battle/BattlePlayer.h"
#include "Skill/SkillConfig.h"

namespace {

void apply(BattlePerformer& troops, const BattleTarget& effect) {
    using enum EffectType;
    const FinalValue final = effect.effectFinalValue;
    const EffectType type = effectTypeOf(effect.effectId);
    switch (type) {
        case kCommonAttack:
        case kCrit:
        case kPhyAttack:
        case kMagAttack:
        case kPhyDamage:
        case kMagDamage:
        case kLianJi:
        case kMonsterDamage: return troops.reduceAttr(AttrType::kHp, effect.effectValue, final, type == kCrit);
        case kPhyTreat:
        case kMagTreat:
        case kFuHuo:
        case kMonsterLiao: return troops.addAttr(AttrType::kHp, effect.effectValue, final);
        case kRecoverAnger: return troops.addAttr(AttrType::kAngerValue, effect.effectValue, final);
        case kReduceAnger: return troops.reduceAttr(AttrType::kAngerValue, effect.effectValue, final);
        case kAddBuff: return troops.generateBuff(effect);
        default: return;
    }
}

void react(BattlePerformer& troops, const BattleReaction& reaction) {
    using enum EffectType;
    switch (effectTypeOf(reaction.effectId)) {
        case kEffectAttackAddAnger: return troops.addAttr(AttrType::kAngerValue, reaction.effectValue);
        case kEffectSkillDelAnger: return troops.reduceAttr(AttrType::kAngerValue, reaction.effectValue);
        case kSpiritChain:
        case kTieSuoLianHuan:
        case kReboundDamage:
        case kFightBack: return troops.reduceAttr(AttrType::kHp, reaction.effectValue, reaction.hp);
        case kPuGongXiXue: return troops.addAttr(AttrType::kHp, reaction.effectValue, reaction.hp);
        default: return;
    }
}

}  // namespace

void ActionEffect::work(BattlePerformer& troops, const TargetPtr& effect, BattlePerformer&,
                        std::function<void()> onEnd) {
    if (effect->effectResult == ActionResult::kTakeEffect) {
        apply(troops, *effect);
        for (const BattleReaction& reaction : effect->behavior) {
            const auto other = troops.getPlayer().getTroops(reaction);
            if (other && other->isAlive()) react(*other, reaction);
        }
    } else {
        troops.lostEffect(effect->effectResult);
    }
    onEnd();
}
