#pragma once

#include <algorithm>
#include <array>

#include "shared/battle/AttrType.h"
#include "shared/heroes/AttributeMap.h"

// The attributes of a hero or of his troop in a fight. The four base stats and their growth values increase attack,
// defence and maximum hit points. getAttr() applies ratios and the limits of chances; the stored values don't include
// them.
class AttributeHelper {
public:
    // How much one point of a base stat adds to attack, defence or maximum hit points.
    static constexpr double kPowerToAttackRatio = 2;
    static constexpr double kChielfToMaxHpRatio = 10;
    static constexpr double kIntelligenceToAttackRatio = 2;
    static constexpr double kIntelligenceToDefenceRatio = 1;
    static constexpr double kDfsToDefenceRatio = 2;

    static bool isAttr(int attrId) { return indexOf(attrId) >= 0; }

    double getAttr(int attrId) const;  // includes ratios, growth values and limits; 0 for an unknown id
    double getStored(int attrId) const { return isAttr(attrId) ? m_attr[place(attrId)] : 0; }
    AttributeMap getAllAttr() const;  // the stored values; ratios aren't applied to them
    // Stores the values without computing dependent attributes. Ignores unknown ids.
    void setAllAttr(const AttributeMap& values);
    void setAttrDefault() { m_attr = {}; }

    // Setting a base stat also computes the attributes that depend on it. Bonuses that were added directly to those
    // attributes are lost.
    double setAttr(int attrId, double value);
    // Changing a base stat also changes the attributes that depend on it, and keeps their bonuses. Both functions
    // return the new stored value.
    double addAttr(int attrId, double amount);
    double reduceAttr(int attrId, double amount);

    double caculatePhyDamage(const AttributeHelper& defender) const;
    double caculateMagicDamage(const AttributeHelper& defender) const;

    bool checkCrit() const { return draw(AttrType::kCritRatio); }
    bool checkDodge() const { return draw(AttrType::kDodge); }
    bool checkPenetrate() const { return draw(AttrType::kPenetrate); }
    bool IsImmuneDebuff() const { return getStored(AttrType::kIsImmuneDebuff) > 0; }
    bool IsImmuneDamage() const { return getStored(AttrType::kIsImmuneDamage) > 0; }
    bool IsImmuneControl() const { return false; }
    bool IsCanCommonAttack() const { return getStored(AttrType::kIsCanCommonAttack) <= 0; }
    bool IsCanCastSkill() const { return getStored(AttrType::kIsCanCastSkill) <= 0; }
    bool IsCanRecoverAnger() const { return getStored(AttrType::kIsCanRecoverAnger) <= 0; }

    void print() const;  // writes all values except 0 to the log, in one line

private:
    // The ids are in four ranges. The array stores their values without gaps.
    static constexpr int indexOf(int attrId) {
        if (attrId >= 1 && attrId <= 18) return attrId - 1;
        if (attrId >= 100 && attrId <= 126) return attrId - 100 + 18;
        if (attrId >= 201 && attrId <= 208) return attrId - 201 + 45;
        if (attrId >= 301 && attrId <= 310) return attrId - 301 + 53;
        return -1;
    }
    static constexpr size_t place(int attrId) { return static_cast<size_t>(indexOf(attrId)); }
    double& at(int attrId) { return m_attr[place(attrId)]; }
    double move(int attrId, double amount);
    bool draw(int chance) const;

    std::array<double, 63> m_attr{};
};

// Defined in the header so that the compiler can inline it: computing the fight power of a hero reads many attributes
// with constant ids.
inline double AttributeHelper::getAttr(int attrId) const {
    using namespace AttrType;
    const double value = getStored(attrId);
    const auto times = [&](int ratio, int both) { return value * (1 + getStored(ratio) + getStored(both)); };
    switch (attrId) {
        case kMaxHp: return value * (1 + getStored(kMaxHpRatio));
        case kPhyAttack: return times(kPhyAttAddRatio, kBothAttAddRatio);
        case kPhyDefence: return times(kPhyDefAddRatio, kBothDefAddRatio);
        case kMagicAttack: return times(kMagicAttAddRatio, kBothAttAddRatio);
        case kMagicDefence: return times(kMagicDefAddRatio, kBothDefAddRatio);
        case kPower: return value + getStored(kPowerGrowValue);
        case kIntelligence: return value + getStored(kIntelligenceGrowValue);
        case kChiefValue: return value + getStored(kChiefGrowValue);
        case kDfs: return value + getStored(kDfsGrowValue);
        case kDodge:
        case kPenetrate: return std::min(value, 0.6);
        case kCritRatio: return std::min(value, 1.0);
        default: return value;
    }
}
