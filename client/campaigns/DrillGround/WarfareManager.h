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

// What has happened to the player's room, for onGetWarfareTabData().
enum class WarfareStep {
    kExit,  // the player has left his room, or it was closed
    kApply  // the player has posted his room in the chat
};

struct WarfareObserver {
    virtual void onCreateTeam(TeamType, int64_t /*teamId*/) {}
    virtual void onJoinMatchTeam(TeamType) {}  // the player has joined somebody else's room
    virtual void onGetMyTeamInfo(TeamType) {}  // the player's room has changed, or he has left it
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
    virtual void onExitAnimalTeam(const WarfareTeam&, bool /*isWin*/) {}  // a bandit chief or a beast was fought
    virtual void onFightStateChange() {}
    // A fight of the player's room ends at `endTime`, server time in seconds. The replay is available from then on.
    virtual void onExitInfo(int64_t /*endTime*/) {}
    // The replay of a fight has ended, or the fight has no replay. The feature to which the room belongs shows the
    // result.
    virtual void onFightResult(const WarfareResult&) {}

protected:
    ~WarfareObserver() = default;
};

// Manages the rooms in which lords meet for a fight, both at the drill ground (校场) and in the towers. A player can be
// in one room of each kind. TeamKind describes what the rooms fight for.
class WarfareManager : public BaseModel<WarfareObserver>, public Singleton<WarfareManager> {
public:
    WarfareManager();

    // --- the player's room
    bool hasTeam(TeamType type = TeamType::kWarTeam) const;
    // Returns null if the player isn't in a room of this kind. A room from createMyTeam() also counts.
    const WarfareTeam* getMyTeam(TeamType type = TeamType::kWarTeam) const { return findIn(m_teams, type); }
    // Creates a room that exists only in this client, for the dialog of a tower. If the server creates a room later,
    // its data is stored in the same object, so references remain valid.
    const WarfareTeam& createMyTeam(TeamType type, bool isReady);
    bool isTeamLeader(TeamType type = TeamType::kWarTeam) const;
    const WarfareRole* getRole(int64_t roleId) const;  // searches all rooms of the player; null if not found

    // `copyLevel` is the difficulty. For a bandit chief it is his place in the territory, and for a beast the beast's
    // id.
    void onCreateTeamRequest(int copyId, int copyLevel = 0, TeamType type = TeamType::kWarTeam);
    void onJoinTeamRequest(int64_t teamId, TeamType type = TeamType::kWarTeam);
    void onGetTeamListRequest(int copyId);  // rooms at the drill ground
    void onQuickJoinRequest(int copyId);    // joins a room for this campaign that has a free place
    void onExitWarTeamRequest(TeamType type = TeamType::kWarTeam);
    void onRemoveTeamRequest();  // closes the player's own room at the drill ground, or leaves another lord's room
    void onSetTeamAttrRequest(TeamType type, TeamOperateType attribute, bool isOn);

    // --- the fight of the room
    bool hadEmbattled(TeamType type = TeamType::kWarTeam) const { return !getEmBattleHeros(type).empty(); }
    LineUp getEmBattleHeros(TeamType type = TeamType::kWarTeam) const { return valueIn(m_lineUps, type); }
    void onWarEmbattleHerosRequest(const LineUp& lineUp, TeamType type = TeamType::kWarTeam);
    void onPrepareWarRequest(bool isReady, TeamType type = TeamType::kWarTeam);
    // `copyId` is the campaign or the floor of the tower; 0: the one that the room is for.
    void onWarfareBattleRequest(TeamType type = TeamType::kWarTeam, int copyId = 0);
    std::vector<TeamType> getNowWarState() const;  // kinds of rooms whose fight is still going on
    // Returns the end of the earliest fight that the player hasn't seen yet, as server time in seconds. This time can
    // be in the past.
    std::optional<int64_t> getNextBattleTime() const;
    // Shows the last fight of this room, unless the player has already seen it or it is still going on. The home scene
    // calls this when no dialog is open, and the drill ground when it is opened. A dialog with the room calls it when
    // the fight ends.
    void loadCacheBattle(TeamType type = TeamType::kWarTeam);
    // True while the client waits for the report of a fight. The replay begins when the report arrives.
    bool isLoadingBattle() const { return m_awaited != 0; }

    // --- invitations
    void onGetInviteFriendListRequest();
    // True if this lord is in the list that the server has sent for invitations. Also true until the list arrives.
    bool canInvite(int64_t roleId) const { return !m_canInvite || m_canInvite->contains(roleId); }
    void onGetTowerInviteRequest(int64_t friendId, TeamType type = TeamType::kWarTowerTeam);
    // Posts the room in the chat, unless the player has done so in the last 30 seconds. Returns the seconds until he
    // can post it again, or 0 if he isn't in a room.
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
    // The player has asked to leave a room, or his room has defeated its beast or chief and closes therefore.
    bool m_expectsEnd = false;
    std::map<TeamType, LineUp> m_lineUps;
    struct Fight {
        WarfareResult result;
        BattleQueue armies;  // the members, in the order in which they fight
    };
    std::map<TeamType, Fight> m_fights;  // fights that the player hasn't seen yet
    std::optional<Fight> m_watched;      // the fight that is being shown
    int64_t m_awaited = 0;               // id of the first report while the client waits for it, else 0
    StageFight m_replay;
    std::optional<std::set<int64_t>> m_canInvite;
    std::map<TeamType, int64_t> m_postTimes;  // server time in seconds from which the room can be posted again
};
