#pragma once

#include "Chat/ChatManager.h"
#include "NodeView.h"

class ChatLineView;

// A conversation: what was said in a channel or with a partner, and where the player answers. It fills its holder.
class ChatView : public NodeView, public ChatObserver {
public:
    ChatView() { fileName = "MenuScene/NodeUI/ChatView"; }
    void setChannel(ChatChannelType channel, int64_t partner = 0);

    void onAddChat(const ChatLine& line) override;

protected:
    void initData() override;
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
