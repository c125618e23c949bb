#pragma once

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Fight/StageFight.h"
#include "LineUp/LineUp.h"
#include "Stories/ChallengeStage.h"
#include "proto/Challenge.names.h"

struct ChallengeStageObserver {
    virtual void onChallengeState() {}  // stars, challenges, boxes or the line-up have changed

protected:
    ~ChallengeStageObserver() = default;
};

// The heroes' stories (名将传). All stages share one line-up and one number of challenges per day.
class ChallengeStageManager : public BaseModel<ChallengeStageObserver>, public Singleton<ChallengeStageManager> {
public:
    static constexpr int kCampaign = 4;  // id in TeamCampaignConfig
    ChallengeStageManager();

    const std::map<int, std::unique_ptr<GameChallengeChapter>>& getChapters() const { return m_chapters; }
    GameChallengeChapter* getChapter(int id) const;
    GameChallengeStage* getStage(int id) const;
    int getLastChapter() const { return m_lastChapter; }
    void setLastChapter(int id) { m_lastChapter = id; }
    const GameChallengeChapter* maxChapter() const;  // the first chapter that isn't passed, or the last chapter
    int getTotalStar() const;
    LineUp getEmbattleHero() const { return lineUpOf(m_cards); }

    int getChallengeTimes() const { return m_challengeTimes; }    // left today
    int getChallengedTimes() const { return m_challengedTimes; }  // made today
    int getResetCost() const;  // price in diamonds of the next challenge that the player buys

    // The boxes that all chapters share, and the goal that the map shows beside them.
    struct Boxes {
        std::vector<RewardBox> boxes;
        bool isCanReward = false;
        int nextGoal = 0;
    };
    Boxes getStarBoxes() const;
    Boxes getDailyBoxes() const;

    // --- requests
    void onGetStateInfoRequest();
    void onChallengeStageRequest(int stageId);
    void onEmbattleHerosRequest(const LineUp& lineUp);
    void onChapterBoxRequest(int chapterId, int box);
    void onStarBoxRequest(int box);
    void onDailyBoxRequest(int box);
    void onStageSweepRequest(int stageId);
    void askMoreChallenges();  // asks the player whether he wants to buy another challenge

private:
    void onGetStateInfoNotify(const msg::msgs12600& state);
    void onChallengeReply(const msg::msgs12601& reply);
    void onSkipBattleReply(const msg::msgs12604& reply);
    void onEmbattleHerosReply(const msg::msgs12602& reply);
    void onStarRewardReply(const msg::msgs12603& reply);
    void onStageSweepReply(const msg::msgs12605& reply);
    void onStageResetReply(const msg::msgs12606& reply);
    void onDailyRewardReply(const msg::msgs12607& reply);
    void showResult(const StageFight::Result& result);
    void notifyChange() { notifyObservers(&ChallengeStageObserver::onChallengeState); }

    std::map<int, std::unique_ptr<GameChallengeChapter>> m_chapters;
    std::map<int, std::unique_ptr<GameChallengeStage>> m_stages;
    int m_lastChapter = 1;
    int m_challengeTimes = 0, m_challengedTimes = 0, m_resetTimes = 0;
    std::vector<int> m_takenStarBoxes, m_takenDailyBoxes;
    HeroCardList m_cards;
    StageFight m_fight;
    int m_fought = 0;  // the stage of the last fight
};
