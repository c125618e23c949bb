#include "Arena/ArenaManager.h"

#include "Net/Socket.h"
#include "Player/InitData.h"
#include "proto/Competitive.pb.h"

ArenaManager::ArenaManager() { listen(init_data_finish, &ArenaManager::onGetFristRankRoleRequest); }

void ArenaManager::onGetFristRankRoleRequest() {
    msg::msgc12212 request;
    request.set_rank_id(1);
    Socket::instance().send(request);
}
