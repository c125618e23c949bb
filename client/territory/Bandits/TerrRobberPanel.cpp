/*
 * Shows the bandits of one place and starts the fight against them. The dialog keeps the number of
 * the place and looks the group up again each time, because a message from the server can remove
 * or replace it. For ordinary bandits the fight button leads to the line-up and from there to
 * TerritoryManager. For a chief, the derived dialog overrides fight() and works with the player's
 * team in WarfareManager instead.
 */
#include "Bandits/TerrRobberPanel.h"

#include <nlohmann/json.hpp>

#include "Bandits/TerrRobberView.h"
#include "Home/MenuScene.h"
#include "Item/ItemRow.h"
#include "LineUp/TerrBattleHeroPanel.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(TerrRobberPanel, "Territory.TerrRobberPanel");
REGISTER_DIALOG(TerrBossRobberPanel, "Territory.TerrBossRobberPanel");

namespace {

// A mission can contain the number of a place. If there are no bandits at this place, the dialog shows any other group.
const ViewUtil::Jump banditsJump("Territory.TerrRobberPanel", [](const nlohmann::json& argument) {
    const auto& robbers = TerritoryManager::instance().getAllRobbers();
    if (robbers.empty()) return g_scene->showTipByKey("Robber_none");
    const int wanted = argument.is_object() ? argument.value("pos", 0) : 0;
    const int posId = robbers.contains(wanted) ? wanted : robbers.begin()->first;
    // Outside the home screen there is no map to move, so only the dialog opens.
    if (auto* home = dynamic_cast<MenuScene*>(g_scene)) home->focuseRobber(posId);
    g_scene->openDialog<TerrRobberPanel>({.posId = posId});
});

}  // namespace

TerrRobberPanel::TerrRobberPanel(Args args, bool isBoss) : m_posId(args.posId), m_isBoss(isBoss) {
    fileName = "MenuScene/NodeUI/TerrRobber";
}

void TerrRobberPanel::initNode() {
    need("fight").onTap([this] {
        // The button has two uses. While a victory hasn't been shown yet, it shows the result
        // instead of starting another fight. showResult clears the stored fight, so this works
        // once per victory.
        if (!isWon()) return fight();
        TerritoryManager::instance().showResult();
        close();
    });
    refresh();
    observe(TerritoryManager::instance());
}

void TerrRobberPanel::onOpen() {
    Dialog::onOpen();
    // refresh() leaves the dialog unfilled if the place has no bandits, so it closes at once.
    if (!getRobber()) close();
}

// The bandits may have left, or others may have taken their place.
void TerrRobberPanel::onGetRobbersInfo(bool) {
    if (getRobber())
        refresh();
    else
        close();
}

void TerrRobberPanel::refresh() {
    const TerrRobber* robber = getRobber();
    if (!robber) return;
    need<Label>("title").setString(robber->getKind().name);
    Node& men = need("men");
    // refresh() runs again after each message about the bandits, so the old figures must go first.
    men.removeAllChildren();
    men.addChild(TerrRobberView::createMen(*robber, 1.12f));
    need("hard").setVisible(!m_isBoss);
    need("together").setVisible(m_isBoss);
    constexpr const char* kColors[] = {"A7", "A2", "New11"};
    auto& hard = need<Label>("hard.value");
    hard.setString(robber->getHardDesc());
    // The index is valid because TerrRobber limits the difficulty to 1 to 3. Difficulty 3 gets
    // "New11".
    hard.setColorId(kColors[robber->getKind().hard - 1]);
    need<ItemRow>("reward").show(robber->getKind().reward);
    need<Button>("fight").setString(Serialize::text(isWon() ? "Robber_inFight" : "Robber_fight"));
}

void TerrRobberPanel::fight() { openLineUp(*this, m_posId); }

// Static, so that TerritoryManager can reopen the line-up after a defeat, when this dialog may be
// closed. For the same reason the battle handler captures the number of the place and not the
// dialog.
void TerrRobberPanel::openLineUp(DialogOwner& owner, int posId) {
    const TerrRobber* robber = TerritoryManager::instance().getRobberBy(posId);
    // The group can have left between the defeat and the tap, and then nothing opens.
    if (!robber) return;
    owner.openDialog<TerrBattleHeroPanel>({
        .targetType = TerrBattleTarget::kRobber,
        .attacker = robber->getHardDesc(),
        .heroSource = TerritoryManager::instance().getEmbattleHero(),
        .battleHandler =
            [posId](const LineUp& lineUp) {
                TerritoryManager::instance().onFightRobbersRequest(lineUp, posId);
                return false;  // the line-up stays open until the fight replaces it
            },
    });
}

void TerrBossRobberPanel::initNode() {
    TerrRobberPanel::initNode();
    // Needed for onExitAnimalTeam, which the base class doesn't observe.
    observe(WarfareManager::instance());
}

void TerrBossRobberPanel::fight() {
    constexpr int kCampaign = 12;
    WarfareManager& warfare = WarfareManager::instance();
    // The player hasn't seen the last fight of one of his teams yet. The home screen shows it when no dialog is open.
    if (warfare.getNextBattleTime()) {
        g_scene->showTipByKey("Warfare_fights");
        return close();
    }
    // There are three cases. Without a team, one is created for the chief at this place. A team
    // for a chief opens the team page, even if it was formed for another place. A team with a
    // different purpose stays as it is, and the player gets a tip.
    if (!warfare.hasTeam())
        warfare.onCreateTeamRequest(kCampaign, m_posId);
    else if (warfare.getMyTeam()->isFor(WarfareType::kBoss))
        TeamKind::openPage(TeamType::kWarTeam);
    else
        g_scene->showTipByKey("Robber_otherTeam");
}
