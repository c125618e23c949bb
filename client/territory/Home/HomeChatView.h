#pragma once

#include <deque>

#include "Chat/ChatManager.h"
#include "View.h"

// The latest lines of chat on an overlay, the newest at the bottom. It fills its parent.
class HomeChatView : public View, public ChatObserver {
public:
    // `strip` is hidden while there are no lines.
    explicit HomeChatView(Node* strip = nullptr) : m_strip(strip) {}
    void onEnter() override;
    void onAddChat(const ChatLine& line) override;

private:
    Node* m_strip;
    std::deque<std::shared_ptr<Node>> m_lines;  // oldest first
};
