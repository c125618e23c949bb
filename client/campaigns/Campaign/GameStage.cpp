/*
 * Joins the rows of the campaign tables with the player's progress and derives locks, prices,
 * stars and visits from both. StageSet builds and owns all stages and chapters and links
 * neighbours by id; the raw pointers between them are valid as long as the set lives. Progress
 * arrives through the setters. Nothing derived is cached, so each getter reflects the latest
 * values.
 */
#include "Campaign/GameStage.h"

#include <algorithm>

#include "Campaign/GameStageManager.h"
#include "LogError.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/FindIn.h"

// Drops the weights, which rewards don't show. An unknown id gives an empty list.
RewardList dropsOf(int dropId) {
    RewardList drops;
    if (const auto row = DropConfig::find(dropId)) {
        for (const auto& [id, count, weight] : row->dropInfo) drops.emplace_back(id, count);
    }
    return drops;
}

std::string landOf(int chapterId) {
    // Chapter 5 gives "chapter-5", and chapter 6 starts over with (6 - 1) % 5 + 1 = 1.
    constexpr int kLands = 5;
    return "chapter-" + std::to_string((chapterId - 1) % kLands + 1);
}

namespace {

// `resets` is the number already made, so the row that stepOf() picks holds the price of the next
// one. Without a row the price is 0.
template <class Row>
int priceOf(int resets) {
    const Row* row = stepOf(Row::rows(), resets);
    return row ? row->reset_cost : 0;
}

}  // namespace

std::string GameStage::getNumber() const { return std::to_string(getChapterId()) + "-" + std::to_string(m_index); }

RewardList GameStage::getDrops() const { return dropsOf(m_config.drop_id); }

// Never negative: a limit of 3 with 4 challenges used gives 0.
int GameStage::getLeftChallengeTimes() const { return std::max(m_config.challenge_times - m_challengeTimes, 0); }

int GameStage::getResetCost() const {
    return m_isElite ? priceOf<StageEliteResetConfig>(m_resetTimes) : priceOf<StageResetConfig>(m_resetTimes);
}

// The first check that fails supplies the reason: the gate of an elite stage, then the player's
// level, then the stage before. One star on that stage is enough, unlike isPassed(), which asks
// for three.
GameStage::Lock GameStage::isLock() const {
    if (m_isElite) {
        // The normal stage must be unlocked, but the player doesn't have to win it.
        const GameStage* gate = GameStageManager::instance().getStage(m_gate);
        if (!gate) return {true, Serialize::text("stage_unlock")};
        if (gate->isLock()) return {true, Serialize::text("Stage_GameStage_1") + gate->getNumber()};
    }
    if (GamePlayer::instance().getLevel() < m_config.level_limit)
        return {true, Serialize::format("activity_FestivalPanel_2_c", m_config.level_limit)};
    if (m_preStage && m_preStage->getStarLv() == 0) return {true, Serialize::text("stage_unlock")};
    return {};
}

// --- chapters

GameChapter::GameChapter(const StageChapterConfig& row) : m_config(row), m_visitPrices(row.diamond_cost) {
    // A 0 ends the list, so heroes after it are ignored: {5}, {0}, {7} leaves only hero 5.
    for (const std::vector<int>& hero : row.heor_list) {
        if (hero.empty() || hero.front() == 0) break;
        m_visitHeroes.push_back({hero.front()});
    }
}

std::string GameChapter::getTitle() const { return Serialize::format("Stage_chapter", getId()); }

GameStage::Lock GameChapter::isLock() const {
    // Stages open one after another, so the first one decides. A chapter without stages counts as
    // open.
    return m_stages.empty() ? GameStage::Lock() : m_stages.front()->isLock();
}

// Looking at the last stage is enough, because each stage stays locked until the one before it has
// a star.
bool GameChapter::isPassAllStages() const { return m_stages.empty() || m_stages.back()->getStarLv() > 0; }

int GameChapter::getTotalStar() const {
    int stars = 0;
    for (const GameStage* stage : m_stages) stars += stage->getStarLv();
    return stars;
}

int GameChapter::getRewardStarLimit(int level) const {
    // Levels count from 1 and the list from 0. at() throws for a level without an entry, and
    // isCanReward() may ask for all of 1 to 3, so each row needs three entries.
    return m_config.reward_starlv.at(static_cast<size_t>(level - 1));
}

RewardList GameChapter::getRewardDrops(int level) const {
    return dropsOf(m_config.drop_id.at(static_cast<size_t>(level - 1)));
}

bool GameChapter::isStarRewardReceived(int level) const {
    // Answers false for a level out of range, whereas the setter logs an error.
    return level >= 1 && level <= 3 && m_starReward[static_cast<size_t>(level - 1)];
}

bool GameChapter::isCanReward() const {
    for (int level = 1; level <= 3; ++level) {
        if (starIsEnough(level) && !isStarRewardReceived(level)) return true;
    }
    return false;
}

void GameChapter::setStarRewardReceived(int level) {
    if (level < 1 || level > 3) return logError("chapter " + std::to_string(getId()) + " has no such star box");
    m_starReward[static_cast<size_t>(level - 1)] = true;
}

// --- visits

const std::vector<GameChapter::VisitHero>& GameChapter::getVisitHeroList() const {
    // Stops at the nearest chapter with heroes, or at the end of the links, where the list may be
    // empty. The reference points into that chapter, not necessarily into this one.
    const GameChapter* chapter = this;
    while (!chapter->hasVisitHeroList() && chapter->m_preChapter) chapter = chapter->m_preChapter;
    return chapter->m_visitHeroes;
}

