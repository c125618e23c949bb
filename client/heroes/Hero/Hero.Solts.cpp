// The passive skills, runes, awakening, refinement, tactics items and bonds of a hero.

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Hero/GameFetter.h"
#include "Hero/Hero.h"
#include "LogError.h"
#include "Skills/PsvSkillSolt.h"
#include "Util/TableAdd.h"
#include "shared/heroes/HeroAwak.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroWorth.h"

// No code uses this object by its name. takeAll() finds the sources through HeroSource::all(), and
// `isPersonal` makes updatePersonal() ask this one, which is how changes to the awakening reach
// the attributes.
static const HeroSource awakeningSource(
    {.give = [](const Hero& hero) { return hero.getAwake().getAttr(hero.getAwakeData()); }, .isPersonal = true});
static const RebornReturn awakeningCost([](const Hero& hero) {
    return hero.getAwake().getRebornReturn(hero.getAwakeData());
});

namespace {

// Positions start at 1. For a position that doesn't exist, the result is null.
PsvSkillSolt* soltAt(const std::vector<std::unique_ptr<PsvSkillSolt>>& solts, int pos) {
    return pos >= 1 && pos <= static_cast<int>(solts.size()) ? solts[static_cast<size_t>(pos - 1)].get() : nullptr;
}

// Fills and opens the slots that `held` names, and leaves the others as they are. Ids of runes are
// those of items in the depot, so they aren't looked up among the passive skills.
template <class Id>
void fill(const Hero& hero, const std::vector<std::unique_ptr<PsvSkillSolt>>& solts, const std::map<int, Id>& held) {
    for (const auto& [pos, id] : held) {
        PsvSkillSolt* solt = soltAt(solts, pos);
        if (!solt) {
            logError(hero.getName() + " has no slot " + std::to_string(pos));
            continue;
        }
        // If the skill is unknown, the slot is open and empty.
        const bool isKnown = solt->isRune() || PassiveSkillTakeConfig::find(id);
        solt->setPsvSkill(isKnown ? id : 0);
        solt->setIsUnlock(true);
    }
}

}  // namespace

PsvSkillSolt* Hero::getSoltByPos(int pos) const { return soltAt(m_psvSolt, pos); }
PsvSkillSolt* Hero::getRuneByPos(int pos) const { return soltAt(m_runeSolt, pos); }

PsvSkillSolt* Hero::getSoltByPsvSkillId(int skillId) const {
    const auto solt = std::ranges::find(m_psvSolt, skillId, &PsvSkillSolt::getPsvSkillId);
    // An empty slot contains 0, so a search for skill 0 would find one.
    return skillId == 0 || solt == m_psvSolt.end() ? nullptr : solt->get();
}

void Hero::updatePsvSolt(const std::map<int, int>& skills, const std::map<int, int64_t>& runes) {
    fill(*this, m_psvSolt, skills);
    fill(*this, m_runeSolt, runes);
    resetPsvSlot();
}

// Collects the skills from the slots and from the runes, and has them valued together at the
// present level. Their attributes are added to those of the runes, and their power becomes the
// factor that updateFightPower() uses, so it has to be set before that call.
void Hero::resetPsvSlot() {
    std::vector<int> skills;
    AttributeMap all;
    for (const auto& solt : m_psvSolt) skills.push_back(static_cast<int>(solt->getPsvSkillId()));
    for (const auto& solt : m_runeSolt) {
        const auto item = DepotManager::instance().getItemByUid(solt->getPsvSkillId());
        const auto* rune = dynamic_cast<const RuneItemModel*>(item.get());
        // The cast gives null both for a missing item and for one that isn't a rune.
        if (!rune) continue;
        skills.insert(skills.end(), rune->getSkillIds().begin(), rune->getSkillIds().end());
        tableAdd(all, rune->getAttr());
    }
    const HeroWorth::Skills worth = HeroWorth::ofSkills(skills, m_level);
    m_psvSkillFactor = worth.power;
    tableAdd(all, worth.attributes);
    apply(m_own.skills, std::move(all));
    updateFightPower();
}

// Locks the open slots that have no skill. They give no bonus, so the attributes don't have to be
// calculated again.
void Hero::resetEmptyPsvSlot() {
    for (const auto& solt : m_psvSolt) {
        if (solt->isEmpty()) solt->setIsUnlock(false);
    }
    m_hasChanged = true;
}

const HeroAwak& Hero::getAwake() const { return HeroAwak::of(m_id); }

void Hero::updateAwakeInfo(const AwakeData& data) {
    // A hero who isn't awakened gets empty data, so that nothing is left of an earlier state.
    m_awakeData = isAwaken() ? data : AwakeData();
    m_hasChanged = true;
    updatePersonal();
}

void Hero::updateAwakeStar(int starId, AwakeData::Star star) {
    if (starId <= 0 || !isAwaken()) return;
    m_awakeData.stars[starId] = star;
    m_hasChanged = true;
    updatePersonal();
}

void Hero::updateRefine(const HeroRefine& refine) {
    m_refine = refine;
    m_hasChanged = true;
    updatePersonal();
}

void Hero::updateTactics(const HeroTactics& tactics) {
    m_tactics = tactics;
    m_hasChanged = true;
    updatePersonal();
}

// --- bonds

bool Hero::isFetterHero(int heroId) const {
    return std::ranges::any_of(m_fetters, [heroId](const auto& entry) { return entry.second->isContain(heroId); });
}

void Hero::addFetterWithHero(const std::map<int, const Hero*>& lineUp) {
    std::vector<int> heroIds;
    for (const auto& [id, hero] : lineUp) heroIds.push_back(id);
    AttributeMap all;
    for (const auto& [id, fetter] : m_fetters) {
        // An active bond isn't touched, so it keeps the bonus from the moment when it became
        // active. The sum below includes it again, because apply() expects the complete bonus of
        // all bonds.
        if (!fetter->isActive()) fetter->addFetterWithHero(heroIds);
        tableAdd(all, fetter->getFetterAttr());
    }
    apply(m_own.bonds, std::move(all));
    updateFightPower();
}

void Hero::removeAllFetter() {
    for (const auto& [id, fetter] : m_fetters) fetter->reset();
    // The empty table makes apply() take back everything that the bonds gave.
    apply(m_own.bonds, {});
    updateFightPower();
}
