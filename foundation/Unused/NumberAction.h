#pragma once

#include <vector>

#include "platform/Node.h"

// Animates numbers that appear, rise and disappear. Numbers in quick succession start higher, so that they don't cover
// each other. Each screen has a NumberAction of its own and calls update() in every frame.
class NumberAction {
public:
    enum class Style {
        kLight = 1,
        kHeavy = 2,
        kBurst = 3
    };
    // The label must already be in its place. It is removed at the end of the animation.
    void runAction(Node& label, Style style);
    void update(float dt);

private:
    // The remaining seconds of the labels that make a new label start higher. Bursts are counted separately.
    std::vector<float> m_actions, m_bursts;
};
