/*
 * Shows the boss, the damage ranking and the time left, and leads to the editor, the pre-fight
 * dialog and the rewards. The panel observes the manager and draws from its last reply, so at
 * first it may show old or empty data until the requested info arrives. m_state remembers the last
 * phase, which decides when the ranking is requested again.
 */
#include "CrossServerBoss/CrossServerBossPanel.h"

#include "Campaign/GameStage.h"
#include "CrossServerBoss/CrossServerBossDialogs.h"
#include "Elements/Rows.h"
#include "Figures/Warlord.h"
#include "Item/ItemRow.h"
#include "NodeView.h"
#include "Serialize.h"
#include "Standings/WarStandingsPanel.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/TimeText.h"
#include "WarWeek/CompetitionArea.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

REGISTER_DIALOG(CrossServerBossPanel, "CrossServerBoss.CrossServerBossPanel");

namespace {

class CrossServerBossListItem : public NodeView {
public:
    CrossServerBossListItem() { fileName = "MenuScene/NodeUI/CrossServerBossList"; }
    // The row number serves as the place, which holds because the ranking comes sorted by damage.
    void setModel(const msg::msgcsbossdamageinfo& lord, int rank) {
        need<RankRow>("bg").setPlace(rank);
        showLordOnTap(need("bg"), lord.role_id());
        need<Label>("name").setString(lord.role_name());
        need<Label>("server").setString(lord.server_name());
        need<Label>("damage").setString(Serialize::fill("%d", lord.damege()));
    }
};

}  // namespace

void CrossServerBossPanel::initNode() {
    const auto& row = CrossServerBossManager::getBossConfig();
    // Observing starts before the request further down, so that its reply can reach this panel.
    observe(crossServerBoss());
    constexpr int kFiles = 12;
    // If the config names an unknown hero, the figure is left out and the rest of the panel still
    // works.
    if (const auto hero = HeroConfig::find(row.icon)) need<Warlord>("boss").show(*hero, kFiles);
    need<Label>("name").setString(row.name);
    need<ItemRow>("reward").show(dropsOf(row.challenge_reward));
    HelpTips::explainOnTap(need("help"), Serialize::text("CrossBoss_rules"));
    need("rewards").onTap([this] { openDialog<CrossServerBossRewardPanel>(); });
    need("fight").onTap([this] { fight(); });
    refresh();
    crossServerBoss().onGetBossInfoRequest();
    constexpr float kMinute = 60;
    const auto follow = [this] {
        // The ranking is polled once a minute, and only while the boss can be fought. m_state is
        // kept current by refreshTime().
        if (m_state == CrossServerBossState::kOpen) crossServerBoss().onGetBossInfoRequest();
    };
    setTimer(kMinute, follow, "ranking", Timer::kForever);
}

void CrossServerBossPanel::refresh() {
    showRows<CrossServerBossListItem>(need("list"), crossServerBoss().getHurtList());
    const int rank = crossServerBoss().getSelfRank();
    // A player with damage but no entry in the ranking gets the "farOff" text; "noRank" is for
    // those without damage.
    need<Label>("rank").setString(
        rank > 0 ? Serialize::format("CrossBoss_rank", rank)
                 : Serialize::text(crossServerBoss().getSelfDamage() > 0 ? "CrossBoss_farOff" : "CrossBoss_noRank"));
    need<Label>("damage").setString(Serialize::format("CrossBoss_damage", crossServerBoss().getSelfDamage()));
    need<Label>("tries").setString(Serialize::format("CrossBoss_tries", crossServerBoss().getChangeTime(),
                                                     static_cast<int>(CrossServerBossManager::kTeams)));
    need<Label>("area").setString(CompetitionArea::getMyAreaLine());
    refreshTime();
}

void CrossServerBossPanel::refreshTime() {
    // Without the node there are no labels to fill, and m_state stays as it is, so a change of
    // phase is still noticed on the next call.
    if (!m_csNode) return;
    const auto [seconds, state] = CrossServerBossManager::getTime();
    need<Label>("time").setRichText(
        state == CrossServerBossState::kEnd
            ? Serialize::text("CrossBoss_ended")
            : Serialize::format(state == CrossServerBossState::kOpen ? "CrossBoss_ends" : "CrossBoss_opens",
                                getFormatDtimeStr(seconds)));
    // canFight() covers the time and the tries, but not the teams, since a player without teams
    // must still get to the editor through this button.
    need<Button>("fight").setEnabledLook(crossServerBoss().canFight());
    // Requests the ranking when the boss comes and when he leaves. The final places decide about the rewards.
    if (std::exchange(m_state, state) != state) crossServerBoss().onGetBossInfoRequest();
}

void CrossServerBossPanel::fight() {
    // The order decides which answer the player gets: first the closed boss, then the used try.
    // Only when a fight is possible do the teams matter: without saved ones the editor opens,
    // otherwise the pre-fight dialog.
    if (CrossServerBossManager::getTime().state != CrossServerBossState::kOpen)
        g_scene->showTipByKey("CrossBoss_closed");
    else if (crossServerBoss().getChangeTime() > 0)
        g_scene->showTipByKey("Boss_noTries");
    else if (crossServerBoss().reqGetTroopData().empty())
        openDialog<CrossServerBossArrayPanel>();
    else
        openDialog<CrossServerBossDefensePanel>({.cardList = crossServerBoss().reqGetTroopData()});
}
