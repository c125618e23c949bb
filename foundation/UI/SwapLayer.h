#pragma once

#include "UI/ListLayer.h"

// A list whose items the player can swap: he holds an item for a moment, drags it and drops it on another one. If the
// finger moves immediately, the list scrolls.
class SwapLayer : public ListLayer {
public:
    static SwapLayer& addTo(ScrollView& scrollView, const Info& info);
    explicit SwapLayer(const Info& info);
    // Sets a function that is called with the positions of the swapped items, from 1.
    void setSwapHandler(std::function<void(int index1, int index2)> handler) { m_onSwap = std::move(handler); }

    bool isDragTarget() const override { return true; }
    bool wantsDrag(const Touch&) const override { return m_held != nullptr; }

private:
    int indexAt(Vec world) const;  // 0 if there is no item
    void lift(int index);
    void drop(Vec world);

    std::function<void(int, int)> m_onSwap;
    std::shared_ptr<Node> m_held;
};
