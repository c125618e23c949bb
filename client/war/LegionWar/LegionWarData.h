#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "WarWeek/WarData.h"
#include "proto/KingWarSignUp.names.h"
#include "shared/war/LegionMapUtil.h"

namespace google::protobuf {
template <class Element>
class RepeatedPtrField;
}

// Returns for example "D16区-官渡". If the server isn't in the login server's list, its id replaces the number.
std::string getWarServerText(int serverId, const std::string& serverName);

// A legion that takes part in a war.
struct WarGroup {
    int index = 0;  // position in the server's list, from 1
    int rank = 0;   // 0 while the legion is still fighting
    int64_t id = 0;
    std::string name;
    int serverId = 0;
    std::string serverName;
    std::string getServerText() const { return getWarServerText(serverId, serverName); }
};

// A lord in the ranking of a war.
struct WarRole {
    int64_t id = 0;
    std::string name, groupName;
    int rank = 0, icon = 0, level = 0;
    int64_t value = 0;  // the number that decides his rank
    int serverId = 0;
    std::string serverName;
    std::string getServerText() const { return getWarServerText(serverId, serverName); }
};
// Returns the lords who have a rank, sorted by rank.
template <class Infos>
std::vector<WarRole> warRankingOf(const Infos& infos) {
    std::vector<WarRole> ranked;
    for (const auto& info : infos) {
        if (info.rank() <= 0) continue;
        ranked.push_back({info.id(), info.name(), info.group_name(), info.rank(), info.icon(), info.level(),
                          info.value(), info.server_id(), info.server_name()});
    }
    std::ranges::stable_sort(ranked, {}, &WarRole::rank);
    return ranked;
}

// Data of a war for which the members register their legion. The legion takes part if enough of them respond.
class ResponseWarData : public WarData {
public:
    // `needed`: row of ArgConfig with the necessary number of responses.
    ResponseWarData(WarRun run, const char* needed);

    bool getFightFlag() const { return m_fightFlag; }  // the player's legion takes part
    int getCurResponse() const { return m_curResponse; }
    int getMaxResponse() const { return m_maxResponse; }
    bool getIsResponse() const { return m_isResponse; }  // the player has responded
    // True if the legion takes part, also before the server has sent the number of responses.
    bool isSignedUp() const { return m_fightFlag || m_curResponse >= m_maxResponse; }

    WarResultFlag getResultFlag() const { return m_resultFlag; }
    bool isOut() const { return m_resultFlag >= WarResultFlag::kOut; }
    const std::vector<WarGroup>& getGroupList() const { return m_groupList; }  // in the order of the server
    // Legions that have a rank, sorted by rank.
    const std::vector<WarGroup>& getGroupRank() const { return m_groupRank; }

protected:
    using Groups = google::protobuf::RepeatedPtrField<msg::msgrescuermperorgroupinfo>;
    void setFightFlag(int flag);
    void setResponse(int count, bool isOwn);
    void setResult(int flag, const Groups& groups);

private:
    bool m_fightFlag = false, m_isResponse = false;
    int m_curResponse = 0, m_maxResponse = 0;
    WarResultFlag m_resultFlag = WarResultFlag::kNotSignedUp;
    std::vector<WarGroup> m_groupList, m_groupRank;
};

class LegionWarData : public ResponseWarData {
public:
    explicit LegionWarData(WarRun run) : ResponseWarData(run, "legion_war_personal") {}

    void handlerLegionWarInfoMsg(const msg::msgs13517& reply);
    void handlerLegionWarResponseMsg(const msg::msgs13518& reply);
    void handlerLegionWarResultMsg(const msg::msgs13519& reply);

    const std::vector<WarRole>& getRoleRank() const { return m_roleRank; }
    const WarRole* getMyRank() const;  // null if the player isn't in the ranking

private:
    std::vector<WarRole> m_roleRank;
};
