#pragma once

#include <string>

// Constants of fights. Messages and tables use the same numbers for results, effects and the choice of targets.

inline constexpr int kWallSoilderIndex = 7;  // position of the city wall on the defending side; heroes have 1 to 6
// The soldier on the wall whose animation triggers the volley, counted from 1.
inline constexpr int kWallSoilderCount = 6;
inline constexpr int kSweepMaxTimesOnce = 10;

// A line-up has two rows of three heroes. Positions 1 to 3 are the front row.
inline constexpr int kLineUpSize = 6;
namespace TroopsFormate {
inline constexpr int ROW = 2, COLUMN = 3;
}

// The kinds of fights, with the numbers that the server uses.
enum class ReportType {
    kNone = 0,
    kWorld = 1,
    kStage = 2,
    kArena = 3,
    kPeakContest = 4,
    kLegion = 7,
    kEmperor = 8,  // in the emperor war; the development server uses kWorld there
    kRescue = 9
};

enum class BattleResult {
    kNone = 0,
    kAttackerVictory = 1,
    kDefenderVictory = 2,
    kDogfall = 3,
    kPerishTogether = 4
};

// The kind of fight that is shown. It decides whether the player can change the speed, skip or quit. Some features use
// the mode of another feature, for example kReport for a fight against a boss.
enum class PlayMode {
    kNone = 0,
    kStage = 1,
    kWorld = 2,
    kReport = 3,
    kArena = 4,
    kFamilyBoss = 5,
    kWorldBoss = 6,
    kWarfare = 7,
    kWarSingle = 8,
    kWarSingleMultiQueue = 9,
    kRescu = 10,
    kCrossServBoss = 11
};

// The result of an action, of an effect, or of an effect on one target.
enum class ActionResult {
    kTakeEffect = 0,
    kFailCommonAttack = 1,
    kFailSkillAttack = 2,
    kNoTarget = 3,
    kTargetWuDi = 4,
    kBuffDisappear = 5
};

// The kinds of effects. Each row of EffectTimeConfig has one of them.
enum class EffectType {
    kNone = 0,
    kCommonAttack = 1,
    kCrit = 2,
    kDodge = 3,
    kPhyAttack = 4,
    kMagAttack = 5,
    kPhyTreat = 6,
    kMagTreat = 7,
    kRemoveDebuff = 8,
    kRemoveBuff = 9,
    kRecoverAnger = 10,
    kReduceAnger = 11,
    kSelfMaxHpDamage = 12,
    kAddBuff = 18,
    kEffectAttackAddAnger = 19,
    kEffectSkillDelAnger = 20,
    kSpiritChain = 28,
    kTieSuoLianHuan = 42,
    kReboundDamage = 51,
    kFightBack = 52,
    kPenetrate = 53,
    kPhyDamage = 54,
    kMagDamage = 55,
    kJiNengXiXue = 56,
    kPuGongXiXue = 58,
    kLianJi = 62,
    kFuHuo = 63,
    kFengLiao = 64,
    // Effects 65 to 72 change the damage or the healing of other effects. The replay ignores them.
    kigPythical = 65,
    kignPocxy = 66,
    kpythiccalDamage = 67,
    kpocxyDamage = 68,
    kPyhicDamage = 69,
    kpocxyDamageA = 70,
    kpocxyLiao = 71,
    kpocxyLiaoA = 72,
    // Damage and healing by a beast (神兽).
    kMonsterDamage = 73,
    kMonsterLiao = 74
};

// How a skill or a buff chooses its targets.
enum class TargetSearchType {
    kOtherSideSingle = 1,
    kOtherSideAll = 2,
    kOtherSideFrontRow = 3,
    kOtherSideVertical = 4,
    kOtherSideBackRow = 5,
    kOtherSideRandomOne = 6,
    kOtherSideRandomTwo = 7,
    kOtherSideRandomThree = 8,
    kOtherSideMinHp = 9,
    kOtherSideMaxHp = 10,
    kSelfSideMyself = 11,
    kSelfSideMinHp = 12,
    kSelfSideMaxHp = 13,
    kSelfSideAll = 14,
    kSelfSideBackRow = 15,
    kSelfSideVertical = 16,
    kSelfSideFrontRow = 17,
    kOtherSideMaxPower = 18,
    kOtherSideMinPower = 19,
    kOtherSideMaxIntelligence = 20,
    kOtherSideMinIntelligence = 21,
    kSelfSideMaxPower = 22,
    kSelfSideMaxIntelligence = 23
};

// Durations in seconds at normal speed.
inline constexpr float kSkillShowTime = 1.5f, kSkillActiveTime = 0.5f;
inline constexpr float kCommonAttackTime = 1;          // half of it to walk to the target, half to walk back
inline constexpr float kGongBingComAttackTime = 0.8f;  // flight of arrows
inline constexpr float kCheBingComAttackTime = 0.7f;   // flight of stones
// Flight of arrows from the wall. Also the time until the next effect if EffectTimeConfig has none for the attacker.
inline constexpr float kWallSoilderComAttackTime = 0.5f;
inline constexpr float kDrumTime = 2;  // comparison of the war drums before the first action

bool BattlePlayAccelerate(PlayMode mode);   // true if the player can choose the speed
bool BattlePlaySkip(PlayMode mode);         // true if the player can skip the fight
bool BattlePlayMultiReport(PlayMode mode);  // true if more reports can follow the first

std::string SoilderAttackSound(int type);        // file name; empty for troop types without a sound
bool isKeZhi(int attackerType, int targetType);  // true if the attacker's troop type is strong against the target's
