#pragma once

#include "NodeView.h"
#include "proto/type.pb.h"

// One fight of several, each between two line-ups: who won, what is left of both sides, who fought. Contests with
// several line-ups derive from it; a layout of theirs has the same children.
class PeakContestBattleInfoListView : public NodeView {
public:
    PeakContestBattleInfoListView() { fileName = "MenuScene/NodeUI/PeakContestBattleInfoList"; }
    void setModel(const msg::MSGReportSimple& report, int index);

protected:
    void initTouchEvent() override;
    virtual void refresh();
    virtual void replay();
    // In the group `attacker`, at the left, or `defence`.
    void showSide(const char* group, const msg::msgfightplayer& side, bool isWon);

    msg::MSGReportSimple m_report;
};
