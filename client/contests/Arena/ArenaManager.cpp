#include "Arena/ArenaManager.h"

#include "Net/Socket.h"
#include "Player/InitData.h"
#include "Vip/PrivilegeManager.h"
#include "proto/Competitive.pb.h"

ArenaManager::ArenaManager() {
    listenReply(&ArenaManager::onGetFristRankRoleReply);
    listen(init_data_finish, &ArenaManager::onGetFristRankRoleRequest);
}

bool ArenaManager::isArenaOpened(bool warns) const {
    return PrivilegeManager::instance().hasPrivilege(Privilege::kArenaUnlock, warns);
}

void ArenaManager::onGetFristRankRoleRequest() {
    msg::msgc12212 request;
    request.set_rank_id(1);
    Socket::instance().send(request);
}

void ArenaManager::onGetFristRankRoleReply(const msg::msgs12212& reply) {
    if (reply.challenge_member_list().empty()) return;
    m_firstPlayerName = reply.challenge_member_list(0).name();
    notifyObservers(&ArenaObserver::onGetArenaPlayerInfo);
}
