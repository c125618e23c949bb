#pragma once

#include <map>
#include <utility>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "Fight/StageFight.h"
#include "Legion/FamilyManager.h"
#include "LegionBoss/FamilyBossChapter.h"
#include "LegionBoss/FamilyBossOverPanel.h"
#include "LineUp/LineUp.h"
#include "Util/FindIn.h"
#include "proto/Fight.names.h"

// The rankings of a chapter.
enum class FamilyBossRankType {
    kMember = 1,
    kFamily = 2
};

// Where somebody has come in one of them.
struct FamilyBossRank {
    int index = 0, chapterId = 0;  // 0: nowhere
};

struct FamilyBossObserver {
    // Something about a chapter is different: the server has told it, or a window has opened or closed.
    virtual void onRefreshBossChapter(int /*chapterId*/) {}
    virtual void onGetBossRankList(const msg::msgs12116&) {}
    virtual void onGetBossReward() {}

protected:
    ~FamilyBossObserver() = default;
};

inline constexpr Event<> family_boss_change{"family_boss_change"};  // for red dots

// The weekly boss of the player's legion: a chapter a day from Monday to Saturday, for two hours. When they are over,
// the rankings pay until midnight.
class FamilyBossManager : public BaseModel<FamilyBossObserver>,
                          public Singleton<FamilyBossManager>,
                          public FamilyObserver {
public:
    FamilyBossManager();

    const std::map<int, FamilyBossChapter>& getChapterList() const { return m_chapters; }
    const FamilyBossChapter* getChapter(int id) const;
    const FamilyBossChapter* getChapterHasOpenTaday() const { return findChapter(BossTimeState::kUpdating); }
    const FamilyBossChapter* getChapterWillOpenTaday() const { return findChapter(BossTimeState::kNoOpen); }
    // Whether the player wants no more notices, as long as the client runs.
    bool getTipState() const { return m_isQuiet; }
    void setTipState(bool isQuiet) { m_isQuiet = isQuiet; }

    // --- what the rankings pay
    FamilyBossRank getRewarRankInfo(FamilyBossRankType type) const { return valueIn(m_ranks, type); }
    bool isHaveRank() const { return getRewarRankInfo(FamilyBossRankType::kMember).index > 0; }
    bool haveBossReward() const;  // one can be claimed now

    // --- requests. The client asks for states and rankings by itself.
    void onGetFamilyBossInfoRequest(int chapterId) const;
    void onGetFamilyBossRankRequest(FamilyBossRankType type, int chapterId) const;
    void onOpenFamilyBossRequest(int chapterId) const;
    void onChallengeBossRequest(const FamilyBossStage& stage, const LineUp& lineUp) const;
    void onGetReportDetailInfoRequest(const FamilyBossStage& stage);  // to watch a comrade
    void onGetBossRewardRequest(int chapterId) const;

    void onGetFamilyInfoChange(bool hasFamily) override;
    void onGetMyFamilyInfo() override;

private:
    // What its windows say of a chapter.
    using Phase = std::pair<BossTimeState, bool>;
    static Phase phaseOf(const FamilyBossChapter& chapter) { return {chapter.getTimeState(), chapter.isRewardTime()}; }
    const FamilyBossChapter* findChapter(BossTimeState state) const;
    void request(const FamilyBossChapter& chapter) const;
    void followClock();
    void notifyChange(int chapterId);

    void onGetFamilyBossInfoReply(const msg::msgs12117& reply);
    void onGetFamilyBossChallengeInfoReply(const msg::msgs12125& reply);
    void onGetFamilyBossRankReply(const msg::msgs12116& reply);
    void onOpenFamilyBossReply(const msg::msgs12114& reply);
    void onChallengeBossReply(const msg::msgs12115& reply);
    void onGetReportDetailInfoReply(const msg::msgs10302& reply);
    void onGetBossRewardReply(const msg::msgs12159& reply);
    template <class Reply>
    void startFight(const Reply& reply, int chapterId, int stageId);

    std::map<int, FamilyBossChapter> m_chapters;
    std::map<int, Phase> m_phases;  // as they were a second ago
    std::map<FamilyBossRankType, FamilyBossRank> m_ranks;
    int m_rewardTimes = 0;  // today
    bool m_isQuiet = false, m_isAsked = false;
    struct {
        int64_t reportId = 0;
        int chapterId = 0, stageId = 0;
    } m_awaited;  // the fight that the player wants to watch
    FamilyBossOverPanel::Args m_fought;
    StageFight m_fight;
    SecondTick m_tick{[this] { followClock(); }};
};

inline FamilyBossManager& legionBosses() { return FamilyBossManager::instance(); }
