// What makes a hero strong, and the one number that sums it up.

#include "Hero/Hero.h"
#include "Hero/FightPower.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroTables.h"
#include "LogError.h"
#include "Util/Number.h"

using namespace AttrType;

double Hero::getGrowFactor() const {
    const QualityStarConfig* row = getQualityStarConfig();
    return row ? row->grow_factor : 0;
}

double Hero::grownValue(double base, double growth) const {
    return base * HeroUtil::QualityFactor + growth * m_level * getGrowFactor();
}

double Hero::grownFirst() const {
    return m_config.first + m_config.first_growth * m_level + getStarLv() * m_config.first_star_growth;
}

double Hero::getOriginalAttr(int attrId) const {
    switch (attrId) {
        case kPower: return grownValue(m_config.power, m_config.power_growth);
        case kChiefValue: return grownValue(m_config.chief, m_config.chief_growth);
        case kIntelligence: return grownValue(m_config.Intelligence, m_config.Intelligence_growth);
        case kDfs: return grownValue(m_config.resist, m_config.resist_growth);
        default: return 0;
    }
}

AttributeMap Hero::getGrowthAttr() const {
    const QualityStarConfig* row = getQualityStarConfig();
    if (!row) {
        logError("QualityStarConfig lacks " + std::to_string(m_quality * 1000 + m_star));
        return {};
    }
    AttributeMap attr;
    for (size_t i = 0; i < kBaseStats.size(); ++i) {
        const double extra = i < m_config.extra_attribute.size() ? m_config.extra_attribute[i] : 0;
        attr[kBaseStats[i]] = getOriginalAttr(kBaseStats[i]) + extra * row->extra_ratio;
    }
    attr[kFirst] = grownFirst();
    attr[kAngerValue] = m_config.anger;
    for (size_t i = 0; i < m_config.up_star.size() && i < static_cast<size_t>(getStarLv()); ++i) {
        if (const StarUpConfig* star = StarUpConfig::find(m_config.up_star[i]))
            attr[star->attri_id] += star->value;
        else
            logError("StarUpConfig lacks " + std::to_string(m_config.up_star[i]));
    }
    return attr;
}

void Hero::addAttr(int attrId, double amount) {
    if (attrId >= kPowerGrowValue && attrId <= kDfsGrowValue) {
        m_growValues[static_cast<size_t>(attrId - kPowerGrowValue)] += amount;
        amount *= m_level;
    }
    m_attribute.addAttr(attrId, amount);
}

void Hero::addAttrs(const AttributeMap& attrs, bool keepsFightPower) {
    for (const auto& [id, amount] : attrs) addAttr(id, amount);
    if (!keepsFightPower) updateFightPower();
}

void Hero::reduceAttrs(const AttributeMap& attrs, bool keepsFightPower) {
    for (const auto& [id, amount] : attrs) reduceAttr(id, amount);
    if (!keepsFightPower) updateFightPower();
}

void Hero::setLevel(int level) {
    for (size_t i = 0; i < m_growValues.size(); ++i)
        m_attribute.addAttr(kPowerGrowValue + static_cast<int>(i), m_growValues[i] * (level - m_level));
    m_level = level;
}

void Hero::apply(AttributeMap& given, AttributeMap attrs, bool onlyAdds) {
    for (const auto& [id, amount] : given) attrs.try_emplace(id, onlyAdds ? amount : 0);
    for (const auto& [id, amount] : attrs) {
        double& before = given[id];
        if (amount == before) continue;
        m_hasChanged = true;
        // Growth values that stars give don't count for each level.
        if (&given == &m_own.growth)
            m_attribute.addAttr(id, amount - before);
        else
            addAttr(id, amount - before);
        before = amount;
    }
}

void Hero::take(const HeroSource& source) {
    const HeroSource::Rule& rule = source.rule();
    const bool isAsked = !rule.isForTroops || m_curSoilderId != 0;
    apply(m_given[&source], isAsked ? rule.give(*this) : AttributeMap(), rule.onlyAdds);
}

void Hero::takeAll(bool HeroSource::Rule::*kind) {
    for (const HeroSource* source : HeroSource::all()) {
        if (source->rule().*kind) take(*source);
    }
    updateFightPower();
}

void Hero::update(const HeroSource& source) {
    take(source);
    updateFightPower();
}

void Hero::updatePersonal() { takeAll(&HeroSource::Rule::isPersonal); }

double Hero::updateFightPower() {
    // A hero who isn't in battle has all his soldiers.
    m_attribute.setAttr(kHp, m_attribute.getStored(kMaxHp));
    const double power = fightPowerOf([this](int id) { return m_attribute.getAttr(id); }, m_config.fight_coefficient) *
                         (1 + m_psvSkillFactor);
    if (std::exchange(m_fightPower, power) != power) m_hasChanged = true;
    return power;
}

// Sums of many gains and losses lie a hair off.
int64_t Hero::getFightPower() const { return Number::ceilOrFloor(m_fightPower, false); }
