#pragma once

#include "NodeView.h"
#include "proto/type.pb.h"

// A row for one of the fights between two lords with several line-ups. It shows the winner, the remaining soldiers and
// the heroes of both sides. The row of the tournament derives from this class, and its layout needs the same children.
class PeakContestBattleInfoListView : public NodeView {
public:
    PeakContestBattleInfoListView() { fileName = "MenuScene/NodeUI/PeakContestBattleInfoList"; }
    void setModel(const msg::MSGReportSimple& report, int index);

protected:
    void initNode() override;
    virtual void refresh();
    virtual void replay();
    // `group` is "attacker" (left side) or "defence".
    void showSide(const char* group, const msg::msgfightplayer& side, bool isWon);

    msg::MSGReportSimple m_report;
};
