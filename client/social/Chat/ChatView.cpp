/*
 * Shows the lines that ChatManager stores for one channel or partner and passes the typed text
 * back to it. Sending draws nothing: the player's own line appears, like the others, when the
 * manager reports it through onAddChat(). A change of channel and the passing of a day rebuild the
 * list from the store, while a new line is appended.
 */
#include "Chat/ChatView.h"

#include "Chat/ChatLineView.h"
#include "Player/DayEvents.h"
#include "Serialize.h"
#include "platform/Device.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

void ChatView::initNode() {
    setName("");  // Without a name, the view isn't part of the paths of its children.
    need("send").onTap([this] { send(); });
    need<TextInput>("input").setReturnHandler([this] { send(); });
}

void ChatView::refreshNode() {
    setPlacement({.left = 0, .right = 0, .top = 0, .bottom = 0});
    observe(ChatManager::instance());
    listen(day_passed, [this] {
        refreshInput();
        showLines();
    });
    refreshInput();
    showLines();
}

void ChatView::setChannel(ChatChannelType channel, int64_t partner) {
    if (m_channel == channel && m_partner == partner) return;
    m_channel = channel;
    m_partner = partner;
    // Until the view runs, setting the two fields is enough, because refreshNode() reads them when
    // it fills the list.
    if (!isRunning()) return;
    auto& input = need<TextInput>("input");
    input.setString("");
    refreshInput();
    if (input.isVisible() && !Device::hasScreenKeyboard()) input.focus();
    showLines();
}

std::shared_ptr<ChatLineView> ChatView::makeLine(const ChatLine& line) const {
    constexpr float kMargins = 30;
    return create<ChatLineView>(line, getContentSize().width - kMargins);
}

void ChatView::showLines() {
    auto& list = need<ScrollView>("lines.list");
    list.clear();
    for (const ChatLine& line : ChatManager::instance().getChatList(m_channel, m_partner))
        list.pushNode(makeLine(line));
    need("lines.ground").setVisible(!list.isEmpty());
    list.scrollToBottom();
}

// The list scrolls down to the new line only if the player was at the end of the list or has written the line himself.
void ChatView::onAddChat(const ChatLine& line) {
    if (line.channel != m_channel || line.getPartner() != m_partner) return;
    auto& list = need<ScrollView>("lines.list");
    auto& input = need<TextInput>("input");
    const float below = -list.getInnerPosition().y;
    const auto view = makeLine(line);
    list.pushNode(view);
    need("lines.ground").setVisible(true);
    // The store keeps at most kMaxLines per conversation, so the 31st line takes the oldest one
    // out of the view, too.
    if (list.getItems().size() > ChatManager::kMaxLines) list.removeNode(*list.getItems().front());
    if (below <= 1 || line.isOwn())
        list.scrollToBottom();
    else
        list.setInnerPosition({0, -below - view->getContentSize().height});
    // Clearing here and not in send() keeps the text if the line is refused. The comparison spares
    // a text that the player has typed since.
    if (line.isOwn() && line.content == input.getString()) input.setString("");
    refreshInput();
}

void ChatView::refreshInput() {
    const ChatManager& chat = ChatManager::instance();
    const bool isListening = m_channel == ChatChannelType::kSystem, isWorld = m_channel == ChatChannelType::kWorld;
    // Other channels count as 0 and get the ordinary hint, and isWorld keeps the price from them.
    // If the player may write in the world channel, 3 free lines give a hint with the number and
    // no price, and 0 gives the ordinary hint and the price.
    const int free = isWorld ? chat.getFreeWorldChatNum() : 0;
    auto& button = need<Button>("send");
    need("input").setVisible(!isListening);
    button.setVisible(!isListening);
    const std::optional<std::string> refusal = isListening ? std::nullopt : chat.isCanChat(m_channel);
    button.setEnabledLook(!refusal);
    const char* help = isListening                              ? "chat_ChatView_emptySystem"
                       : m_channel == ChatChannelType::kPrivate ? "chat_ChatView_emptyFriend"
                                                                : "chat_ChatView_emptyNote";
    need<Label>("lines.quiet.note").setString(refusal ? "" : Serialize::text(help));  // the input says why
    constexpr float kInput = 60;
    need("lines").setPlacement({.left = 0, .right = 0, .top = 0, .bottom = isListening ? 0 : kInput});
    const std::string hint =
        free > 0 ? Serialize::format("chat_ChatView_free", free) : Serialize::text("chat_ChatView_hint");
    need<TextInput>("input").setHint(refusal.value_or(hint));
    if (isWorld && free == 0)
        button.setPrice(Theme::drawing("ingot"), std::to_string(chat.getWorldChatPrice()));
    else
        button.setPrice(nullptr);
}

void ChatView::send() {
    ChatManager::instance().onSendChatRequest(m_channel, need<TextInput>("input").getString(), m_partner);
}
