/*
 * Checks a tree of nodes for faults in its arrangement and returns them as messages.
 * findLayoutProblems() flattens the tree with collect() into a list of clipped areas, then tests
 * each area on its own and against the later ones. findUntappableButtons() walks the tree with
 * collectDeaf() and asks findTouched(), starting at the root, which node a touch in the middle of
 * a button reaches. Both walks leave out invisible and fully transparent nodes with their
 * children, and pass down a clip area that is narrowed at each clipping node.
 */
#include "platform/LayoutCheck.h"

#include <algorithm>

#include "platform/Flow.h"
#include "platform/Label.h"
#include "platform/NodeTree.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

namespace {

constexpr float kTolerance = 2;

// The visible area of a text, of a button, or of a row, column or grid.
struct Part {
    enum Kind {
        Text,
        Touch,
        Group
    } kind;
    const Node* node;
    Rect box;
    const Node* button;  // the button that contains the part, or the button itself; null for others
};

// If the boxes are apart, the width or height is negative: x from 0 to 10 and from 15 to 20 gives
// 10 - 15 = -5. isSeen() then returns false without a special case.
Rect common(const Rect& a, const Rect& b) {
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::min(a.getMaxX(), b.getMaxX()) - x, std::min(a.getMaxY(), b.getMaxY()) - y};
}
bool isSeen(const Rect& box) { return box.width > kTolerance && box.height > kTolerance; }
// What sticks out on opposite sides is added up. An inner box from -1 to 101 shares 100 of its 102
// with an outer one from 0 to 100 and still fits; from -2 to 101, 3 are missing and it doesn't.
bool holds(const Rect& outer, const Rect& inner) {
    const Rect shared = common(outer, inner);
    return inner.width - shared.width <= kTolerance && inner.height - shared.height <= kTolerance;
}

// Returns the area of the letters, without the free space above the first line and below the last one.
Rect lettersOf(const Label& label) {
    const Label::Style& style = label.getStyle();
    const float line = style.lineHeight > 0 ? style.lineHeight : 1.55f * style.size;
    const Rect box = label.worldBox();
    // The style counts in the label's own units, the box in world units. A label 40 high that
    // appears 20 high gives 0.5; one without height takes 1, which avoids a division by zero.
    const float scale = label.getContentSize().height > 0 ? box.height / label.getContentSize().height : 1;
    return Rect(box).centerExtend(0, -(line - style.size) * scale);
}

void collect(const Node& node, const Rect& clip, const Node* button, std::vector<Part>& parts) {
    if (!node.isVisible() || node.getOpacity() <= 0) return;
    // Rows that are scrolled out of a list are cut away here, so they can't be reported as
    // covering something outside the list.
    const Rect inner = node.isClipping() ? common(clip, node.worldBox()) : clip;
    const auto add = [&](Part::Kind kind, const Rect& box) {
        if (const Rect seen = common(box, inner); isSeen(seen)) parts.push_back({kind, &node, seen, button});
    };
    if (dynamic_cast<const Button*>(&node) || dynamic_cast<const TabButton*>(&node)) {
        // Must come before add(), which captures `button` by reference: the part of a button then
        // names itself as its button, and the children inherit it.
        button = &node;
        add(Part::Touch, node.worldBox());
    } else if (const auto* label = dynamic_cast<const Label*>(&node)) {
        if (label->getShownText().find_first_not_of(' ') != std::string::npos) add(Part::Text, lettersOf(*label));
    } else if (dynamic_cast<const Flow*>(&node)) {
        add(Part::Group, node.worldBox());
    }
    for (const auto& child : node.getChildren()) collect(*child, inner, button, parts);
}

std::string nameOf(const Part& part) {
    const std::string path = part.node->getPath();
    if (part.kind == Part::Touch) return "button " + path;
    if (part.kind == Part::Group) return "group " + path;
    return "text \"" + static_cast<const Label*>(part.node)->getString() + "\"" + (path.empty() ? "" : " of " + path);
}

bool coverEachOther(const Part& one, const Part& other) {
    if (one.kind == Part::Group || other.kind == Part::Group || !isSeen(common(one.box, other.box))) return false;
    if (one.kind == other.kind) return true;
    const Part& text = one.kind == Part::Text ? one : other;
    const Part& button = one.kind == Part::Text ? other : one;
    // A text can be completely on a button. findLayoutProblems() checks the texts that belong to the button.
    return text.button != button.node && !holds(button.box, text.box);
}

