#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Fight/StageFight.h"
#include "LineUp/LineUp.h"
#include "proto/wroldboss.pb.h"
#include "shared/contests/CrossServerBossTables.h"

class Hero;

enum class CrossServerBossState {
    kNotOpen = 0,
    kOpen = 1,
    kEnd = 2  // over for today
};

struct CrossServerBossObserver {
    virtual void onGetBossInfo() {}

protected:
    ~CrossServerBossObserver() = default;
};

// The boss whom the lords of several servers fight on some evenings (跨服首领). A player sends all his teams at once,
// and only once per evening.
class CrossServerBossManager : public BaseModel<CrossServerBossObserver>, public Singleton<CrossServerBossManager> {
public:
    static constexpr size_t kTeams = 10;
    CrossServerBossManager();

    static const CrossServerBossConfig& getBossConfig();
    struct Time {
        int64_t seconds = 0;  // until the boss comes or leaves
        CrossServerBossState state = CrossServerBossState::kNotOpen;
    };
    static Time getTime();
    static bool isShow();  // true if the boss comes today
    bool canFight() const { return getTime().state == CrossServerBossState::kOpen && getChangeTime() == 0; }

    using HurtList = google::protobuf::RepeatedPtrField<msg::msgcsbossdamageinfo>;
    const HurtList& getHurtList() const { return m_info.damege_list(); }  // sorted by damage, highest first
    int getSelfRank() const;                                              // 0: not in the ranking
    int64_t getSelfDamage() const { return m_info.self_damege(); }
    int getChangeTime() const { return m_info.change_times(); }  // teams that have fought today

    std::vector<Hero*> getCanEmbattleHeroList() const;  // sorted by strength, best first
    // The teams are stored only here, not on the server.
    const TroopList& reqGetTroopData() const { return m_teams; }
    void reqSaveTroopData(TroopList teams);
    // Returns the text that says why these teams can't fight, or "" if they can.
    static std::string getRefusal(const TroopList& teams);

    void onGetBossInfoRequest();
    // `isRaised` contains true for each team whose morale is raised for diamonds.
    void onFightBossRequest(const TroopList& teams, const std::vector<bool>& isRaised);

private:
    void onGetBossInfoReply(const msg::msgs12415& reply);
    void onFightBossReply(const msg::msgs12416& reply);

    msg::msgs12415 m_info;
    TroopList m_teams;
    StageFight m_fight;
};

inline CrossServerBossManager& crossServerBoss() { return CrossServerBossManager::instance(); }
