/*
 * Computes a fight turn by turn and shows each turn before the next one is computed. onEnter()
 * builds both line-ups in two forms, one for the calculation and one for the screen. playTurn()
 * then computes a turn, translates its record into an action and passes itself on as the handler
 * for the end of the round, which keeps the loop going until the fight ends. Troop ids connect the
 * two forms. The calculation is ahead of the screen, so hit points read from it are those after
 * the turn.
 */
#include <algorithm>
#include <cmath>

#include "Battle/BattleSceneView.h"
#include "Simulation/BattleManager.h"
#include "Simulation/BattlePlay.h"
#include "Skill/AttrBuff.h"
#include "platform/Random.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/heroes/HeroWorth.h"

// A tool for developers: computes a fight between two line-ups turn by turn and shows it. With the same arguments, the
// first turn is always the same. Later turns can differ, because shaking the screen also uses random numbers.
//
//   ./play --show Simulation.SimulationScene '{"seed": 7, "attackers": [10001, 10002], "defenders": [10051]}'
class SimulationScene : public BattleSceneView {
public:
    struct Args {
        unsigned seed = 1;
        std::vector<int> attackers{10001, 10002, 10003, 10005, 10006, 10018};  // ids of heroes, by position
        std::vector<int> defenders{10051, 10151, 10152};
        int level = 50;
        FIELDS(seed, attackers, defenders, level);
    };
    explicit SimulationScene(Args args) : m_args(std::move(args)) {}
    void onEnter() override;

protected:
    BattlePlayer& getPlayer() const override { return m_play; }
    void addBattleUI() override {}

private:
    BattleHeroes enlist(const std::vector<int>& heroes, bool isEnemy, BattleCreator::InitData& fight) const;
    void playTurn();
    ActionPtr actionOf(const BattleData::Round& turn);
    void followLosses(const BattleData::Round& turn);
    BattlePlayer::TroopsPtr troopsOf(int id) const;
    int64_t hpOf(int id) const;

    const Args m_args;
    // Belongs to the BattleManager singleton, so createBattle() in onEnter() replaces a fight that
    // is still in there.
    BattleCreator& m_fight = BattleManager::instance().getBattleCreator();
    // Mutable because getPlayer() is const but must return a player that can be changed.
    mutable BattlePlay m_play;
    // Numbers the final hit points in actionOf(). It isn't reset between turns, so a later value
    // has a higher number.
    int64_t m_order = 0;
};
REGISTER_SCENE(SimulationScene, "Simulation.SimulationScene");

void SimulationScene::onEnter() {
    // Must come before the first turn is computed, or the seed would not determine its random
    // decisions.
    randomSource().seed(m_args.seed);
    BattleCreator::InitData fight;
    const BattleHeroes attackers = enlist(m_args.attackers, false, fight);
    const BattleHeroes defenders = enlist(m_args.defenders, true, fight);
    BattleManager::instance().createBattle(fight);
    m_play.enterBattle(attackers, defenders);
    BattleSceneView::onEnter();
    playTurn();
}

BattleHeroes SimulationScene::enlist(const std::vector<int>& heroes, bool isEnemy,
                                     BattleCreator::InitData& fight) const {
    constexpr int kAnger = 1;  // too little for a hero skill, so that the fight begins with common attacks
    BattleHeroes cards;
    int position = 0;
    for (const int heroId : heroes) {
        const auto row = HeroConfig::find(heroId);
        // The position also advances for an unknown hero, which leaves a gap: if the second of
        // three ids is unknown, the heroes stand at 1 and 3. Ids after the sixth are ignored.
        if (++position > BattleCreator::kCountPerTroops) break;
        if (!row) continue;
        AttributeHelper attr = HeroWorth::valuesOf(*row, m_args.level, row->quality, 0);
        attr.setAttr(AttrType::kAngerValue, kAnger);
        // The hero at position 2 gets id 2 as an attacker and 102 as a defender. troopsOf()
        // reverses this.
        fight.troopsInfo.push_back(
            {.id = position + (isEnemy ? TroopsActor::kEnemyIds : 0), .heroId = heroId, .attr = attr.getAllAttr()});
        cards[position] = {.heroId = heroId,
                           .isEnemy = isEnemy,
                           .pos = position,
                           .level = m_args.level,
                           .quality = row->quality,
                           .hp = static_cast<int64_t>(attr.getAttr(AttrType::kMaxHp)),
                           .anger = kAnger,
                           .forceType = heroId % SoilderType::kSapperCar + 1};
    }
    return cards;
}

// ---------------------------------------------------------------- from the record to the screen

void SimulationScene::playTurn() {
    m_fight.nextRound();
    // The call above can end the fight instead of adding a turn. The last entry of the record
    // would then be an old turn, or there would be none.
    if (m_fight.isWarEnd()) {
        // Without the pause, update() would call the handler again in the next frame.
        m_play.pauseBattle();
        showTips(m_fight.getBattleData().isWin() ? "战斗胜利" : "战斗失败");
        return;
    }
    const BattleData::Round& turn = m_fight.getBattleData().getBattleRoundData().back();
    followLosses(turn);
    std::vector<ActionPtr> actions;
    // A turn without a skill gives an empty list. playBattle() then ends the round immediately,
    // and playTurn() runs again inside that call. The reference to the turn may be invalid
    // afterwards, because the record has grown, so it must not be used below.
    if (turn.skillId != BattleData::kNoSkill) actions.push_back(actionOf(turn));
    m_play.playBattle(std::move(actions), m_fight.getRoundIndex(), [this] { playTurn(); });
}

