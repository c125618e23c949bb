#pragma once

#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

struct ChatLine {
    std::string channel;  // its name
    std::string sender;   // empty for the system
    std::string content;
};

struct ChatObserver {
    virtual void onAddChat(const ChatLine&) {}

protected:
    ~ChatObserver() = default;
};

class ChatManager : public BaseModel<ChatObserver>, public Singleton<ChatManager> {
public:
    // A command for the game server; desktop builds switch commands on first.
    void onSendGmRequest(const std::string& text);
    // The lines of the world and server channels, oldest first.
    const std::vector<ChatLine>& geWorldAndServerChatList() const { return m_worldAndServer; }

private:
    std::vector<ChatLine> m_worldAndServer;
};
