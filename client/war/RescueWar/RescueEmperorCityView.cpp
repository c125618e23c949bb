/*
 * Draws a city of the rescue war with its scouted garrison and builds its menu. The scout button
 * sends a request, and when the result has been stored in the city, showInvestigation redraws the
 * view, which reads it through getShownTroops.
 */
#include "RescueWar/RescueEmperorCityView.h"

#include <nlohmann/json.hpp>

#include "RescueWar/RescueMapManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Layout.h"

void RescueEmperorCityView::init() {
    WarCityView::init();
    loadCity("RescueEmperor/RescueEmperorCity");
}

void RescueEmperorCityView::showInvestigation() {
    refresh();
    const RescuCity* shown = RescueMapManager::instance().getRescuCity(getCityId());
    // An unguarded city looks the same after scouting, so a tip tells the player the result.
    if (shown && !shown->getInvestigateCityInfo().isGuarded()) g_scene->showTipByKey("RescueMap_noTroops");
}

// Shows the scouted troops until the city changes.
LegionCity::Guard RescueEmperorCityView::getShownTroops(const LegionCity& shown) const {
    // The cast requires that the map contains only RescuCity objects.
    const auto& seen = static_cast<const RescuCity&>(shown).getInvestigateCityInfo();
    return seen.isGuarded() ? LegionCity::Guard{seen.troops, seen.soldiers} : WarCityView::getShownTroops(shown);
}

std::shared_ptr<Node> RescueEmperorCityView::makeMenu() const {
    const LegionCity* shown = city();
    if (!shown) return nullptr;
    auto menu =
        Layout::load(shown->isOur() ? "RescueEmperor/RescueEmperorMySelect" : "RescueEmperor/RescueEmperorOtherSelect");
    const int id = getCityId();
    Node& fight = menu->need("guanzhan");
    fight.setVisible(shown->isFighting());
    opensFight(fight, "RescueEmperor.RescueReportPanel");
    // The handlers keep the id and not the city pointer, so they don't depend on the city's
    // lifetime.
    menu->need("zhencha").onTap([id] { RescueMapManager::instance().onInvestigateCityInfoRequest(id); });
    if (!shown->isOur()) return menu;
    Node& troops = menu->need("troops");
    const bool isMainCity = id == RescueMapManager::instance().getMyLegionCityId();
    // During a fight, troops can be commanded only in the main city.
    troops.setVisible(!shown->isFighting() || isMainCity);
    troops.onTap([id] { g_scene->openDialog("RescueEmperor.RescuTroopsPanel", {{"city", id}}); });
    return menu;
}
