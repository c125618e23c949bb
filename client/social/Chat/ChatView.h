#pragma once

#include "Chat/ChatManager.h"
#include "NodeView.h"

class ChatLineView;

// The lines of a channel or of a private conversation, and the input field. The view fills its parent.
class ChatView : public NodeView, public ChatObserver {
public:
    ChatView() { fileName = "MenuScene/NodeUI/ChatView"; }
    void setChannel(ChatChannelType channel, int64_t partner = 0);

    void onAddChat(const ChatLine& line) override;

protected:
    void initNode() override;
    void refreshNode() override;

private:
    void showLines();
    void refreshInput();
    std::shared_ptr<ChatLineView> makeLine(const ChatLine& line) const;
    void send();

    ChatChannelType m_channel = ChatChannelType::kWorld;
    int64_t m_partner = 0;
};
