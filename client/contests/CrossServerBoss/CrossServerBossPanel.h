#pragma once

#include "Base/SecondTick.h"
#include "CrossServerBoss/CrossServerBossManager.h"
#include "Dialog.h"

// The cross-server boss (跨服首领): the ranking of the damage, the rewards, and the button that opens the player's
// teams for the fight.
class CrossServerBossPanel : public Dialog, public CrossServerBossObserver {
public:
    explicit CrossServerBossPanel(Args = {}) { fileName = "MenuScene/NodeUI/CrossServerBoss"; }
    void onGetBossInfo() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void refreshTime();
    void fight();
    CrossServerBossState m_state = CrossServerBossManager::getTime().state;
    SecondTick m_tick{[this] { refreshTime(); }};
};
