/*
 * Answers what a hero's awakening gives, unlocks and returns on a reset. readAll() indexes the
 * table rows by hero and sums up the full and awakened attributes of each stage in advance. The
 * queries combine this fixed data with a player's AwakeData, which awakeOf() builds from a server
 * message. An awakened stage counts as having all its stars at the highest level, whatever levels
 * are stored.
 */
#include "shared/heroes/HeroAwak.h"

#include <algorithm>

#include "Metadatas/Table.h"
#include "Util/TableAdd.h"
#include "proto/herotype.pb.h"

REGISTER_TABLE(AwakeConfig);
REGISTER_TABLE(ParagraphConfig);
REGISTER_TABLE(ParagraphLevelConfig);

const HeroAwak& HeroAwak::of(int heroId) {
    static FileCache<std::map<int, HeroAwak>> all(readAll);
    static const HeroAwak kNone;
    const HeroAwak* hero = findIn(*all, heroId);
    return hero ? *hero : kNone;
}

// The levels have to be filled in before the stages, because getStarAccumulateAttr() reads them
// through m_levels while the stages are summed up.
std::map<int, HeroAwak> HeroAwak::readAll() {
    std::map<int, HeroAwak> all;
    for (const ParagraphLevelConfig& row : ParagraphLevelConfig::rows())
        all[row.hero_id].m_levels[row.paragraph][row.paragraph_level] = &row;
    for (const AwakeConfig& row : AwakeConfig::rows()) {
        // `stage` becomes an index into a fixed array, so rows outside 1 to ParagraphLimit are
        // skipped.
        if (row.stage < 1 || row.stage > AwakdValue::ParagraphLimit) continue;
        HeroAwak& hero = all[row.hero_id];
        Stage& stage = hero.m_stages[static_cast<size_t>(row.stage - 1)];
        stage.config = &row;
        for (const int starId : row.paragraph_array)
            tableAdd(stage.full, hero.getStarAccumulateAttr(starId, getStarMaxLevel(starId)));
        tableAdd(stage.full, row.perfect_arg);
        // `awakened` starts as a copy of `full`, so it must be taken after the star levels and all
        // the perfection bonuses are in.
        stage.awakened = stage.full;
        tableAdd(stage.awakened, row.arg);
        tableAdd(stage.awakened, row.awake_skill_arg);
    }
    return all;
}

// The array has an entry for each possible stage, even if the hero has no row for it. A null
// `config` marks such an entry, and it is treated like a stage out of range.
const HeroAwak::Stage* HeroAwak::findStage(int stage) const {
    const bool isThere = stage >= 1 && stage <= AwakdValue::ParagraphLimit;
    const Stage* found = isThere ? &m_stages[static_cast<size_t>(stage - 1)] : nullptr;
    return found && found->config ? found : nullptr;
}

Found<AwakeConfig> HeroAwak::getParagraphInfor(int stage) const {
    const Stage* found = findStage(stage);
    return found ? found->config : nullptr;
}

Found<ParagraphLevelConfig> HeroAwak::getStarInfo(int starId, int level) const {
    const auto* levels = findIn(m_levels, starId);
    return levels ? findIn(*levels, level) : nullptr;
}

// An unknown star position has the highest level 0, so it adds nothing to sums and starOf() clamps
// its level to 0.
int HeroAwak::getStarMaxLevel(int starId) {
    const auto row = ParagraphConfig::find(starId);
    return row ? row->maxlevel : 0;
}

int HeroAwak::getStarLevel(const AwakeData& data, int stage, int starId) const {
    return data.isAwakened(stage) ? getStarMaxLevel(starId) : data.getStarLevel(starId);
}

// Levels without a row are skipped, and nothing happens if `last` is below 1.
template <class Use>
void HeroAwak::forLevels(int starId, int last, Use use) const {
    for (int level = 1; level <= last; ++level) {
        if (const auto row = getStarInfo(starId, level)) use(*row);
    }
}

// Each row holds only the gain of its own level: gains of 10, 12 and 15 make 37 at level 3.
AttributeMap HeroAwak::getStarAccumulateAttr(int starId, int level) const {
    AttributeMap sum;
    forLevels(starId, level, [&sum](const ParagraphLevelConfig& row) { tableAdd(sum, row.arg); });
    return sum;
}

AttributeMap HeroAwak::getParagraphFullAttr(int stage) const {
    const Stage* found = findStage(stage);
    return found ? found->full : AttributeMap();
}

AttributeMap HeroAwak::getParagraphData(int stage) const {
    const Stage* found = findStage(stage);
    return found ? found->awakened : AttributeMap();
}

