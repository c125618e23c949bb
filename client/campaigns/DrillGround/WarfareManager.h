#pragma once

#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "DrillGround/WarfareTeam.h"
#include "Fight/StageFight.h"
#include "LineUp/LineUp.h"
#include "Util/FindIn.h"
#include "proto/Fight.names.h"

// After what a page with rooms is made anew.
enum class WarfareStep {
    kExit,  // the player has left
    kApply  // he has posted his room
};

struct WarfareObserver {
    virtual void onCreateTeam(TeamType, int64_t /*teamId*/) {}
    virtual void onJoinMatchTeam(TeamType) {}  // the player is in a room of somebody else
    virtual void onGetMyTeamInfo(TeamType) {}  // anything about it
    virtual void onChangeTeamOwner() {}
    virtual void onWarEmbattleHeros(TeamType, bool /*success*/) {}
    virtual void onPrepareWar() {}
    virtual void onTeamAttrChange() {}
    virtual void onGetTeamList(const std::vector<WarfareTeam>&) {}  // rooms with a free place
    virtual void onGetInviteFriendList() {}
    virtual void onApplyTeamWar() {}
    virtual void onGetWarfareTabData(WarfareStep, bool /*hasTeam*/) {}
    virtual void onExitTowerTeam(TeamType, const WarfareRole& /*who*/, bool /*isMe*/) {}
    virtual void onBossTeamRemove() {}
    virtual void onExitAnimalTeam(const WarfareTeam&, bool /*isWin*/) {}  // a chief or a beast was fought
    virtual void onFightStateChange() {}
    // A fight of the player's team will be over then; it can be watched from then on.
    virtual void onExitInfo(int64_t /*endTime*/) {}
    // It is time to show how it ended. That is for the feature whose room it was.
    virtual void onFightResult(const WarfareResult&) {}

protected:
    ~WarfareObserver() = default;
};

// Fights in teams: the rooms in which the player sits. What they fight for is the business of others, see TeamKind.
class WarfareManager : public BaseModel<WarfareObserver>, public Singleton<WarfareManager> {
public:
    WarfareManager();

    // --- the player's room
    bool hasTeam(TeamType type = TeamType::kWarTeam) const;
    // Null when there is none. One that createMyTeam() has made also counts.
    const WarfareTeam* getMyTeam(TeamType type = TeamType::kWarTeam) const { return findIn(m_teams, type); }
    // A room that only this client knows, for the page of a tower. The server's takes its place as the same object.
    const WarfareTeam& createMyTeam(TeamType type, bool isReady);
    bool isTeamLeader(TeamType type = TeamType::kWarTeam) const;
    const WarfareRole* getRole(int64_t roleId) const;  // of any of his rooms

    // For a bandits' chief the level is his place, for a mythical beast its id.
    void onCreateTeamRequest(int copyId, int copyLevel = 0, TeamType type = TeamType::kWarTeam);
    void onJoinTeamRequest(int64_t teamId, TeamType type = TeamType::kWarTeam);
    void onGetTeamListRequest(int copyId);  // of the drill ground, like the next one
    void onQuickJoinRequest(int copyId);    // whichever has a place
    void onExitWarTeamRequest(TeamType type = TeamType::kWarTeam);
    void onRemoveTeamRequest();  // the drill ground's is dissolved
    void onSetTeamAttrRequest(TeamType type, TeamOperateType attribute, bool isOn);

    // --- its fight
    bool hadEmbattled(TeamType type = TeamType::kWarTeam) const { return !getEmBattleHeros(type).empty(); }
    LineUp getEmBattleHeros(TeamType type = TeamType::kWarTeam) const { return valueIn(m_lineUps, type); }
    void onWarEmbattleHerosRequest(const LineUp& lineUp, TeamType type = TeamType::kWarTeam);
    void onPrepareWarRequest(bool isReady, TeamType type = TeamType::kWarTeam);
    // 0 stands for what the room is for.
    void onWarfareBattleRequest(TeamType type = TeamType::kWarTeam, int copyId = 0);
    std::vector<TeamType> getNowWarState() const;  // the rooms that fight now
    // When the next fight that the player hasn't seen is over: server seconds.
    std::optional<int64_t> getNextBattleTime() const;
    // Shows that room's last fight, unless he has seen it or it still goes on. The home screen does so by itself, once
    // nothing else is open; a dialog with the room calls it when the time has come.
    void loadCacheBattle(TeamType type = TeamType::kWarTeam);

    // --- comrades
    void onGetInviteFriendListRequest();
    // Whether a friend, or a member of the legion, may come along. Until the server has told, anybody may.
    bool canInvite(int64_t roleId) const { return !m_canInvite || m_canInvite->contains(roleId); }
    void onGetTowerInviteRequest(int64_t friendId, TeamType type = TeamType::kWarTowerTeam);
    // Posts the room in chat and gives the seconds until that can be done again.
    int64_t onApplyJoinkWarfareRequest(TeamType type = TeamType::kWarTeam);

private:
    void onCreateReply(const msg::msgs12501& reply);
    void onTowerRoomReply(const msg::msgs13701& reply);
    void onExitTowerReply(const msg::msgs13704& reply);
    void onEmbattleTowerReply(const msg::msgs13703& reply);
    template <class Reply>
    void onFightReply(const Reply& reply);
    void onTowerFightReply(const msg::msgs13705& reply);
    void onReportReply(const msg::msgs10302& reply);
    void onCreated(const WarfareTeam& team);
    void onJoined(const WarfareTeam& team);
    WarfareTeam* findTeam(int64_t teamId);
    void applyTeam(WarfareTeam team);
    void bringLineUp(const WarfareTeam& team);
    void leaveTeam(TeamType type);
    void setReady(TeamType type, int64_t roleId, bool isReady);
    template <class Players>
    void takeResult(WarfareResult result, const Players& players);
    void showResult();

    std::map<TeamType, WarfareTeam> m_teams;
    std::map<TeamType, LineUp> m_lineUps;
    struct Fight {
        WarfareResult result;
        BattleQueue armies;  // of its members, as they fight
    };
    std::map<TeamType, Fight> m_fights;  // that the player hasn't seen
    std::optional<Fight> m_watched;      // the one that he sees now
    int64_t m_awaited = 0;               // the report with which that begins, until it is there
    StageFight m_replay;
    std::optional<std::set<int64_t>> m_canInvite;
    std::map<TeamType, int64_t> m_postTimes;  // server seconds: until then he can't post again
};
