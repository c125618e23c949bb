/*
 * Turns a set of activated achievements into souls, open stages, a resonance level and attributes.
 * The constructor drops unknown ids and then computes the attributes of each country once, which
 * getArrayAttr() hands out later. The other queries count again from m_activated and the tables on
 * each call. Nothing here changes m_activated after construction, so new progress needs a new
 * object.
 */
#include "shared/heroes/GameArrayData.h"

#include <algorithm>

#include "Util/TableAdd.h"

namespace {

// The result points to the table's own rows, so it must not outlive them. Sorting by id defines
// the order of stages and achievements for the callers.
template <class Row, class Pick>
std::vector<const Row*> rowsOf(Pick isMeant) {
    std::vector<const Row*> rows;
    for (const Row& row : Row::rows()) {
        if (isMeant(row)) rows.push_back(&row);
    }
    std::ranges::sort(rows, {}, &Row::id);
    return rows;
}

}  // namespace

GameArrayData::GameArrayData(std::set<int> activated) : m_activated(std::move(activated)) {
    // This must come first: getSoulNum() and getDes() dereference the result of find() without a
    // check.
    std::erase_if(m_activated, [](int id) { return !Achievement::find(id); });
    for (int country = 1; country <= kCountries; ++country)
        m_attributes[static_cast<size_t>(country - 1)] = sumOf(country);
}

std::vector<const GameArrayData::Achievement*> GameArrayData::lineOf(int country, int type) {
    return rowsOf<Achievement>([=](const Achievement& row) { return row.country == country && row.type == type; });
}

// The rows are matched by `deployment_id`, not by their own `country` field.
std::vector<const DeploymentDetailsConfig*> GameArrayData::getStages(int country) {
    return rowsOf<DeploymentDetailsConfig>(
        [country](const DeploymentDetailsConfig& row) { return row.deployment_id == country; });
}

int GameArrayData::getSoulNum(int country) const {
    int souls = 0;
    for (const int id : m_activated) {
        const Achievement& row = *Achievement::find(id);
        if (row.country == country) souls += row.deployment_soul;
    }
    return souls;
}

int GameArrayData::getArrayStage(int country) const {
    const int souls = getSoulNum(country);
    return static_cast<int>(
        std::ranges::count_if(getStages(country), [souls](const auto* row) { return row->stage <= souls; }));
}

// The level is the number of rows whose first requirement is met by the lowest soul count. With
// souls of 30, 12, 25 and 40 and requirements of 5, 10 and 15, it is 2. sumOf() uses this count as
// a row id, so the ids must run from 1 in order of rising requirement.
int GameArrayData::getAddLevel() const {
    int min = getSoulNum(1);
    for (int country = 2; country <= kCountries; ++country) min = std::min(min, getSoulNum(country));
    return static_cast<int>(std::ranges::count_if(
        DeploymentResonanceConfig::rows(), [min](const auto& row) { return row.resonance_requirement.at(0) <= min; }));
}

// At the highest level this returns the current level again.
int GameArrayData::getNextAddLevel() const {
    return std::min(getAddLevel() + 1, static_cast<int>(DeploymentResonanceConfig::rows().size()));
}

int GameArrayData::getStage(int country, int type) const {
    return static_cast<int>(std::ranges::count_if(lineOf(country, type),
                                                  [this](const auto* row) { return m_activated.contains(row->id); }));
}

// If 1 and 2 of the ids 1, 2, 3 are activated, this returns 3, and it still does once 3 is
// activated too. Use isComplete() to tell these cases apart.
const GameArrayData::Achievement* GameArrayData::getDataByType(int country, int type) const {
    const auto line = lineOf(country, type);
    const auto next = std::ranges::find_if(line, [this](const auto* row) { return !m_activated.contains(row->id); });
    return next != line.end() ? *next : line.empty() ? nullptr : line.back();
}

// Checks a single hero. The number of heroes in `parameter.first` is left to the caller.
bool GameArrayData::isReached(const Achievement& achievement, const Growth& hero) {
    const int64_t reached = achievement.type == 1 ? hero.level : achievement.type == 2 ? hero.star : hero.awakening;
    return hero.country == achievement.country && reached >= achievement.parameter.second;
}

// ---------------------------------------------------------------- attributes

const AttributeMap& GameArrayData::getArrayAttr(int country) const {
    static const AttributeMap kNone;
    return country >= 1 && country <= kCountries ? m_attributes[static_cast<size_t>(country - 1)] : kNone;
}

AttributeMap GameArrayData::sumOf(int country) const {
    AttributeMap sum = getDes(country);
    const int souls = getSoulNum(country);
    for (const DeploymentDetailsConfig* stage : getStages(country)) {
        // front() needs a non-empty list, so stages without a gift are skipped.
        const AttrPairs& gift = stage->stage_arg;
        if (stage->stage <= souls && !gift.empty()) sum[gift.front().first] += gift.front().second;
    }
    // Only the current level of the resonance counts, not the sum of all levels.
    if (const auto resonance = DeploymentResonanceConfig::find(getAddLevel())) tableAdd(sum, resonance->resonance_arg);
    return sum;
}

AttributeMap GameArrayData::getDes(int country) const {
    AttributeMap sum;
    for (const int id : m_activated) {
        const Achievement& row = *Achievement::find(id);
        if (row.country == country) tableAdd(sum, row.arg);
    }
    return sum;
}

AttributeMap GameArrayData::getMaxDes(int country) {
    AttributeMap sum;
    for (const Achievement& row : Achievement::rows()) {
        if (row.country == country) tableAdd(sum, row.arg);
    }
    return sum;
}
