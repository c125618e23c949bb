#pragma once

#include "Dialog.h"
#include "proto/SuperCompete.pb.h"

// A lord of the peak arena from near: his best place, his legion, and the line-ups that defend him, as far as he shows
// them.
class PeakContestLookInfoPanel : public Dialog {
public:
    struct Args {
        msg::msgsupercompete player;
    };
    explicit PeakContestLookInfoPanel(Args args = {});

protected:
    void initNode() override;

private:
    const Args m_args;
};
