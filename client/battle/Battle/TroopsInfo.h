#pragma once

#include "platform/Node.h"

class BattlePerformer;

// What stands over a troop: the flag with its hero's name, how many men are left, and its anger.
class TroopsInfo : public Node {
public:
    // `scale`: of the layout. Texts are drawn in that size, since they would blur if they were scaled.
    TroopsInfo(const BattlePerformer& troops, float scale) : m_troops(troops), m_scale(scale) {}
    void init() override;
    void refresh(bool isInit = false);  // the men
    void refreshAnger();

private:
    void showName();
    const BattlePerformer& m_troops;
    const float m_scale;
};
