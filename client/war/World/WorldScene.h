#pragma once

#include "WarMap/MapScene.h"
#include "World/WorldMapManager.h"

class CityUI;
class WorldMapUI;

// The scene of the world map, or of the inside of one of the player's cities.
class WorldScene : public MapScene, public WorldMapObserver {
public:
    struct Args {
        int focuseCityId = 0;  // the map shows this city first; 0: the player's main city
        FIELDS(focuseCityId);
    };
    explicit WorldScene(Args args) : m_args(args) {}
    void init() override;
    void update(float dt) override;
    void onExit() override;
    bool removerDialog(Dialog& dialog) override;

    bool isInit() const { return m_isInit; }
    void setUIVisible(bool visible);  // shows or hides the overlay; no code calls this
    WorldMapUI* getUi() const { return m_worldUI; }
    WarGround getGround() const override;
    std::vector<HeldLand> getLands() const override;

    void enterCity(int cityId);
    void exitCity();
    // Lets the player choose the target of a march from this city, and then opens the dialog with the heroes.
    void enterSelectMode(int fromCity);
    void exitSelectMode();
    void onEscape() override;
    // Shows a planned march on the map. With 0, removes it.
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
    std::string getCityName(int cityId) const override;
    void onViewportChanged() override;
    void onMenuChanged(int cityId) override;
    void onTouchTarget(int cityId) override;
    void loadFinish() override;
    void renewOverlay() override;

private:
    void openNextDialog();
    void findTargets();

    const Args m_args;
    WorldMapUI* m_worldUI = nullptr;
    int m_fromCity = 0;  // start of the march while the player chooses its target; otherwise 0
    bool m_isInit = false, m_isOver = false;
    float m_overTime = 0;
};
