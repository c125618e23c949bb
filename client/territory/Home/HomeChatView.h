#pragma once

#include <deque>

#include "Chat/ChatManager.h"
#include "View.h"

// The latest lines of chat on an overlay, the newest at the bottom. It fills its parent.
class HomeChatView : public View, public ChatObserver {
public:
    // `strip` is hidden while there are no lines; `door` leads to the chat then.
    explicit HomeChatView(Node* strip = nullptr, Node* door = nullptr) : m_strip(strip), m_door(door) {}
    void onEnter() override;
    void onAddChat(const ChatLine& line) override;

private:
    void showLines(bool hasLines);

    Node *m_strip, *m_door;
    std::deque<std::shared_ptr<Node>> m_lines;  // oldest first
};
