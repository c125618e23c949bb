/*
 * Fills the parts of a city's view from the state of the war map. The city is looked up by its id
 * at each use and not kept, so refresh() shows the current state and hides the view if the map has
 * no such city.
 */
#include "WarMap/WarCityView.h"

#include <nlohmann/json.hpp>

#include "Scene.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "WarMap/CityPicture.h"
#include "WarMap/GameMapManager.h"
#include "platform/Label.h"

const LegionCity* WarCityView::city() const { return warMap(m_map).getCity(getCityId()); }
bool WarCityView::isOur() const { return city() && city()->isOur(); }

void WarCityView::refresh() {
    const LegionCity* shown = city();
    setVisible(shown != nullptr);
    if (!shown) return;
    need<CityPicture>("city").show(warMap(m_map), *shown);
    need<CityPlate>("plate").show(warMap(m_map), *shown);
    const LegionCity::Guard guard = getShownTroops(*shown);
    auto& troops = need<Label>("armydetails");
    troops.setVisible(guard.count > 0);
    troops.setString(Serialize::format("LegionScene_guard", guard.count, Text::formatCount(guard.hp)));
    auto& building = need<Label>("buildname");
    building.setVisible(isSelected());
    building.setString(shown->getBuildName());
    showEffect("Engagement", {0, 92}, shown->isFighting());
    showEffect("CityFire", {0, 30}, shown->isFighting());
    refreshEffect(need("city"), "Protection", shown->isInProtected());
}

void WarCityView::opensFight(Node& button, const char* dialog) const {
    // The callback looks up the city at the tap, so it judges the fight at that moment. The text
    // of dialog isn't copied, so it must outlive the button, as a literal does.
    button.onTap([dialog, map = m_map, id = getCityId()] {
        const LegionCity* besieged = warMap(map).getCity(id);
        if (besieged && besieged->isFighting())
            g_scene->openDialog(dialog, {{"city", id}});
        else
            g_scene->showTipByKey("LegionScene_noFight");
    });
}
