#pragma once

#include <vector>

#include "Dialog.h"
#include "TabGroup.h"
#include "proto/SuperCompete.pb.h"

// The challenges that the player has made, and those that others made to him.
class PeakContestReportPanel : public Dialog {
public:
    struct Args {
        std::vector<msg::MSGSuperCompeteReportList> reportList;  // in the order in which they are shown
    };
    explicit PeakContestReportPanel(Args args = {});

protected:
    void initNode() override;

private:
    enum Tab {
        kAll = 1,
        kJinGong = 2,   // he attacked
        kFangShou = 3,  // he defended
    };
    void showTab(int tab);
    const Args m_args;
    TabGroup<int> m_tabs;
};
