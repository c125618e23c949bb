#include "platform/Grounds.h"

#include <algorithm>

#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/ThemePictures.h"

namespace {

std::shared_ptr<ScrollView> listIn(const Node& parent) {
    for (const auto& child : parent.getChildren()) {
        if (auto list = std::dynamic_pointer_cast<ScrollView>(child)) return list;
    }
    return nullptr;
}

// True if the view scrolls a text, such as the description of an item, and not a list.
bool isText(const ScrollView& view) {
    const auto& items = view.getItems();
    if (items.size() != 1 || items.front()->getChildren().empty()) return false;
    return dynamic_cast<const Label*>(items.front()->getChildren().front().get()) != nullptr;
}

// Returns the largest distance between the bottom of the panel and the last row of a visible list in `node` that ends
// early. Returns 0 if there is no such list, and kHasBoat if `node` contains a visible EmptyState.
constexpr float kHasBoat = 10'000;
float freeRoomIn(const Node& node, const Node& panel) {
    if (!node.isVisible() || node.getChildren().empty()) return 0;
    if (dynamic_cast<const EmptyState*>(&node)) return kHasBoat;
    if (const auto* list = dynamic_cast<const ScrollView*>(&node)) {
        const float end = list->getContentSize().height - list->getLength();
        const bool isList = list->getDirection() == ScrollView::Direction::Vertical && !isText(*list);
        if (!isList || list->isEmpty() || end <= 0) return 0;
        return panel.convertToNodeSpace(list->convertToWorldSpace({0, end})).y;
    }
    float most = 0;
    for (const auto& child : node.getChildren()) most = std::max(most, freeRoomIn(*child, panel));
    return most;
}

// The mountains behind the hills of a panel. They are visible while a list on the panel ends early, and as high as the
// free room allows.
class Mountains : public Art {
public:
    Mountains() : Art("lacquer-peaks") {
        setName("mountains");
        setVisible(false);
        scheduleUpdate();
    }

protected:
    void update(float) override {
        constexpr float kLeast = 150, kAbove = 16;
        const Node& panel = *getParent()->getParent();
        const float room = freeRoomIn(*panel.getParent(), panel);
        setVisible(room >= kLeast && room < kHasBoat);
        // In a low room, the feet of the mountains are below the panel.
        setPlacement({.right = 0, .bottom = std::min(0.f, room - kAbove - getContentSize().height)});
    }
};

}  // namespace

Panel::Panel(Size size) : ThemeBox(Look::Panel, size) {
    constexpr float kRim = 6;
    auto& inner = add(std::make_shared<Node>());
    inner.setClipping(true);
    inner.setPlacement({.left = kRim, .right = kRim, .top = kRim, .bottom = kRim});
    inner.add(std::make_shared<Mountains>());
    // Hills at the bottom. A narrow panel cuts off their left side.
    inner.add(std::make_shared<Art>("lacquer")).setPlacement({.right = 0, .bottom = 0});
}

Rect Tray::getGround() const {
    const Size size = getContentSize();
    const auto list = listIn(*this);
    if (!list || list->getDirection() == ScrollView::Direction::Horizontal) return {0, 0, size.width, size.height};
    const float around = size.height - list->getContentSize().height;
    const float height = list->isEmpty() ? 0 : std::min(size.height, list->getLength() + around);
    return {0, size.height - height, size.width, height};
}

void Segments::draw(Renderer& renderer, const DrawState& state) {
    constexpr float kRim = 2;
    const Size size = getContentSize();
    m_track->setContentSize({size.width + 2 * kRim, size.height + 2 * kRim});
    m_track->setPosition(size.width / 2, size.height / 2);
    m_track->visit(renderer, state);
}

DrawnGround::DrawnGround(std::string key, Paint paint, Size size, float margin)
    : m_key(std::move(key)), m_paint(std::move(paint)), m_margin(margin), m_ground(std::make_shared<Sprite>()) {
    setAnchorPoint({0.5f, 0.5f});
    addChild(m_ground);
    DrawnGround::setContentSize(size);
}

void DrawnGround::setPaint(std::string key, Paint paint) {
    m_key = std::move(key);
    m_paint = std::move(paint);
    setContentSize(getContentSize());
}

void DrawnGround::setContentSize(Size size) {
    Node::setContentSize(size);
    if (size.width <= 0 || size.height <= 0) return;
    m_ground->setTexture(picture(keyOf(m_key.c_str(), size.width, size.height), size, m_margin,
                                 [size, paint = m_paint](Canvas& canvas) { paint(canvas, size); }));
    m_ground->setPosition(size.width / 2, size.height / 2);
}

// ---------------------------------------------------------------- an empty list

EmptyState::EmptyState(std::string text, std::string note, std::string list) : m_listName(std::move(list)) {
    constexpr Size kSize{400, 196};
    constexpr float kBoat = 82;  // distance from the top to the middle of the boat
    setAnchorPoint({0.5f, 0.5f});
    setContentSize(kSize);
    add(std::make_shared<Art>("boat")).setPosition(kSize.width / 2, kSize.height - kBoat);
    const auto write = [&](const char* name, std::string words, const Label::Style& style, float belowBoat) {
        auto& label = add(std::make_shared<Label>(std::move(words), style));
        label.setName(name);
        label.setAnchorPoint({0.5f, 0.5f});
        label.setPosition(kSize.width / 2, kSize.height - kBoat - belowBoat);
    };
    write("text", std::move(text), {.font = Font::K, .size = 22}, 76);
    write("note", std::move(note), {.size = 16, .color = "New3"}, 104);
}

void EmptyState::onEnter() {
    if (!getParent()) return;
    Node* around = getParent();
    std::shared_ptr<ScrollView> list;
    if (m_listName.empty()) {
        list = listIn(*around);
        for (const auto& neighbour : around->getChildren()) {
            if (!list && dynamic_cast<Tray*>(neighbour.get())) list = listIn(*neighbour);
        }
    } else {
        while (!around->find(m_listName) && around->getLayoutName().empty() && around->getParent())
            around = around->getParent();
        list = std::dynamic_pointer_cast<ScrollView>(around->need<ScrollView>(m_listName).shared_from_this());
    }
    m_list = list;
    if (!list) return;
    setVisible(false);
    scheduleUpdate();
}

void EmptyState::update(float) {
    constexpr float kPatience = 0.25f;  // avoids a short flash while a list is being filled again
    const auto list = m_list.lock();
    if (!list || list->isEmpty() == isVisible()) return;
    setVisible(list->isEmpty());
    stopAllActions();
    setOpacity(0);
    runAction(sequence(delay(kPatience), fadeTo(0.12f, 255)));
}
