#pragma once

#include "UI/ListLayer.h"

// A list whose nodes the player can exchange: he rests a finger on one, drags it and drops it on another. A finger that
// moves at once scrolls, as ever.
class SwapLayer : public ListLayer {
public:
    static SwapLayer& addTo(ScrollView& scrollView, const Info& info);
    explicit SwapLayer(const Info& info);
    // Hears which two have changed places, counted from 1.
    void setSwapHandler(std::function<void(int index1, int index2)> handler) { m_onSwap = std::move(handler); }

    bool isDragTarget() const override { return true; }
    bool wantsDrag(const Touch&) const override { return m_held != nullptr; }

private:
    int indexAt(Vec world) const;  // 0: none
    void lift(int index);
    void drop(Vec world);

    std::function<void(int, int)> m_onSwap;
    std::shared_ptr<Node> m_held;
};
