/*
 * Contains the dialogs about the fights for a city. The main panel and the full list work alike:
 * initNode() connects the buttons, observes the ReportManager and asks for a report, and the reply
 * fills the dialog through onGetCityBattleReport(). Their refresh buttons just ask again. The
 * details of the queues need no request, because they are computed from the loaded map when the
 * player opens them.
 */
#include <algorithm>

#include "Dialog.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Report/ReportManager.h"
#include "RescueWar/RescueMapManager.h"
#include "RescueWar/RescueReport.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/RescueMap.pb.h"

namespace {

void ask(int cityId) { RescueMapManager::instance().onGetCityBattleReportRequest(cityId); }

// A fight between two troops. The player can watch it.
class RescueReportItemView : public NodeView {
public:
    RescueReportItemView() { fileName = "RescueEmperor/RescueEmperorReportDetails"; }
    void setModel(const RescueFight& fight) {
        m_reportId = fight.reportId;
        // Fills the nodes of one side, whose names all begin with the given prefix, such as
        // "attackerLegion" and "attackerWon.kills". The last parameter is the other side's kills,
        // needed to tell who has won.
        const auto show = [this](const std::string& name, const RescueFight::Side& side, int64_t others) {
            need<Label>(name).setString(side.player);
            need<Label>(name).setColorId(side.playerId == GamePlayer::instance().getPlayerID() ? "G2" : "A0");
            need<Label>(name + "Legion")
                .setString(side.legion.empty() ? Serialize::text("Report_noLegion") : side.legion);
            // A side counts as the winner only if it has victories and the other has none. With 3
            // against 0, the first side gets the badge; with 0 against 0, neither does.
            need(name + "Won").setVisible(side.kills > 0 && others == 0);
            need<Label>(name + "Won.kills").setString(Serialize::format("RescueMap_kill", side.kills));
        };
        show("attacker", fight.attacker, fight.defender.kills);
        show("defender", fight.defender, fight.attacker.kills);
        need("mine").setVisible(fight.isOur);
        need("best").setVisible(fight.isBest);
    }

protected:
    void initNode() override {
        // The handler reads m_reportId when the button is tapped, so it opens the fight that
        // setModel() set last.
        need("replay").onTap([this] { ReportManager::instance().onGetRescueDetailReportRequest(m_reportId); });
    }

private:
    int64_t m_reportId = 0;
};

}  // namespace

// A dialog with the troops and soldiers that each legion has on one side of the fight for a city.
class RescueQueueDetailsPanel : public Dialog {
public:
    struct Args {
        std::string title;
        std::vector<RescueQueue> queues;
        FIELDS(title);
    };
    explicit RescueQueueDetailsPanel(Args args) : m_args(std::move(args)) {
        fileName = "RescueEmperor/RescueEmperorReportQueueDetails";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    // The dialog's own copy. The numbers don't change while it is open, even if troops arrive or
    // fall.
    const Args m_args;
};
REGISTER_DIALOG(RescueQueueDetailsPanel, "RescueEmperor.RescueQueueDetailsPanel");

namespace {
class QueueRow : public NodeView {
public:
    QueueRow() { fileName = "RescueEmperor/RescueEmperorReportQueueDetailsItem"; }
    void setModel(const RescueQueue& queue) {
        need<Label>("name").setString(queue.legion);
        need<Label>("squads").setString(Serialize::format("RescueMap_squads", queue.squads));
        need<Label>("soldiers").setString(Serialize::format("RescueMap_men", Text::formatCount(queue.soldiers)));
    }
};
}  // namespace

void RescueQueueDetailsPanel::initNode() {
    need<Label>("title").setString(m_args.title);
    need("empty").setVisible(m_args.queues.empty());
    auto& list = need<ScrollView>("list");
    showRows<QueueRow>(list, m_args.queues);
    // Comes after showRows(), so that the dialog is fitted to a list that already has its rows.
    fitToList(*m_csNode, list);
}

// The list of all fights in the latest siege of a city (全部战斗).
class RescueLogListPanel : public Dialog, public ReportObserver {
public:
    struct Args {
        int city = 0;
        FIELDS(city);
    };
    explicit RescueLogListPanel(Args args) : m_args(args) { fileName = "RescueEmperor/RescueEmperorLogList"; }
    void onGetCityBattleReport(const msg::msgs14022& report) override {
        // Observers also receive reports that another dialog has requested, so those about other
        // cities must be dropped. A report for the same city is welcome, whoever asked for it.
        if (report.city_id() != m_args.city) return;
        need("empty").setVisible(report.fight_list().empty());
        showRows<RescueReportItemView>(need("list"), getFights(report));
    }

protected:
    void initNode() override {
        need("refresh").onTap([this] { ask(m_args.city); });
        // Hidden until a report arrives, so that the dialog doesn't claim there were no fights
        // while it is still waiting.
        need("empty").setVisible(false);
        // Observes before it asks, so that the reply finds a listener.
        observe(ReportManager::instance());
        ask(m_args.city);
    }

private:
    const Args m_args;
};
REGISTER_DIALOG(RescueLogListPanel, "RescueEmperor.RescueLogListPanel");

// The reports about the fights for a city (城池战报): the number of troops on each side, and up to two fights, one of
// the player and one from the longest series of victories.
class RescueReportPanel : public Dialog, public ReportObserver {
public:
    struct Args {
        int city = 0;
        FIELDS(city);
    };
    explicit RescueReportPanel(Args args) : m_args(args) { fileName = "RescueEmperor/RescueEmperorReport"; }
    void onGetCityBattleReport(const msg::msgs14022& report) override;

protected:
    void initNode() override;

private:
    void opensQueues(const char* side, const char* title, bool isAttack);

