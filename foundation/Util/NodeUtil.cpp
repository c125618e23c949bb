#include "Util/NodeUtil.h"

#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Theme.h"

REGISTER_TABLE(EffectConfig);

namespace {
constexpr const char* kRedDot = "hongdian";

Vec cornerOf(const Node& node) {
    const Size size = node.getContentSize();
    return {size.width - 4, size.height - 4};
}
}  // namespace

std::shared_ptr<Skeleton> createEffect(const std::string& name, EffectInfo info) {
    auto effect = std::make_shared<Skeleton>(name);
    effect->setMirrored(info.isMirrored);
    effect->setListener(std::move(info.listener));
    effect->play(info.action, info.isLoop);
    return effect;
}

// An effect that goes on in the middle of a node, under a name by which it is found again.
static Skeleton& addLoop(Node& node, const std::string& effect, const std::string& name, int order = 0) {
    Skeleton& loop = node.add(createEffect(effect, {.isLoop = true}), order);
    loop.setName(name);
    const Size size = node.getContentSize();
    loop.setPosition(size.width / 2, size.height / 2);
    return loop;
}

void refreshEffect(Node& node, const std::string& name, bool show) {
    Node* old = node.getChildByName(name);
    if (show == (old != nullptr)) return;
    if (old) return old->removeFromParent();
    addLoop(node, name, name);
}

void showOrnament(bool show, Node& node, const std::string& name) {
    refreshEffect(node, name, show && Files::exists("figures/" + name + ".json"));
}

void createBoxEffect(bool show, Node& box, int style, bool isGray) {
    constexpr const char* kName = "boxEffect";
    if (Node* old = box.getChildByName(kName)) old->removeFromParent();
    if (show) addLoop(box, "BaoXiang" + std::to_string(style), kName, -1).setGray(isGray);
}

Node& createRedDotTo(Node& parent) {
    auto dot = std::make_shared<ThemeBox>(Look::RedDot);
    dot->setName(kRedDot);
    dot->setPosition(cornerOf(parent));
    dot->runAction(sequence(scaleTo(0, 0.1f), scaleTo(0.2f, 1).eased(Ease::BackOut)));
    return parent.add(dot, parent.getMaxLocalZOrder() + 1);
}

void refreshRedDot(Node& node, bool show, Vec offset, float scale) {
    Node* dot = node.getChildByName(kRedDot);
    if (!dot && show) dot = &createRedDotTo(node);
    if (!dot) return;
    dot->setVisible(show);
    if (offset != Vec{}) dot->setPosition(cornerOf(node) + offset);
    if (scale == 1) return;
    dot->stopAllActions();
    dot->setScale(scale);
}

bool hasRedDot(const Node& node) {
    const Node* dot = node.getChildByName(kRedDot);
    return dot && dot->isVisible();
}

void hideNodeList(Node& parent, const std::vector<std::string>& names) {
    for (const std::string& name : names) parent.need(name).setVisible(false);
}

void resetTexts(Node& node, const std::vector<std::string>& texts) {
    for (size_t i = 1;; ++i) {
        auto* label = node.find<Label>("text" + std::to_string(i));
        if (!label) return;
        label->setVisible(i <= texts.size());
        if (i <= texts.size()) label->setRichText(texts[i - 1]);
    }
}

void linearLayoutNodes(float gap, const std::vector<Node*>& nodes, float width, float startX) {
    float total = -gap;
    for (const Node* node : nodes) total += node->getBoundingBox().width + gap;
    float x = width > 0 ? (width - total) / 2 : startX;
    for (Node* node : nodes) {
        const Rect box = node->getBoundingBox();
        node->setPositionX(node->getPosition().x + x - box.x);
        x += box.width + gap;
    }
}

void resetScoolSize(ScrollView& view, const std::string& richText, float width) {
    constexpr float kMargin = 14;
    const float room = view.getContentSize().width;
    auto label = std::make_shared<Label>(std::string(),
                                         Label::Style{.size = 20, .width = width > 0 ? width : room - 2 * kMargin});
    label->setRichText(richText);
    const Size size{room, label->getContentSize().height + 2 * kMargin};
    auto page = std::make_shared<Node>();
    page->setContentSize(size);
    label->setAnchorPoint({0, 1});
    page->add(label).setPosition(kMargin, size.height - kMargin);
    view.clear();
    view.pushNode(page, size);
    view.scrollToTop();
}
