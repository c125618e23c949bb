#pragma once

#include "NodeView.h"
#include "Report/ReportManager.h"

// A row in a list of fights: both sides with their remaining soldiers, the result, and the buttons to watch and to
// share the fight.
class ArenaReportView : public NodeView, public ReportObserver {
public:
    ArenaReportView() { fileName = "MenuScene/NodeUI/Arenalogitem"; }
    void onEnter() override;
    void setModel(int64_t reportId);
    void onReportReaded(int64_t id) override {
        if (id == m_reportId) refreshUnread();
    }

protected:
    void initNode() override;
    void refreshNode() override;
    virtual void replay();

    int64_t m_reportId = 0;

private:
    void refreshUnread();
    void refreshRank(const Report& report);
};

// A row for a fight of the legion war. Watching the fight doesn't mark it as read.
class LegionReportView : public ArenaReportView {
protected:
    void initNode() override;
    void replay() override;
};
