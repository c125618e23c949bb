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
    virtual void onGetRobbersInfo(bool /*hasNew*/) {}  // hasNew: new bandits have arrived

protected:
    ~TerritoryObserver() = default;
};

// Stores the bandits and the bandit chiefs in the player's territory, and starts the fights against bandits.
// WarfareManager starts the fights against chiefs.
class TerritoryManager : public BaseModel<TerritoryObserver>,
                         public Singleton<TerritoryManager>,
                         public WarfareObserver {
public:
    using Robbers = std::map<int, std::unique_ptr<TerrRobber>>;  // by place

    TerritoryManager();
    const Robbers& getAllRobbers() const { return m_robbers; }
    const Robbers& getAllBossRobbers() const { return m_bossRobbers; }
    const TerrRobber* getRobberBy(int posId, bool isBoss = false) const;
    // Returns how many more rewards the player can get today for helping others against their bandit chiefs.
    int getBossLeftRewardTimes() const;

    // Returns the line-up of the last fight against bandits, or that of the campaign if none is stored.
    LineUp getEmbattleHero() const;
    void onFightRobbersRequest(const LineUp& lineUp, int posId);
    // True if the player has won the fight at this place but hasn't seen the result yet.
    bool isWonFight(int posId) const;
    void showResult();

    bool isBossFought(int posId) const { return m_foughtBosses.contains(posId); }
    void onExitAnimalTeam(const WarfareTeam& team, bool isWin) override;

private:
    void onGetRobbersReply(const msg::msgs11515& reply);
    void onFightRobbersReply(const msg::msgs11516& reply);

    Robbers m_robbers, m_bossRobbers;
    std::set<int> m_foughtBosses;  // places of the chiefs that were defeated since the last list from the server
    int m_usedRewardTimes = 0;
    HeroCardList m_lineUp;
    struct Fight {
        int posId = 0;
        StageFight::Result result;
    };
    std::optional<Fight> m_fought;  // stored until the player has seen the result; the bandits may be gone by then
    StageFight m_replay;
};
