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

struct KingWarLord {
    std::string name;
    int level = 0, icon = 0, serverId = 0;
    std::string getAreaName() const;  // of his server; "" for one that isn't in the list
};

// A lord in the emperor war.
struct KingWarRole : KingWarLord {
    explicit KingWarRole(const msg::msgteamroleinfo& info);

    int64_t id = 0;
    int effect = 0;
    int rankLv = 0;        // his tier in the ranked match
    int64_t loongVal = 0;  // dragon qi, and his place by it
    int loongRank = 0;
    bool isOut = false;
};

// Up to three lords who fight together.
class KingWarTeamModel {
public:
    static constexpr int kMaxMemberNum = 3;

    explicit KingWarTeamModel(const msg::kingwarteaminfo& info) { updateInfo(info); }
    void updateInfo(const msg::kingwarteaminfo& info);

    int64_t getId() const { return m_id; }
    int64_t getLeaderId() const { return m_leaderId; }
    const KingWarRole* getLeaderInfo() const;                                      // null when he isn't among them
    const std::vector<KingWarRole>& getMemberList() const { return m_members; }    // the leader first, then by id
    const std::vector<KingWarRole>& getRequestList() const { return m_requests; }  // who wants to join, as they came
    int getCurMemberNum() const { return static_cast<int>(m_members.size()); }
    bool isHasPos() const { return getCurMemberNum() < kMaxMemberNum; }
    bool isHasMember(int64_t roleId) const { return getMember(roleId); }
    bool getIsMyTeam() const;
    bool getIsOut() const { return m_isOut; }  // the whole team
    bool isSelfOut() const;                    // the player alone

    // Whether the player waits for an answer to his application, and when he sent the last one.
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

// How a team has done. It goes by its leader.
struct KingWarResult : KingWarLord {
    int64_t teamId = 0, leaderId = 0;
    int rank = 0, leftMember = 0, cityNum = 0;
};

// The emperor war: its teams, their lords' dragon qi, and how it ended.
class KingWarData : public WarData {
public:
    using WarData::WarData;

    void handlerKingWarInfoMsg(const msg::msgs13520& reply);
    void handlerKingWarErrCode13518();  // the server knows of no teams for the player
    void handlerKingWarResultMsg(const msg::msgs13521& push);
    void handlerKingWarApplyTeamMsg(const msg::msgs13522& reply);
    void handlerKingWarDisposeApplyMsg(const msg::msgs13523& reply);
    void handlerKingWarAgreeInviteMsg(const msg::msgs13526& reply);
    void handlerKingWarKickOutTeamMsg(const msg::msgs13527& reply);

    // Null when there is none, or none any more: each list of teams replaces the last one. So keep the id.
    KingWarTeamModel* getTeam(int64_t id);
    std::vector<int64_t> getTeamList() const;  // by their leaders' places; a team without its leader comes last
    KingWarTeamModel* getMyTeam() { return getTeam(m_myTeamId); }
    int64_t getMyTeamId() const { return m_myTeamId; }
    bool isLeader();  // the player, of his team
    // A lord may join a team: he has none, or leads one in which he is alone.
    bool isFree(int64_t roleId) const;
    bool isFree() const;
    bool isCanApply(const KingWarTeamModel& team);  // the player can ask to join it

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
