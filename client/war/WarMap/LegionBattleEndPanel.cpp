#include "Dialog.h"
#include "Report/ReportManager.h"
#include "Report/ReportNodes.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/Text.h"
#include "platform/Label.h"

// Opens at the end of the replay of a fight of the type ReportType::kLegion or kEmperor. It shows the result for the
// attacker. A tap leaves the battle scene.
class LegionBattleEndPanel : public Dialog {
public:
    struct Args {
        int64_t reportId = 0;
        FIELDS(reportId);
    };
    explicit LegionBattleEndPanel(Args args) : m_args(args) {
        fileName = "LegionScene/NodeUI/LegionBattleEnd";
        isAnnouncement = true;
    }

protected:
    void initNode() override {
        const Report* report = ReportManager::instance().getReport(m_args.reportId);
        const bool isWon = report && report->isAttackerVictory();
        const int64_t exp = report ? report->getGotReserveExpCount() : 0;
        need("won").setVisible(isWon);
        need("lost").setVisible(!isWon);
        need("draw").setVisible(report && report->getResult() == BattleResult::kDogfall);
        need("exp").setVisible(exp > 0);
        need<Label>("exp").setString(Serialize::format("Report_exp", exp));
        ViewUtil::pulse(need("continue"));
        need("sides").setVisible(report != nullptr);
        const std::string city = report ? report->getPlace() : "";
        need("place").setVisible(!city.empty());
        need<Label>("place.text").setString(Serialize::format(isWon ? "Report_cityBeaten" : "Report_cityHeld", city));
        if (!report) return;
        need<Label>("lost.lord").setString(Text::getChar(report->getAttackerInfo().name, 1));
        showSide(need("sides"), {"name1", "legion1", "hp1", "bar1"}, report->getAttackerInfo());
        showSide(need("sides"), {"name2", "legion2", "hp2", "bar2"}, report->getDefencerInfo());
    }
    void onTouchMask(const Touch&) override { ReportManager::instance().leaveReplay(); }

private:
    const Args m_args;
};
REGISTER_DIALOG(LegionBattleEndPanel, "Map.LegionBattleEndPanel");

// Opens at the end of the replay of a fight from the rescue war.
class RescuBattleEndPanel : public LegionBattleEndPanel {
public:
    using LegionBattleEndPanel::LegionBattleEndPanel;
};
REGISTER_DIALOG(RescuBattleEndPanel, "RescueEmperor.RescuBattleEndPanel");
