#pragma once

#include <string>
#include <vector>

#include "Metadatas/TableRows.h"
#include "shared/battle/AttrType.h"
#include "shared/battle/BattleUtil.h"

// The tables of skills, effects and buffs.

struct SkillConfig : Table<SkillConfig> {
    enum class Type {
        kSpecial = 0,
        kAwaken = 1,
        kPassive = 2
    };
    int id = 0;  // 1 is the common attack
    Type skill_type = Type::kSpecial;
    std::string name, desp;
    DamageType herooo = DamageType::kPhyDamage;
    int type = 0;  // 1: a skill of awakened heroes
    int anger_cost = 0;
    std::vector<int> buffId;
    TargetSearchType damage_target_id = TargetSearchType::kOtherSideSingle;
    // The server uses these numbers, which the description `desp` also mentions. `share` is usually the damage or the
    // healing in relation to the hero's attack. `attribute` contains the attributes that a treasure's skill adds. For
    // the passive skills that heroes learn, see PassiveSkillTakeConfig.
    double share = 0;
    std::vector<std::pair<int, double>> attribute;
    FIELDS(id, skill_type, name, desp, herooo, type, anger_cost, buffId, damage_target_id, share, attribute);
};

// How an effect looks on its target, and how long the next effect waits.
struct EffectTimeConfig : Table<EffectTimeConfig> {
    int id = 0;
    EffectType effect_type = EffectType::kNone;
    std::string effect_name;  // animation; empty for none
    int effect_target = -1;   // a TargetSearchType; -1 for none
    double take_ratio = 1, trigger_ratio = 1;
    std::vector<double> arg;
    std::vector<int> arm_time;  // milliseconds until the next effect, by the attacker's troop type
    float shake_factor = 0;
    std::string sound;
    bool if_buckle = false;  // the target plays its hit animation
    std::string remarks;
    FIELDS(named("effect_id", id), effect_type, effect_name, effect_target, take_ratio, trigger_ratio, arg, arm_time,
           shake_factor, sound, if_buckle, remarks);
};
EffectType effectTypeOf(int effectId);  // kNone for an unknown effect

// What a buff does in a fight that the client computes.
enum class BuffKind {
    kNone = 0,
    kRecoverAnger = 1,
    kPurificate = 2,
    kBardArmor = 3,
    kAcePack = 4,
    kDragonScales = 5,
    kFlyGeneral = 6,
    kInvincible = 7,
    kSpiritChain = 8,
    kDevilSeeks = 9,
    kHappeneth = 10,
    kEncouraging = 11,
    kTreatment = 12,
    kResistEnemy = 13,
    kEaseFatigue = 14,
    kSeeThrough = 15,
    kWeakenAnger = 16,
    kToDisperse = 17,
    kDizziness = 18,
    kConstraint = 19,
    kSilence = 20,
    kCalcination = 21,
    kIronChain = 22,
    kBlockAnger = 23,
    kSeriouslyInjured = 24,
    kSunderArmor = 25,
    kBreakStratagem = 26,
    kWeaken = 27,
    kTurnCripple = 28,
    kFoolCrossbow = 29,
    kBluntness = 30
};

struct BuffConfig : Table<BuffConfig> {
    int id = 0;
    int trigger_time = 0;
    int buff_or_debuff = 0;   // 1: buff, 2: debuff, 0: neither
    int effect_id = 0;        // decides the class of the buff, see AttrBuff::create()
    std::string effect_name;  // animation; empty for none
    int plies = 1, add_ratio = 1, init_round_time = 0;
    int last_round_num = 0;  // number of turns that the buff lasts
    int effect_all_times = -1, effect_pre_times = -1, endtime = 0;
    bool timetype = false;  // true: the animation loops until the buff ends; false: it plays once
    // The fields below are used to compute a fight. A replay doesn't need them.
    BuffKind type = BuffKind::kNone;
    int is_buff = -1;  // 1: buff, 0: debuff
    double percent = 0;
    double trigger_ratio = 1;  // chance to add the buff, from 0 to 1; TroopsActor draws twice for a debuff
    int target = -1;           // a TargetSearchType; below 0: damage_target_id of the skill
    std::string remarks;
    FIELDS(named("buff_id", id), trigger_time, buff_or_debuff, effect_id, effect_name, plies, add_ratio,
           init_round_time, last_round_num, effect_all_times, effect_pre_times, endtime, timetype, remarks, type,
           is_buff, percent, trigger_ratio, target);
};
