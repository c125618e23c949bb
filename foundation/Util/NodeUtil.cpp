/*
 * Dresses nodes with effects and red dots, wires button taps, lays out rows and fills or resizes
 * scroll views and panels. It keeps no state of its own: effects and dots that can be refreshed
 * are children with a fixed name, and a later call finds them by that name to update, hide or
 * remove them. Texts for scroll views are built as labels and put on one page, which replaces the
 * former content. Panel heights all come from one calculation, whether the caller counts rows or
 * passes a filled list.
 */
#include "Util/NodeUtil.h"

#include "Metadatas/Table.h"
#include "Scene.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/Grounds.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"

REGISTER_TABLE(EffectConfig);

namespace {
constexpr const char* kRedDot = "hongdian";

// Places a red dot at the upper right corner of its parent. It moves with the corner when the parent changes its size.
void placeRedDot(Node& dot, Vec offset = {}) {
    // Half the dot's size is taken off, so the dot sticks out: one that is 20 wide gets 4 - 10 =
    // -6 on the right.
    constexpr float kInside = 4;  // distance between the middle of the dot and the edges
    const Size size = dot.getContentSize();
    dot.setPlacement({.right = kInside - size.width / 2, .top = kInside - size.height / 2, .shift = offset});
}

// Looks at the node itself and then at all its descendants, however deep.
bool hasEmptyState(const Node& node) {
    return dynamic_cast<const EmptyState*>(&node) ||
           std::ranges::any_of(node.getChildren(), [](const auto& child) { return hasEmptyState(*child); });
}
}  // namespace

std::shared_ptr<Skeleton> createEffect(const std::string& name, EffectInfo info) {
    auto effect = std::make_shared<Skeleton>(name);
    effect->setMirrored(info.isMirrored);
    effect->setListener(std::move(info.listener));
    effect->play(info.action, info.isLoop);
    return effect;
}

Skeleton& playEffect(Node& parent, const std::string& name, Vec place, EffectInfo info, int order) {
    // Copied first, because `info` is moved away in the next line and its action is still needed
    // for the duration.
    const std::string action = info.action;
    Skeleton& effect = parent.add(createEffect(name, std::move(info)), order);
    effect.setPosition(place);
    // The effect removes itself 0.1 seconds after one run of the action, even if `info.isLoop` is
    // set. Don't keep the returned reference beyond that.
    effect.runAction(sequence(delay(effect.getDuration(action) + 0.1f), removeSelf()));
    return effect;
}

// Puts an effect around the middle of a node.
static void surround(Skeleton& effect, Size size) {
    effect.setPosition(size.width / 2, size.height / 2);
    effect.surround(size);
}

// Adds a looping effect in the middle of a node, with a name by which it can be found again.
static void addLoop(Node& node, const std::string& effect, const std::string& name, int order = 0) {
    Skeleton& loop = node.add(createEffect(effect, {.isLoop = true}), order);
    loop.setName(name);
    surround(loop, node.getContentSize());
}

// `name` is both the effect to load and the name of the child, so a node holds one effect of each
// name here. Calling it again with the same `show` neither adds a second one nor restarts the
// first.
void refreshEffect(Node& node, const std::string& name, bool show) {
    auto* old = dynamic_cast<Skeleton*>(node.getChildByName(name));
    if (!old && show) return addLoop(node, name, name);
    if (!old) return;
    if (!show) return old->removeFromParent();
    surround(*old, node.getContentSize());  // a town can have another building now
}

void showOrnament(bool show, Node& node, const std::string& name) {
    // A missing file counts as `show` being false, so an effect already there under this name is
    // removed.
    refreshEffect(node, name, show && Files::exists("figures/" + name + ".json"));
}

void createBoxEffect(bool show, Node& box, int style, bool isGray) {
    constexpr const char* kName = "boxEffect";
    // The old effect goes even if a new one follows: the child's name doesn't tell the style,
    // which may have changed. The loop therefore restarts with each call.
    if (Node* old = box.getChildByName(kName)) old->removeFromParent();
    if (show) addLoop(box, "BaoXiang" + std::to_string(style), kName, -1);
    box.setGray(isGray);
}

// Doesn't look for an existing dot, so a second call adds a second one; refreshRedDot() checks
// first. The dot gets an order above all present children and pops up from a tenth of its size.
Node& createRedDotTo(Node& parent) {
    auto dot = std::make_shared<ThemeBox>(Look::RedDot);
    dot->setName(kRedDot);
    dot->runAction(sequence(scaleTo(0, 0.1f), scaleTo(0.2f, 1).eased(Ease::BackOut)));
    parent.add(dot, parent.getMaxLocalZOrder() + 1);
    placeRedDot(*dot);
    return *dot;
}

// The dot is created when it is first shown and afterwards only hidden, not removed. A zero offset
// leaves it where it is.
void refreshRedDot(Node& node, bool show, Vec offset, float scale) {
    Node* dot = node.getChildByName(kRedDot);
    if (!dot && show) dot = &createRedDotTo(node);
    if (!dot) return;
    dot->setVisible(show);
    if (offset != Vec{}) placeRedDot(*dot, offset);
    if (scale == 1) return;
    // The pop-up animation of a new dot ends at scale 1 and would overwrite the scale set here.
    dot->stopAllActions();
    dot->setScale(scale);
}

// A hidden dot counts as none, because refreshRedDot() leaves it in the node.
bool hasRedDot(const Node& node) {
    const Node* dot = node.getChildByName(kRedDot);
    return dot && dot->isVisible();
}

