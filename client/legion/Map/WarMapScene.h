#pragma once

#include <memory>

#include "LoadingScene.h"
#include "Map/WarMap.h"

enum class ShowMode {
    kNormal = 1,  // a tap on a city shows its menu
    kSelect = 2,  // it chooses where a march goes
    kBuild = 3
};

// What the scenes of all war maps offer to views and dialogs:
//
//   if (WarMapScene* scene = WarMapScene::running()) scene->focuseCity(cityId);
class WarMapScene : public LoadingScene {
public:
    // Null on any other scene, and in tests of single views.
    static WarMapScene* running() { return dynamic_cast<WarMapScene*>(g_scene); }

    virtual WarMap& getMap() const = 0;
    virtual ShowMode getShowMode() const = 0;

    // --- the camera, within the map's edges
    virtual void focuseCity(int cityId) = 0;
    virtual void focuseMarch(int64_t marchId) = 0;  // on the troop
    virtual void focusePoint(Vec ratio) = 0;        // in shares of the map's size
    virtual Vec getViewportCenterRatio() const = 0;
    virtual Vec getPositionRatio(int cityId) const = 0;

    // --- the map's layer
    virtual Node* getCityNode(int cityId) const = 0;  // where the city stands; null for an unknown one
    virtual void showMenu(std::shared_ptr<Node> menu, int cityId) = 0;  // of a city, above all else; null: none
    virtual Node* getMarchPaoMaEffect(int64_t marchId) const = 0;  // the moving troop; null for one that isn't shown

    // The player chooses where the order goes, and then confirms it. Whoever begins this closes his dialogs first.
    virtual void enterSelectMode(const MarchOrder& order) = 0;
    virtual void exitSelectMode() = 0;
};
