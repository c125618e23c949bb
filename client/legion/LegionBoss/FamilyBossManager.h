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

// The rankings of a chapter: members by damage, and legions by time.
enum class FamilyBossRankType {
    kMember = 1,
    kFamily = 2
};

// The place of the player or of his legion in a ranking.
struct FamilyBossRank {
    int index = 0, chapterId = 0;  // `index`: the place, 0 if not in the ranking
};

struct FamilyBossObserver {
    // The server has sent new data of a chapter, or its state has changed with the time.
    virtual void onRefreshBossChapter(int /*chapterId*/) {}
    virtual void onGetBossRankList(const msg::msgs12116&) {}
    virtual void onGetBossReward() {}

protected:
    ~FamilyBossObserver() = default;
};

inline constexpr Event<> family_boss_change{"family_boss_change"};  // red dots listen to it

// The weekly boss of the player's legion (军团boss). From Monday to Saturday, one chapter a day can be fought for two
// hours. Afterwards, members who have fought can take the rewards of the rankings until midnight.
class FamilyBossManager : public BaseModel<FamilyBossObserver>,
                          public Singleton<FamilyBossManager>,
                          public FamilyObserver {
public:
    FamilyBossManager();

    const std::map<int, FamilyBossChapter>& getChapterList() const { return m_chapters; }
    const FamilyBossChapter* getChapter(int id) const;
    const FamilyBossChapter* getChapterHasOpenTaday() const { return findChapter(BossTimeState::kUpdating); }
    const FamilyBossChapter* getChapterWillOpenTaday() const { return findChapter(BossTimeState::kNoOpen); }
    // True if the player doesn't want further announcements of a boss. This is reset when the client restarts.
    bool getTipState() const { return m_isQuiet; }
    void setTipState(bool isQuiet) { m_isQuiet = isQuiet; }

    // --- rewards for the rankings
    FamilyBossRank getRewarRankInfo(FamilyBossRankType type) const { return valueIn(m_ranks, type); }
    bool isHaveRank() const { return getRewarRankInfo(FamilyBossRankType::kMember).index > 0; }
    bool haveBossReward() const;  // true if a reward can be taken now

    // --- requests
    void onGetFamilyBossInfoRequest(int chapterId) const;
    void onGetFamilyBossRankRequest(FamilyBossRankType type, int chapterId) const;
    void onOpenFamilyBossRequest(int chapterId) const;
    void onChallengeBossRequest(const FamilyBossStage& stage, const LineUp& lineUp) const;
    void onGetReportDetailInfoRequest(const FamilyBossStage& stage);  // to watch the current fight against this enemy
    void onGetBossRewardRequest(int chapterId) const;

    void onGetFamilyInfoChange(bool hasFamily) override;
    void onGetMyFamilyInfo() override;

private:
    // The state of a chapter according to the server time: whether it can be fought, and whether rewards can be taken.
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
    std::map<int, Phase> m_phases;  // the phases at the last check
    std::map<FamilyBossRankType, FamilyBossRank> m_ranks;
    int m_rewardTimes = 0;  // rewards taken today
    bool m_isQuiet = false, m_isAsked = false;
    struct {
        int64_t reportId = 0;
        int chapterId = 0, stageId = 0;
    } m_awaited;  // the fight that the player wants to watch, until the report arrives
    FamilyBossOverPanel::Args m_fought;
    StageFight m_fight;
    SecondTick m_tick{[this] { followClock(); }};
};

inline FamilyBossManager& legionBosses() { return FamilyBossManager::instance(); }
