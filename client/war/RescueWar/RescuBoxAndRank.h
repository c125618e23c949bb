#pragma once

#include "NodeView.h"
#include "RescueWar/RescueBoxManager.h"
#include "TabGroup.h"
#include "WarMap/WarMap.h"

class RescueRankRow;

// Kills over the map of the rescue war: the box that they fill, three rankings, and the phase in which the war is. It
// fills the places that the overlay's layout has for them.
class RescuBoxAndRank : public NodeView, public RescueBoxObserver, public WarMapObserver {
public:
    void onEnter() override;
    void onGetBoxReward() override { refreshBoxState(); }
    void onGetRankInfor() override { refreshRankItem(); }
    void onGetLegionMapInfo() override { refreshTimeTip(); }
    void onLegionMapStartFight() override;

protected:
    void initNode() override;
    void refreshNode() override;

private:
    Node& ui() const { return *getParent(); }
    void refreshBoxState();
    void refreshRankItem();
    void refreshTimeTip();

    TabGroup<RescueBox> m_tabs;
    RescueRankRow* m_mine = nullptr;
};
