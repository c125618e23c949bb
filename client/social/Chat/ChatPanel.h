#pragma once

#include "Dialog.h"

class ChatView;

// What everybody says: a tab for each channel.
class ChatPanel : public Dialog {
public:
    ChatPanel();

protected:
    void initNode() override;

private:
    ChatView* m_talk = nullptr;
};
