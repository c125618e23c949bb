#pragma once

#include "NodeView.h"
#include "Report/ReportManager.h"

// A fight in a list: both sides with what is left of them, the result, and the ways to watch it and to share it.
class ArenaReportView : public NodeView, public ReportObserver {
public:
    ArenaReportView() { fileName = "MenuScene/NodeUI/Arenalogitem"; }
    void onEnter() override;
    void setModel(int64_t reportId);
    void onReportReaded(int64_t id) override {
        if (id == m_reportId) refreshUnread();
    }

protected:
    void initTouchEvent() override;
    void refreshNode() override;
    virtual void replay();

    int64_t m_reportId = 0;

private:
    void refreshUnread();
    void refreshRank(const Report& report);
};

// One of the legion war. To watch it is not to have read it, and only sharing it is.
class LegionReportView : public ArenaReportView {
protected:
    void initTouchEvent() override;
    void replay() override;
};
