/*
 * Supplies the shared map scene with the city views and the overlay of the rescue war, and
 * forwards a scouting result to the view of the city.
 */
#include "RescueWar/RescueEmperorScene.h"

#include "RescueWar/RescueEmperorCityView.h"
#include "RescueWar/RescueEmperorUI.h"

REGISTER_SCENE(RescueEmperorScene, "RescueEmperor.RescueEmperorScene");

void RescueEmperorScene::init() {
    WarMapScene::init();
    setType(SceneType::kResueScene);
}

std::shared_ptr<WarCityView> RescueEmperorScene::makeCity(int cityId) const {
    return create<RescueEmperorCityView>(cityId);
}
std::shared_ptr<WarMapUI> RescueEmperorScene::makeOverlay() const { return create<RescueEmperorUI>(); }

void RescueEmperorScene::onInvestigateCity(int cityId) {
    // Does nothing if the city has no view.
    if (auto* view = dynamic_cast<RescueEmperorCityView*>(getCityView(cityId))) view->showInvestigation();
}
