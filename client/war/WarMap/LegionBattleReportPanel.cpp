/*
 * Lists the sieges of the legion war and, one level deeper, the fights of a single siege. The
 * outer dialog requests the sieges, keeps the answer and shows a row for each; the button in a row
 * opens the inner dialog with the report ids of that siege. Both dialogs have a check box for the
 * player's own fights and filter through the same function, so they agree on which fights are his.
 */
#include "Dialog.h"
#include "Report/ArenaReportView.h"
#include "Serialize.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/WarMap.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

namespace {
constexpr float kAround = 70, kFight = 144;  // height of the dialog without the list, and of a row with its gap

// Keeps the order of the ids and drops those without a report at hand, even when onlyOwn is false.
// If 8 has no report and only 9 is the player's, then 7, 8, 9 becomes 7, 9, or just 9 with
// onlyOwn.
std::vector<int64_t> fightsOf(const std::vector<int64_t>& all, bool onlyOwn) {
    std::vector<int64_t> fights;
    std::ranges::copy_if(all, std::back_inserter(fights), [onlyOwn](int64_t id) {
        const Report* report = reports().getReport(id);
        return report && (!onlyOwn || report->isMy());
    });
    return fights;
}

}  // namespace

// The list of fights in one siege of a city (战报). The player can watch them.
class LegionLittleReportPanel : public Dialog {
public:
    struct Args {
        std::vector<int64_t> reports;
        FIELDS(reports);
    };
    explicit LegionLittleReportPanel(Args args) : m_args(std::move(args)) {
        fileName = "LegionScene/NodeUI/LegionLittleReport";
    }

protected:
    void initNode() override {
        // The height comes from the full list of ids and is set once, so the dialog keeps its size
        // when the check box shortens the list.
        fitToRows(*m_csNode, kAround, kFight, m_args.reports.size());
        need<CheckBox>("own").setHandler([this](bool isOwn) { show(isOwn); });
        show(false);
    }

private:
    void show(bool onlyOwn) {
        std::vector<int64_t> shown = fightsOf(m_args.reports, onlyOwn);
        need("empty").setVisible(shown.empty());
        showRows<LegionReportView>(need("list"), std::move(shown));
    }
    const Args m_args;
};
REGISTER_DIALOG(LegionLittleReportPanel, "Map.LegionLittleReportPanel");

// A row in the list of sieges: the attacking and the defending legion, the city, the time and the number of fights.
class CityReportsView : public NodeView {
public:
    CityReportsView() { fileName = "LegionScene/NodeUI/LegionBattleReportItem"; }
    void setModel(const CityReports& city) {
        // The row keeps its own copy, since the tap handler reads the report ids later. The
        // handler is set once and uses whatever siege the row holds at the time of the tap.
        m_city = city;
        refreshNode();
    }

protected:
    void initNode() override {
        need("look").onTap([this] { g_scene->openDialog<LegionLittleReportPanel>({.reports = m_city.reports}); });
    }
    void refreshNode() override {
        need<Label>("origin").setString(m_city.originGroup);
        need<Label>("now").setString(m_city.nowGroup);
        need<Label>("address").setString(
            Serialize::format("Report_cityPlace", warMap(GameMapType::kLegionMap).getCityName(m_city.cityId)));
        need<Label>("time").setString(
            Serialize::format("Report_cityTime", formatDate("y-m-d H:M:S", m_city.startTime)));
        need<Label>("count").setString(std::to_string(m_city.count));
    }

private:
    CityReports m_city;
};
REGISTER_VIEW(CityReportsView, "Map.CityReportsView");

// The reports of the legion war (战报), with a row for each siege that is over.
class LegionBattleReportPanel : public Dialog, public ReportObserver {
public:
    LegionBattleReportPanel() { fileName = "LegionScene/NodeUI/LegionBattleReport"; }
    void initNode() override {
        observe(reports());
        // The handler ignores its argument because show() reads the check box itself. That way the
        // same function also serves the answer of the server, which can come after the player has
        // changed the box.
        need<CheckBox>("own").setHandler([this](bool) { show(); });
        reports().onGetLegionSimpleReportRequest();
    }
    void onGetLegionSimpleReport(const std::vector<CityReports>& cities) override {
        // The unfiltered list is kept, so a change of the check box needs no new request.
        m_cities = cities;
        show();
        // Comes after show(), when the list has been given its rows. A later change of the check
        // box doesn't fit the dialog again.
        fitToList(*m_csNode, need<ScrollView>("list"));
    }

private:
    void show() {
        const bool onlyOwn = need<CheckBox>("own").isSelected();
        std::vector<CityReports> shown;
        // With the box checked, a siege needs at least one fight of the player whose report is at
        // hand. Without it each siege is listed, even if none of its reports can be found.
        std::ranges::copy_if(m_cities, std::back_inserter(shown), [onlyOwn](const CityReports& city) {
            return !onlyOwn || !fightsOf(city.reports, true).empty();
        });
        need("empty").setVisible(shown.empty());
        showRows<CityReportsView>(need("list"), std::move(shown));
    }
    std::vector<CityReports> m_cities;
};
REGISTER_DIALOG(LegionBattleReportPanel, "Map.LegionBattleReportPanel");
