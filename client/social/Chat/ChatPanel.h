#pragma once

#include <optional>

#include "Chat/ChatTypes.h"
#include "Dialog.h"

class ChatView;

// The chat dialog (聊天) with a tab for each public channel.
class ChatPanel : public Dialog {
public:
    struct Args {
        std::optional<ChatChannelType> channel;  // the first channel; nullopt: depends on the player's level
    };
    explicit ChatPanel(Args args);

protected:
    void initNode() override;

private:
    const Args m_args;
    ChatView* m_talk = nullptr;
};
