#pragma once

#include <optional>

#include "Dialog.h"
#include "shared/social/ChatTypes.h"

class ChatView;

// The chat dialog (聊天) with tabs for the world, the player's server, his legion and the system.
class ChatPanel : public Dialog {
public:
    struct Args {
        // The first channel; nullopt: the world channel if the player can write there, otherwise the server's channel.
        std::optional<ChatChannelType> channel;
    };
    explicit ChatPanel(Args args);

protected:
    void initNode() override;

private:
    const Args m_args;
    ChatView* m_talk = nullptr;
};
