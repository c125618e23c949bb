#pragma once

#include "Dialog.h"
#include "Rank/RankManager.h"

// The fifty lords with the highest tiers. The dialog slides in from the left.
class MatchRankListPanel : public Dialog, public RankObserver {
public:
    MatchRankListPanel() {
        fileName = "MenuScene/NodeUI/RankingList";
        openAnimation = "open";
        closeAnimation = "close";
    }

    void onGetRankListInfo(const msg::msgs11600& reply) override;

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { close(); }
};
