#include "platform/LayoutCheck.h"

#include <algorithm>

#include "platform/Label.h"
#include "platform/Widgets.h"

namespace {

constexpr float kTolerance = 2;

// What is seen of a text or a button.
struct Part {
    const Node* node;
    Rect box;
    std::string text;              // empty for a button
    const Node* button = nullptr;  // that it belongs to
};

Rect common(const Rect& a, const Rect& b) {
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::min(a.getMaxX(), b.getMaxX()) - x, std::min(a.getMaxY(), b.getMaxY()) - y};
}
bool isSeen(const Rect& box) { return box.width > kTolerance && box.height > kTolerance; }
bool holds(const Rect& outer, const Rect& inner) {
    const Rect shared = common(outer, inner);
    return inner.width - shared.width <= kTolerance && inner.height - shared.height <= kTolerance;
}

// The letters without the room between lines.
Rect lettersOf(const Label& label) {
    const Label::Style& style = label.getStyle();
    const float line = style.lineHeight > 0 ? style.lineHeight : 1.55f * style.size;
    const Rect box = label.worldBox();
    const float scale = label.getContentSize().height > 0 ? box.height / label.getContentSize().height : 1;
    return Rect(box).centerExtend(0, -(line - style.size) * scale);
}

void collect(const Node& node, const Rect& clip, const Node* button, std::vector<Part>& parts) {
    if (!node.isVisible() || node.getOpacity() <= 0) return;
    const Rect inner = node.isClipping() ? common(clip, node.worldBox()) : clip;
    if (dynamic_cast<const Button*>(&node) || dynamic_cast<const TabButton*>(&node)) {
        button = &node;
        if (const Rect box = common(node.worldBox(), inner); isSeen(box)) parts.push_back({&node, box, {}, &node});
    }
    if (const auto* label = dynamic_cast<const Label*>(&node)) {
        const Rect box = common(lettersOf(*label), inner);
        if (isSeen(box)) parts.push_back({&node, box, label->getString(), button});
    }
    for (const auto& child : node.getChildren()) collect(*child, inner, button, parts);
}

std::string nameOf(const Part& part) {
    const std::string path = part.node->getPath();
    return part.text.empty() ? "button " + path : "text \"" + part.text + "\"" + (path.empty() ? "" : " of " + path);
}

}  // namespace

std::vector<std::string> findUntidy(const Node& root) {
    constexpr float kFar = 1e6f;
    std::vector<Part> parts;
    collect(root, {-kFar, -kFar, 2 * kFar, 2 * kFar}, nullptr, parts);
    std::vector<std::string> found;
    const bool hasSize = root.getContentSize() != Size{};
    for (size_t i = 0; i < parts.size(); ++i) {
        const Part& one = parts[i];
        if (hasSize && !holds(root.worldBox(), one.box)) found.push_back(nameOf(one) + " sticks out of the layout");
        if (!one.text.empty() && one.button && !holds(one.button->worldBox(), one.box))
            found.push_back(nameOf(one) + " sticks out of its button");
        for (size_t k = i + 1; k < parts.size(); ++k) {
            const Part& other = parts[k];
            if (!isSeen(common(one.box, other.box))) continue;
            if (one.button && one.button == other.button && (one.text.empty() || other.text.empty())) continue;
            // A text may lie on a button as a whole.
            if (one.text.empty() != other.text.empty() &&
                (one.text.empty() ? holds(one.box, other.box) : holds(other.box, one.box)))
                continue;
            found.push_back(nameOf(one) + " and " + nameOf(other) + " cover each other");
        }
    }
    return found;
}
