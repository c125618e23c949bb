/*
 * Works out the attributes, costs and limits of a hero's troops, first for their training and
 * phases and then for their awakening. Both classes hold a number for the progress and a pointer
 * to the matching table row, and setPhase() changes the two together, so the getters can read the
 * row directly. Costs already spent aren't recorded but computed from the phase and the points.
 */
#include "Troops/Soilder.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "Bag/DepotManager.h"
#include "Buildings/TerrBuildManager.h"
#include "Hero/Hero.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroSource.h"
#include "LogError.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/TableAdd.h"
#include "shared/heroes/ArmTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/heroes/HeroWorth.h"

namespace {

int barracksLevelOf(int type) { return TerrBuildManager::instance().getBuildLevel(TerrBuildType::kBingYing, type); }

// Returns nothing if the barracks haven't unlocked the troop yet.
AttributeMap barracksAttrOf(const Soilder& troop) {
    const TerrBuild* barracks = troop.getAssociatedBuild();
    return barracks && troop.isUnlock() ? barracks->getBuildAtrrNum() : AttributeMap();
}

// The configuration of troops without an awakening row. Its numbers are 0 and its lists empty, so
// the getters need no check for null.
const ArmAwakePromoteConfig kNoAwakening{};

template <class List>
int sum(const List& list) {
    return std::accumulate(list.begin(), list.end(), 0);
}

const HeroSource awakeningSource({.give = [](const Hero& hero) { return hero.getCurentAwakeSoilder()->getAttr(); },
                                  .isForTroops = true});

// Adds up the returns of all troop types from kShield to kSapperCar, whichever one the hero leads.
// For each type only the row of its current level is read; the rows of lower levels aren't added.
const RebornReturn awakeningCost([](const Hero& hero) {
    std::map<int, int64_t> cost;
    for (int type = SoilderType::kShield; type <= SoilderType::kSapperCar; ++type)
        tableAdd(cost, hero.getAwakeSoilder(type).getConfig().item_return);
    return cost;
});

}  // namespace

// Each type needs a row for phase 1, which getUnlockBarrackLevel() reads too.
Soilder::Soilder(int type) : m_id(type), m_config(&*ArmConfig::of(type, 1)) {}

void Soilder::setPhase(int phase) {
    const auto row = ArmConfig::of(m_id, phase);
    // A phase that the table lacks changes nothing: the old phase and its row stay together.
    if (!row) return logError("ArmConfig lacks phase " + std::to_string(phase) + " of " + getName());
    m_phase = phase;
    m_config = row;
}

Found<ArmConfig> Soilder::getNextConfig() const { return ArmConfig::of(m_id, m_phase + 1); }
const std::string& Soilder::getName() const { return m_config->arms_name; }
const std::string& Soilder::getDesc() const { return m_config->arms_des; }

// A stat's position in kBaseStats is also its index in m_attrPoint, so the two must keep the same
// order. Other attributes have no points and give 0.
int Soilder::getAttrPoint(int attrId) const {
    const auto stat = std::ranges::find(AttrType::kBaseStats, attrId);
    return stat == AttrType::kBaseStats.end() ? 0
                                              : m_attrPoint[static_cast<size_t>(stat - AttrType::kBaseStats.begin())];
}

AttributeMap Soilder::getAttr() const {
    AttributeMap attr = HeroWorth::ofTroop(*m_config, m_attrPoint);
    tableAdd(attr, barracksAttrOf(*this));
    return attr;
}

// Counts just the trained points and the barracks, without HeroWorth::ofTroop(), which the
// complete map uses. For an attribute outside the base stats, only the barracks contribute.
double Soilder::getAttr(int attrId) const { return getAttrPoint(attrId) + valueIn(barracksAttrOf(*this), attrId); }

const std::vector<int>& Soilder::getAttrFeatures() const { return m_config->arms_change; }
std::vector<int> Soilder::getNextPhaseAttrFeatures() const {
    const auto next = getNextConfig();
    // After the last phase the list holds three zeros instead of being empty.
    return next ? next->arms_change : std::vector<int>(3);
}

const TerrBuild* Soilder::getAssociatedBuild() const {
    return TerrBuildManager::instance().getBuildByType(TerrBuildType::kBingYing, m_id);
}
int Soilder::getUnlockBarrackLevel() const { return ArmConfig::of(m_id, 1)->barracks_level; }
int Soilder::getUpPhaseBarrackLevel() const {
    const auto next = getNextConfig();
    // In the last phase this is the level that the current phase needed.
    return next ? next->barracks_level : m_config->barracks_level;
}
bool Soilder::isUnlock() const { return barracksLevelOf(m_id) >= getUnlockBarrackLevel(); }

// Searches from the top down, so the first phase that the barracks allow is the highest. If phase
// 5 needs barracks level 12 and phase 4 needs 8, level 10 gives 4. The current phase is the lower
// limit, even if the barracks wouldn't allow it.
int Soilder::getCouldUpgradeMaxPhase() const {
    const int level = barracksLevelOf(m_id);
    for (int phase = HeroUtil::kSoilderMaxPhase; phase > m_phase; --phase) {
        const auto row = ArmConfig::of(m_id, phase);
        if (row && row->barracks_level <= level) return phase;
    }
    return m_phase;
}

