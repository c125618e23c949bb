#pragma once

#include "View.h"
#include "Warfare/WarfareManager.h"

// The strip of an overlay that leads back to the player's team. When its fight is over, that is shown.
class HomeTeamView : public View, public WarfareObserver {
public:
    explicit HomeTeamView(Node& strip) : m_strip(strip) {}
    void onEnter() override;

    void onGetMyTeamInfo() override { refreshCopyAchieve(); }
    void onChangeTeamOwner() override { refreshCopyAchieve(); }
    void onCreateTeam() override { refreshCopyAchieve(); }
    void onGetWarfareTabData() override { refreshCopyAchieve(); }
    void onFightStateChange() override { refreshCopyAchieve(); }
    void onJoinMatchTeam() override { refreshCopyAchieve(); }
    void onExitTowerTeam() override { refreshCopyAchieve(); }
    void onBossTeamRemove() override { refreshCopyAchieve(); }
    void onExitInfo(int64_t endTime) override;

private:
    void refreshCopyAchieve();
    void fold();

    Node& m_strip;
};
