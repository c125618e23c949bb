#pragma once

#include "Chat/ChatManager.h"
#include "NodeView.h"

class ThemeBox;

// A line of a conversation with its sender. The player's own lines are on the right, and lines of the system are in the
// middle. A tap on the portrait opens the sender's card. A tap on a fight report or an invitation opens it.
class ChatLineView : public NodeView {
public:
    ChatLineView(ChatLine line, float width);

protected:
    void initData() override;

private:
    void initSender();
    void initWords();
    void initRecord(ThemeBox& bubble);

    const ChatLine m_line;
    const float m_width;
};
