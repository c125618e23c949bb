#pragma once

#include <vector>

#include "Dialog.h"
#include "TabGroup.h"
#include "proto/SuperCompete.pb.h"

// The reports of the challenges in the peak arena (战报): those of the player, and those in which others challenged
// him.
class PeakContestReportPanel : public Dialog {
public:
    struct Args {
        std::vector<msg::MSGSuperCompeteReportList> reportList;  // shown in this order
    };
    explicit PeakContestReportPanel(Args args = {});

protected:
    void initNode() override;

private:
    enum Tab {
        kAll = 1,
        kJinGong = 2,   // the player was the attacker
        kFangShou = 3,  // the player was the defender
    };
    void showTab(int tab);
    const Args m_args;
    TabGroup<int> m_tabs;
};