// Three stars with a highest level of 10 each, now at 5, 10 and 0, give a share of 15 / 30 = 0.5.
// With thresholds of 0.25, 0.5 and 1, that makes 2 steps.
HeroAwak::Perfection HeroAwak::calculationPerFect(const AwakeData& data, int stage) const {
    const auto row = getParagraphInfor(stage);
    int reached = 0, possible = 0;
    for (const int starId : row ? row->paragraph_array : std::vector<int>()) {
        reached += getStarLevel(data, stage, starId);
        possible += getStarMaxLevel(starId);
    }
    // This also covers a missing stage, where both sums stay 0, so `row` is not null below.
    if (reached <= 0 || possible <= 0) return {};
    const double share = static_cast<double>(reached) / possible;
    const auto steps = std::ranges::count_if(row->perfect, [share](double step) { return share >= step; });
    return {share, static_cast<size_t>(steps)};
}

// The value -1 means open from the start. Otherwise the star with the preceding id must be in the
// same stage and have the required level: star 12 with a requirement of 5 needs star 11 at level
// 5.
bool HeroAwak::isStarUnlock(const AwakeData& data, int stage, int starId) const {
    const auto row = getParagraphInfor(stage);
    const auto star = ParagraphConfig::find(starId);
    const auto isInStage = [row](int id) { return std::ranges::count(row->paragraph_array, id) > 0; };
    if (!row || !star || !isInStage(starId)) return false;
    return star->unlock_Paragraphlevel == -1 ||
           (isInStage(starId - 1) && getStarLevel(data, stage, starId - 1) >= star->unlock_Paragraphlevel);
}

AttributeMap HeroAwak::getParagraphCurrentAttr(const AwakeData& data, int stage) const {
    if (data.isAwakened(stage)) return getParagraphData(stage);
    AttributeMap sum;
    const auto row = getParagraphInfor(stage);
    if (!row) return sum;
    for (const int starId : row->paragraph_array)
        tableAdd(sum, getStarAccumulateAttr(starId, data.getStarLevel(starId)));
    // The first `steps` bonuses are granted, so the thresholds in `perfect` must rise in the same
    // order as `perfect_arg`. The limit keeps the index valid if there are more thresholds than
    // bonuses.
    const size_t steps = std::min(calculationPerFect(data, stage).steps, row->perfect_arg.size());
    for (size_t i = 0; i < steps; ++i) sum[row->perfect_arg[i].first] += row->perfect_arg[i].second;
    return sum;
}

HeroAwak::Items HeroAwak::getParagraphCurrentBack(const AwakeData& data, int stage) const {
    Items sum;
    const auto row = getParagraphInfor(stage);
    if (!row) return sum;
    for (const int starId : row->paragraph_array) {
        // getStarLevel() gives the highest level for an awakened stage, so the items of all its
        // levels are returned.
        forLevels(starId, getStarLevel(data, stage, starId),
                  [&sum](const ParagraphLevelConfig& level) { tableAdd(sum, level.reback_item); });
    }
    if (data.isAwakened(stage)) tableAdd(sum, row->awake_reback_item);
    return sum;
}

// Stages above `data.level` don't count, even if their stars have levels.
AttributeMap HeroAwak::getAttr(const AwakeData& data) const {
    AttributeMap sum;
    for (int stage = 1; stage <= data.level; ++stage) tableAdd(sum, getParagraphCurrentAttr(data, stage));
    return sum;
}

HeroAwak::Items HeroAwak::getRebornReturn(const AwakeData& data) const {
    Items sum;
    for (int stage = 1; stage <= data.level; ++stage) tableAdd(sum, getParagraphCurrentBack(data, stage));
    return sum;
}

// The level is clamped as a 64-bit value before it is narrowed to int.
AwakeData::Star starOf(const msg::msgcardwakestar& record) {
    const int64_t highest = HeroAwak::getStarMaxLevel(static_cast<int>(record.star_id()));
    return {static_cast<int>(std::clamp<int64_t>(record.star_level(), 0, highest)),
            static_cast<int>(record.star_lucky())};
}

// The stage is at least 1, so a record with level 0 still counts its first stage. If a star id
// occurs twice, the last entry wins.
AwakeData awakeOf(const msg::msgcardawake& record) {
    AwakeData data;
    data.level = static_cast<int>(std::clamp<int64_t>(record.level(), 1, AwakdValue::ParagraphLimit));
    data.awake = record.awake();
    for (const msg::msgcardwakestar& star : record.star_list())
        data.stars[static_cast<int>(star.star_id())] = starOf(star);
    return data;
}
