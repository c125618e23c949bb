#pragma once

#include "WarMap/MapScene.h"
#include "World/WorldMapManager.h"

class CityUI;
class WorldMapUI;

// The open world: everybody's towns and marches under one overlay, or a town from within.
class WorldScene : public MapScene, public WorldMapObserver {
public:
    struct Args {
        int focuseCityId = 0;  // the map shows it; 0: the player's main town
        FIELDS(focuseCityId);
    };
    explicit WorldScene(Args args) : m_args(args) {}
    void init() override;
    void update(float dt) override;
    void onExit() override;
    bool removerDialog(Dialog& dialog) override;

    bool isInit() const { return m_isInit; }
    void setUIVisible(bool visible);  // the tutorial hides it while it talks
    WorldMapUI* getUi() const { return m_worldUI; }
    WarGround getGround() const override;
    std::vector<HeldLand> getLands() const override;

    void enterCity(int cityId);
    void exitCity();
    // The player chooses where troops of this town go, and then who goes.
    void enterSelectMode(int fromCity);
    void exitSelectMode();
    void onEscape() override;
    // A way on the map before anybody goes it; 0: none.
    void showWay(int fromCity, int toCity);

    void onGetMapInfo() override;
    void onCityChanged(int cityId, bool hasOwnerChanged) override;
    void onCityFight(int cityId) override;
    void onAddMarchArmy(const MarchArmy& march) override;
    void onUpdateMarchArmy(const MarchArmy& march) override { onAddMarchArmy(march); }
    void onRemoveMarchArmy(int64_t armyId) override;
    void onMapRoleChanged() override { onGetMapInfo(); }
    void onStgItemChanged() override { refreshCitys(); }
    void onFightTimeStart() override;
    void onExitWorldMap() override { m_isOver = true; }

protected:
    std::map<int, std::vector<int>> getRoads() const override;
    void onViewportChanged() override;
    void onMenuChanged(int cityId) override;
    void onTouchTarget(int cityId) override;
    void loadFinish() override;

private:
    void openNextDialog();
    void findTargets();

    const Args m_args;
    WorldMapUI* m_worldUI = nullptr;
    int m_fromCity = 0;  // while the player chooses a target
    bool m_isInit = false, m_isOver = false;
    float m_overTime = 0;
};
