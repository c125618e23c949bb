#pragma once

#include "Match/MatchBattleEndPanel.h"

// A match's outcome star by star: the score, the stars that it brings or takes, the tier before and after.
class MatchSettlePanel : public Dialog {
public:
    using Args = MatchBattleEndPanel::Args;
    explicit MatchSettlePanel(Args args) : m_mapId(args.mapId) { fileName = "MenuScene/NodeUI/MatchingEnd"; }

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { rest(); }

private:
    void showScore(int score, float time);
    void nextStar();
    void flyStar(bool isWon);
    void compare();
    void rest();
    void leave();

    const int64_t m_mapId;
    MatchTier::Place m_now, m_after;
};

// What it paid for its time, and for winning it in one's part.
class MatchSettleRewardPanel : public Dialog {
public:
    using Args = MatchBattleEndPanel::Args;
    explicit MatchSettleRewardPanel(Args args) : m_mapId(args.mapId) {
        fileName = "MenuScene/NodeUI/MatchingEndReward";
    }

protected:
    void initNode() override;

private:
    void leave(bool toMatch);
    const int64_t m_mapId;
};
