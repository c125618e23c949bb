/*
 * Loads the controls over the war map and shows either the way out to the menu scene or the one
 * that ends the choice of a march's target, depending on the scene's mode.
 */
#include "Map/LegionUI.h"

#include "Home/MenuScene.h"
#include "Map/WarMapScene.h"

void LegionUI::init() {
    setName("sceneUI");
    Node& layout = loadLayout("LegionScene/NodeUI/LegionBuildMain");
    layout.need("goto").onTap([] { switchScene<MenuScene>(); });
    layout.need("selectcity.close").onTap([] {
        if (WarMapScene* scene = WarMapScene::running()) scene->exitSelectMode();
    });
    refreshModelVisible();
}

void LegionUI::refreshModelVisible() {
    const WarMapScene* scene = WarMapScene::running();
    // Without a running war map scene this is false, so the way out to the menu stays.
    const bool isSelecting = scene && scene->getShowMode() == ShowMode::kSelect;
    m_csNode->need("selectcity").setVisible(isSelecting);
    m_csNode->need("goto").setVisible(!isSelecting);
}
