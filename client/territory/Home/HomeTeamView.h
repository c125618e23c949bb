/*
 * Redraws the strip from the managers' current state whenever a team or a match room changes. The
 * handlers ignore the event's arguments, so it doesn't matter in which order events arrive.
 */
#pragma once

#include "DrillGround/WarfareManager.h"
#include "Match/MatchManager.h"
#include "View.h"

// The strip that leads back to the player's team. When the team's fight is over, the view shows the fight.
class HomeTeamView : public View, public WarfareObserver, public MatchObserver {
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
    // This event concerns the end of the fight, not the strip, so it starts the wait again.
    void onExitInfo(int64_t) override { waitForBattle(); }
    void onGetMatchInfo() override { refreshCopyAchieve(); }
    void onRoomChanged() override { refreshCopyAchieve(); }

private:
    void refreshCopyAchieve();
    // Gets finished values, so match rooms and warfare teams share it.
    void show(const std::string& name, int people, int places, bool isComplete, bool isFighting);
    void fold();
    void waitForBattle();

    // Belongs to the layout and must outlive this view.
    Node& m_strip;
};
