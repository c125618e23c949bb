/*
 * Fills the rescue war's main dialog and its dialog of rankings. Both read from the RescueWarData
 * that the EntrantManager holds, and both draw themselves again when a reply arrives. The rankings
 * come in two kinds with the same layout: the constructor's argument chooses between this war and
 * the whole area, and the tab chooses the type.
 */
#include "RescueWar/RescueWarPanel.h"

#include "Elements/Rows.h"
#include "NodeView.h"
#include "Palace/RescuePalaceManager.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "Standings/WarStandingsPanel.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "shared/war/RescueTables.h"

REGISTER_DIALOG(RescueWarPanel, "RescueEmperor.RescueWarPanel");
REGISTER_DIALOG(RescueWarRankPanel, "RescueEmperor.RescueWarRankPanel");

// The dot on the hall button depends on the palace's state alone, and rescue_palace_refresh is the
// event that concerns it.
static const RedDot hallDot({
    .node = "RescueWarPanel.hall",
    .events = {rescue_palace_refresh},
    .check = [] { return RescuePalaceManager::instance().isRedDot(); },
});

void RescueWarPanel::initNode() {
    ResponseWarPanel::initNode();
    need("rules").onTap([] { g_scene->openDialog("RescueEmperor.RescueWarRulePanel"); });
    need("hall").setVisible(true);
    need("hall").onTap([] { g_scene->openDialog("Palace.PalacePanel", {{"tab", "tep2"}}); });
}

RewardList RescueWarPanel::getFirstPrize() const {
    constexpr int kLegions = 4;
    for (const RescueEmperorRuleRewardConfig& row : RescueEmperorRuleRewardConfig::rows()) {
        // Takes the first row for legions in the table's order, so the best rank has to come first
        // there.
        if (row.reward_type == kLegions) return rewardsOf(row.reward_list);
    }
    return {};
}

std::vector<WarWinner> RescueWarPanel::getWinners() const {
    // The order of this list is the order of the winners, and it differs from that of the tabs in
    // the ranking dialog.
    constexpr std::pair<RescueRankType, const char*> kPlaces[] = {{RescueRankType::kTuLu, "robe-martial"},
                                                                  {RescueRankType::kShaDi, "robe-minister"},
                                                                  {RescueRankType::kLianZhan, "robe-civil"}};
    std::vector<WarWinner> winners;
    for (const auto& [type, robe] : kPlaces) {
        const auto& ranking = EntrantManager::instance().getRescueWarData().getRoleRankByType(type);
        // Added even if the ranking is empty. The result thus has three entries, and a missing
        // winner doesn't move the others to a different place.
        WarWinner& winner = winners.emplace_back();
        if (!ranking.empty()) winner = {ranking[0].id, ranking[0].name, ranking[0].name, ranking[0].icon, robe};
    }
    return winners;
}

// The empty arguments keep the default, the ranking of this war.
void RescueWarPanel::openRanking() { g_scene->openDialog<RescueWarRankPanel>({}); }
void RescueWarPanel::openAreaRanking() {
    g_scene->openDialog<RescueWarRankPanel>({.dataType = RescueWarRankPanel::DataType::kArea});
}

// ---------------------------------------------------------------- the rankings

namespace {

class RescueWarRankItemView : public NodeView {
public:
    RescueWarRankItemView() { fileName = "RescueEmperor/RescueEmperorRewardRankItem"; }
    void setModel(const WarRole& role) {
        need<RankRow>("bg").setPlace(role.rank);
        showLordOnTap(need("bg"), role.id);
        need<Label>("familyname").setString(role.groupName);
        need<Label>("name").setString(role.name);
        need<Label>("qufu").setString(role.getServerText());
        need<Label>("value").setString(Serialize::fill("%d", role.value));
    }
};

}  // namespace

void RescueWarRankPanel::initNode() {
    const bool isArea = m_args.dataType == DataType::kArea;
    need<Label>("title").setString(Serialize::text(isArea ? "RescueWar_area" : "RescueWar_battle"));
    for (const RescueRankType type : {RescueRankType::kShaDi, RescueRankType::kTuLu, RescueRankType::kLianZhan}) {
        // Derives the tab from the type's number: kShaDi is 4 and gets "tab1", kTuLu is 5 and gets
        // "tab2", kLianZhan is 6 and gets "tab3". This needs the three numbers to stay
        // consecutive, with kShaDi as the lowest.
        const std::string tab =
            "tab" + std::to_string(static_cast<int>(type) - static_cast<int>(RescueRankType::kShaDi) + 1);
        addTabButton(tab, need(tab), [this, type] {
            // Must be set before refresh(), which chooses the ranking and the heading by m_type.
            m_type = type;
            need<ScrollView>("tray.scrollView").scrollToTop();
            refresh();
            return true;
        });
    }
    // Comes last, when the tabs have their handlers. It matches the initial value of m_type.
    selectTabButton("tab1");
}

void RescueWarRankPanel::initListener() {
    observe(EntrantManager::instance());
    // Only the area's rankings need a request of their own. Those of this war come with the
    // message about its result and are already stored if that has arrived.
    if (m_args.dataType == DataType::kArea) EntrantManager::instance().onRescueAreaRankRequest();
}

void RescueWarRankPanel::refresh() {
    const RescueWarData& war = EntrantManager::instance().getRescueWarData();
    const std::vector<WarRole>& roles =
        m_args.dataType == DataType::kArea ? war.getAreaRoleRankByType(m_type) : war.getRoleRankByType(m_type);
    // The key ends with the type's number, for example "RescueWar_rank4" for kShaDi, so a new type
    // needs a text of its own.
    need<Label>("tray.value").setString(Serialize::text("RescueWar_rank" + std::to_string(static_cast<int>(m_type))));
    // Before the area's reply arrives, its ranking is empty as well, so the hint shows until
    // onRescueAreaRankReply() refreshes the dialog.
    need("empty").setVisible(roles.empty());
    showRows<RescueWarRankItemView>(need("tray.scrollView"), roles);
}
