#pragma once

#include <string>

#include "Base/Singleton.h"
#include "EventDispatcher.h"

class ChatManager : public Listener, public Singleton<ChatManager> {
public:
    // A command for the game server; desktop builds switch commands on first.
    void onSendGmRequest(const std::string& text);
};
