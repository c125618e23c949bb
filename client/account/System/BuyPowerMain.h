/*
 * Declares the stamina purchase dialog, which redraws itself whenever it is told of a changed
 * player attribute.
 */
#pragma once

#include "Dialog.h"
#include "Player/GamePlayer.h"

// Buying stamina.
class BuyPowerMain : public Dialog, public PlayerObserver {
public:
    BuyPowerMain() { fileName = "MenuScene/NodeUI/BuyPowerMain"; }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
};
