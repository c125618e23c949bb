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

const std::vector<WarGround::River>& RescueEmperorScene::rivers() {
    static const std::vector<WarGround::River> rivers{{{-100, 700},
                                                       {500, 860},
                                                       {980, 1080},
                                                       {1360, 1170},
                                                       {1640, 1080},
                                                       {2000, 1170},
                                                       {2300, 1500},
                                                       {2700, 1700},
                                                       {3200, 1800}}};
    return rivers;
}

void RescueEmperorScene::onInvestigateCity(int cityId) {
    if (auto* view = dynamic_cast<RescueEmperorCityView*>(getCityView(cityId))) view->showInvestigation();
}
