#include "Home/HomeChatView.h"

#include <nlohmann/json.hpp>

#include "Chat/ChatPanel.h"

namespace {
constexpr size_t kLines = 2;
}  // namespace

void HomeChatView::onEnter() {
    m_lines.clear();
    removeAllChildren();
    if (m_door) m_door->setVisible(true);
    observe(ChatManager::instance());
    const auto& known = ChatManager::instance().geWorldAndServerChatList();
    for (size_t i = known.size() - std::min(kLines, known.size()); i < known.size(); ++i) onAddChat(known[i]);
}

void HomeChatView::setContentSize(Size size) {
    View::setContentSize(size);
    for (const auto& line : m_lines) {
        Label::Style style = line->getStyle();
        style.cut = size.width - 2 * kMargin;
        line->setStyle(style);
    }
}

void HomeChatView::onAddChat(const ChatLine& line) {
    std::string text = "<A1>[" + Label::escape(getChatChannelName(line.channel)) + "]";
    if (!line.isSystem()) text += "<A6>" + Label::escape(line.sender.name);
    text += ":<A0>" + line.getRichText();
    const float row = getContentSize().height / kLines;
    const auto label = std::make_shared<Label>(
        "", Label::Style{.size = 16, .cut = getContentSize().width - 2 * kMargin, .lineHeight = row});
    label->setRichText(text);
    label->setAnchorPoint({0, 0});
    // A tap on a private message opens the conversation. A tap on another message opens its channel. Only plain text of
    // the world channel ignores the tap, so that it reaches the view below. That view opens the chat in a channel in
    // which the player can write.
    const auto leadTo = [&label](const char* name, std::function<void()> open) {
        label->setName(name);
        label->setTouch({.onEnded = [open = std::move(open)](const Touch&) { open(); }, .minArea = {}});
    };
    if (const int64_t partner = line.getPartner(); partner > 0)
        leadTo("friend", [partner] { g_scene->openDialog("Friend.FriendPanel", {{"defaultFriendId", partner}}); });
    else if (line.isRecord() || line.channel != ChatChannelType::kWorld)
        leadTo("call", [channel = line.channel] { g_scene->openDialog<ChatPanel>({.channel = channel}); });
    addChild(label);
    m_lines.push_back(label);
    if (m_door) m_door->setVisible(false);
    if (m_lines.size() > kLines) {
        m_lines.front()->removeFromParent();
        m_lines.pop_front();
    }
    for (size_t i = 0; i < m_lines.size(); ++i)
        m_lines[i]->setPosition(kMargin, row * static_cast<float>(m_lines.size() - 1 - i));
}
