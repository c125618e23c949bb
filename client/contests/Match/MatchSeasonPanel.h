#pragma once

#include "Dialog.h"
#include "Player/GamePlayer.h"

// The player's results in the current season. The dialog slides in from the right.
class MatchSeasonPanel : public Dialog, public PlayerObserver {
public:
    MatchSeasonPanel() {
        fileName = "MenuScene/NodeUI/OurGrade";
        openAnimation = "open";
        closeAnimation = "close";
    }

    void onGetSeasonInfo(const msg::msgseasoninfo& info) override;

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { close(); }
};
