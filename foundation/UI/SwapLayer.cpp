/*
 * Turns a touch that rests on a list item into a drag that swaps it with another item. onBegan
 * finds the item under the finger and starts a timer that calls lift(); from then on m_held is set
 * and onMoved shifts that item. Both the end and the cancelling of a touch lead to drop(), which
 * stops the timer, swaps the two places and animates both items. Item positions count from 1, so 0
 * can mean none.
 */
#include "UI/SwapLayer.h"

#include <algorithm>
#include <utility>

#include "platform/ScrollView.h"

namespace {
constexpr float kRest = 0.25f;  // seconds until a resting finger picks up the item below it
constexpr float kFlight = 0.15f;
constexpr const char* kHold = "hold";

// Moves a node from this point to the place where the list has put it.
void fly(Node& node, Vec from) {
    const Vec place = node.getPosition();
    node.setPosition(from);
    node.runAction(moveTo(kFlight, place));
}
}  // namespace

SwapLayer& SwapLayer::addTo(ScrollView& scrollView, const Info& info) {
    return ListLayer::addTo<SwapLayer>(scrollView, info);
}

SwapLayer::SwapLayer(const Info& info) : ListLayer(info) {
    setTouch({
        .onEnded = [this](const Touch& touch) { drop(touch.location); },
        .onBegan =
            [this](const Touch& touch) {
                const int index = indexAt(touch.location);
                if (index > 0) setTimer(kRest, [this, index] { lift(index); }, kHold);
                return index > 0;
            },
        .onMoved =
            [this](const Touch& touch) {
                if (m_held) m_held->setPosition(m_held->getPosition() + wayBetween(touch.previous, touch.location));
            },
        .onCancelled = [this](const Touch& touch) { drop(touch.location); },
        .isScale = false,
    });
}

int SwapLayer::indexAt(Vec world) const {
    const auto& nodes = getAllViews();
    for (size_t i = 0; i < nodes.size(); ++i) {
        // The held item is skipped because it lies under the finger and would otherwise hide the
        // item it is dropped on.
        if (nodes[i] != m_held && nodes[i]->worldBox().isContainsPoint(world)) return static_cast<int>(i) + 1;
    }
    return 0;
}

void SwapLayer::lift(int index) {
    // The index dates from the start of the touch, and the list may have become shorter while the
    // timer ran.
    if (index > static_cast<int>(getAllViews().size())) return;
    m_held = getAllViews()[static_cast<size_t>(index - 1)];
    m_held->setLocalZOrder(1);
    m_held->setRotation(3);
    m_held->setScale(1.07f);
}

void SwapLayer::drop(Vec world) {
    removeTimer(kHold);
    // Must come before m_held is cleared, since indexAt() uses it to skip the dragged item.
    const int target = indexAt(world);
    const std::shared_ptr<Node> node = std::exchange(m_held, nullptr);
    const auto nodes = getAllViews();
    const auto place = std::ranges::find(nodes, node);
    if (place == nodes.end()) return;  // no item was picked up, or the list has changed meanwhile
    node->setLocalZOrder(0);
    node->setRotation(0);
    node->setScale(1);
    const int held = static_cast<int>(place - nodes.begin()) + 1;
    const Vec from = node->getPosition();
    if (target == 0) {
        swapNodes(held, held);  // puts the item back in its place
        return fly(*node, from);
    }
    Node& other = *nodes[static_cast<size_t>(target - 1)];
    // Read before swapNodes() assigns the new places, because fly() starts from the old ones.
    const Vec otherFrom = other.getPosition();
    swapNodes(held, target);
    fly(other, otherFrom);
    fly(*node, from);
    if (m_onSwap) m_onSwap(held, target);
}
