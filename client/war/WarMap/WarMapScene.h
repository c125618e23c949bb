#pragma once

#include "WarMap/MapScene.h"
#include "WarMap/WarMap.h"

class WarCityView;
class WarMapUI;

// Base class for the scenes of the war maps. The scene observes the map from the first loading step on, so it doesn't
// miss changes while it is loading.
//
//   if (WarMapScene* scene = WarMapScene::running()) scene->focuseCity(cityId);
class WarMapScene : public MapScene, public WarMapObserver {
public:
    // Returns the current scene, or null if it isn't a WarMapScene.
    static WarMapScene* running() { return dynamic_cast<WarMapScene*>(g_scene); }
    void init() override;

    virtual WarMap& getMap() const = 0;
    std::vector<HeldLand> getLands() const override;

    // Lets the player choose the target of this order and then opens the dialog to confirm it. Close other dialogs
    // before the call.
    void enterSelectMode(const MarchOrder& order);
    void exitSelectMode();
    // Called when the player cancels the order. Opens the menu of the origin again, so that no panel covers the city.
    void cancelSelectMode();
    void onEscape() override;

    void onGetLegionMapInfo() override;
    void onLegionMapStartFight() override;
    void onCityInfoChanged(const CityChange& change) override;
    void onAddMarch(int64_t id) override;
    void onUpdateMarch(int64_t id) override { onAddMarch(id); }
    void onDeleteMarch(int64_t id) override { removeMarch(id); }

protected:
    // --- functions that differ between the wars
    virtual const char* getLayoutFile() const = 0;
    virtual std::shared_ptr<WarCityView> makeCity(int cityId) const = 0;
    virtual std::shared_ptr<WarMapUI> makeOverlay() const = 0;
    virtual const char* getMarchPanel() const = 0;            // name of the dialog that confirms an order
    virtual bool isTarget(const LegionCity& city) const = 0;  // called only for cities that a march can reach
    virtual const Event<>& getLoadedEvent() const = 0;        // event that is sent when the map has been loaded

    std::map<int, std::vector<int>> getRoads() const override;
    std::string getCityName(int cityId) const override { return getMap().getCityName(cityId); }
    void onViewportChanged() override;
    void onMenuChanged(int cityId) override;
    void onTouchTarget(int cityId) override;
    void loadFinish() override;
    void renewOverlay() override;
    void refreshTargets();  // updates the possible targets of the current order

private:
    void refreshRoutes();

    MarchOrder m_order;
    WarMapUI* m_ui = nullptr;
};
