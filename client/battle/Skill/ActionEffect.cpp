/*
 * Applies one effect of a fight report to a troop, plays the reactions to it and calls onEnd after
 * a time that depends on the attacker's soldiers. The results come from the report; only the HP
 * between several hits is computed here. If the effect has something to show, showEffect() gets
 * the hits and the reactions as callbacks, otherwise they run at once. Counter-attacks become
 * actions of their own, and the later reactions wait for them.
 */
#include "Skill/ActionEffect.h"

#include <algorithm>

#include "Battle/BattlePlayer.h"
#include "Skill/SkillCommon.h"

namespace {

// True if the target avoids the hit. The report then lists the dodge among the reactions.
bool isAvoided(const BattleTarget& effect) {
    // Hero and side must both match, as the list can also hold reactions of other troops.
    return std::ranges::any_of(effect.behavior, [&effect](const BattleReaction& reaction) {
        const EffectType type = effectTypeOf(reaction.effectId);
        return reaction.heroId == effect.heroId && reaction.isEnemy == effect.isEnemy &&
               (type == EffectType::kDodge || type == EffectType::kPenetrate);
    });
}

// Applies hit number `index` of `count`. Only plain damage is divided among the hits. Everything else happens with the
// first one.
void apply(BattlePerformer& troops, const BattleTarget& effect, int count, int index) {
    using enum EffectType;
    const int64_t value = effect.effectValue;
    const FinalValue final = effect.effectFinalValue;
    const auto hp = static_cast<int64_t>(troops.getAttr(AttrType::kHp));
    const EffectType type = effectTypeOf(effect.effectId);
    switch (type) {
        case kCommonAttack:
        case kPhyAttack:
        case kMagAttack:
        case kMonsterDamage: {
            // Each hit leaves the HP above the reported final value by the shares still to come.
            // With 1000 HP, damage 100, final value 900 and 3 hits, the share is 33 and the hits
            // give 966, 933 and 900. The last hit adds nothing, so rounding leaves no error.
            // Damage beyond the current HP isn't shared out, and a count of 0 is taken as 1.
            const int64_t share = std::min(value, hp) / std::max(count, 1);
            return troops.reduceAttr(AttrType::kHp, value,
                                     FinalValue{final.value + share * std::max(count - index, 0), final.order});
        }
        default: break;
    }
    if (index > 1) return;
    switch (type) {
        case kCrit:
            if (!isAvoided(effect)) troops.reduceAttr(AttrType::kHp, value, final, true);
            return;
        case kFightBack:
        case kPhyDamage:
        case kMagDamage:
        case kLianJi: return troops.reduceAttr(AttrType::kHp, value, final);
        case kPhyTreat:
        case kMagTreat:
        case kJiNengXiXue:
        case kPuGongXiXue:
        case kFuHuo:
        case kFengLiao:
        case kMonsterLiao: return troops.addAttr(AttrType::kHp, value, final);
        case kSelfMaxHpDamage:
            // The reported final HP decides the direction: at 300 HP, a final value of 500 is a
            // gain and 100 a loss.
            return hp < final.value ? troops.addAttr(AttrType::kHp, value, final)
                                    : troops.reduceAttr(AttrType::kHp, value, final);
        case kRecoverAnger:
        case kEffectAttackAddAnger: return troops.addAttr(AttrType::kAngerValue, value, final);
        case kReduceAnger:
        case kEffectSkillDelAnger: return troops.reduceAttr(AttrType::kAngerValue, value, final);
        case kAddBuff: return troops.generateBuff(effect);
        default: return;
    }
}

void react(BattlePerformer& troops, const BattleReaction& reaction) {
    using enum EffectType;
    // These marks come with the HP after the loss, in reaction.hp. The anger cases below have only
    // an amount.
    const auto hurt = [&](TroopsMark mark) {
        troops.reduceAttr(AttrType::kHp, reaction.effectValue, reaction.hp);
        troops.getView().showMark(mark);
    };
    switch (effectTypeOf(reaction.effectId)) {
        case kDodge: return troops.getView().showMark(TroopsMark::kDodge);
        case kPenetrate: return troops.getView().showMark(TroopsMark::kPenetrate);
        case kEffectAttackAddAnger: return troops.addAttr(AttrType::kAngerValue, reaction.effectValue);
        case kEffectSkillDelAnger: return troops.reduceAttr(AttrType::kAngerValue, reaction.effectValue);
        case kSpiritChain: return hurt(TroopsMark::kFenTan);
        case kTieSuoLianHuan: return hurt(TroopsMark::kLianHuan);
        case kReboundDamage: return hurt(TroopsMark::kFantan);
        case kPuGongXiXue: return troops.addAttr(AttrType::kHp, reaction.effectValue, reaction.hp);
        default: return;
    }
}

// Turns the reaction into an action with one target and plays it like a normal skill. The roles
// change: the source of the reaction strikes, and the troop that the reaction belongs to is hit.
// The new target gets no reactions of its own, so a counter-attack doesn't cause another one.
void strikeBack(const std::shared_ptr<BattlePerformer>& striker, const BattleReaction& reaction) {
    const auto blow = std::make_shared<BattleAction>(BattleAction{.heroId = reaction.sourceHeroId,
                                                                  .isEnemy = reaction.sourceIsEnemy,
                                                                  .skillId = 1,
                                                                  .effect = {{.effectId = reaction.effectId}}});
    blow->effect.front().target.push_back({.heroId = reaction.heroId,
                                           .isEnemy = reaction.isEnemy,
                                           .effectId = reaction.effectId,
                                           .effectResult = reaction.effectResult,
                                           .effectValue = reaction.effectValue,
                                           .effectFinalValue = reaction.hp,
                                           .hp = reaction.hp.value});
    const auto skill = std::make_shared<SkillCommon>(*striker);
    if (skill->isNeedForward()) striker->getView().showMark(TroopsMark::kFanji);
    skill->start(blow);
}

// Plays the reactions one after another. A counter-attack begins when both troops are free.
void playReactions(BattlePlayer& player, const TargetPtr& effect, size_t index = 0) {
    for (; index < effect->behavior.size(); ++index) {
        const BattleReaction& reaction = effect->behavior[index];
        const auto troops = player.getTroops(reaction);
        if (!troops || !troops->isAlive()) continue;
        if (effectTypeOf(reaction.effectId) != EffectType::kFightBack) {
            react(*troops, reaction);
            continue;
        }
        const auto striker = player.getTroopsByHeroId(reaction.sourceIsEnemy, reaction.sourceHeroId);
        if (!striker) continue;
        // Leaves the loop, because the later reactions must not play during the counter-attack.
        // The inner handler continues with the next index when both troops are free again. The
        // handlers hold `effect`, so the list of reactions still exists then.
        return player.whenFree(striker, troops, [&player, effect, index, striker, troops] {
            // Checked again, since either troop may have died during the wait. The remaining
            // reactions are played in any case.
            if (striker->isAlive() && troops->isAlive()) strikeBack(striker, effect->behavior[index]);
            player.whenFree(striker, troops, [&player, effect, index] { playReactions(player, effect, index + 1); });
        });
    }
}

}  // namespace

