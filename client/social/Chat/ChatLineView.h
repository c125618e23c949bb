#pragma once

#include "Chat/ChatManager.h"
#include "NodeView.h"

class ThemeBox;

// One line of a conversation: who says it, and his words; the player's own stand at the right, the system's in the
// middle. A tap on the portrait shows who it is, one on a report or an invitation opens it.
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
