#pragma once

#include "platform/Node.h"

class BattlePerformer;

// The display above a troop: a flag with the hero's name, the number of soldiers, and the anger.
class TroopsInfo : public Node {
public:
    // `scale` is the size of the display; 1 is the size of the layout.
    TroopsInfo(const BattlePerformer& troops, float scale) : m_troops(troops), m_scale(scale) {}
    void init() override;
    void refresh(bool isInit = false);  // updates the number of soldiers
    void refreshAnger();

private:
    void showName();
    const BattlePerformer& m_troops;
    const float m_scale;
};
