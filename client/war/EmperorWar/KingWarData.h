#pragma once

#include <map>
#include <string>
#include <vector>

#include "WarWeek/WarData.h"
#include "proto/KingWarSignUp.names.h"

namespace google::protobuf {
template <class Element>
class RepeatedField;
}

// Name and server of a lord. In the result of a team, they belong to its leader.
struct KingWarLord {
    std::string name;
    int level = 0, icon = 0, serverId = 0;
    // Returns a short name of his server, for example "D3-官渡", or "" if the server isn't in the list.
    std::string getAreaName() const;
};

// A lord in the emperor war: in a team, in the applications for a team, or in the ranking by dragon qi.
struct KingWarRole : KingWarLord {
    explicit KingWarRole(const msg::msgteamroleinfo& info);

    int64_t id = 0;
    int effect = 0;
    int rankLv = 0;        // his tier in the ranked match
    int64_t loongVal = 0;  // dragon qi (龙气); loongRank is his place in this ranking
    int loongRank = 0;
    bool isOut = false;
};

// A team of up to three lords.
class KingWarTeamModel {
public:
    static constexpr int kMaxMemberNum = 3;

    explicit KingWarTeamModel(const msg::kingwarteaminfo& info) { updateInfo(info); }
    void updateInfo(const msg::kingwarteaminfo& info);

    int64_t getId() const { return m_id; }
    int64_t getLeaderId() const { return m_leaderId; }
    const KingWarRole* getLeaderInfo() const;  // null if the leader isn't a member
    // The leader first, the others sorted by id.
    const std::vector<KingWarRole>& getMemberList() const { return m_members; }
    // Lords who have applied to join, the oldest application first.
    const std::vector<KingWarRole>& getRequestList() const { return m_requests; }
    int getCurMemberNum() const { return static_cast<int>(m_members.size()); }
    bool isHasPos() const { return getCurMemberNum() < kMaxMemberNum; }
    bool isHasMember(int64_t roleId) const { return getMember(roleId); }
    bool getIsMyTeam() const;
    bool getIsOut() const { return m_isOut; }  // the whole team has been defeated
    bool isSelfOut() const;                    // the player himself has been defeated

    // Whether the player has applied to this team, and when he did it last.
    bool getIsApply() const { return m_isApply; }
    void setIsApply(bool isApply) { m_isApply = isApply; }
    int64_t getLastApplyTime() const { return m_lastApplyTime; }
    void setLastApplyTime(int64_t time) { m_lastApplyTime = time; }

private:
    const KingWarRole* getMember(int64_t roleId) const;

    int64_t m_id = 0, m_leaderId = 0;
    std::vector<KingWarRole> m_members, m_requests;
    bool m_isOut = false, m_isApply = false;
    int64_t m_lastApplyTime = 0;
};

// The result of a team. Name, level and icon are those of the leader.
struct KingWarResult : KingWarLord {
    int64_t teamId = 0, leaderId = 0;
    int rank = 0, leftMember = 0, cityNum = 0;
};

// The data of one emperor war (皇帝战): the teams, the dragon qi of the lords and the result.
class KingWarData : public WarData {
public:
    using WarData::WarData;

    void handlerKingWarInfoMsg(const msg::msgs13520& reply);
    void handlerKingWarErrCode13518();  // deletes the data, because there are no teams yet
    void handlerKingWarResultMsg(const msg::msgs13521& push);
    void handlerKingWarApplyTeamMsg(const msg::msgs13522& reply);
    void handlerKingWarDisposeApplyMsg(const msg::msgs13523& reply);
    void handlerKingWarAgreeInviteMsg(const msg::msgs13526& reply);
    void handlerKingWarKickOutTeamMsg(const msg::msgs13527& reply);

    // Returns null if the team doesn't exist. Store the id instead of the pointer, because each new list of teams can
    // remove teams.
    KingWarTeamModel* getTeam(int64_t id);
    // Sorted by the leaders' places in the ranking by dragon qi; teams without a leader come last.
    std::vector<int64_t> getTeamList() const;
    KingWarTeamModel* getMyTeam() { return getTeam(m_myTeamId); }
    int64_t getMyTeamId() const { return m_myTeamId; }
    bool isLeader();  // the player is the leader of his team
    // True if the lord can join a team: he isn't in one, or he is alone in it.
    bool isFree(int64_t roleId) const;
    bool isFree() const;
    bool isCanApply(const KingWarTeamModel& team);  // the player can apply to join the team

    const std::vector<KingWarRole>& getLoongRank() const { return m_loongRank; }
    const std::vector<KingWarResult>& getResultRank() const { return m_resultRank; }

private:
    KingWarTeamModel& updateTeam(const msg::kingwarteaminfo& info);
    void updateApplyTeams(const google::protobuf::RepeatedField<int64_t>& ids);
    void findMyTeam();

    std::map<int64_t, KingWarTeamModel> m_teams;
    int64_t m_myTeamId = 0;
    std::vector<KingWarRole> m_loongRank;
    std::vector<KingWarResult> m_resultRank;
};
