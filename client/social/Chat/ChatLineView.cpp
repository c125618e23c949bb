/*
 * Builds one chat line from a layout that depends on the sender. The sender's part is filled
 * first, if the layout has one, then the text, whose size determines the bubble and the height of
 * the whole line. Record lines finally get a sign, an arrow and a tap handler from their ChatKind.
 */
#include "Chat/ChatLineView.h"

#include <nlohmann/json.hpp>

#include "Chat/ChatKind.h"
#include "Dialog.h"
#include "Elements/Marks.h"
#include "Looks/PlayerPictures.h"
#include "Match/MatchTier.h"
#include "Serialize.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

namespace {

void showRole(int64_t id, bool isOwn) {
    if (isOwn)
        g_scene->showTipByKey("chat_ChatView_own");
    else if (g_scene->getDialog("RoleInfoPanel"))
        g_scene->showTipByKey("chat_ChatView_roleOpen");
    else
        g_scene->openDialog("RoleInfoPanel", {{"id", id}});
}

}  // namespace

ChatLineView::ChatLineView(ChatLine line, float width) : m_line(std::move(line)), m_width(width) {
    // The system layout is tested first, so a system line keeps it even if it carries the player's
    // own id.
    fileName = m_line.sender.id == 0 || m_line.isSystem() ? "MenuScene/NodeUI/ChatLineSystem"
               : m_line.isOwn()                           ? "MenuScene/NodeUI/ChatLineOwn"
                                                          : "MenuScene/NodeUI/ChatLine";
}

void ChatLineView::initNode() {
    setContentSize({m_width, getContentSize().height});
    if (find("icon")) initSender();
    initWords();
}

void ChatLineView::initSender() {
    setPlayerIconNodeImage(need<Sprite>("icon"), m_line.sender.icon, m_line.sender.name);
    need("icon").onTap([id = m_line.sender.id, isOwn = m_line.isOwn()] { showRole(id, isOwn); });
    need<Label>("name").setString(m_line.sender.name);
    need<Label>("office").setString(MatchTier::nameOf(m_line.sender.rankLv));
}

// The size of the bubble depends on its text, and the height of the line on the bubble.
void ChatLineView::initWords() {
    // kOpposite: the smallest distance between the bubble and each side of the line.
    constexpr float kLine = 24, kOpposite = 58;
    auto& bubble = need<ThemeBox>("bubble");
    auto& words = bubble.need<Label>("text");
    const float around = find("icon") ? 14 : 22, left = m_line.isRecord() ? 42 : around,
                right = m_line.isRecord() ? 36 : around;
    words.setTextWidth(m_width - 2 * kOpposite - left - right);
    words.setRichText(m_line.getRichText());
    const Size text = words.getContentSize();
    // The layout's heights already include one text line of 24. A text 72 high makes both the
    // bubble and the view 48 higher.
    const float more = text.height - kLine;
    bubble.setContentSize({left + text.width + right, bubble.getContentSize().height + more});
    words.setPlacement({.left = left});
    setContentSize({m_width, getContentSize().height + more});
    // Must follow the resizing, because the sign is centred on the bubble's final height.
    if (m_line.isRecord()) initRecord(bubble);
}

void ChatLineView::initRecord(ThemeBox& bubble) {
    constexpr float kMark = 21, kMarkScale = 0.735f;
    const ChatKind::Info* kind = ChatKind::find(m_line.type);
    if (find("icon")) bubble.setLook(m_line.isOwn() ? Look::SpeechOwnLink : Look::SpeechLink);
    // A record that no feature has registered is still shown, with a question mark, and a tap
    // gives a tip.
    const std::string mark = kind ? kind->mark : "?";
    std::shared_ptr<Node> sign;
    if (Art::exists(mark))
        sign = std::make_shared<Art>(Art::Picture{mark, "", kMarkScale});
    else
        sign = std::make_shared<TextBadge>(TextBadge::Kind::Medal, mark);
    bubble.addChild(sign);
    sign->setPosition(kMark, bubble.getContentSize().height / 2);
    bubble.add(std::make_shared<ThemeBox>(Look::Chevron)).setPlacement({.right = 12});
    // The pointer stays valid because the registry is a static map. The content is copied and
    // isn't parsed until the tap.
    bubble.onTap([kind, content = m_line.content] {
        if (kind)
            kind->onTap(ChatKind::read(content));
        else
            g_scene->showTipByKey("UI_notOpen");
    });
}
