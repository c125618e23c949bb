/*
 * Opens a small box with text, sizes it to the text, and places it beside the node it explains.
 * The node is held weakly, and if it no longer exists, the box appears in the middle of the
 * visible area.
 */
#include "UI/HelpTips.h"

#include "platform/Application.h"
#include "platform/Label.h"

REGISTER_DIALOG(HelpTips, "UI.HelpTips");

HelpTips::HelpTips(Args args) : m_args(std::move(args)) {
    fileName = "UI/HelpTips";
    noMask = isQuickExit = isBesideNode = true;
    openSound = closeSound = "";
    setTouch({.onBegan = [this](const Touch& touch) {
        close();
        // A touch of the explanation doesn't reach the nodes behind it.
        return m_csNode->worldBox().isContainsPoint(touch.location);
    }});
}

void HelpTips::explainOnTap(Node& node, std::string text) {
    node.onTap([&node, explanation = std::move(text)] {
        dialogOwnerOf(node).openDialog<HelpTips>({.text = explanation, .node = node.weak_from_this()});
    });
}

void HelpTips::initNode() {
    constexpr float kWidest = 320, kPadding = 16;
    auto& text = need<Label>("text");
    text.setTextWidth(kWidest);
    // The width limit comes first because the measured size depends on the line breaks. The box
    // must have its final size before placeBeside() reads it.
    text.setRichText(m_args.text);
    const Size size = text.getContentSize();
    m_csNode->setContentSize({size.width + 2 * kPadding, size.height + kPadding});
    placeBeside(m_args.node.lock().get());
}

void HelpTips::placeBeside(const Node* node) {
    constexpr float kGap = 8;
    const Rect visible = Application::instance().visibleRect();
    const Size size = m_csNode->getContentSize();
    Vec place = visible.getCenterXY();
    if (node) {
        const Rect box = node->worldBox();
        // Both values are heights of the middle of the box. If the node's top is at 600 and the
        // box is 60 high, its upper end would be at 668, so on a screen of 640 it goes below.
        const float above = box.getMaxY() + kGap + size.height / 2, below = box.y - kGap - size.height / 2;
        place = {box.getCenterXY().x, above + size.height / 2 <= visible.getMaxY() ? above : below};
    }
    const auto keep = [](float at, float half, float room) {
        // The inner min and max keep the lower limit from exceeding the upper one, which
        // std::clamp requires. A box of 360 in a width of 320 gets 160 for both limits and is
        // centred.
        return std::clamp(at, std::min(half + kGap, room / 2), std::max(room - half - kGap, room / 2));
    };
    m_csNode->setPosition(keep(place.x, size.width / 2, visible.width), keep(place.y, size.height / 2, visible.height));
}
