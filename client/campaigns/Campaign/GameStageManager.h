#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Campaign/GameStage.h"
#include "Fight/StageFight.h"
#include "LineUp/LineUp.h"
#include "proto/Copy.names.h"

inline constexpr Event<> stage_star_changed{"stage_star_changed"};  // new state of the campaigns, or result of a fight
inline constexpr Event<> stage_box_changed{"stage_box_changed"};
inline constexpr Event<> stage_visit_hero_changed{"stage_visit_hero_changed"};

struct StageVisit {
    int copyId = 0;  // id of the chapter
    int heroId = 0, heroIndex = 0;
    int time = 0;  // number of visits in this chapter so far
};

// The rewards of one fight in a sweep.
struct StageSweep {
    int times = 0;  // number of the fight, from 1
    RewardList rewards;
};

struct GameStageObserver {
    virtual void onEmbattleHeros() {}  // the line-up was saved
    virtual void onStarRewardChanged(int /*chapterId*/, int /*level*/) {}
    virtual void onVisitHero(const StageVisit&) {}
    virtual void onVisitRefused() {}
    virtual void onStageSweep(const std::vector<StageSweep>&) {}
    virtual void onStageReset() {}

protected:
    ~GameStageObserver() = default;
};

// The screen to which the player returns after a fight. By default, this is the campaign's map.
struct StageFrom {
    std::string fromType;
    std::function<void()> recoverUI;  // called after the return home; opens the previous screen
};

// Stores the state of both campaigns (战役) and the line-up that they share. It sends the requests about them and shows
// the result of a fight after its replay.
class GameStageManager : public BaseModel<GameStageObserver>, public Singleton<GameStageManager> {
public:
    using Type = GameStageManagerStageType;
    GameStageManager();

    // The campaign that the player has opened last. Requests for fights, sweeps, resets and star boxes refer to this
    // campaign.
    Type getStageType() const { return m_stageType; }
    void setStageType(Type type) { m_stageType = type; }
    GameStage* getStage(int id, Type type = Type::kCopyStage) const { return set(type).getStage(id); }
    GameChapter* getChapter(int id, Type type = Type::kCopyStage) const { return set(type).getChapter(id); }
    const StageSet& set(Type type) const { return type == Type::kMliteStage ? m_elite : m_normal; }
    // The next stage to fight in the current campaign.
    const GameStage* getNextCanBattleStage() const { return set(m_stageType).getNextStage(); }
    GameChapter* getNextBattleChapter() const;
    GameChapter* getBoxChapter(Type type) const;  // the first chapter with a star box that the player can take, or null
    bool isCanReward(Type type) const;  // the player can take a star box or, in the normal campaign, make a free visit
    // The chapter to which the map returns after a fight.
    GameChapter* getLastChapter() const { return getChapter(m_lastChapter, m_stageType); }
    void setLastChapter(int id) { m_lastChapter = id; }
    bool isCanFreeVisitHero() const;

    LineUp getEmbattleHero() const { return lineUpOf(m_cards); }
    bool isInEmbattle(int heroId) const;

    // --- requests
    void onGetStateInfoRequest();
    // Starts a fight with the saved line-up.
    void enterStage(int stageId, StageFrom from = {});
    void onEmbattleHerosRequest(const LineUp& lineUp);
    void unEmbattleHero(int heroId);
    void onReceiveStarRewardRequest(int chapterId, int level);
    void onVisitHeroRequest(int chapterId);
    void onStageSweepRequest(int stageId);
    void onStageResetRequest(int stageId);

private:
    template <class Normal, class Elite, class Fill>
    void request(Fill fill);
    void showResult(const StageFight::Result& result);
    std::function<void()> getLineUpDoor() const;

    void onGetStateInfoNotify(const msg::msgs10700& state);
    template <class M>
    void onChallengeReply(const M& reply);
    template <class M>
    void onStarRewardReply(const M& reply);
    template <class M>
    void onStageSweepReply(const M& reply);
    template <class M>
    void onStageResetReply(const M& reply);
    void onEmbattleHerosReply(const msg::msgs10702& reply);
    void onSkipBattleReply(const msg::msgs10704& reply);
    void onVisitHeroReply(const msg::msgs10705& reply);

    StageSet m_normal{Type::kCopyStage}, m_elite{Type::kMliteStage};
    Type m_stageType = Type::kCopyStage;
    int m_lastChapter = 1;
    HeroCardList m_cards;  // uids of the heroes in the line-up; the heroes themselves can arrive later

    StageFight m_fight;
    int m_fought = 0;              // id of the stage of the current fight
    StageFrom m_from, m_nextFrom;  // m_nextFrom belongs to the fight that has been requested
};
