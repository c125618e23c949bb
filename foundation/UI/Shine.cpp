/*
 * Makes a node flash by growing it briefly under a fading light, and does so for a label whose
 * text changes while it is shown.
 */
#include "UI/Shine.h"

#include "platform/DrawnNodes.h"
#include "platform/Label.h"

void showChange(Label& label, const std::string& text, bool isSame) {
    const bool isNews = isSame && label.getString() != text && label.isShown();
    label.setString(text);
    if (isNews) shine(label);
}

void shine(Node& node) {
    constexpr float kLarger = 1.35f, kRises = 0.1f, kRests = 0.4f, kRadius = 26;
    constexpr const char* kName = "shine";
    // A second start would read the enlarged scale as the normal one and leave the node too large.
    if (node.find(kName)) return;
    Node& light = node.add(std::make_shared<MovingLight>(kRadius));
    light.setName(kName);
    light.setPosition(node.getContentSize().width / 2, node.getContentSize().height / 2);
    light.runAction(sequence(fadeOut(kRises + kRests), removeSelf()));
    const float scale = node.getScale();
    node.runAction(sequence(scaleTo(kRises, kLarger * scale), scaleTo(kRests, scale).eased(Ease::CubicOut)));
}
