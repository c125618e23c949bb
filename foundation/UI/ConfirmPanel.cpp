/*
 * Fills the layout of a question and connects its buttons to handlers that run after the dialog
 * has closed. Text can be replaced later through setString(), which also adapts the height of the
 * layout each time.
 */
#include "UI/ConfirmPanel.h"

#include <algorithm>

#include "platform/Flow.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ConfirmPanel, "UI.ConfirmPanel");

void closeOnTap(Dialog& dialog, std::string_view child, std::function<void()> handler) {
    Node* node = dialog.find(child);
    if (!node) return;
    node->onTap([&dialog, handler = std::move(handler)] {
        // Further taps during closing are ignored, so the handler runs once at most.
        if (dialog.isClosing()) return;
        dialog.close();
        if (handler) handler();
    });
}

ConfirmPanel::ConfirmPanel(Args args) : m_args(std::move(args)) {
    fileName = m_args.fileName.empty() ? "UI/ConfirmPanel" : m_args.fileName;
    isQuestion = true;
}

void ConfirmPanel::initNode() {
    if (!m_args.title.empty()) need<Label>("title").setString(m_args.title);
    if (!m_args.okBtnTxt.empty()) setBtnString(m_args.okBtnTxt);
    setString(m_args.richText.empty() ? Label::escape(m_args.text) : m_args.richText);
    // The handler is looked up at the moment of the tap, so setOkHandler() still has an effect
    // after the buttons are connected.
    closeOnTap(*this, "ok", [this] {
        if (m_args.okHandler) m_args.okHandler();
    });
    for (const char* child : {"cancel", "close"}) {
        closeOnTap(*this, child, [this] {
            if (m_args.cancelHandler) m_args.cancelHandler();
        });
    }
}

void ConfirmPanel::setString(const std::string& richText, float width) {
    auto& text = need<Label>("text");
    if (width > 0) text.setTextWidth(width);
    text.setRichText(richText);
    m_room.fit(*m_csNode, text);
}

void TextRoom::fit(Node& layout, const Node& text) {
    constexpr float kTwoLines = 62;
    const Node* column = dynamic_cast<const Flow*>(text.getParent());
    const float needed = (column ? column : &text)->getContentSize().height;
    const Size size = layout.getContentSize();
    // The first height is kept as the base, so that repeated calls don't add up. With a base of
    // 200, a text of 80 gives 200 + 80 - 62 = 218, and a later text of 40 gives 200 again.
    if (m_height == 0) m_height = size.height;
    layout.setContentSize({size.width, m_height + std::max(0.0f, needed - kTwoLines)});
}

void ConfirmPanel::setBtnString(const std::string& ok, const std::string& cancel) {
    if (auto* button = find<Button>("ok"); button && !ok.empty()) button->setString(ok);
    if (auto* button = find<Button>("cancel"); button && !cancel.empty()) button->setString(cancel);
}
