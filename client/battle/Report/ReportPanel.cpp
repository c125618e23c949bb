/*
 * Lists the player's finished fights and opens the details of the one that is tapped. The panel
 * collects report ids and hands them to the rows, and a row keeps just its id. It asks the report
 * manager for the report whenever it draws itself or is tapped, so it copes with a report that has
 * gone in the meantime. Read marks are kept by the manager, and a row redraws when told that its
 * report was read.
 */
#include "NodeView.h"
#include "Report/ReportDetailPanel.h"
#include "Report/ReportManager.h"
#include "Serialize.h"
#include "Setting.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/ServerDate.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Theme.h"

// A row in the list of the player's fights. A tap opens the details.
class ReportView : public NodeView, public ReportObserver {
public:
    ReportView() { fileName = "MenuScene/NodeUI/BattleLogItem"; }
    void onEnter() override {
        observe(reports());
        NodeView::onEnter();
    }
    void setModel(int64_t reportId) {
        m_reportId = reportId;
        refreshNode();
    }
    void onReportReaded(int64_t id) override {
        // Rows observe the same manager, so a row has to ignore the ids of the others.
        if (id == m_reportId) refreshNode();
    }

protected:
    void initNode() override {
        need("bg").setTouch({.onEnded = [this](const Touch&) { open(); }, .isSwallow = false, .isScale = false});
    }
    void refreshNode() override;

private:
    void open() const;
    int64_t m_reportId = 0;
};

void ReportView::open() const {
    constexpr int kNoReport = 10301;  // error code, for a report that the manager no longer has
    if (!reports().getReport(m_reportId)) return g_scene->handleErrorCode(kNoReport);
    g_scene->openDialog<ReportDetailPanel>({.reportId = m_reportId});
    reports().setIsRead(m_reportId);
}

void ReportView::refreshNode() {
    const Report* report = reports().getReport(m_reportId);
    // Without a report the row keeps what it showed before.
    if (!report) return;
    need<ThemeBox>("bg").setLook(reports().isRead(m_reportId) ? Look::ListRow : Look::ListRowSelected);
    need<Label>("time").setString(serverdate("%Y-%m-%d %H:%M:%S", report->getStartTime()) +
                                  (g_setting.isVerbose ? " " + std::to_string(m_reportId) : ""));
    need<Label>("city").setString(report->getPlace());
    // Shows the opponent: the defender's name if the player attacked, otherwise the attacker's.
    need<Label>("name").setString(report->isAttacker() ? report->getDefencerInfo().name
                                                       : report->getAttackerInfo().name);
    need("results").setVisible(report->isWon());
    need("results2").setVisible(!report->isWon());
    need("jingong").setVisible(report->isAttacker());
    need("fangshou").setVisible(!report->isAttacker());
}

// The list of the player's own fights (战报) that have ended.
class ReportPanel : public Dialog {
public:
    ReportPanel() { fileName = "MenuScene/NodeUI/BattleLog"; }

protected:
    void initNode() override {
        std::vector<int64_t> list;
        for (const Report* report :
             reports().getReportList([](const Report& r) { return r.isMy() && !r.isInFighting(); }))
            list.push_back(report->getId());
        need("empty").setVisible(list.empty());
        need("read").setVisible(!list.empty());
        // The handler needs its own copy of the ids, because showRows() below takes the original.
        // It marks the reports that were listed when the panel was built.
        need("read").onTap([list] {
            for (const int64_t id : list) reports().setIsRead(id);
        });
        auto& view = need<ScrollView>("ScrollView");
        showRows<ReportView>(view, std::move(list));
        fitToList(*m_csNode, view);
    }
};
REGISTER_DIALOG(ReportPanel, "Report.ReportPanel");
