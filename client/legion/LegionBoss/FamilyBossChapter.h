#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "RewardItem.h"
#include "proto/Group.names.h"
#include "shared/legion/LegionBossTables.h"

class FamilyBossChapter;

// The state of a chapter according to the server time.
enum class BossTimeState {
    kNoHave = 0,    // the chapter belongs to another day
    kUpdating = 1,  // now is the time for the fights
    kNoOpen = 2,    // the fights begin later today
    kStop = 3       // the fights are over for today
};

// The positions of the three enemies.
namespace BossZorderIndex {
enum : int {
    kZuoXianFeng = 1,  // left vanguard
    kZhongJunDaYing,   // main camp; the chapter is won when it is defeated
    kYouXianFeng       // right vanguard
};
}  // namespace BossZorderIndex

// An enemy in a chapter. All members of the legion fight the same soldiers, so he gets weaker with each fight.
class FamilyBossStage {
public:
    FamilyBossStage(const FamilyBossChapter& chapter, int id, int orderIndex);

    int getId() const { return m_row.id; }
    const FamilyBossChapter& getChapter() const { return m_chapter; }
    int getOrderIndex() const { return m_orderIndex; }
    const LegionStageConfig& getConfig() const { return m_row; }
    int64_t getMaxHp() const { return m_maxHp; }
    int64_t getCurHp() const { return m_curHp; }
    double getHpRatio() const;  // 0 to 1
    bool isPassed() const;
    // True while a member is fighting this enemy. Other members can't fight him then, but they can watch.
    bool isFighting() const { return m_isFighting; }
    int64_t getReportId() const { return m_reportId; }
    // True while the enemy is stronger (狂暴), because certain other enemies are not defeated yet. Also true before the
    // chapter is opened.
    bool isInFrantic() const;
    // Heroes who meet the conditions of this enemy and haven't fought in this chapter yet, the strongest first.
    std::vector<int> getCanEmbattleHeroList() const;

    void updateInfo(const msg::msggroupbossstage& info);
    void clear();

private:
    const FamilyBossChapter& m_chapter;
    const LegionStageConfig& m_row;
    const int m_orderIndex;
    int64_t m_maxHp = 1, m_curHp = 1, m_reportId = 0;
    bool m_isFighting = false;
};

// A chapter of the weekly legion boss (军团boss): three enemies that the members fight together on one day of the week.
// Before the first fight, a member whose post allows it must open the chapter with the legion's funds.
// FamilyBossManager creates one object for each row of the table.
class FamilyBossChapter {
public:
    explicit FamilyBossChapter(const LegionStagePrepareConfig& row);
    FamilyBossChapter(const FamilyBossChapter&) = delete;
    FamilyBossChapter& operator=(const FamilyBossChapter&) = delete;

    int getId() const { return m_row.id; }
    const LegionStagePrepareConfig& getConfig() const { return m_row; }
    RewardList getRewardList() const;  // for each member who has fought, if the chapter was won
    std::string getTones() const;      // colours of the country of the enemy in the main camp
    const std::vector<FamilyBossStage>& getStageList() const { return m_stages; }
    const FamilyBossStage* getStage(int id) const;
    const FamilyBossStage& getStageByIndex(int index) const { return m_stages.at(static_cast<size_t>(index) - 1); }

    // --- state according to the server time
    BossTimeState getTimeState() const;
    bool isActivityTimeOpen() const { return getTimeState() == BossTimeState::kUpdating; }
    int64_t getLeftActivityTime() const;  // seconds until the time for fights ends; 0 at other times
    bool isRewardTime() const;

    // --- data from the server
    bool isOpen() const { return m_isOpen; }
    bool isFighting() const;
    bool isPassed() const;  // true if the main camp is defeated
    bool isCardCanChallenge(int64_t uid) const { return !m_fought.contains(uid); }

    void setIsOpen(bool isOpen) { m_isOpen = isOpen; }
    void updateInfo(const msg::msggroupboss& info);
    void setChallengeCards(const msg::msgs12125& info);
    void clear();

private:
    const LegionStagePrepareConfig& m_row;
    std::vector<FamilyBossStage> m_stages;
    bool m_isOpen = false;
    std::set<int64_t> m_fought;  // uids of the player's heroes who have already fought in this chapter
};
