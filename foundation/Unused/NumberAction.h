#pragma once

#include <vector>

#include "platform/Node.h"

// Numbers that pop up, rise and vanish. Those that come in quick succession start higher, so that none covers another.
// One animator serves one screen, whose owner calls update() every frame.
class NumberAction {
public:
    enum class Style {
        kLight = 1,
        kHeavy = 2,
        kBurst = 3
    };
    // The label stands in its place already; the animation removes it at its end.
    void runAction(Node& label, Style style);
    void update(float dt);

private:
    // How long each label still counts; bursts have a count of their own.
    std::vector<float> m_actions, m_bursts;
};