// The reason is asked for now, for the look, and again at each tap. So a tap follows the current
// state even if the look is out of date.
void onTapIf(Button& button, std::function<std::string()> getRefusal, std::function<void()> act) {
    button.setEnabledLook(getRefusal().empty());
    button.onTap([getRefusal = std::move(getRefusal), act = std::move(act)] {
        if (const std::string reason = getRefusal(); !reason.empty())
            g_scene->showTips(reason);
        else
            act();
    });
}

void onDecision(Node& button, std::function<void()> decide) {
    button.onTap([decide = std::move(decide)] {
        Application::instance().input().clicks().renewButtons();
        decide();
    });
}

void hideNodeList(Node& parent, const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        if (Node* child = parent.find(name)) child->setVisible(false);
    }
}

void resetTexts(Node& node, const std::vector<std::string>& texts) {
    // Ends at the first missing number, so the labels must be numbered without gaps. With three
    // labels and two texts, text3 is hidden; texts beyond the last label are dropped.
    for (size_t i = 1;; ++i) {
        auto* label = node.find<Label>("text" + std::to_string(i));
        if (!label) return;
        label->setVisible(i <= texts.size());
        if (i <= texts.size()) label->setRichText(texts[i - 1]);
    }
}

void linearLayoutNodes(float gap, const std::vector<Node*>& nodes, float width, float startX) {
    // Starts at minus one gap, since n nodes have n - 1 gaps between them: widths 30 and 50 with a
    // gap of 10 give 90. In a `width` of 200 the row then begins at 55.
    float total = -gap;
    for (const Node* node : nodes) total += node->getBoundingBox().width + gap;
    float x = width > 0 ? (width - total) / 2 : startX;
    for (Node* node : nodes) {
        const Rect box = node->getBoundingBox();
        // Shifts the node by the distance from its box's left edge to `x`, so its anchor point
        // doesn't matter. With the position 27, the box at 12 and `x` at 55, it moves to 70.
        node->setPositionX(node->getPosition().x + x - box.x);
        x += box.width + gap;
    }
}

namespace {
constexpr float kTextMargin = 14;

void fillWithTexts(ScrollView& view, std::initializer_list<std::shared_ptr<Label>> texts, float width) {
    Size size{view.getContentSize().width, 0};
    // The tallest text decides the height of the page, plus a margin above and below.
    for (const auto& text : texts) size.height = std::max(size.height, text->getContentSize().height + 2 * kTextMargin);
    auto page = std::make_shared<Node>();
    page->setContentSize(size);
    for (const auto& text : texts) {
        const bool isAtRight = text->getStyle().align == Label::Align::Right;
        // Each text hangs from its top corner, right or left by its alignment, so that the first
        // lines are level.
        text->setAnchorPoint({isAtRight ? 1.f : 0.f, 1});
        page->add(text).setPosition(kTextMargin + (isAtRight ? width : 0), size.height - kTextMargin);
    }
    view.clear();
    view.pushNode(page, size);
    view.scrollToTop();
}

// Without a given width, a view 300 wide leaves 300 - 2 * 14 = 272 for the text.
float textWidthIn(const ScrollView& view, float width) {
    return width > 0 ? width : view.getContentSize().width - 2 * kTextMargin;
}
}  // namespace

void resetScoolSize(ScrollView& view, const std::string& richText, float width) {
    width = textWidthIn(view, width);
    auto text = std::make_shared<Label>(std::string(), Label::Style{.size = 20, .width = width});
    text->setRichText(richText);
    fillWithTexts(view, {text}, width);
}

void resetScoolSize(ScrollView& view, const std::string& names, const std::string& values, float width) {
    // Here the width only says where the right edge of the values is; it isn't passed to the
    // labels.
    width = textWidthIn(view, width);
    auto left = std::make_shared<Label>(std::string(), Label::Style{.size = 20});
    auto right = std::make_shared<Label>(std::string(), Label::Style{.size = 20, .align = Label::Align::Right});
    left->setRichText(names);
    right->setRichText(values);
    fillWithTexts(view, {left, right}, width);
}

void fitToItem(ScrollView& view) {
    // The height of the content's upper edge above the lower edge of the view. Keeping it keeps
    // the scroll position: with a length of 500 at y = -200 it is 300, and a new length of 650
    // then needs y = -350.
    const float scrolled = view.getInnerSize().height + view.getInnerPosition().y;
    // The view must have an item. This copy of the pointer keeps the item alive while the view is
    // cleared, and its name is put back after the push.
    const std::shared_ptr<Node> item = view.getItems().front();
    const std::string name = item->getName();
    view.clear(false);
    view.pushNode(item);
    item->setName(name);
    view.setInnerPosition({0, scrolled - view.getInnerSize().height});
}

void fitToRows(Node& panel, float around, float rowStep, size_t rows) {
    constexpr float kMax = 508, kEmpty = 260;
    // With 100 around and three rows of 60, the panel is 280 high, or 360 if it has an EmptyState.
    // Eight such rows would need 580 and are cut to 508.
    const float least = rows == 0 || hasEmptyState(panel) ? kEmpty : 0;
    const float list = std::max(least, rowStep * static_cast<float>(rows));
    panel.setContentSize({panel.getContentSize().width, std::min(kMax, around + list)});
}

void fitToList(Node& panel, const ScrollView& list) {
    // Measured from the current sizes. If the list didn't stretch with the panel, this difference
    // would change with every call.
    const float around = panel.getContentSize().height - list.getContentSize().height;
    // The whole length is passed as a single row; an empty list has 0 rows and so gets the height
    // for the empty text.
    fitToRows(panel, around, list.getLength(), list.isEmpty() ? 0 : 1);
}
