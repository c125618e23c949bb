#include <algorithm>
#include <functional>

#include "NodeView.h"
#include "Scene.h"
#include "platform/Application.h"
#include "platform/Label.h"

// A notice near the top of the screen. Its text moves once through a strip.
class BroadcastView : public NodeView {
public:
    explicit BroadcastView(std::string text);
    void setFinishHandler(std::function<void()> handler) { m_onFinish = std::move(handler); }

protected:
    void initNode() override;

private:
    std::string m_text;
    std::function<void()> m_onFinish;
};

BroadcastView::BroadcastView(std::string text) : m_text(std::move(text)) { fileName = "Common/NodeUI/BroadcastView"; }

// Returns the place for the notice: the node "broadcast" of the HomeUI, or else the top centre of the screen.
static Rect roomForNews() {
    if (const Node* room = g_scene->find("sceneUI.broadcast")) return room->worldBox();
    constexpr float kSide = 200, kAbove = 46;
    const Rect screen = Application::instance().visibleRect();
    return {screen.x + kSide, screen.y, screen.width - 2 * kSide, screen.height - kAbove};
}

void BroadcastView::initNode() {
    constexpr float kSpeed = 100;  // design units per second
    const Rect place = roomForNews();
    setContentSize({std::min(getContentSize().width, place.width), getContentSize().height});
    setAnchorPoint({0.5f, 1});
    setPosition(place.getCenterXY().x, place.getMaxY());
    Node& strip = need("strip");
    auto label = std::make_shared<Label>(std::string());
    label->setRichText(m_text);
    label->setAnchorPoint({0, 0.5f});
    const Size room = strip.getContentSize();
    const float way = room.width + label->getContentSize().width;
    strip.add(label).setPosition(room.width, room.height / 2);
    label->runAction(sequence(moveBy(way / kSpeed, {-way, 0}), call([this] {
                                  if (m_onFinish) m_onFinish();
                              })));
}

static const bool broadcastRegistered = (
    Scene::views().noticeBoard =
        [](const std::string& text, int, SceneViews::Finished finished) {
            auto board = create<BroadcastView>(text);
            board->setFinishHandler(std::move(finished));
            return board;
        },
    true);
