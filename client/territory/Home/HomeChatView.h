#pragma once

#include <deque>

#include "Chat/ChatManager.h"
#include "View.h"

// The latest lines of chat on an overlay, the newest at the bottom. It fills its parent.
class HomeChatView : public View, public ChatObserver {
public:
    void onEnter() override;
    void onAddChat(const ChatLine& line) override;

private:
    std::deque<std::shared_ptr<Node>> m_lines;  // oldest first
};