RewardList Soilder::getTrainCost() const { return rewardsOf(m_config->train_cost); }
RewardList Soilder::getUpPhaseCost() const { return rewardsOf(m_config->progress_cost); }
// What is still to be paid to reach the next phase: the whole cost of a troop there, with the
// points of the current phase full, minus what has been spent. If the whole cost is 500 of an item
// and 320 are spent, 180 remain.
RewardList Soilder::getNextPhaseCost() const {
    std::map<int, int64_t> cost = HeroWorth::costOfTroop(m_id, m_phase + 1, sum(m_config->arms_progress));
    tableAdd(cost, getTotalTrainCost(), -1);
    RewardList missing;
    for (const auto& [id, count] : cost) missing.emplace_back(id, count);
    return missing;
}
// Only the sum counts, so the points may be spread over the stats in any way.
bool Soilder::isToMaxAttrPoint() const { return sum(m_attrPoint) >= sum(m_config->arms_progress); }
bool Soilder::isFull() const { return m_phase >= HeroUtil::kSoilderMaxPhase && isToMaxAttrPoint(); }

int Soilder::getMultiTrainTime() const {
    int64_t times =
        // At most as many trainings as points are missing.
        std::min(HeroUtil::kSoliderMultiTrainTime, sum(m_config->arms_progress) - sum(m_attrPoint));
    for (const auto& [id, count] : m_config->train_cost) {
        // The scarcest item sets the limit. With 7 points missing and 50 of an item that costs 20
        // each time, 50 / 20 gives 2 trainings. Items with a count of 0 are left out, which also
        // avoids a division by zero.
        if (count > 0) times = std::min(times, DepotManager::instance().getItemOrResCount(id) / count);
    }
    // The result is at least 1, even if the player can't pay for one training or no points are
    // missing, so it doesn't prove that training is possible.
    return static_cast<int>(std::max<int64_t>(times, 1));
}

std::map<int, int64_t> Soilder::getTotalTrainCost() const {
    return HeroWorth::costOfTroop(m_id, m_phase, sum(m_attrPoint));
}

// ---------------------------------------------------------------- awakening

AwakeSoilser::AwakeSoilser(int type, int country) : m_id(type), m_country(country), m_config(&kNoAwakening) {
    // Level 0 is accepted even without a row, so troops of country 0 start with kNoAwakening and
    // no error is logged.
    setPhase(0);
}

Found<ArmAwakePromoteConfig> AwakeSoilser::rowOf(int level) const {
    // This makes getNextConfig() null at the highest level, by which the dialogs know that no step
    // is left.
    if (m_country == 0 || level > HeroUtil::kSoilderAwakeMaxPhase) return nullptr;
    return ArmAwakePromoteConfig::of(m_country, m_id, level);
}

void AwakeSoilser::setPhase(int level) {
    const auto row = rowOf(level);
    // Only a missing row above level 0 is an error. The old level and row are then kept.
    if (!row && level != 0)
        return logError("ArmAwakePromoteConfig lacks level " + std::to_string(level) + " of troop type " +
                        std::to_string(m_id) + ", country " + std::to_string(m_country));
    m_phase = level;
    m_config = row ? &*row : &kNoAwakening;
}

Found<ArmAwakePromoteConfig> AwakeSoilser::getNextConfig() const { return rowOf(m_phase + 1); }
const std::string& AwakeSoilser::getName() const { return m_config->arms_name; }

Found<ArmDetailsConfig> AwakeSoilser::getArm() const {
    const std::vector<int>& arms = m_config->unlock_arm;
    const auto index = static_cast<size_t>(m_selectSkill - 1);
    // The selection counts from 1. A selection of 0 or one beyond the list falls back to the first
    // arm, and only an empty list gives null.
    return arms.empty() ? nullptr : ArmDetailsConfig::find(index < arms.size() ? arms[index] : arms[0]);
}

int AwakeSoilser::getRecruitCost() const {
    const auto arm = getArm();
    return arm ? arm->arm_cost : 0;
}

AttributeMap AwakeSoilser::getAttr() const {
    AttributeMap attr;
    tableAdd(attr, m_config->num);
    return attr;
}

std::string AwakeSoilser::getAttrName(const AttrPairs& attrs, const std::string& space, const std::string& colour) {
    std::string lines;
    for (const auto& [id, amount] : attrs) {
        const AttrText text = getAttrStr(id, amount);
        lines += (lines.empty() ? "" : "\n") + colour + text.name + space + text.value;
    }
    return lines;
}

// Lists each skill of the arm's line once, at the lowest level that has it, because several levels
// share a skill. The number after "Lv." counts skills, not awakening levels. If the skill changes
// at levels 1, 4 and 7, arm 1205 gets the lines Lv.1 to Lv.3; its level is 1205 % 100 = 5, so
// `active` is 2 and the third line names level 7.
AwakeSoilser::SkillDesc AwakeSoilser::getAwakeSkillDesc(int armId) {
    SkillDesc desc;
    std::vector<int> seen;
    for (int level = 1; level <= HeroUtil::kSoilderAwakeMaxPhase; ++level) {
        const auto row = ArmDetailsConfig::of(armId, level);
        if (!row || std::ranges::count(seen, row->skill_id) > 0) continue;
        seen.push_back(row->skill_id);
        const bool isActive = level <= armId % 100;
        desc.active += isActive;
        desc.lines.push_back("Lv." + std::to_string(seen.size()) + ":" + row->skill_des +
                             (isActive ? Serialize::text("Awake_AwakeSoilser_1_c")
                                       : Serialize::format("Awake_AwakeSoilser_2", row->awake_level)));
    }
    return desc;
}
