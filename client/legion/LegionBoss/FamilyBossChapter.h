#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "LegionBoss/LegionBossTables.h"
#include "RewardItem.h"
#include "proto/Group.names.h"

class FamilyBossChapter;

// Where the server's clock stands in a chapter's day.
enum class BossTimeState {
    kNoHave = 0,    // it is another day's
    kUpdating = 1,  // it is fought
    kNoOpen = 2,    // later today
    kStop = 3       // over for today
};

// The places of the three stages.
namespace BossZorderIndex {
enum : int {
    kZuoXianFeng = 1,  // the left vanguard
    kZhongJunDaYing,   // the main camp: who takes it has won
    kYouXianFeng       // the right vanguard
};
}  // namespace BossZorderIndex

// One of a chapter's enemies. His men are the same for the whole legion.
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
    // Somebody is at it. Nobody else can fight it until he is done, but all can watch.
    bool isFighting() const { return m_isFighting; }
    int64_t getReportId() const { return m_reportId; }
    // Stronger, as long as others stand by him.
    bool isInFrantic() const;
    // Who may fight here and hasn't yet, the best first.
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

// The weekly boss of a legion on one of its days: three stages that the members fight together, once somebody has
// opened it with the legion's funds. There is one for each row, for as long as the client runs.
class FamilyBossChapter {
public:
    explicit FamilyBossChapter(const LegionStagePrepareConfig& row);
    FamilyBossChapter(const FamilyBossChapter&) = delete;
    FamilyBossChapter& operator=(const FamilyBossChapter&) = delete;

    int getId() const { return m_row.id; }
    const LegionStagePrepareConfig& getConfig() const { return m_row; }
    RewardList getRewardList() const;  // for taking part
    std::string getTones() const;      // of the country that its enemies come from
    const std::vector<FamilyBossStage>& getStageList() const { return m_stages; }
    const FamilyBossStage* getStage(int id) const;
    const FamilyBossStage& getStageByIndex(int index) const { return m_stages.at(static_cast<size_t>(index) - 1); }

    // --- by the server's clock
    BossTimeState getTimeState() const;
    bool isActivityTimeOpen() const { return getTimeState() == BossTimeState::kUpdating; }
    int64_t getLeftActivityTime() const;  // seconds to fight; 0 outside
    bool isRewardTime() const;

    // --- as the server tells it
    bool isOpen() const { return m_isOpen; }
    bool isFighting() const;
    bool isPassed() const;  // the main camp is taken
    bool isCardCanChallenge(int64_t uid) const { return !m_fought.contains(uid); }

    void setIsOpen(bool isOpen) { m_isOpen = isOpen; }
    void updateInfo(const msg::msggroupboss& info);
    void setChallengeCards(const msg::msgs12125& info);
    void clear();

private:
    const LegionStagePrepareConfig& m_row;
    std::vector<FamilyBossStage> m_stages;
    bool m_isOpen = false;
    std::set<int64_t> m_fought;  // the player's heroes who have fought here
};