// True if a part of the text is to the left or right of the vertical list that contains it. The player can't scroll it
// into view.
bool isCutOff(const Node& text) {
    for (const Node* around = text.getParent(); around; around = around->getParent()) {
        const auto* list = dynamic_cast<const ScrollView*>(around);
        if (!list) continue;
        // Takes the whole box of the label. The box in Part is already cut to the list, so the
        // missing side would no longer show in it.
        const Rect box = text.worldBox(), room = list->worldBox();
        return list->getDirection() == ScrollView::Direction::Vertical &&
               common(box, room).width < box.width - kTolerance;
    }
    return false;
}

bool isButton(const Node& node) {
    return dynamic_cast<const Button*>(&node) || dynamic_cast<const TabButton*>(&node) ||
           dynamic_cast<const EntryButton*>(&node) || dynamic_cast<const CheckBox*>(&node) ||
           dynamic_cast<const ButtonFace*>(&node);
}

// True for an arrow of a ScrollView. It may cover buttons, because the player can scroll them into view.
bool isArrow(const Node& node) {
    const auto* fade = dynamic_cast<const ThemeBox*>(node.getParent());
    return fade && dynamic_cast<const ScrollView*>(fade->getParent());
}

void collectDeaf(const Node& node, const Rect& clip, const Node& root, std::vector<std::string>& found) {
    if (!node.isVisible() || node.getOpacity() <= 0) return;
    const Rect inner = node.isClipping() ? common(clip, node.worldBox()) : clip;
    const Vec point = node.worldBox().getCenterXY();
    // Just the middle is tested. If it is scrolled out of view, the button isn't reported and the
    // walk goes on to its children.
    if (isButton(node) && inner.isContainsPoint(point)) {
        const Node* touched = findTouched(root, point, node);
        // A touch that lands on a node inside the button, or on one around it, counts as reaching
        // the button. Only a node from another branch is a cover.
        if (!touched)
            found.push_back("button " + node.getPath() + " takes no touch");
        else if (!isInside(*touched, node) && !isInside(node, *touched) && !isArrow(*touched))
            found.push_back("button " + node.getPath() + " lies under " + touched->getPath());
        return;
    }
    for (const auto& child : node.getChildren()) collectDeaf(*child, inner, root, found);
}

constexpr float kFar = 1e6f;
constexpr Rect kEverywhere{-kFar, -kFar, 2 * kFar, 2 * kFar};

}  // namespace

const Node* findTouched(const Node& node, Vec point, const Node& wanted) {
    if (!node.isVisible() || (node.isClipping() && !node.worldBox().isContainsPoint(point))) return nullptr;
    const auto& children = node.getChildren();
    // Later children are asked first, and children before the node itself, so the first hit hides
    // the others.
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        if (const Node* found = findTouched(**child, point, wanted)) return found;
    }
    if (!node.isTouched(point)) return nullptr;
    const TouchHandler* touch = node.getTouch();
    const bool isRelated = isInside(wanted, node) || isInside(node, wanted);
    // Returning null for a handler that lets touches pass makes the caller go on with the sibling
    // below. Without that, such a node would be reported as covering `wanted`.
    return node.getTouches() || (touch && (touch->isSwallow || isRelated)) ? &node : nullptr;
}

std::vector<std::string> findUntappableButtons(const Node& root) {
    std::vector<std::string> found;
    collectDeaf(root, kEverywhere, root, found);
    return found;
}

std::vector<std::string> findLayoutProblems(const Node& root) {
    std::vector<Part> parts;
    collect(root, kEverywhere, nullptr, parts);
    std::vector<std::string> found;
    for (size_t i = 0; i < parts.size(); ++i) {
        const Part& part = parts[i];
        if (root.getContentSize() != Size{} && !holds(root.worldBox(), part.box))
            found.push_back(nameOf(part) + " sticks out of the layout");
        if (part.kind == Part::Text && part.button && !holds(part.button->worldBox(), part.box))
            found.push_back(nameOf(part) + " sticks out of its button");
        if (part.kind == Part::Text && isCutOff(*part.node)) found.push_back(nameOf(part) + " is cut off by its list");
        // Starting at i + 1 tests each pair once: three parts give 0-1, 0-2 and 1-2.
        for (size_t k = i + 1; k < parts.size(); ++k) {
            if (coverEachOther(part, parts[k]))
                found.push_back(nameOf(part) + " and " + nameOf(parts[k]) + " cover each other");
        }
    }
    return found;
}
