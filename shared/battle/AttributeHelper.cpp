/*
 * Keeps the attributes of a fighter consistent and computes damage from them. setAttr() and
 * move(), which addAttr() and reduceAttr() share, use kFeeds to pass a change of a base stat on to
 * attack, defence or maximum hit points; setAllAttr() skips this. Damage and draws read through
 * getAttr(), so ratios and limits count there, while the changes work on stored values.
 */
#include "shared/battle/AttributeHelper.h"

#include <fmt/format.h>

#include <algorithm>

#include "LogError.h"
#include "Metadatas/Table.h"
#include "platform/Log.h"
#include "platform/Random.h"
#include "shared/battle/AttrInfo.h"

REGISTER_TABLE(AttrInfo);

using namespace AttrType;

namespace {

// kIntelligence has two rows, so loops over this table must not stop at the first match.
constexpr struct {
    int stat, growth, fed;
    double ratio;
} kFeeds[] = {
    {kPower, kPowerGrowValue, kPhyAttack, AttributeHelper::kPowerToAttackRatio},
    {kChiefValue, kChiefGrowValue, kMaxHp, AttributeHelper::kChielfToMaxHpRatio},
    {kIntelligence, kIntelligenceGrowValue, kMagicAttack, AttributeHelper::kIntelligenceToAttackRatio},
    {kIntelligence, kIntelligenceGrowValue, kMagicDefence, AttributeHelper::kIntelligenceToDefenceRatio},
    {kDfs, kDfsGrowValue, kPhyDefence, AttributeHelper::kDfsToDefenceRatio},
};

bool isKnown(int attrId) {
    if (AttributeHelper::isAttr(attrId)) return true;
    logError("have not the attrId:" + std::to_string(attrId));
    return false;
}

// Neither a high defence nor a high reduction brings the damage to 0. With attack 100, defence
// 150, add 0 and reduce 0.95, the ratio is raised from 0.05 to 0.1, the damage is -5 and the least
// is 1, so 1 is returned.
double damageOf(const char* kind, double attack, double defence, double add, double reduce) {
    constexpr double kMin = 0.1;
    const double ratio = std::max(1 + add - reduce, kMin);
    const double damage = (attack - defence) * ratio, min = attack * kMin * ratio;
    logLine(fmt::format("{} damage: attack {}, defence {}, add {}, reduce {}, ratio {}, least {}, damage {}", kind,
                        attack, defence, add, reduce, ratio, min, damage));
    return std::max(damage, min);
}

}  // namespace

std::string getAttrName(int attrId) {
    const auto row = AttrInfo::find(attrId);
    return row ? row->name : std::to_string(attrId);
}

bool isPercentAttr(int attrId) {
    const auto row = AttrInfo::find(attrId);
    return row && row->valueType == ValueType::kPercent;
}

AttributeMap AttributeHelper::getAllAttr() const {
    AttributeMap all;
    for (int id = 1; id <= kForWallDamegeRatio; ++id) {
        if (isAttr(id)) all[id] = getStored(id);
    }
    return all;
}

void AttributeHelper::setAllAttr(const AttributeMap& values) {
    for (const auto& [id, value] : values) {
        // at() doesn't check the id: the index for an unknown one would lie outside the array.
        if (isAttr(id)) at(id) = value;
    }
}

double AttributeHelper::setAttr(int attrId, double value) {
    if (!isKnown(attrId)) return 0;
    at(attrId) = value;
    // The new value must be stored before this loop, which reads it back: power 50 and growth 10
    // give an attack of 120.
    for (const auto& feed : kFeeds) {
        if (attrId == feed.stat || attrId == feed.growth)
            at(feed.fed) = (getStored(feed.stat) + getStored(feed.growth)) * feed.ratio;
    }
    return value;
}

// Adds only the difference: if bonuses have raised the attack to 150, 5 more power make it 160.
// The caller must check the id first.
double AttributeHelper::move(int attrId, double amount) {
    for (const auto& feed : kFeeds) {
        if (attrId == feed.stat || attrId == feed.growth) at(feed.fed) += amount * feed.ratio;
    }
    return at(attrId) += amount;
}

double AttributeHelper::addAttr(int attrId, double amount) {
    if (!isKnown(attrId)) return 0;
    const double value = move(attrId, amount);
    return attrId == kHp ? at(kHp) = std::min(value, getStored(kMaxHp)) : value;
}

double AttributeHelper::reduceAttr(int attrId, double amount) { return isKnown(attrId) ? move(attrId, -amount) : 0; }

double AttributeHelper::caculatePhyDamage(const AttributeHelper& defender) const {
    return damageOf("physical", getAttr(kPhyAttack), defender.getAttr(kPhyDefence),
                    getAttr(kPhyDamageAddRatio) + getAttr(kBothDamageAddRatio),
                    defender.getAttr(kPhyDamageReduceRatio) + defender.getAttr(kBothDamageReduceRatio));
}

double AttributeHelper::caculateMagicDamage(const AttributeHelper& defender) const {
    return damageOf("stratagem", getAttr(kMagicAttack), defender.getAttr(kMagicDefence),
                    getAttr(kMagicDamageAddRatio) + getAttr(kBothDamageAddRatio),
                    defender.getAttr(kMagicDamageReduceRatio) + defender.getAttr(kBothDamageReduceRatio));
}

// `chance` is the id of an attribute, not a probability. A value of 0.29 succeeds with rolls up to
// 29.
bool AttributeHelper::draw(int chance) const {
    constexpr double kRounding = 1e-6;  // in floating point, 0.29 * 100 is slightly less than 29
    return randomBetween(1, 100) <= getAttr(chance) * 100 + kRounding;
}

void AttributeHelper::print() const {
    std::string line;
    for (const auto& [id, value] : getAllAttr()) {
        if (value != 0) line += fmt::format("{}: {}  ", getAttrName(id), value);
    }
    logLine(line);
}
