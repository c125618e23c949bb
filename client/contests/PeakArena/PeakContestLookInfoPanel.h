#pragma once

#include "Dialog.h"
#include "proto/SuperCompete.pb.h"

// Shows a lord of the peak arena: his best rank, his legion and his defence. Hidden line-ups are shown as question
// marks.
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
