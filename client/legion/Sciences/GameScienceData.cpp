/*
 * Keeps two levels for each science, the legion's and the player's, and derives from them what can
 * be raised and which bonuses apply. The constructor creates both entries for each id in the
 * structure table at level 0, and the update methods fill in the levels later. Costs and required
 * lord levels come from table rows whose position stands for the level. The bonuses are computed
 * by HeroWorth, which receives the effective levels through a callback.
 */
#include "Sciences/GameScienceData.h"

#include <algorithm>
#include <climits>

#include "LegionBuildings/FamilyBuildManager.h"
#include "Metadatas/Table.h"
#include "Player/GamePlayer.h"
#include "Util/FindIn.h"
#include "shared/heroes/HeroWorth.h"
#include "shared/legion/ScienceTables.h"

REGISTER_TABLE(TechnologyStructureConfig);
REGISTER_TABLE(TechnologyResearchConfig);
REGISTER_TABLE(TechnologyUpgradeConfig);

namespace {

// Returns the entry for a level, or null if the list has none.
template <class Entry>
const Entry* entryOf(const std::vector<Entry>& levels, int level) {
    // Levels count from 1, positions from 0: in a list of three, level 3 gives the entry at
    // position 2, while levels 0 and 4 give null.
    return level > 0 && level <= std::ssize(levels) ? &levels[static_cast<size_t>(level) - 1] : nullptr;
}

}  // namespace

// ---------------------------------------------------------------- the legion's level of a science

GameResearchChapter::GameResearchChapter(int id) : m_id(id) {}

const TechnologyResearchConfig& GameResearchChapter::getConfig() const { return *TechnologyResearchConfig::find(m_id); }

// The table has one cost per level, so its length is the highest level: with 10 costs, level 10 is
// the last.
bool GameResearchChapter::isMaxLevel() const { return m_level >= std::ssize(getConfig().Research_cost); }

int64_t GameResearchChapter::getNextCost() const {
    // The entry of a level holds the price for reaching it, so level 0 reads entry 1. At the
    // highest level there is no entry and the cost is 0.
    const auto* cost = entryOf(getConfig().Research_cost, m_level + 1);
    return cost ? std::get<2>(*cost) : 0;
}

int GameResearchChapter::getLimitLevel() {
    return static_cast<int>(FamilyBuildManager::instance().getPrerogativeValue(FamilyBuildType::kJunJiChu,
                                                                               FamilyPrerogativeType::kFamilyScience));
}

// ---------------------------------------------------------------- the player's level

GameResearchStage::GameResearchStage(int id) : m_id(id) {}

const TechnologyUpgradeConfig& GameResearchStage::getConfig() const { return *TechnologyUpgradeConfig::find(m_id); }

bool GameResearchStage::isMaxLevel() const { return m_level >= std::ssize(getConfig().upgrade_cost); }

int GameResearchStage::getCostType() const {
    // Reads the item from the first entry, so it is known at the highest level too. This expects
    // all levels of a science to cost the same item.
    const auto* cost = entryOf(getConfig().upgrade_cost, 1);
    return cost ? std::get<1>(*cost) : 0;
}

int GameResearchStage::getNextCost() const {
    const auto* cost = entryOf(getConfig().upgrade_cost, m_level + 1);
    return cost ? std::get<2>(*cost) : 0;
}

int GameResearchStage::getLimitLevel() const {
    // Gives 0 at the highest level, which any lord's level meets; canUpgrade therefore tests
    // isMaxLevel separately.
    const auto* lord = entryOf(getConfig().level, m_level + 1);
    return lord ? lord->second : 0;
}

double GameResearchStage::getAddition(int level) const { return HeroWorth::ofScience(getConfig(), level); }

// ---------------------------------------------------------------- all sciences

GameScienceData::GameScienceData() {
    for (const TechnologyStructureConfig& row : TechnologyStructureConfig::rows()) {
        for (const int id : row.subordinate) {
            // The first id is the key, the second builds the value. If the table lists an id
            // twice, the first entry stays.
            m_chapters.emplace(id, id);
            m_stages.emplace(id, id);
        }
    }
}

std::vector<int> GameScienceData::getScienceIds(FamilyScienceTab troops) {
    const auto kind = TechnologyStructureConfig::find(static_cast<int>(troops));
    std::vector<int> ids = kind ? kind->subordinate : std::vector<int>();
    // Both getConfig methods dereference the row they find, so an id that lacks one of its rows
    // must not reach the dialogs.
    std::erase_if(ids,
                  [](int id) { return !TechnologyResearchConfig::find(id) || !TechnologyUpgradeConfig::find(id); });
    return ids;
}

const GameResearchChapter* GameScienceData::getChapter(int id) const { return findIn(m_chapters, id); }
const GameResearchStage* GameScienceData::getStage(int id) const { return findIn(m_stages, id); }

void GameScienceData::updateChapterLevel(int id, int level) {
    // A level for an id that the tables don't contain is ignored.
    if (GameResearchChapter* chapter = findIn(m_chapters, id)) chapter->setLevel(level);
}
void GameScienceData::updateStageLevel(int id, int level) {
    if (GameResearchStage* stage = findIn(m_stages, id)) stage->setLevel(level);
}

int GameScienceData::getEffectiveLevel(int id) const {
    // With 8 for the legion and 5 for the player, 5 counts. An unknown id throws here, unlike in
    // getChapter and getStage, which return null.
    return std::min(m_chapters.at(id).getLevel(), m_stages.at(id).getLevel());
}

bool GameScienceData::canUpgrade(int id) const {
    const GameResearchStage& stage = m_stages.at(id);
    // The comparison is strict because the next level may at most equal the legion's: at 4 of 5
    // the player can go on, at 5 of 5 he can't.
    return !stage.isMaxLevel() && stage.getLevel() < m_chapters.at(id).getLevel() &&
           GamePlayer::instance().getLevel() >= stage.getLimitLevel();
}

int GameScienceData::getScienceLevelByType(FamilyScienceTab troops) const {
    // Starts above all real levels, so the first science replaces it: 4, 7 and 3 give 3. This uses
    // the player's own levels, whereas the additional bonus uses the effective ones.
    int lowest = INT_MAX;
    for (const int id : getScienceIds(troops)) lowest = std::min(lowest, m_stages.at(id).getLevel());
    return lowest;
}

// ---------------------------------------------------------------- bonuses

int GameScienceData::getScienceAddLevel() const {
    return HeroWorth::scienceLayerOf([this](int id) { return getEffectiveLevel(id); });
}

int GameScienceData::getScienceNextAddLevel() const {
    // Takes the number of rows as the highest bonus level, so the rows must be numbered from 1
    // without gaps. With three rows, 1 leads to 2 and 3 stays 3.
    return std::min(getScienceAddLevel() + 1, static_cast<int>(TechnologyAdditionConfig::rows().size()));
}

int GameScienceData::getScienceLimitLevelByAddLevel(int layer) {
    // The layer must have a row with at least one condition, so 0 is no valid argument. The level
    // of the first condition stands for all troop types.
    return TechnologyAdditionConfig::find(layer)->condition.at(0).second;
}

AttributeMap GameScienceData::getScienceAttr(FamilyScienceTab troops) const {
    return HeroWorth::ofSciences(static_cast<int>(troops), [this](int id) { return getEffectiveLevel(id); });
}
