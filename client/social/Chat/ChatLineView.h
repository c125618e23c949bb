#pragma once

#include "Chat/ChatManager.h"
#include "NodeView.h"

class ThemeBox;

// A line of the chat. The player's own lines are on the right, and lines of the system are in the middle. A tap on
// another lord's portrait opens his card. Fight reports and invitations can be tapped, too, see ChatKind.
class ChatLineView : public NodeView {
public:
    ChatLineView(ChatLine line, float width);

protected:
    void initNode() override;

private:
    void initSender();
    void initWords();
    void initRecord(ThemeBox& bubble);

    const ChatLine m_line;
    const float m_width;
};
