#pragma once

#include "WarMap/MapScene.h"
#include "WarMap/WarMap.h"

class WarCityView;
class WarMapUI;

// The map of a war, under the overlay of that war. It follows the war from its first step on, so that nothing is missed
// while it loads.
//
//   if (WarMapScene* scene = WarMapScene::running()) scene->focuseCity(cityId);
class WarMapScene : public MapScene, public WarMapObserver {
public:
    // Null on any other scene, and in tests of single views.
    static WarMapScene* running() { return dynamic_cast<WarMapScene*>(g_scene); }
    void init() override;

    virtual WarMap& getMap() const = 0;
    std::vector<HeldLand> getLands() const override;

    // The player chooses where the order goes, and then confirms it. Whoever begins this closes his dialogs first.
    void enterSelectMode(const MarchOrder& order);
    void exitSelectMode();
    void onEscape() override;

    void onGetLegionMapInfo() override;
    void onLegionMapStartFight() override;
    void onCityInfoChanged(const CityChange& change) override;
    void onAddMarch(int64_t id) override;
    void onUpdateMarch(int64_t id) override { onAddMarch(id); }
    void onDeleteMarch(int64_t id) override { removeMarch(id); }

protected:
    // --- what each war has of its own
    virtual const char* getLayoutFile() const = 0;
    virtual std::shared_ptr<WarCityView> makeCity(int cityId) const = 0;
    virtual std::shared_ptr<WarMapUI> makeOverlay() const = 0;
    virtual const char* getMarchPanel() const = 0;            // confirms an order
    virtual bool isTarget(const LegionCity& city) const = 0;  // of the cities that a march can reach
    virtual const Event<>& getLoadedEvent() const = 0;        // the map can be touched

    std::map<int, std::vector<int>> getRoads() const override;
    void onViewportChanged() override;
    void onMenuChanged(int cityId) override;
    void onTouchTarget(int cityId) override;
    void loadFinish() override;
    void refreshTargets();  // while the player chooses one

private:
    void refreshRoutes();

    MarchOrder m_order;
    WarMapUI* m_ui = nullptr;
};
