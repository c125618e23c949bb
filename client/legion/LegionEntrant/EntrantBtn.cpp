/*
 * Opens the legion map when the button is tapped and, as an observer of that map, passes the error
 * code of a failed map request to the scene.
 */
#include "Home/MenuButton.h"
#include "Map/GameMapManager.h"
#include "Map/WarMap.h"
#include "Scene.h"

// The way from home into the legion war.
class EntrantBtn : public MenuButton, public WarMapObserver {
public:
    void onGetMapInfoFail(int errorCode) override { g_scene->handleErrorCode(errorCode); }

protected:
    void initTouchEvent() override {
        observe(warMap(GameMapType::kLegionMap));
        button().onTap([] { GameMapManager::instance().enterLegionMap(); });
    }
};
REGISTER_VIEW(EntrantBtn, "LegionEntrant.EntrantBtn");
