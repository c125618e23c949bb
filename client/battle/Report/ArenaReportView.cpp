/*
 * Draws one fight report as a row and passes the taps on it to reports(). setModel() stores only
 * the id, and refreshNode() looks the report up again each time instead of keeping a pointer to
 * it. LegionReportView shares the drawing, but requests its replay differently and doesn't react
 * to a tap on `weidu`.
 */
#include "Report/ArenaReportView.h"

#include "Registry.h"
#include "Report/ReportNodes.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "platform/Label.h"

REGISTER_VIEW(ArenaReportView, "Report.ArenaReportView");
REGISTER_VIEW(LegionReportView, "Report.LegionReportView");

void ArenaReportView::onEnter() {
    observe(reports());
    NodeView::onEnter();
}

void ArenaReportView::initNode() {
    need("videotape").onTap([this] { replay(); });
    need("share").onTap([this] { reports().share(m_reportId); });
    need("weidu").setTouch({.onEnded = [this](const Touch&) { reports().setIsRead(m_reportId); }, .isScale = false});
}

void ArenaReportView::setModel(int64_t reportId) {
    m_reportId = reportId;
    refreshNode();
}

void ArenaReportView::refreshNode() {
    const Report* report = reports().getReport(m_reportId);
    // An id without a report leaves the nodes as they are.
    if (!report) return;
    need("actionaddress").setVisible(report->getCityId() > 0);
    need<Label>("actionaddress").setString(Serialize::format("Report_place", report->getPlace()));
    need<Label>("time").setString(formatDate(Serialize::text("Report_time"), report->getStartTime()));
    for (const char* mark : {"wintitle", "wonground"}) need(mark).setVisible(report->isWon());
    for (const char* mark : {"falsetitle", "lostground"}) need(mark).setVisible(!report->isWon());
    need("part").setVisible(report->isMy());
    need("attacker.actiontitle").setVisible(report->isAttacker());
    need("defence.defense").setVisible(report->isDefender());
    showSide(*this, {"attacker.actionname", "attacker.name", "attacker.number", "attacker.actionbar", "attacker.men"},
             report->getAttackerInfo());
    showSide(*this, {"defence.name", "defence.tongmengname", "defence.Text2", "defence.actionbar2", "defence.men"},
             report->getDefencerInfo());
    refreshRank(*report);
    refreshUnread();
}

// Shows the change of rank, only for arena reports. A side that isn't the player's counts as 0, so
// the sum is the one change that matters: an attacker with rankChange 3 gives rise 3 and drop 0,
// hence `jiantou` and "Report_rankUp" with 3. For a defender, the same 3 counts as a drop.
void ArenaReportView::refreshRank(const Report& report) {
    const int rise = report.isAttacker() ? report.getAttackerInfo().rankChange : 0;
    const int drop = report.isDefender() ? report.getDefencerInfo().rankChange : 0;
    const bool isChanged = report.getType() == ReportType::kArena && rise + drop > 0;
    need("jiantou").setVisible(isChanged && rise > 0);
    need("jiantou2").setVisible(isChanged && drop > 0);
    auto& text = need<Label>("paiming");
    text.setVisible(isChanged);
    text.setColorId(rise > 0 ? "G2" : "R0");
    text.setString(Serialize::format(rise > 0 ? "Report_rankUp" : "Report_rankDown", rise + drop));
}

void ArenaReportView::refreshUnread() { need("weidu").setVisible(!reports().isRead(m_reportId)); }

void ArenaReportView::replay() {
    reports().onGetReportDetailRequest(m_reportId);
    reports().setIsRead(m_reportId);
}

void LegionReportView::initNode() {
    ArenaReportView::initNode();
    // Must come after the base initNode(), which sets this touch handler.
    need("weidu").removeTouch();
}

// Unlike the base class, this doesn't mark the report as read.
void LegionReportView::replay() { reports().onGetLegionDetailReportRequest(m_reportId); }
