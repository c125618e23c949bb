#pragma once

#include <array>

// The ids of attributes in tables, messages and AttributeMap. In an AttributeMap, ratios are fractions: 0.05 means 5 %.
namespace AttrType {
enum : int {
    kHp = 1,
    kMaxHp = 2,
    kMaxHpRatio = 3,
    kPower = 4,
    kIntelligence = 5,
    kChiefValue = 6,  // command (统率)
    kCritRatio = 7,
    kDodge = 8,      // chance to dodge a physical hit
    kPenetrate = 9,  // 识破: chance to avoid the damage of a stratagem
    kAngerValue = 10,
    kDfs = 11,
    kPowerGrowValue = 12,  // growth values are multiplied by the hero's level, except those from stars
    kIntelligenceGrowValue = 13,
    kChiefGrowValue = 14,
    kDfsGrowValue = 15,
    kDefenceCritRatio = 16,
    kDefencePenetrate = 17,
    kDefenceDodge = 18,

    kFirst = 100,  // 速度 (initiative)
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

    // Numbers of active effects that put a troop into a state. Used in fights that the client computes.
    kIsImmuneDebuff = 201,
    kIsImmuneDamage = 202,
    kIsCanCommonAttack = 203,  // above 0: the troop can't make common attacks; the next two work in the same way
    kIsCanCastSkill = 204,
    kIsCanRecoverAnger = 205,
    kHpAddRatio = 206,  // not a state: bonus for healing by this troop
    // Physical and magic damage that the troop is about to take. Buffs that chain troops together can change it.
    kPhyDamageValue = 207,
    kMagicDamageValue = 208,

    // Additional damage against a troop type (To), and reduction of the damage from a troop type (For), as ratios. In
    // these names, the troop types 1 to 4 are infantry, archers, cavalry and siege cars. This order differs from
    // SoilderType. The development server has ArmEffectConfig for such advantages instead.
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
// Arrays with one value per base stat use this order.
inline constexpr std::array<int, 4> kBaseStats{kPower, kIntelligence, kChiefValue, kDfs};
constexpr bool isGrowthValue(int attrId) { return attrId >= kPowerGrowValue && attrId <= kDfsGrowValue; }
}  // namespace AttrType

enum class DamageType {
    kPhyDamage = 1,
    kMagicDamage = 2
};
