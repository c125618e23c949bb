#include "Chat/ChatManager.h"

#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Setting.h"
#include "proto/Chat.pb.h"

void ChatManager::onSendGmRequest(const std::string& text) {
    const auto send = [](const std::string& content) {
        msg::msgc10800 request;
        request.set_channel(1);
        request.set_content(content);
        request.set_role_id(GamePlayer::instance().getPlayerID());
        Socket::instance().send(request);
    };
    if (g_setting.platform == Platform::Desktop) send("command_on");
    send(text);
}
