#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>

#include "Bandits/TerrRobber.h"
#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "DrillGround/WarfareManager.h"
#include "Fight/StageFight.h"
#include "LineUp/LineUp.h"
#include "proto/Building.names.h"

struct TerritoryObserver {
    virtual void onGetRobbersInfo(bool /*hasNew*/) {}  // somebody has come who wasn't there

protected:
    ~TerritoryObserver() = default;
};

// The bandits in the territory, and the fights against them.
class TerritoryManager : public BaseModel<TerritoryObserver>,
                         public Singleton<TerritoryManager>,
                         public WarfareObserver {
public:
    using Robbers = std::map<int, std::unique_ptr<TerrRobber>>;  // by place

    TerritoryManager();
    const Robbers& getAllRobbers() const { return m_robbers; }
    const Robbers& getAllBossRobbers() const { return m_bossRobbers; }
    const TerrRobber* getRobberBy(int posId, bool isBoss = false) const;
    // Of the chiefs whom others fight, today.
    int getBossLeftRewardTimes() const;

    // Who fought last; before that, who fights in the campaign.
    LineUp getEmbattleHero() const;
    void onFightRobbersRequest(const LineUp& lineUp, int posId);
    // A fight that was won, and whose replay was left before its result was shown.
    bool isWonFight(int posId) const;
    void showResult();

    bool isBossFought(int posId) const { return m_foughtBosses.contains(posId); }
    void onExitAnimalTeam(const WarfareTeam& team, bool isWin) override;

private:
    void onGetRobbersReply(const msg::msgs11515& reply);
    void onFightRobbersReply(const msg::msgs11516& reply);

    Robbers m_robbers, m_bossRobbers;
    std::set<int> m_foughtBosses;  // since the last list
    int m_usedRewardTimes = 0;
    HeroCardList m_lineUp;
    struct Fight {
        int posId = 0;
        StageFight::Result result;
    };
    std::optional<Fight> m_fought;  // until its result was shown; by then the bandits may have gone
    StageFight m_replay;
};