    const Args m_args;
};
REGISTER_DIALOG(RescueReportPanel, "RescueEmperor.RescueReportPanel");

void RescueReportPanel::initNode() {
    need<Label>("city").setString(RescueMapManager::instance().getCityName(m_args.city));
    opensQueues("attack", "RescueEmperor_QueueDetails_1", true);
    opensQueues("defence", "RescueEmperor_QueueDetails_2", false);
    need("refresh").onTap([this] { ask(m_args.city); });
    need("more").onTap([this] { openDialog<RescueLogListPanel>({.city = m_args.city}); });
    need("empty").setVisible(false);
    observe(ReportManager::instance());
    ask(m_args.city);
}

// Makes the details button of one side open the list of its queues. The parameter side is the
// prefix of the node, title the key of a text.
void RescueReportPanel::opensQueues(const char* side, const char* title, bool isAttack) {
    // The lambda keeps the pointer title beyond this call. That works because the callers pass
    // string literals, which live as long as the program.
    need(std::string(side) + ".details").onTap([this, title, isAttack] {
        // The queues are collected at the tap, not when the report arrives, so they show the map's
        // current state and may not match the counts in the panel.
        openDialog<RescueQueueDetailsPanel>(
            {.title = Serialize::text(title), .queues = getQueues(m_args.city, isAttack)});
    });
}

void RescueReportPanel::onGetCityBattleReport(const msg::msgs14022& report) {
    if (report.city_id() != m_args.city) return;
    const int64_t attackers = report.attack_count(), defenders = report.defend_count();
    const auto count = [this](const char* label, int64_t squads) {
        need<Label>(label).setString(std::to_string(squads) + Serialize::text("RescueEmperor_ReportPanel_1"));
    };
    count("attack.count", attackers);
    count("defence.count", defenders);
    const auto all = static_cast<float>(attackers + defenders);
    // The attackers' share of all troops: 30 against 10 gives 75. Without any troops the bar stays
    // in the middle, which also avoids a division by zero.
    need<ProgressBar>("bar").setPercent(all > 0 ? static_cast<float>(attackers) * 100 / all : 50);

    constexpr size_t kShown = 2;
    std::vector<RescueFight> fights = getFights(report);
    // getFights() marks at most two fights and puts them first, so the cut loses none of them. The
    // minimum keeps resize() from adding empty fights to a shorter list.
    fights.resize(std::min(kShown, fights.size()));
    // An unmarked fight can still be among the first two. If the player hasn't fought, a list of
    // five is cut to the best fight and another one, and the other is removed here.
    std::erase_if(fights, [](const RescueFight& fight) { return !fight.isOur && !fight.isBest; });
    // Any report with fights has at least one marked, because some fight reaches the maximum. The
    // hint therefore appears only if the report has none.
    need("empty").setVisible(fights.empty());
    showRows<RescueReportItemView>(need("list"), std::move(fights));
}
