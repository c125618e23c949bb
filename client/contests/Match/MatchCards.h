#pragma once

#include "Match/MatchManager.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"

// What several screens of the ranked match show, in layouts as <MatchTierCard/> and <MatchSeasonCard/>.

// The player's place on the ladder.
class MatchTierCard : public NodeView, public MatchObserver {
public:
    MatchTierCard() { fileName = "MenuScene/NodeUI/MatchTierCard"; }
    void onEnter() override;

    void onGetMatchInfo() override { refreshNode(); }
    void onMatchRankLvChanged(int /*old*/, int /*now*/) override { refreshNode(); }

protected:
    void refreshNode() override;
};

// The season: its end, its goal, and what the player's highest tier in it is worth.
class MatchSeasonCard : public NodeView, public MatchObserver, public PlayerObserver {
public:
    MatchSeasonCard() { fileName = "MenuScene/NodeUI/MatchSeasonCard"; }
    void onEnter() override;

    void onGetMatchInfo() override { refreshNode(); }
    void onGetSeasonInfo(const msg::msgseasoninfo& info) override;

protected:
    void refreshNode() override;
};
