#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "CrossServerBoss/CrossServerBossTables.h"
#include "Fight/StageFight.h"
#include "LineUp/LineUp.h"
#include "proto/wroldboss.pb.h"

class Hero;

enum class CrossServerBossState {
    kNotOpen = 0,
    kOpen = 1,
    kEnd = 2  // of today
};

struct CrossServerBossObserver {
    virtual void onGetBossInfo() {}

protected:
    ~CrossServerBossObserver() = default;
};

// The boss whom the lords of several servers fight on some evenings. All teams go at once, so who has fought is done
// for the day.
class CrossServerBossManager : public BaseModel<CrossServerBossObserver>, public Singleton<CrossServerBossManager> {
public:
    static constexpr size_t kTeams = 10;
    CrossServerBossManager();

    static const CrossServerBossConfig& getBossConfig();
    struct Time {
        int64_t seconds = 0;  // until he comes, or goes
        CrossServerBossState state = CrossServerBossState::kNotOpen;
    };
    static Time getTime();
    static bool isShow();  // it is one of his days
    bool canFight() const { return getTime().state == CrossServerBossState::kOpen && getChangeTime() == 0; }

    using HurtList = google::protobuf::RepeatedPtrField<msg::msgcsbossdamageinfo>;
    const HurtList& getHurtList() const { return m_info.damege_list(); }  // the best first
    int getSelfRank() const;                                              // 0: none
    int64_t getSelfDamage() const { return m_info.self_damege(); }
    int getChangeTime() const { return m_info.change_times(); }  // teams that have fought today

    std::vector<Hero*> getCanEmbattleHeroList() const;  // the best first
    // The teams are kept until the game ends.
    const TroopList& reqGetTroopData() const { return m_teams; }
    void reqSaveTroopData(TroopList teams);
    // Why these teams can't go, as the player reads it; empty: they can.
    static std::string getRefusal(const TroopList& teams);

    void onGetBossInfoRequest();
    // For each team whether its morale is raised, for diamonds.
    void onFightBossRequest(const TroopList& teams, const std::vector<bool>& isRaised);

private:
    void onGetBossInfoReply(const msg::msgs12415& reply);
    void onFightBossReply(const msg::msgs12416& reply);

    msg::msgs12415 m_info;
    TroopList m_teams;
    StageFight m_fight;
};

inline CrossServerBossManager& crossServerBoss() { return CrossServerBossManager::instance(); }
