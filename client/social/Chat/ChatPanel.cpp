/*
 * Builds one tab for each channel in a fixed list and lets them share a single ChatView, so a tab
 * only points that view at another channel. Private conversations have no tab here.
 */
#include "Chat/ChatPanel.h"

#include "Chat/ChatView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ChatPanel, "Chat.ChatPanel");

ChatPanel::ChatPanel(Args args) : m_args(args) {
    fileName = "MenuScene/NodeUI/ChatPanel";
    isQuickExit = true;
}

void ChatPanel::initNode() {
    m_talk = &need("talk").add(create<ChatView>());
    constexpr ChatChannelType kChannels[] = {ChatChannelType::kWorld, ChatChannelType::kServer,
                                             ChatChannelType::kFamily, ChatChannelType::kSystem};
    // By default, players who can't write in the world channel yet begin in the channel of their server.
    std::string first = ChatManager::instance().isCanChat(ChatChannelType::kWorld) ? "tab2" : "tab1";
    int tab = 0;
    for (const ChatChannelType channel : kChannels) {
        const std::string name = "tab" + std::to_string(++tab);
        auto& button = need<TabButton>(name);
        button.setString(getChatChannelName(channel));
        addTabButton(name, button, [this, channel] { return m_talk->setChannel(channel), true; });
        // A requested channel replaces the default. An empty m_args.channel equals no channel, so
        // the default tab stays.
        if (channel == m_args.channel) first = name;
    }
    selectTabButton(first);
}
