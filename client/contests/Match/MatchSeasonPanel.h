#pragma once

#include "Dialog.h"
#include "Player/GamePlayer.h"

// What the player has done in the season: a drawer at the right of the match's panel.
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
