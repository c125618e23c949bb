#pragma once

#include <optional>

#include "Chat/ChatTypes.h"
#include "Dialog.h"

class ChatView;

// What everybody says: a tab for each channel.
class ChatPanel : public Dialog {
public:
    struct Args {
        std::optional<ChatChannelType> channel;  // that is shown first
    };
    explicit ChatPanel(Args args);

protected:
    void initNode() override;

private:
    const Args m_args;
    ChatView* m_talk = nullptr;
};
