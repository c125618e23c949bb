/*
 * Shows a planned march and sends it when the player confirms. The order stays fixed, while the
 * team and the route are read from the war map; the route is calculated again when the panel
 * opens, when a city changes its owner and in onLegionMapStartJueZhan. Confirming only sends the
 * request: the panel closes in onCreateMarch, or in followRoute when there is no way left.
 */
#include "WarMap/WarEmbattlePanel.h"

#include <algorithm>
#include <numeric>
#include <optional>

#include "LineUp/StageHeroItemView.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/WarMapScene.h"
#include "platform/Widgets.h"

void WarEmbattlePanel::initListener() {
    observe(warMap(m_map));
    // With an unknown target, followRoute would find no way and close the panel as soon as it
    // opens.
    if (warMap(m_map).getCity(m_order.toCity)) addOpenCallBack([this] { followRoute(); });
}

LineUp WarEmbattlePanel::getHeroSource() const {
    LineUp heroes;
    if (const LegionBianDui* team = warMap(m_map).getBianDui(m_order.biandui)) {
        for (const LegionCard& card : team->getCardList()) heroes[card.getPos()] = card.getHeroId();
    }
    return heroes;
}

int64_t WarEmbattlePanel::getTotalHp() const {
    // The start value makes the sum 64-bit, whatever the type of the entries.
    return std::accumulate(m_order.resList.begin(), m_order.resList.end(), int64_t{0});
}

std::shared_ptr<StageHeroItemView> WarEmbattlePanel::getHeroView(int heroId) const {
    const auto& cards = warMap(m_map).getBianDui(m_order.biandui)->getCardList();
    // The hero must belong to a card of this team, as those from getHeroSource do, because the
    // result of the search is used directly. Positions count from 1 and resList from 0, so the
    // hero at position 3 has resList[2].
    const LegionCard& card = *std::ranges::find(cards, heroId, &LegionCard::getHeroId);
    return create<StageHeroItemView>(
        heroId,
        StageHeroItemView::Troops{m_order.resList.at(static_cast<size_t>(card.getPos() - 1)), getMaxLoad(card)});
}

void WarEmbattlePanel::initBaseInfo() {
    const WarMap& war = warMap(m_map);
    const auto write = [this](const char* label, const std::string& text) { need<Label>(label).setString(text); };
    write("title", Serialize::text("LegionTroops_march"));
    write("bg3.tagettext", Serialize::text("LegionTroops_target"));
    write("bg3.lordtext", Serialize::text("LegionTroops_legion"));
    write("bg3.troopstext", Serialize::text("LegionTroops_carrySoldiers"));
    write("bg3.taget", war.getCityName(m_order.toCity));
    write("bg3.name", war.getMyLegion() ? war.getMyLegion()->getName() : "");
    need<Button>("Battlebutton").setString(Serialize::text("LegionTroops_march"));
    need("helpbutton").setVisible(false);
    need("march").setVisible(true);
    refreshRoute();
}

void WarEmbattlePanel::showCost(const MapPath*) {
    need("bg3.consume").setVisible(false);
    need("bg3.cost").setVisible(false);
}

// Updates duration and price. Returns false if there is no longer a way to the target.
bool WarEmbattlePanel::refreshRoute() {
    WarMap& war = warMap(m_map);
    // An unknown target counts as no way: the time then shows 0, and the result is false.
    const auto path = war.getCity(m_order.toCity)
                          ? MapPath::getPath(war, m_order.fromCity, m_order.toCity, m_order.transType)
                          : std::nullopt;
    showCost(path ? &*path : nullptr);
    need<Label>("march.time").setString(formatTime("H:M:S", path ? path->getCostTime() : 0));
    refreshButtons();
    return path.has_value();
}

// The way can disappear when a city on it is conquered. The dialog then closes, and the player can choose another
// target.
void WarEmbattlePanel::followRoute() {
    if (refreshRoute()) return;
    g_scene->showTipByKey("LegionScene_noWay");
    close();
}

void WarEmbattlePanel::onConfirm() {
    if (warMap(m_map).getCity(m_order.toCity)) warMap(m_map).onCreateMarchRequest(m_order);
}

void WarEmbattlePanel::onCreateMarch(int64_t) {
    close();
    if (WarMapScene* scene = WarMapScene::running()) scene->exitSelectMode();
}
