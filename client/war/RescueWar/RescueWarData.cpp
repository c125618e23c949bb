/*
 * Stores the server's replies about a rescue war for the dialogs to read. The simple states go to
 * setters of the base class; the rankings are kept here in two maps, one for this war and one for
 * the whole area. A new reply replaces its map completely, so a ranking that it lacks becomes
 * empty.
 */
#include "RescueWar/RescueWarData.h"

#include "Login/LoginManager.h"
#include "Util/FindIn.h"
#include "proto/Activity1.pb.h"
#include "proto/KingWarSignUp.pb.h"

namespace {

RescueWarData::Rankings rankingsOf(const auto& lists) {
    RescueWarData::Rankings rankings;
    // If a type occurs twice in a message, the later list replaces the earlier one.
    for (const auto& list : lists) rankings[static_cast<RescueRankType>(list.type())] = warRankingOf(list.role_list());
    return rankings;
}

const std::vector<WarRole>& rankingIn(const RescueWarData::Rankings& rankings, RescueRankType type) {
    // Callers get a reference even when there is no ranking, so the empty one must outlive the
    // call.
    static const std::vector<WarRole> none;
    const std::vector<WarRole>* found = findIn(rankings, type);
    return found ? *found : none;
}

}  // namespace

void RescueWarData::handlerRescueInfoMsg(const msg::msgs13514& reply) { setFightFlag(reply.fight_flag()); }
void RescueWarData::handlerRescueResponseMsg(const msg::msgs13515& reply) {
    setResponse(reply.times(), reply.signupflag() == 1);
}
void RescueWarData::handlerRescueResultMsg(const msg::msgs13516& reply) {
    setResult(reply.can_fight(), reply.group_list());
    m_roleRanks = rankingsOf(reply.role_rank_info());
}

// Takes the names of the servers from the login server's list.
void RescueWarData::handlerRescueAreaRankMsg(const msg::msgs12057& reply) {
    m_areaRoleRanks = rankingsOf(reply.rank_list());
    for (auto& [type, roles] : m_areaRoleRanks) {
        for (WarRole& role : roles) {
            const LoginManager::ServerPtr server = LoginManager::instance().getServer(role.serverId);
            // A server that the login list doesn't know leaves the name empty, and the player
            // stays in the ranking.
            role.serverName = server ? server->getName() : "";
        }
    }
}

const std::vector<WarRole>& RescueWarData::getRoleRankByType(RescueRankType type) const {
    return rankingIn(m_roleRanks, type);
}
const std::vector<WarRole>& RescueWarData::getAreaRoleRankByType(RescueRankType type) const {
    return rankingIn(m_areaRoleRanks, type);
}
