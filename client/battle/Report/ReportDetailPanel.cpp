/*
 * Shows one stored report, which the panel looks up by the id in its arguments. ReportManager must
 * therefore hold the report before the dialog opens. The replay button only passes the id back to
 * the manager.
 */
#include "Report/ReportDetailPanel.h"

#include <nlohmann/json.hpp>

#include "Report/ReportManager.h"
#include "Report/ReportNodes.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "platform/Label.h"

REGISTER_DIALOG(ReportDetailPanel, "Report.ReportDetailPanel");

void from_json(const nlohmann::json& json, ReportDetailPanel::Args& args) {
    args.reportId = json.value("reportId", args.reportId);
}

ReportDetailPanel::ReportDetailPanel(Args args) : m_args(args) {
    fileName = "MenuScene/NodeUI/BattleLogDetails";
    isQuickExit = true;
}

void ReportDetailPanel::initNode() {
    // Connected before the lookup, so that the panel can be closed even if the id is unknown.
    need("queding").onTap([this] { close(); });
    const Report* report = ReportManager::instance().getReport(m_args.reportId);
    if (!report) return;
    // The handler keeps the id and not the pointer, because a new list from the server can destroy
    // the report while the panel is open.
    need("playback").onTap([id = m_args.reportId] { ReportManager::instance().onGetReportDetailRequest(id); });
    const std::string place = report->getPlace();
    need<Label>("actionaddress").setString(report->getCityId() > 0 ? Serialize::format("Report_place", place) : place);
    need<Label>("time1").setString(formatDate(Serialize::text("Report_time"), report->getStartTime()));
    showSide(*m_csNode, {"name1", "name3", "hp1", "hpbar1", "field.men1"}, report->getAttackerInfo());
    showSide(*m_csNode, {"name2", "Text_tongmeng2", "hp2", "hpbar2", "field.men2"}, report->getDefencerInfo());
    need("results").setVisible(report->isWon());
    need("falsetitle").setVisible(!report->isWon());
    // Both titles stay hidden if the player took part on neither side.
    need("actiontitle").setVisible(report->isAttacker());
    need("defense").setVisible(report->isDefender());
    observe(ChatManager::instance());
}
