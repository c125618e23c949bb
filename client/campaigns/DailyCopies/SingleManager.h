#pragma once

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "DailyCopies/SingleStage.h"
#include "Fight/StageFight.h"
#include "Util/FindIn.h"
#include "proto/SingleDailyCopy.names.h"

struct SingleObserver {
    virtual void onStateInfo() {}   // the server has sent progress or the number of challenges
    virtual void onHeroChange() {}  // the player has changed a line-up

protected:
    ~SingleObserver() = default;
};

// Stores the state of the daily copies: campaigns in which the player fights alone with one to three line-ups. The
// rewards depend on the progress of all line-ups together. The line-ups are saved on this device and sent to the
// server.
class SingleManager : public BaseModel<SingleObserver>, public Singleton<SingleManager> {
public:
    SingleManager();

    static constexpr int kFirstChapter = 5;
    GameSingleChapter* getChapter(int id) { return findIn(m_chapters, id); }
    GameSingleStage* getStage(int id) { return findIn(m_stages, id); }
    // The copy that the player opened last.
    int getSelectChapterId() const { return m_selectChapter; }
    void setSelectChapter(int id) { m_selectChapter = id; }

    void onGetStateInfoRequest();
    // Changes a line-up and saves it on this device. Sends all line-ups of the difficulty to the server, unless all are
    // empty.
    void setTeam(int stageId, int number, const LineUp& lineUp);
    void onEmbattleHerosRequest(int stageId);
    void onChallengeStageRequest(int stageId);
    void askMoreChallenges(int chapterId);  // asks the player before buying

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
        int64_t reportId = 0;  // the report that will be shown; 0 when it has arrived
        std::map<int, int> hurts;
        RewardList rewards;
    } m_challenge;
    StageFight m_fight;
};
