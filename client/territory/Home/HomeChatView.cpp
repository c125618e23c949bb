#include "Home/HomeChatView.h"

#include "platform/Label.h"

void HomeChatView::onEnter() {
    setClipping(true);
    setContentSize(getParent()->getContentSize());
    m_lines.clear();
    removeAllChildren();
    showLines(false);
    observe(ChatManager::instance());
    constexpr size_t kFirst = 4;
    const auto& known = ChatManager::instance().geWorldAndServerChatList();
    for (size_t i = known.size() - std::min(kFirst, known.size()); i < known.size(); ++i) onAddChat(known[i]);
}

void HomeChatView::showLines(bool hasLines) {
    if (m_strip) m_strip->setVisible(hasLines);
    if (m_door) m_door->setVisible(!hasLines);
}

void HomeChatView::onAddChat(const ChatLine& line) {
    std::string text = "<A1>[" + Label::escape(getChatChannelName(line.channel)) + "]";
    if (!line.isSystem()) text += "<A6>" + Label::escape(line.sender.name);
    text += ":<A0>" + line.getRichText();
    constexpr float kMargin = 20, kGap = 2, kLine = 22;
    const auto label = std::make_shared<Label>(
        "", Label::Style{.size = 16, .width = getContentSize().width - kMargin, .lineHeight = kLine});
    label->setRichText(text);
    label->setAnchorPoint({0, 0});
    addChild(label);
    m_lines.push_back(label);
    showLines(true);

    // The newest is read whole, of an older one its beginning.
    const float room = getContentSize().height, row = room / 2;
    float y = 0;
    size_t shown = 0;
    for (auto old = m_lines.rbegin(); old != m_lines.rend() && y <= room; ++old, ++shown) {
        Node& words = **old;
        if (y > 0) words.setContentSize({words.getContentSize().width, kLine});
        words.setClipping(y > 0);
        words.setPosition(kMargin / 2, y);
        y += (words.getContentSize().height > row ? room : row) + kGap;
    }
    for (; m_lines.size() > shown; m_lines.pop_front()) m_lines.front()->removeFromParent();
}
