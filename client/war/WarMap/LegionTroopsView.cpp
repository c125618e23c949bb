/*
 * Shows one formation for a city and turns taps on it into a refill dialog or a march. The view
 * keeps only the ids in `m_args` and looks up the team and the city again for each use, so a
 * change on the observed map needs no more than another refreshNode(). A timer updates the
 * countdown between such changes. A tap on "march" leads through marchOut() to the target
 * selection of the running WarMapScene.
 */
#include "WarMap/LegionTroopsView.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/LegionCardView.h"
#include "WarMap/WarMapScene.h"
#include "platform/Widgets.h"

LegionTroopsView::LegionTroopsView(Args args) : m_args(args) { fileName = "LegionScene/NodeUI/LegionTroopsItem"; }

const LegionBianDui* LegionTroopsView::getTeam() const { return warMap(m_args.map).getBianDui(m_args.biandui); }

// An idle formation isn't compared with the city, so any city with isBarracks() or isMintage()
// will do. One that is stationed or refilling counts only in its own city: with getCityId() 5,
// it's accepted for city 5 and refused for city 6.
bool LegionTroopsView::canAct(const LegionBianDui& team, const LegionCity& city) {
    if (team.isEmpty()) return false;
    switch (team.getState()) {
        case LegionTroopState::kIdle: return city.isBarracks() || city.isMintage();
        case LegionTroopState::kDefensive:
        case LegionTroopState::kAddHp: return team.getCityId() == city.getId();
        default: return false;
    }
}

void LegionTroopsView::onEnter() {
    observe(warMap(m_args.map));
    NodeView::onEnter();
}

void LegionTroopsView::initNode() {
    initActions();
    need("march").onTap([this] { marchOut(); });
    setTimer(1, [this] { refreshTime(); }, "time", Timer::kForever);
}

void LegionTroopsView::initActions() {
    need("refill").onTap([this] {
        const LegionCity* city = warMap(m_args.map).getCity(m_args.city);
        if (!city) return;
        g_scene->openDialog(city->isMintage() ? "Map.LegionTroopsAddMinePanel" : "Map.LegionTroopsAddHpPanel",
                            {{"city", m_args.city}, {"biandui", m_args.biandui}});
    });
}

void LegionTroopsView::refreshNode() {
    const LegionBianDui* team = getTeam();
    const LegionCity* city = warMap(m_args.map).getCity(m_args.city);
    setVisible(team && city && !team->isEmpty());
    // The rest dereferences both pointers, which are certain to be set only if the view is
    // visible.
    if (!isVisible()) return;
    const LegionTroopState state = team->getState();
    need<Label>("name").setString(team->getName());
    need<Label>("state").setRichText(getLegionTroopStateColor(state) + getStateText(state));
    for (int pos = 1; pos <= 6; ++pos) need<LegionCardView>("card" + std::to_string(pos)).setModel(team->getCard(pos));
    refreshActions(*team, *city);
    need("march").setVisible(state == LegionTroopState::kDefensive);
    need("time").setVisible(state == LegionTroopState::kAddHp);
    refreshTime();
}

void LegionTroopsView::refreshActions(const LegionBianDui& team, const LegionCity& city) {
    // While a refill is running, this stays true even if isCanAddHp() is false.
    const bool canRefill = team.getTroop()->isCanAddHp() || team.getState() == LegionTroopState::kAddHp;
    need("refill").setVisible(canRefill && (city.isBarracks() || (city.isMintage() && team.getTotalHp() == 0)));
    need<Button>("refill").setString(Serialize::text(city.isMintage() ? "LegionTroops_carry" : "LegionTroops_refill"));
}

void LegionTroopsView::onNoSoldiers() const { g_scene->showTipByKey("LegionTroops_refillFirst"); }

// The timer calls this without refreshNode(), so the team can have vanished since the last
// refresh.
void LegionTroopsView::refreshTime() {
    const LegionTroop* troop = getTeam() ? getTeam()->getTroop() : nullptr;
    if (!troop) return;
    need<Label>("time").setString(formatTime("H:M:S", secondsUntil(troop->getAddHpEndTime())));
}

void LegionTroopsView::marchOut() const {
    MarchOrder order{.biandui = m_args.biandui, .fromCity = m_args.city};
    for (size_t place = 0; place < order.resList.size(); ++place) {
        // Positions start at 1 but `resList` at 0, so place 0 takes card 1. An empty position
        // counts as 0.
        const LegionCard* card = getTeam() ? getTeam()->getCard(static_cast<int>(place) + 1) : nullptr;
        order.resList[place] = card ? card->getHp() : 0;
    }
    // Closing the dialogs can release this view, and onNoSoldiers() is still called on it
    // afterwards.
    const auto hold = shared_from_this();
    g_scene->closeAllDialog();
    if (std::ranges::all_of(order.resList, [](int64_t hp) { return hp <= 0; })) return onNoSoldiers();
    if (WarMapScene* scene = WarMapScene::running()) scene->enterSelectMode(order);
}
