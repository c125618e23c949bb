#pragma once

#include <array>

// The ids of attributes, as tables, servers and every AttributeMap use them. Ratios are fractions: 0.05 is 5 %.
namespace AttrType {
enum : int {
    kHp = 1,
    kMaxHp = 2,
    kMaxHpRatio = 3,
    kPower = 4,
    kIntelligence = 5,
    kChiefValue = 6,  // command
    kCritRatio = 7,
    kDodge = 8,      // a physical hit
    kPenetrate = 9,  // sees through a stratagem
    kAngerValue = 10,
    kDfs = 11,
    kPowerGrowValue = 12,  // growth values are given for each level of a hero
    kIntelligenceGrowValue = 13,
    kChiefGrowValue = 14,
    kDfsGrowValue = 15,
    kDefenceCritRatio = 16,
    kDefencePenetrate = 17,
    kDefenceDodge = 18,

    kFirst = 100,  // who acts first
    kPhyAttack = 101,
    kPhyAttAddRatio = 102,
    kPhyDefence = 103,
    kPhyDefAddRatio = 104,
    kPhyDamageAddRatio = 105,
    kPhyDamageReduceRatio = 106,
    kMagicAttack = 107,
    kMagicAttAddRatio = 108,
    kMagicDefence = 109,
    kMagicDefAddRatio = 110,
    kMagicDamageAddRatio = 111,
    kMagicDamageReduceRatio = 112,
    kBothAttAddRatio = 113,
    kBothDefAddRatio = 114,
    kBothDamageAddRatio = 115,
    kBothDamageReduceRatio = 116,
    kAdditionalPhyDamage = 117,
    kAdditionalPlanDamage = 118,
    kAdditionalPhyDamageReduce = 119,
    kAdditionalPlanDamageReduce = 120,
    kAdditionalPhyDamageAddRatio = 121,
    kAdditionalPlanDamageAddRatio = 122,
    kDamageBlockPercent = 123,
    kDamageBlockRatio = 124,
    kBurstBonus = 125,
    kBurstRelief = 126,

    // States of battle troops. The first five count the effects that hold them.
    kIsImmuneDebuff = 201,
    kIsImmuneDamage = 202,
    kIsCanCommonAttack = 203,  // above 0: it can't
    kIsCanCastSkill = 204,
    kIsCanRecoverAnger = 205,
    kHpAddRatio = 206,
    kPhyDamageValue = 207,  // of the hit being taken
    kMagicDamageValue = 208,

    // Against infantry, archers, cavalry and chariots, in this order, unlike SoilderType.
    kToArmy1DamegeRatio = 301,
    kForArmy1DamegeRatio = 302,
    kToArmy2DamegeRatio = 303,
    kForArmy2DamegeRatio = 304,
    kToArmy3DamegeRatio = 305,
    kForArmy3DamegeRatio = 306,
    kToArmy4DamegeRatio = 307,
    kForArmy4DamegeRatio = 308,
    kToWallDamegeRatio = 309,
    kForWallDamegeRatio = 310,
};
// Wherever values of the four stand in a row, this is their order.
inline constexpr std::array<int, 4> kBaseStats{kPower, kIntelligence, kChiefValue, kDfs};
constexpr bool isGrowthValue(int attrId) { return attrId >= kPowerGrowValue && attrId <= kDfsGrowValue; }
}  // namespace AttrType

enum class DamageType {
    kPhyDamage = 1,
    kMagicDamage = 2
};
