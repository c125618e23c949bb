/*
 * Combines a set of attributes into one number. Physical attack, stratagem attack, defence and
 * life are weighed separately and added up, and kFirst then scales the whole sum.
 */
#pragma once

#include "shared/battle/AttrType.h"

// Calculates the fight power (战力) from attributes. `a` returns the value of an attribute. `magicWeight` is the hero's
// own factor for the stratagem attack.
template <class Values>
double fightPowerOf(const Values& a, double magicWeight = 1) {
    using namespace AttrType;
    // kFirstWeight is 0.002, so a kFirst of 100 multiplies the total by 1.2.
    constexpr double kCritWeight = 1.5, kDamageWeight = 0.66, kHpWeight = 0.4, kFirstWeight = 0.2 / 100;
    const double bothAdd = a(kBothDamageAddRatio);
    const double physical = a(kPhyAttack) * (1 + a(kCritRatio) * kCritWeight * (1 + a(kBurstBonus)) +
                                             (a(kPhyDamageAddRatio) + bothAdd) * kDamageWeight) +
                            a(kAdditionalPhyDamage) * (1 + a(kAdditionalPhyDamageAddRatio));
    // `magicWeight` scales only the part that comes from kMagicAttack, not the additional damage.
    const double magic = a(kMagicAttack) * (1 + (a(kMagicDamageAddRatio) + bothAdd) * kDamageWeight) * magicWeight +
                         a(kAdditionalPlanDamage) * (1 + a(kAdditionalPlanDamageAddRatio));
    const double phyReduce = a(kPhyDamageReduceRatio), magicReduce = a(kMagicDamageReduceRatio);
    const double defence = a(kPhyDefence) * (1 + phyReduce + a(kBurstRelief)) + a(kAdditionalPhyDamageReduce) +
                           a(kMagicDefence) * (1 + magicReduce) + a(kAdditionalPlanDamageReduce);
    // Dodge and penetration count half each: 0.1 and 0.1 add 0.1 to the factor.
    const double life =
        a(kMaxHp) * kHpWeight *
        (1 + (a(kDodge) + a(kPenetrate)) / 2 + a(kBothDamageReduceRatio) + (phyReduce + magicReduce) / 2);
    return (physical + magic + defence + life) * (1 + kFirstWeight * a(kFirst));
}
