#include "Activity/ActivityManager.h"

#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "proto/Player.pb.h"

ActivityManager::ActivityManager() {
    listen(init_data_finish, [this] { onGetPhoneCardRequest(0); });
}

void ActivityManager::onGetPhoneCardRequest(int operate) {
    if (GamePlayer::instance().checkChanelId(GamePlayerChanelId::kTessarin)) return;
    msg::msgc10217 request;
    request.set_operate(operate);
    if (operate == 0)
        Socket::instance().send(request);
    else
        Socket::instance().sendAndLock(request);
}
