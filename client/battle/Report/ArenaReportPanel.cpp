/*
 * Lists arena reports by their ids, filtered by tab. initNode() sizes the dialog to the full list
 * and connects the tabs. A change of tab makes showTab() build the filtered ids anew from
 * m_args.reportList, which itself stays unchanged.
 */
#include "Dialog.h"
#include "Report/ArenaReportView.h"
#include "TabGroup.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"

// The list of the player's fights in the arena.
class ArenaReportPanel : public Dialog {
public:
    struct Args {
        std::vector<int64_t> reportList;  // in the order in which they are shown
        FIELDS(reportList);
    };
    explicit ArenaReportPanel(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/ArenaReport"; }

protected:
    void initNode() override;

private:
    // The values are also the suffixes of the nodes: kAttack belongs to `tab2`.
    enum Tab {
        kAll = 1,
        kAttack = 2,
        kDefence = 3
    };
    void showTab(int tab);
    const Args m_args;
    TabGroup<int> m_tabs;
};
REGISTER_DIALOG(ArenaReportPanel, "Report.ArenaReportPanel");

void ArenaReportPanel::initNode() {
    constexpr float kAround = 70, kRow = 144;
    fitToRows(*m_csNode, kAround, kRow, m_args.reportList.size());
    for (const int tab : {kAll, kAttack, kDefence}) m_tabs.addTabNode(tab, need("tab" + std::to_string(tab)));
    m_tabs.setOnCurrentTabChangedListener([this](int tab) { showTab(tab); });
    m_tabs.selectTab(kAll);
    need("changbutton").setVisible(!m_args.reportList.empty());
    // Marks the whole list as read, including reports that the current tab leaves out.
    need("changbutton").onTap([this] {
        for (const int64_t id : m_args.reportList) ReportManager::instance().setIsRead(id);
    });
}

void ArenaReportPanel::showTab(int tab) {
    std::vector<int64_t> shown;
    std::ranges::copy_if(m_args.reportList, std::back_inserter(shown), [tab](int64_t id) {
        const Report* report = ReportManager::instance().getReport(id);
        // An id without a report is skipped in every tab, so even kAll can turn out empty.
        return report && (tab == kAll || (tab == kAttack ? report->isAttacker() : report->isDefender()));
    });
    // Has to be read before `shown` is moved into the rows.
    need("empty").setVisible(shown.empty());
    showRows<ArenaReportView>(need("ScrollView"), std::move(shown));
    need<ScrollView>("ScrollView").scrollToTop();
}
