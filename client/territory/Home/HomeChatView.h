#pragma once

#include <deque>

#include "Chat/ChatManager.h"
#include "View.h"
#include "platform/Label.h"

// The latest lines of chat on an overlay, the newest at the bottom, each as long as it has room.
class HomeChatView : public View, public ChatObserver {
public:
    // `door` leads to the chat while there are no lines.
    explicit HomeChatView(Node* door) : m_door(door) {}
    void onEnter() override;
    void setContentSize(Size size) override;
    void onAddChat(const ChatLine& line) override;

private:
    static constexpr float kMargin = 10;
    Node* m_door;
    std::deque<std::shared_ptr<Label>> m_lines;  // oldest first
};
