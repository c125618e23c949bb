#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Scene.h"
#include "Util/FindIn.h"

// The player sits in one room of each kind at most.
enum class TeamType {
    kWarTeam = 1,
    kTowerTeam,
    kWarTowerTeam
};

enum class WarfareType {
    kSingle = 1,  // a lord fights alone; 2 and 3 are fought by so many
    kBoss = 5,
    kAnimal = 6
};

// A room of players who fight together.
struct WarfareTeam {
    int warId = 0;
    int warType = 0;                // a WarfareType, or the kind of a campaign
    std::string warName, hardDesc;  // the difficulty that comes next
    int people = 0, maxPeople = 0;
    int bossPosId = 0;  // of the bandits' chief whom they fight
};

struct WarfareObserver {
    virtual void onGetMyTeamInfo() {}
    virtual void onChangeTeamOwner() {}
    virtual void onCreateTeam() {}
    virtual void onGetWarfareTabData() {}
    virtual void onFightStateChange() {}
    virtual void onJoinMatchTeam() {}
    virtual void onExitTowerTeam() {}
    virtual void onBossTeamRemove() {}
    virtual void onCreateBossTeam(const WarfareTeam&) {}
    virtual void onExitAnimalTeam(const WarfareTeam&, bool /*isWin*/) {}  // a chief or a beast was fought
    // A fight of the player's team is over; it can be watched from then on.
    virtual void onExitInfo(int64_t /*endTime*/) {}

protected:
    ~WarfareObserver() = default;
};

// Fights in teams.
class WarfareManager : public BaseModel<WarfareObserver>, public Singleton<WarfareManager> {
public:
    // Null when the player is in no such room.
    const WarfareTeam* getMyTeam(TeamType type = TeamType::kWarTeam) const { return findIn(m_teams, type); }
    void setMyTeam(TeamType type, const std::optional<WarfareTeam>& team) {
        m_teams.erase(type);
        if (team) m_teams.emplace(type, *team);
        notifyObservers(&WarfareObserver::onGetMyTeamInfo);
    }
    // Opens a room for a campaign; for bandits' chiefs at their place.
    void onCreateTeamRequest(int campaignId, int /*bossPosId*/ = 0) {
        tellNotOpen("Warfare.TeamWarfarePanel " + std::to_string(campaignId));
    }
    void onRemoveTeamRequest() { setMyTeam(TeamType::kWarTeam, std::nullopt); }
    std::vector<int> getNowWarState() const { return {}; }  // the rooms that fight now
    // Plays the last fight of that room.
    void loadCacheBattle(TeamType) {}

private:
    std::map<TeamType, WarfareTeam> m_teams;
};