BattlePlayer::TroopsPtr SimulationScene::troopsOf(int id) const {
    // Id 103 is position 3 of the defenders, and id 3 is position 3 of the attackers.
    const bool isEnemy = id > TroopsActor::kEnemyIds;
    return m_play.getTroops(isEnemy ? id - TroopsActor::kEnemyIds : id, isEnemy);
}

int64_t SimulationScene::hpOf(int id) const {
    TroopsActor* troops = m_fight.getTroopsById(id);
    // Rounded up, so that a troop with 0.4 hit points left shows 1 and doesn't look dead.
    return troops ? static_cast<int64_t>(std::ceil(troops->getAttr(AttrType::kHp))) : 0;
}

// Shows changes that no hit of this turn has caused: burning, shared damage, and buffs that have ended.
void SimulationScene::followLosses(const BattleData::Round& turn) {
    // Goes through the troops of the beginning, because one that has just died is no longer among
    // the living but must still lose its hit points on the screen.
    for (const auto& [id, state] : m_fight.getBattleData().getInitTroopsData()) {
        const auto troops = troopsOf(id);
        if (!troops || !troops->isAlive()) continue;
        const TroopsActor* actor = m_fight.getTroopsById(id);
        // Loops over a copy, because ending a buff can change the troop's own map.
        for (const auto& [buffId, buff] : std::map(troops->getBuffs())) {
            if (actor && actor->getBuffs().contains(buffId)) continue;
            troops->performAction(std::make_shared<BattleAction>(
                BattleAction{.buffId = buffId, .actionResult = ActionResult::kBuffDisappear}));
        }
        // A troop that was hit gets its new hit points from the blow in actionOf(). Reducing them
        // here too would show the loss early.
        if (std::ranges::count(turn.hitters, id, &BattleData::Hitter::id) > 0) continue;
        // If the screen shows 500 and 431.2 are left, hpOf() returns 432 and the troop loses 68.
        const int64_t lost = static_cast<int64_t>(troops->getAttr(AttrType::kHp)) - hpOf(id);
        if (lost > 0) troops->reduceAttr(AttrType::kHp, lost);
    }
}

ActionPtr SimulationScene::actionOf(const BattleData::Round& turn) {
    const auto skill = SkillConfig::find(turn.skillId);
    // A crit takes precedence over the type of damage. Without a config row the turn is shown as a
    // common attack.
    const EffectType kind = turn.behavior == BehaviorType::kCrit      ? EffectType::kCrit
                            : !skill                                  ? EffectType::kCommonAttack
                            : skill->herooo == DamageType::kPhyDamage ? EffectType::kPhyAttack
                                                                      : EffectType::kMagAttack;
    const auto target = [this](int id, EffectType effect) {
        const auto troops = troopsOf(id);
        return BattleTarget{.heroId = troops ? troops->getHeroId() : 0,
                            .isEnemy = id > TroopsActor::kEnemyIds,
                            .effectId = static_cast<int>(effect)};
    };
    BattleEffect blows{.effectId = static_cast<int>(kind)}, buffs{.effectId = static_cast<int>(EffectType::kAddBuff)};
    for (const BattleData::Hitter& hit : turn.hitters) {
        // The wall is no troop on the screen. If nothing else was hit, blows stays empty and is
        // dropped below.
        if (hit.id == BattleData::kWall) continue;
        BattleTarget blow = target(hit.id, kind);
        blow.effectValue = static_cast<int64_t>(hit.damage);
        // The damage is the number for this blow, cut to a whole number. The final value is
        // absolute and comes from the computed fight, so the rounding doesn't add up over the
        // turns.
        blow.effectFinalValue = {hpOf(hit.id), ++m_order};
        if (hit.behavior == BehaviorType::kImmuneDamage) blow.effectResult = ActionResult::kTargetWuDi;
        if (hit.behavior == BehaviorType::kDodge || hit.behavior == BehaviorType::kPenetrate) {
            const bool isDodge = hit.behavior == BehaviorType::kDodge;
            blow.behavior.push_back(
                {.heroId = blow.heroId,
                 .isEnemy = blow.isEnemy,
                 .effectId = static_cast<int>(isDodge ? EffectType::kDodge : EffectType::kPenetrate)});
        }
        blows.target.push_back(std::move(blow));
    }
    for (const BattleData::Landed& landed : turn.buffs) {
        for (const int id : landed.targets) {
            buffs.target.push_back(target(id, EffectType::kAddBuff));
            // For a buff, the value carries the buff's id and not an amount.
            buffs.target.back().effectValue = landed.id;
        }
    }
    // The record uses 0 for a common attack, but the action needs 1, so max() turns 0 into 1 and
    // leaves higher ids alone. playTurn() has already excluded kNoSkill.
    constexpr int kCommonAttack = 1;
    auto action = std::make_shared<BattleAction>(BattleAction{.heroId = turn.heroId,
                                                              .isEnemy = turn.attackerId > TroopsActor::kEnemyIds,
                                                              .skillId = std::max(turn.skillId, kCommonAttack)});
    for (BattleEffect* effect : {&blows, &buffs}) {
        if (!effect->target.empty()) action->effect.push_back(std::move(*effect));
    }
    return action;
}