void ActionEffect::work(BattlePerformer& troops, const TargetPtr& effect, BattlePerformer& attacker,
                        std::function<void()> onEnd) {
    const bool isEffective = effect->effectResult == ActionResult::kTakeEffect;
    // Holds the troop and the effect, because showEffect() may call this after work() has
    // returned.
    const auto hit = [self = troops.shared_from_this(), effect, isEffective](int count, int index) {
        if (isEffective)
            apply(*self, *effect, count, index);
        else
            self->lostEffect(effect->effectResult);
    };
    BattlePlayer& player = troops.getPlayer();
    const auto row = EffectTimeConfig::find(effect->effectId);
    if (row && !row->effect_name.empty()) {
        troops.showEffect(effect->effectId, hit, [&player, effect] { playReactions(player, effect); });
    } else {
        // A single hit with number 1 of 1 applies the whole damage at once.
        hit(1, 1);
        if (isEffective) playReactions(player, effect);
    }

    // The table has no times for the wall and for beasts.
    const auto type = static_cast<size_t>(attacker.getSoilderId());
    // Soldier types count from 1, the times from 0 and in milliseconds: type 2 with arm_time[1] =
    // 800 waits 0.8 seconds. A negative type becomes a huge number in the cast above and fails the
    // range check. `row` is tested first, as it is null for an effect without a row.
    const bool isTimed = row && type >= 1 && type <= row->arm_time.size();
    // The timer starts now and doesn't wait for the reactions, so onEnd can come while a
    // counter-attack is still playing.
    player.after(isTimed ? static_cast<float>(row->arm_time[type - 1]) / 1000 : kWallSoilderComAttackTime,
                 std::move(onEnd));
}
