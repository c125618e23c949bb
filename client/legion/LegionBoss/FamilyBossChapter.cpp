/*
 * Holds the state of a chapter and its enemies, combined from three sources: table rows, server
 * messages and the server time. Messages arrive through updateInfo() and setChallengeCards(), and
 * clear() drops their effect. The enemies refer back to their chapter, because whether one is
 * defeated, in frenzy or open to a hero depends on data that the chapter holds.
 */
#include "LegionBoss/FamilyBossChapter.h"

#include <algorithm>

#include "Hero/Fighters.h"
#include "Hero/HeroManager.h"
#include "Player/GamePlayer.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/Group.pb.h"
#include "shared/heroes/HeroTables.h"

// ---------------------------------------------------------------- an enemy

FamilyBossStage::FamilyBossStage(const FamilyBossChapter& chapter, int id, int orderIndex)
    : m_chapter(chapter), m_row(*LegionStageConfig::find(id)), m_orderIndex(orderIndex) {}

// m_maxHp is never below 1, so the division is defined. Clamping covers soldiers below 0 or above
// the maximum.
double FamilyBossStage::getHpRatio() const {
    return std::clamp(static_cast<double>(m_curHp) / static_cast<double>(m_maxHp), 0.0, 1.0);
}

// Without the check for an open chapter, a count of 0 sent before the opening would look like a
// win.
bool FamilyBossStage::isPassed() const { return m_chapter.isOpen() && m_curHp <= 0; }

bool FamilyBossStage::isInFrantic() const {
    // In an open chapter, one undefeated enemy from frantic_decide is enough. Ids that aren't in
    // this chapter are ignored, and an empty list means no frenzy.
    return !m_chapter.isOpen() || std::ranges::any_of(m_row.frantic_decide, [this](int id) {
        const FamilyBossStage* other = m_chapter.getStage(id);
        return other && !other->isPassed();
    });
}

std::vector<int> FamilyBossStage::getCanEmbattleHeroList() const {
    return getFighterIds([this](const Hero& hero) {
        // All three conditions must hold: enough power, a listed country, and no earlier fight in
        // this chapter. An empty country list admits nobody.
        return hero.getFightPower() >= m_row.power && std::ranges::count(m_row.country_id, hero.getCountry()) > 0 &&
               m_chapter.isCardCanChallenge(hero.getUid());
    });
}

void FamilyBossStage::updateInfo(const msg::msggroupbossstage& info) {
    m_maxHp = std::max<int64_t>(1, Number::toAmount(info.init_force_num()));
    m_curHp = Number::toAmount(info.force_num());
    m_isFighting = info.fight_state() == 1;
    m_reportId = info.report_id();
}

void FamilyBossStage::clear() {
    // 1 of 1 means full strength and not defeated, the same as in a new object.
    m_maxHp = m_curHp = 1;
    m_isFighting = false;
    m_reportId = 0;
}

// ---------------------------------------------------------------- the chapter

FamilyBossChapter::FamilyBossChapter(const LegionStagePrepareConfig& row) : m_row(row) {
    // Positions count only ids with a table row: if the second of three is missing, the third
    // moves up to position 2. That position must be filled, because isPassed() and getTones() read
    // it with a checked access.
    for (const int id : row.stage.at(0)) {
        if (LegionStageConfig::find(id)) m_stages.emplace_back(*this, id, static_cast<int>(m_stages.size()) + 1);
    }
}

RewardList FamilyBossChapter::getRewardList() const { return rewardsOf(m_row.reward); }

std::string FamilyBossChapter::getTones() const {
    const std::string& name = getStageByIndex(BossZorderIndex::kZhongJunDaYing).getConfig().hero_name;
    const auto lord = findIn(HeroConfig::rows(), name, &HeroConfig::name);
    return lord ? "country" + std::to_string(lord->country) : "";
}

const FamilyBossStage* FamilyBossChapter::getStage(int id) const {
    return findIn(m_stages, id, &FamilyBossStage::getId);
}

BossTimeState FamilyBossChapter::getTimeState() const {
    const int64_t now = serverTime();
    const auto window = m_row.getFightWindow(now);
    if (!window) return BossTimeState::kNoHave;
    // The start belongs to the window and the end doesn't. For a window from 100 to 200, 99 is
    // kNoOpen, 100 and 199 are kUpdating, and 200 is kStop.
    return now < window->from  ? BossTimeState::kNoOpen
           : now >= window->to ? BossTimeState::kStop
                               : BossTimeState::kUpdating;
}

int64_t FamilyBossChapter::getLeftActivityTime() const {
    const int64_t now = serverTime();
    return isActivityTimeOpen() ? m_row.getFightWindow(now)->to - now : 0;
}

bool FamilyBossChapter::isRewardTime() const { return m_row.isRewardTime(serverTime()); }

bool FamilyBossChapter::isFighting() const { return std::ranges::any_of(m_stages, &FamilyBossStage::isFighting); }
// Only the main camp counts, so the chapter can be won while a vanguard still stands.
bool FamilyBossChapter::isPassed() const { return getStageByIndex(BossZorderIndex::kZhongJunDaYing).isPassed(); }

void FamilyBossChapter::updateInfo(const msg::msggroupboss& info) {
    m_isOpen = info.boss_state() == 1;
    for (const msg::msggroupbossstage& stage : info.stage_list()) {
        // Enemies that the message leaves out keep their values, and unknown ids are skipped.
        if (FamilyBossStage* own = findIn(m_stages, stage.stage_id(), &FamilyBossStage::getId)) own->updateInfo(stage);
    }
}

void FamilyBossChapter::setChallengeCards(const msg::msgs12125& info) {
    // The message replaces the whole set, so it must name all heroes who have fought, not just the
    // latest.
    m_fought = {info.challenge_card_list().begin(), info.challenge_card_list().end()};
}

void FamilyBossChapter::clear() {
    m_isOpen = false;
    m_fought.clear();
    for (FamilyBossStage& stage : m_stages) stage.clear();
}
