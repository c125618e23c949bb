#pragma once

#include <vector>

#include "platform/Node.h"

// Animates numbers that appear, rise and disappear. Numbers in quick succession move differently. A screen needs its
// own NumberAction and must call update() in every frame.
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
    // One entry for each number that appeared a short time ago: the seconds until it is forgotten. Bursts have their
    // own list.
    std::vector<float> m_actions, m_bursts;
};
