#pragma once

#include <cstdint>

#include "Dialog.h"
#include "Match/MatchManager.h"
#include "Match/MatchTier.h"

// The result of a match. The score runs through all stars and tiers that the player has won or lost. Afterwards the
// dialog shows the new war boxes.
class MatchBattleEndPanel : public Dialog, public MatchObserver {
public:
    struct Args {
        int64_t mapId = 0;
    };
    explicit MatchBattleEndPanel(Args args) : m_mapId(args.mapId) {
        fileName = "MenuScene/NodeUI/MatchingEndNew";
        isAnnouncement = true;
    }
    void update(float dt) override;

    void getBoxInfo() override;

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { showNextPanel(); }

private:
    void showNextPanel();
    void passStar();
    void refreshScore();
    void finish();

    const int64_t m_mapId;
    MatchTier::Place m_now, m_after;
    float m_score = 0, m_scoreAfter = 0;
    bool m_isUp = true, m_isFinished = false;
};

// The rewards of a match, listed by their reason.
class MatchBattleDetailPanel : public Dialog {
public:
    using Args = MatchBattleEndPanel::Args;
    explicit MatchBattleDetailPanel(Args args) : m_mapId(args.mapId) {
        fileName = "MenuScene/NodeUI/MatchingEndRewardNew";
        isAnnouncement = true;
    }

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { showNextPanel(); }

private:
    void showNextPanel();
    const int64_t m_mapId;
};
