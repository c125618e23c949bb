#pragma once

#include <vector>

#include "Dialog.h"
#include "proto/SuperCompete.pb.h"

// The fights of a challenge, one below the other, each with its replay.
class PeakContestBattleInfoPanel : public Dialog {
public:
    struct Args {
        std::vector<msg::MSGReportSimple> reports;
    };
    explicit PeakContestBattleInfoPanel(Args args = {});

protected:
    void initNode() override;

private:
    const Args m_args;
};

// The player and a place, in a view's `icon`, `level` and `rank`.
void showLord(const Node& view, int place);

// How a challenge went, over its fights: what it pays, and after a rise in rank the place that was reached.
class PeakContestVictoryPanel : public Dialog {
public:
    struct Args {
        msg::msgs13205 reply;
    };
    explicit PeakContestVictoryPanel(Args args = {});

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { leave(); }

private:
    void leave();
    const Args m_args;
};

class PeakContestEndPanel : public Dialog {
public:
    struct Args {
        msg::msgs13205 reply;
    };
    explicit PeakContestEndPanel(Args args = {});

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { close(); }

private:
    const Args m_args;
};

// The best place that the player ever had.
class PeakContestArenarulePanel : public Dialog {
public:
    struct Args {
        int maxRank = 0, offsetRank = 0;  // the place, and how many he has gained
        int64_t diamond = 0;
        FIELDS(maxRank, offsetRank, diamond);
    };
    explicit PeakContestArenarulePanel(Args args);

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { close(); }

private:
    const Args m_args;
};
