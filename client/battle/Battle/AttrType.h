#pragma once

#include <array>

// The ids of attributes in tables, messages and AttributeMap. Ratios are fractions: 0.05 means 5 %.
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
    kPowerGrowValue = 12,  // growth values count once per level of the hero
    kIntelligenceGrowValue = 13,
    kChiefGrowValue = 14,
    kDfsGrowValue = 15,
    kDefenceCritRatio = 16,
    kDefencePenetrate = 17,
    kDefenceDodge = 18,

    kFirst = 100,  // 先攻值 (initiative)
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

    // States of a troop during a computed fight. Each of the first five counts the active effects that cause it.
    kIsImmuneDebuff = 201,
    kIsImmuneDamage = 202,
    kIsCanCommonAttack = 203,  // above 0: the troop can't attack; the next two work in the same way
    kIsCanCastSkill = 204,
    kIsCanRecoverAnger = 205,
    kHpAddRatio = 206,
    kPhyDamageValue = 207,  // damage of the current hit, before buffs reduce or share it
    kMagicDamageValue = 208,

    // Damage dealt to (To) and received from (For) a troop type. 1 to 4 are infantry, archers, cavalry and chariots.
    // This order differs from SoilderType.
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
