#pragma once

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "DailyCopies/SingleStage.h"
#include "Fight/StageFight.h"
#include "Util/FindIn.h"
#include "proto/SingleDailyCopy.names.h"

struct SingleObserver {
    virtual void onStateInfo() {}   // progress or challenges are others
    virtual void onHeroChange() {}  // a line-up is

protected:
    ~SingleObserver() = default;
};

// The daily copies: campaigns that the lord fights alone, with one to three line-ups at a time. They are paid by how
// far all of them together come. Who is in them is kept on this device; the server gets it before it matters.
class SingleManager : public BaseModel<SingleObserver>, public Singleton<SingleManager> {
public:
    SingleManager();

    static constexpr int kFirstChapter = 5;
    GameSingleChapter* getChapter(int id) { return findIn(m_chapters, id); }
    GameSingleStage* getStage(int id) { return findIn(m_stages, id); }
    // The copy that was looked at last.
    int getSelectChapterId() const { return m_selectChapter; }
    void setSelectChapter(int id) { m_selectChapter = id; }

    void onGetStateInfoRequest();
    // Saves it, too.
    void setTeam(int stageId, int number, const LineUp& lineUp);
    void onEmbattleHerosRequest(int stageId);
    void onChallengeStageRequest(int stageId);
    void askMoreChallenges(int chapterId);  // asks the player, too

private:
    void take(const msg::msgdailycopy& copy);
    void onChallengeReply(const msg::msgs12902& reply);
    void onWarReport(const msg::msgs12903& push);
    void showResult();

    std::map<int, GameSingleChapter> m_chapters;
    std::map<int, std::unique_ptr<GameSingleStage>> m_stages;
    int m_selectChapter = kFirstChapter;

    struct Challenge {
        int stageId = 0;
        int64_t reportId = 0;  // of the fight that is watched; 0: it is there
        std::map<int, int> hurts;
        RewardList rewards;
    } m_challenge;
    StageFight m_fight;
};
