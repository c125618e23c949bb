#pragma once

#include <vector>

#include "Dialog.h"
#include "proto/SuperCompete.pb.h"

// A list of the fights of a challenge (对战详情). Each fight can be replayed.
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

// Shows the player and a rank in the children `icon`, `level` and `rank` of a view.
void showLord(const Node& view, int place);

// Shown after a won challenge: the player's rank and the rewards. If he already had a rank and has improved it,
// PeakContestArenarulePanel follows.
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

// Shown after a lost challenge, with the rewards.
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

// Shows the best rank that the player has ever reached.
class PeakContestArenarulePanel : public Dialog {
public:
    struct Args {
        int maxRank = 0, offsetRank = 0;  // the rank, and by how many ranks the player has improved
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
