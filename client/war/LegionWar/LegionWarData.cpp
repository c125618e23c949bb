/*
 * Turns the server's messages about a war into the state that the dialogs and their stages read.
 * The handlers unpack a message and hand plain values to the setters of ResponseWarData. The fight
 * flag has two writers, the info message and the response message, and the later one wins. A
 * result message replaces the legion lists and the ranking of the lords together.
 */
#include "LegionWar/LegionWarData.h"

#include <algorithm>

#include "Login/LoginManager.h"
#include "Metadatas/ArgConfig.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "proto/KingWarSignUp.pb.h"

std::string getWarServerText(int serverId, const std::string& serverName) {
    const LoginManager& login = LoginManager::instance();
    const LoginManager::ServerPtr server = login.getServer(serverId);
    return Serialize::format("LegionWar_server", login.getServerTag(serverId),
                             server ? server->getIndexInGroup() : serverId, serverName);
}

// The necessary number is read once, here, so ArgConfig must be loaded before the object is made.
ResponseWarData::ResponseWarData(WarRun run, const char* needed)
    : WarData(run), m_maxResponse(static_cast<int>(ArgConfig::getNumber(needed))) {}

// The server sends 1 if the legion takes part, and 2 if this isn't known yet.
void ResponseWarData::setFightFlag(int flag) { m_fightFlag = flag == 1; }

void ResponseWarData::setResponse(int count, bool isOwn) {
    m_curResponse = count;
    m_isResponse = isOwn;
    // With m_maxResponse 5, a count of 5 sets the flag and a count of 4 clears it, whatever
    // setFightFlag() stored before.
    m_fightFlag = count >= m_maxResponse;
}

void ResponseWarData::setResult(int flag, const Groups& groups) {
    m_resultFlag = static_cast<WarResultFlag>(flag);
    m_groupList.clear();
    m_groupRank.clear();
    for (const auto& info : groups) {
        // Taken before the push, so the first legion gets 1.
        const int index = static_cast<int>(m_groupList.size()) + 1;
        m_groupList.push_back(
            {index, info.rank(), info.group_id(), info.group_name(), info.server_id(), info.server_name()});
        // A copy, so sorting the ranking leaves m_groupList in the server's order.
        if (info.rank() > 0) m_groupRank.push_back(m_groupList.back());
    }
    // Stable, so legions with equal ranks stay in the server's order.
    std::ranges::stable_sort(m_groupRank, {}, &WarGroup::rank);
}

void LegionWarData::handlerLegionWarInfoMsg(const msg::msgs13517& reply) { setFightFlag(reply.fight_flag()); }
void LegionWarData::handlerLegionWarResponseMsg(const msg::msgs13518& reply) {
    setResponse(reply.times(), reply.signupflag() == 1);
}
void LegionWarData::handlerLegionWarResultMsg(const msg::msgs13519& reply) {
    setResult(reply.can_fight(), reply.group_list());
    m_roleRank = warRankingOf(reply.role_rank_info().role_list());
}

// The pointer leads into m_roleRank. The next result message replaces that list, so callers must
// not keep it.
const WarRole* LegionWarData::getMyRank() const {
    return findIn(m_roleRank, GamePlayer::instance().getPlayerID(), &WarRole::id);
}
