#pragma once

#include <deque>

#include "Chat/ChatManager.h"
#include "View.h"
#include "platform/Label.h"

// Chat messages on the home screen and the maps, the newest at the bottom. Each message has one line and is cut if it
// is longer.
class HomeChatView : public View, public ChatObserver {
public:
    // `door` is a node that opens the chat. It is visible while there are no messages.
    explicit HomeChatView(Node* door) : m_door(door) {}
    void onEnter() override;
    void setContentSize(Size size) override;
    void onAddChat(const ChatLine& line) override;

private:
    static constexpr float kMargin = 10;
    Node* m_door;
    std::deque<std::shared_ptr<Label>> m_lines;  // the oldest first
};
