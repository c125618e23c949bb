/*
 * Describes one troop type of a hero: its phase, its attributes and what its training has cost.
 * The values of a phase come from ArmConfig and the limits from the level of the barracks for this
 * type. m_phase and m_config change together in setPhase, so that the row fits the phase.
 */
#include "Awake/Soilder.h"

#include <numeric>
#include <stdexcept>

#include "Hero/HeroTables.h"
#include "Hero/HeroUtil.h"
#include "Hero/HeroWorth.h"
#include "LogError.h"
#include "Territory/TerrBuildManager.h"
#include "Util/TableAdd.h"

namespace {

// The key joins both numbers: type 2 in phase 3 is row 2003. The result is null if there is no
// such row.
const ArmConfig* rowOf(int type, int phase) { return ArmConfig::find(type * 1000 + phase); }

int barracksLevelOf(int type) { return TerrBuildManager::instance().getBuildLevel(TerrBuildType::kBingYing, type); }

template <class List>
int sum(const List& list) {
    return std::accumulate(list.begin(), list.end(), 0);
}

}  // namespace

// The row of phase 1 must exist. isUnlock relies on this and uses that row without a check.
Soilder::Soilder(int type) : m_id(type), m_config(rowOf(type, 1)) {
    if (!m_config) throw std::runtime_error("ArmConfig lacks troop type " + std::to_string(type));
}

void Soilder::setPhase(int phase) {
    const ArmConfig* row = rowOf(m_id, phase);
    // An unknown phase is logged and leaves the old phase and row in place.
    if (!row) return logError("ArmConfig lacks " + std::to_string(m_id * 1000 + phase));
    m_phase = phase;
    m_config = row;
}

AttributeMap Soilder::getAttr() const {
    AttributeMap attr = HeroWorth::ofTroop(*m_config, m_attrPoint);
    const TerrBuild* barracks = TerrBuildManager::instance().getBuildByType(TerrBuildType::kBingYing, m_id);
    // The bonus of the barracks counts only once the troop is unlocked.
    if (barracks && isUnlock()) tableAdd(attr, barracks->getBuildAtrrNum());
    return attr;
}

bool Soilder::isUnlock() const { return barracksLevelOf(m_id) >= rowOf(m_id, 1)->barracks_level; }

int Soilder::getCouldUpgradeMaxPhase() const {
    const int level = barracksLevelOf(m_id);
    // Searches from the top, so the first match is the highest phase that the barracks allow.
    // Phases in between aren't checked, and the result is never below the current phase.
    for (int phase = HeroUtil::kSoilderMaxPhase; phase > m_phase; --phase) {
        const ArmConfig* row = rowOf(m_id, phase);
        if (row && row->barracks_level <= level) return phase;
    }
    return m_phase;
}

// Points are totals that include the phases below, so each phase is charged only for its increase.
// If phases 1 and 2 end at 10 and 25 points and the troop has 31 in phase 3, they count 10, 15 and
// 6 times the train_cost of their own row.
std::map<int, int64_t> Soilder::getTotalTrainCost() const {
    std::map<int, int64_t> cost;
    int before = 0;  // points of the phases below
    for (int phase = 1; phase <= m_phase; ++phase) {
        const ArmConfig* row = rowOf(m_id, phase);
        // A missing row leaves the total before it unchanged, so its points are charged at the
        // rate of the next row.
        if (!row) continue;
        const int points = phase == m_phase ? sum(m_attrPoint) : sum(row->arms_progress);
        tableAdd(cost, row->train_cost, points - before);
        before = points;
        // Moving up is paid once for each phase already left, not for the current one.
        if (phase < m_phase) tableAdd(cost, row->progress_cost, 1);
    }
    return cost;
}
