#pragma once

#include "Chat/ChatManager.h"
#include "Dialog.h"

// The details of a fight (战报), with the button 回放 for its replay.
class ReportDetailPanel : public Dialog, public ChatObserver {
public:
    struct Args {
        int64_t reportId = 0;
        FIELDS(reportId);
    };
    explicit ReportDetailPanel(Args args);
    void onShareBattle() override { close(); }

protected:
    void initNode() override;

private:
    const Args m_args;
};
