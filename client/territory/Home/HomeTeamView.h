#pragma once

#include "DrillGround/WarfareManager.h"
#include "View.h"

// The strip of an overlay that leads back to the player's team. When its fight is over, that is shown.
class HomeTeamView : public View, public WarfareObserver {
public:
    explicit HomeTeamView(Node& strip) : m_strip(strip) {}
    void onEnter() override;

    void onGetMyTeamInfo(TeamType) override { refreshCopyAchieve(); }
    void onChangeTeamOwner() override { refreshCopyAchieve(); }
    void onCreateTeam(TeamType, int64_t) override { refreshCopyAchieve(); }
    void onGetWarfareTabData(WarfareStep, bool) override { refreshCopyAchieve(); }
    void onFightStateChange() override { refreshCopyAchieve(); }
    void onJoinMatchTeam(TeamType) override { refreshCopyAchieve(); }
    void onExitTowerTeam(TeamType, const WarfareRole&, bool) override { refreshCopyAchieve(); }
    void onBossTeamRemove() override { refreshCopyAchieve(); }
    void onExitInfo(int64_t) override { waitForBattle(); }

private:
    void refreshCopyAchieve();
    void fold();
    void waitForBattle();

    Node& m_strip;
};