void GameChapter::setVisitHeroState(int pos) {
    // Positions count from 1 and refer to this chapter's own heroes, never to the list borrowed
    // from an earlier chapter.
    if (pos < 1 || pos > static_cast<int>(m_visitHeroes.size()))
        return logError("chapter " + std::to_string(getId()) + " has no famous hero " + std::to_string(pos));
    m_visitHeroes[static_cast<size_t>(pos - 1)].isMine = true;
}

int GameChapter::getVisitHeroTimes() const {
    return static_cast<int>(std::ranges::count(getVisitHeroList(), true, &VisitHero::isMine));
}

int GameChapter::getVisitPrice() const {
    // The number of visits made is the index of the next price: after two visits, the third entry
    // applies. The -1 past the end keeps "no more visits" apart from 0, a free one.
    const auto next = static_cast<size_t>(getVisitHeroTimes());
    return next < m_visitPrices.size() ? m_visitPrices[next] : -1;
}

bool GameChapter::canVisit() const {
    // Counts only the chapter's own heroes, so a chapter that has none is never open for a visit.
    return isPassAllStages() && std::ranges::count(m_visitHeroes, false, &VisitHero::isMine) > 0;
}

bool GameChapter::canVisitFree() const { return canVisit() && getVisitPrice() == 0; }

bool GameChapter::preHaveNotVisited() const {
    for (const GameChapter* chapter = m_preChapter; chapter; chapter = chapter->m_preChapter) {
        if (chapter->canVisit()) return true;
    }
    return false;
}

GameChapter::VisitPages GameChapter::getVisitChapterList() const {
    std::vector<const GameChapter*> pages;
    // Walks backwards from this chapter, so each find goes to the front to keep the pages in
    // chapter order.
    for (const GameChapter* chapter = this; chapter; chapter = chapter->m_preChapter) {
        if (chapter->hasVisitHeroList()) pages.insert(pages.begin(), chapter);
    }
    // Starts on the last page found so far, which is this chapter or the nearest earlier one with
    // heroes. Without any pages it stays 1.
    VisitPages result{.page = std::max(static_cast<int>(pages.size()), 1)};
    // Adds later chapters with famous heroes, until the last page is a chapter that isn't cleared yet.
    for (const GameChapter* chapter = m_nexChapter; chapter && !pages.empty() && pages.back()->isPassAllStages();
         chapter = chapter->m_nexChapter) {
        if (chapter->hasVisitHeroList()) pages.push_back(chapter);
    }
    for (size_t i = 0; i < pages.size(); ++i) {
        result.chapters.push_back(pages[i]->getId());
        // The last page that can be visited wins: with pages for chapters 2, 4 and 5, of which 2
        // and 4 can be visited, page is 2.
        if (pages[i]->canVisit()) result.page = static_cast<int>(i) + 1;
    }
    return result;
}

// --- a whole campaign

StageSet::StageSet(GameStageManagerStageType type) {
    if (type != GameStageManagerStageType::kMliteStage) {
        build<StageConfig, StageChapterConfig>();
        return;
    }
    build<StageEliteConfig, StageEliteBoxConfig>();
    // Elite stages use the battlefields of the normal stages with the same ids.
    for (const auto& [id, stage] : m_stages) {
        // An elite stage without a normal counterpart keeps battlefield 1, the default.
        if (const auto normal = StageConfig::find(id)) stage->m_bgId = normal->bgId;
    }
}

// The order matters: chapters are created first, then linked, and only then can stages look up the
// chapter they belong to. Stages and chapters keep references to their rows, so the table rows
// must outlive the set.
template <class StageTable, class ChapterTable>
void StageSet::build() {
    for (const ChapterTable& row : ChapterTable::rows()) m_chapters[row.id] = std::make_unique<GameChapter>(row);
    for (const auto& [id, chapter] : m_chapters) {
        // A neighbour is the chapter whose id is exactly one lower or higher. At both ends, or at
        // a gap in the ids, the link is null.
        chapter->m_preChapter = getChapter(id - 1);
        chapter->m_nexChapter = getChapter(id + 1);
    }
    for (const StageTable& row : StageTable::rows()) m_stages[row.id] = std::make_unique<GameStage>(row);
    // m_stages is sorted by id, so each chapter gets its stages in the right order.
    for (const auto& [id, stage] : m_stages) {
        // Goes by id alone, so the stage before can belong to the previous chapter. That is how
        // the first stage of a chapter waits for the last one of the chapter before.
        stage->m_preStage = getStage(id - 1);
        GameChapter* chapter = getChapter(stage->getChapterId());
        if (!chapter) {
            logError("stage " + std::to_string(id) + " is in no chapter");
            // The stage stays in m_stages and getStage() still finds it, but no chapter lists it
            // and its index remains 1.
            continue;
        }
        chapter->m_stages.push_back(stage.get());
        // Taken after the push, so that positions count from 1.
        stage->m_index = static_cast<int>(chapter->m_stages.size());
    }
}

GameStage* StageSet::getStage(int id) const { return findIn(m_stages, id); }

GameChapter* StageSet::getChapter(int id) const { return findIn(m_chapters, id); }

const GameStage* StageSet::getNextStage() const {
    const GameStage* next = nullptr;
    for (const auto& [id, stage] : m_stages) {
        // Stops once the candidate has no star. With 3, 1, 0 and 0 stars on stages 1 to 4, it
        // returns stage 3. If all are won, the loop ends on the last stage; an empty set gives
        // null.
        if (next && next->getStarLv() == 0) break;
        next = stage.get();
    }
    return next;
}
