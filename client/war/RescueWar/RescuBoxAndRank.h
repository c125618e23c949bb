#pragma once

#include "NodeView.h"
#include "RescueWar/RescueBoxManager.h"
#include "TabGroup.h"
#include "WarMap/WarMap.h"

class RescueRankRow;

// Shows the player's kills, the box for them, three rankings and the phase of the rescue war. It has no layout of its
// own, but fills nodes in the layout of RescueEmperorUI.
class RescuBoxAndRank : public NodeView, public RescueBoxObserver, public WarMapObserver {
public:
    explicit RescuBoxAndRank(Node& ui) : m_ui(ui) {}
    void onEnter() override;
    void onGetBoxReward() override { refreshBoxState(); }
    void onGetRankInfor() override { refreshRankItem(); }
    void onGetLegionMapInfo() override { refreshTimeTip(); }
    void onLegionMapStartFight() override;

protected:
    void initNode() override;
    void refreshNode() override;

private:
    void refreshBoxState();
    void refreshRankItem();
    void refreshTimeTip();

    Node& m_ui;
    TabGroup<RescueBox> m_tabs;
    RescueRankRow* m_mine = nullptr;
};
