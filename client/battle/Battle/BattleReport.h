#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "RewardItem.h"
#include "proto/type.names.h"
#include "shared/battle/BattleUtil.h"
#include "shared/heroes/AttributeMap.h"

// A fight report in the form that the replay uses. The attacker is always the friend side (isEnemy is false) and the
// defender the enemy side, even if the player defends.

struct BattleSide {
    int64_t id = 0;  // role id, or another number if the side has no owner
    int level = 0;
    std::string name;
    int icon = 0;
    int64_t speed = 0;
    int64_t initHp = 0, leftHp = 0;
    RewardList reward;
    int64_t armyId = 0;  // the army that is fighting now; equal to `id` if the report doesn't name an army
    int drumLevel = 0;

    static BattleSide of(const msg::msgfightplayer& side);
};

// A hero, a beast or the wall, as it begins the fight.
struct BattleHero {
    int heroId = 0;  // id of the hero, the beast or the wall
    bool isEnemy = false;
    int pos = 0;
    int level = 0, star = 0, quality = 0;
    int64_t ownerId = 0;
    int64_t hp = 0;
    int anger = 0;
    int forceType = 0, forceLv = 0;  // type and level of the soldiers
    bool isMonster = false;          // a beast (神兽)
    AttributeMap attrList;
};
using BattleHeroes = std::map<int, BattleHero>;  // by position

// Hit points or anger after an effect. Animations can end in a different order than in the report, so the value with
// the highest `order` is the valid one.
struct FinalValue {
    int64_t value = 0;
    int64_t order = 0;
};

// A consequence of a hit, for example dodging or a counter-attack.
struct BattleReaction {
    int heroId = 0;  // the hero who is affected
    bool isEnemy = false;
    int sourceHeroId = 0;  // the hero who causes it; in a counter-attack the one who strikes back
    bool sourceIsEnemy = false;
    int effectId = 0;
    ActionResult effectResult = ActionResult::kTakeEffect;
    int64_t effectValue = 0, additionalValue = 0;
    FinalValue hp;
};

// One target of an effect.
struct BattleTarget {
    int heroId = 0;
    bool isEnemy = false;
    int effectId = 0;
    ActionResult effectResult = ActionResult::kTakeEffect;
    int64_t effectValue = 0, additionalValue = 0;  // effectValue: the amount, or the id of the buff that is added
    FinalValue effectFinalValue;
    int64_t hp = 0;
    std::vector<BattleReaction> behavior;
};

struct BattleEffect {
    int effectId = 0;
    ActionResult effectResult = ActionResult::kTakeEffect;
    std::vector<BattleTarget> target;
};

struct BattleAction {
    int heroId = 0;
    bool isEnemy = false;
    int64_t id = 0, ownerId = 0;
    int skillId = 0;  // 1 is the common attack; 0: a buff acts, see buffId
    int buffId = 0;
    ActionResult actionResult = ActionResult::kTakeEffect;
    int64_t startTime = 0;  // server time in milliseconds
    std::vector<BattleEffect> effect;
};

// Handlers can exist longer than the report, so they share its actions. A TargetPtr keeps the whole action alive:
// TargetPtr(action, &action->effect[0].target[0]).
using ActionPtr = std::shared_ptr<const BattleAction>;
using TargetPtr = std::shared_ptr<const BattleTarget>;
using BattleRounds = std::map<int, std::vector<ActionPtr>>;  // by round; 0 is the preparation before the first round
