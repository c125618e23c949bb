// The attributes of a hero, and his fight power.

#include "Hero/Hero.h"
#include "Hero/HeroManager.h"
#include "Util/Number.h"
#include "shared/heroes/FightPower.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroWorth.h"

using namespace AttrType;

double Hero::getGrowFactor() const { return HeroWorth::growFactorOf(m_quality, m_star); }

double Hero::getOriginalAttr(int attrId) const {
    return HeroWorth::growthOf(m_config, attrId, m_level, getGrowFactor());
}

AttributeMap Hero::getGrowthAttr() const { return HeroWorth::ofGrowth(m_config, m_level, m_quality, m_star); }

// A growth value counts once per level. The plain amount is kept in m_growValues, so that
// setLevel() can adjust the total later, and the total goes to the attributes: a growth value of 2
// at level 10 adds 20.
void Hero::addAttr(int attrId, double amount) {
    if (isGrowthValue(attrId)) {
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

// Adds only the difference between the levels: from level 10 to 12, a growth value of 2 adds 4.
// The loop needs the old level, so m_level changes last.
void Hero::setLevel(int level) {
    for (size_t i = 0; i < m_growValues.size(); ++i)
        m_attribute.addAttr(kPowerGrowValue + static_cast<int>(i), m_growValues[i] * (level - m_level));
    m_level = level;
}

// Replaces what a source gave earlier with what it gives now. `given` remembers the earlier
// amounts, and only the difference is added, so repeated calls don't pile up: if 5 was given and 8
// is due, the hero gets 3. An attribute that is missing in `attrs` goes back to 0, or keeps its
// amount if `onlyAdds` is set.
void Hero::apply(AttributeMap& given, AttributeMap attrs, bool onlyAdds) {
    for (const auto& [id, amount] : given) attrs.try_emplace(id, onlyAdds ? amount : 0);
    for (const auto& [id, amount] : attrs) {
        double& before = given[id];
        if (amount == before) continue;
        m_hasChanged = true;
        // Growth values from stars aren't multiplied by the level.
        if (&given == &m_own.growth)
            m_attribute.addAttr(id, amount - before);
        else
            addAttr(id, amount - before);
        before = amount;
    }
}

void Hero::take(const HeroSource& source) {
    const HeroSource::Rule& rule = source.rule();
    // A source for troops isn't asked while the hero leads none. The empty table then makes
    // apply() take back its earlier bonus, unless the rule only adds.
    const bool isAsked = !rule.isForTroops || m_curSoilderId != 0;
    AttributeMap attrs = isAsked ? rule.give(*this) : AttributeMap();
    if (rule.share) {
        tableAdd(attrs, rule.share(*this)[HeroAddType::Single]);
        tableAdd(attrs, HeroManager::instance().getSharedAttr(source, m_config.country));
    }
    apply(m_given[&source], std::move(attrs), rule.onlyAdds);
}

// `kind` points to the flag of the rule that selects the sources. The fight power is calculated
// once, after all of them.
void Hero::takeAll(bool HeroSource::Rule::* kind) {
    for (const HeroSource* source : HeroSource::all()) {
        if (source->rule().*kind) take(*source);
    }
    updateFightPower();
}

void Hero::update(const HeroSource& source) {
    take(source);
    updateFightPower();
}

void Hero::updatePersonal() {
    // This comes first, because take() asks the manager for the shared bonuses.
    if (m_isRegistered && m_isGot) HeroManager::instance().share(*this);
    takeAll(&HeroSource::Rule::isPersonal);
}

// Has to run after changes to the attributes, because getFightPower() only reads the stored
// result.
double Hero::updateFightPower() {
    // Outside of a battle, a hero has all his soldiers.
    m_attribute.setAttr(kHp, m_attribute.getStored(kMaxHp));
    // The factor from passive skills is a fraction: 0.1 makes the power 10% higher.
    const double power = fightPowerOf([this](int id) { return m_attribute.getAttr(id); }, m_config.fight_coefficient) *
                         (1 + m_psvSkillFactor);
    if (std::exchange(m_fightPower, power) != power) m_hasChanged = true;
    return power;
}

// The sum of many bonuses can contain small rounding errors, which ceilOrFloor() ignores.
int64_t Hero::getFightPower() const { return Number::ceilOrFloor(m_fightPower, false); }
