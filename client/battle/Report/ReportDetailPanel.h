#pragma once

#include "Chat/ChatManager.h"
#include "Dialog.h"

// All that is known of a fight, and the way to its replay.
class ReportDetailPanel : public Dialog, public ChatObserver {
public:
    struct Args {
        int64_t reportId = 0;
    };
    explicit ReportDetailPanel(Args args);
    void onShareBattle() override { close(); }

protected:
    void initNode() override;

private:
    const Args m_args;
};
