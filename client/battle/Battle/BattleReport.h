#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Battle/BattleUtil.h"
#include "Hero/AttributeMap.h"
#include "RewardItem.h"
#include "proto/type.names.h"

// A fight report as the replay reads it. The side that attacks is the friend side and the one that defends the enemy
// side, whoever is watching.

struct BattleSide {
    int64_t id = 0;  // role id
    int level = 0;
    std::string name;
    int icon = 0;
    int64_t speed = 0;
    int64_t initHp = 0, leftHp = 0;
    RewardList reward;
    int64_t armyId = 0;  // which of the side's armies fights now; where lords have just one, it bears its lord's id
    int drumLevel = 0;

    static BattleSide of(const msg::msgfightplayer& side);
};

// A card at the beginning of the fight.
struct BattleHero {
    int heroId = 0;  // of a hero, a beast or the wall
    bool isEnemy = false;
    int pos = 0;
    int level = 0, star = 0, quality = 0;
    int64_t ownerId = 0;
    int64_t hp = 0;
    int anger = 0;
    int forceType = 0, forceLv = 0;  // of its soldiers
    bool isMonster = false;          // a divine beast
    AttributeMap attrList;
};
using BattleHeroes = std::map<int, BattleHero>;  // by position

// Hit points or anger after an effect. Animations end in any order; what stands later in the report holds.
struct FinalValue {
    int64_t value = 0;
    int64_t order = 0;
};

// What a hit sets off.
struct BattleReaction {
    int heroId = 0;  // whom it concerns
    bool isEnemy = false;
    int sourceHeroId = 0;  // from whom it comes; of a counter-attack: who strikes back
    bool sourceIsEnemy = false;
    int effectId = 0;
    ActionResult effectResult = ActionResult::kTakeEffect;
    int64_t effectValue = 0, additionalValue = 0;
    FinalValue hp;
};

// One troop that an effect strikes.
struct BattleTarget {
    int heroId = 0;
    bool isEnemy = false;
    int effectId = 0;
    ActionResult effectResult = ActionResult::kTakeEffect;
    int64_t effectValue = 0, additionalValue = 0;  // the amount; or the buff that is put on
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
    int skillId = 0;  // 1 is the common attack; 0: the buff acts
    int buffId = 0;
    ActionResult actionResult = ActionResult::kTakeEffect;
    int64_t startTime = 0;  // milliseconds of the server's clock
    std::vector<BattleEffect> effect;
};

// Handlers outlive the report, so they share it: a target lives as long as its action,
// TargetPtr(action, &action->effect[0].target[0]).
using ActionPtr = std::shared_ptr<const BattleAction>;
using TargetPtr = std::shared_ptr<const BattleTarget>;
using BattleRounds = std::map<int, std::vector<ActionPtr>>;  // by round; 0 is the preparation
