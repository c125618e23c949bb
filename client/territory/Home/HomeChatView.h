#pragma once

#include <deque>

#include "Chat/ChatManager.h"
#include "View.h"

// The latest lines of chat on an overlay, the newest at the bottom. It fills its parent.
class HomeChatView : public View, public ChatObserver {
public:
    // `door` leads to the chat while there are no lines.
    explicit HomeChatView(Node* door) : m_door(door) {}
    void onEnter() override;
    void onAddChat(const ChatLine& line) override;

private:
    Node* m_door;
    std::deque<std::shared_ptr<Node>> m_lines;  // oldest first
};
