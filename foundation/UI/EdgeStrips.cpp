/*
 * Keeps a list of the messages on screen and places all of them again whenever one is added. The
 * oldest come first, from the left in the lowest line. A message that disappears leaves its gap
 * until the next one arrives.
 */
#include "UI/EdgeStrips.h"

#include <algorithm>
#include <vector>

#include "Scene.h"
#include "platform/Application.h"

static std::weak_ptr<Node> g_edgePanel;

void keepEdgePanelFree(Node& panel) { g_edgePanel = panel.weak_from_this(); }

void addEdgeStrip(Scene& scene, std::shared_ptr<Node> strip, int order) {
    constexpr float kEdge = 2, kGap = 4;
    static std::vector<std::weak_ptr<Node>> shown;
    // Drops messages that are gone or belong to another scene. The loops below rely on this, as
    // they use the remaining nodes without a check.
    std::erase_if(shown, [&scene](const auto& one) {
        const auto node = one.lock();
        return !node || node->getParent() != &scene;
    });
    scene.addChild(strip, order);
    shown.push_back(strip);

    // Places the messages in lines from the bottom up, with as many in each line as fit.
    const Rect screen = Application::instance().visibleRect();
    std::vector<std::shared_ptr<Node>> line;
    float width = 0, bottom = screen.y + kEdge;
    const auto panel = g_edgePanel.lock();
    if (panel && panel->isVisible() && scene.getAllDialogs().empty()) bottom = panel->worldBox().getMaxY() + kGap;
    const auto place = [&] {
        // The width includes a gap after the last message, which mustn't count for centring.
        // Messages of 100 and 60 give a width of 168 and start 82 left of the middle.
        float left = screen.getCenterXY().x - (width - kGap) / 2, height = 0;
        for (const auto& node : line) {
            const Size size = node->getContentSize();
            const Vec anchor = node->getAnchorPoint();
            node->setPosition(left + anchor.x * size.width, bottom + anchor.y * size.height);
            left += size.width + kGap;
            height = std::max(height, size.height);
        }
        bottom += height + kGap;
        line.clear();
        width = 0;
    };
    for (const auto& one : shown) {
        const auto node = one.lock();
        const float step = node->getContentSize().width + kGap;
        // A message wider than the screen still gets a line, because an empty line is never
        // closed.
        if (!line.empty() && width + step > screen.width) place();
        line.push_back(node);
        width += step;
    }
    place();
}
