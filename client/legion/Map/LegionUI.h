#pragma once

#include "Achieve/AchieveManager.h"
#include "Map/LegionMapManager.h"
#include "World/WorldUI.h"

class LegionMarchDangerView;
class LegionMinMapNode;

// What lies over the map of the legion war. While the player chooses where a march goes, only marches, warnings and the
// way out of it stay.
class LegionUI : public WorldUI, public WarMapObserver, public AchieveObserver {
public:
    void init() override;
    void onEnter() override;

    void refreshModelVisible();  // the scene's mode, or what the player can choose, has changed
    void updateMiniMap();        // the screen shows another part of the map

    void onGetLegionMapInfo() override;
    void onLegionMapStartFight() override { refreshTime(); }
    void onLegionMapStartJueZhan() override { refreshTime(); }
    void onCityInfoChanged(const CityChange& change) override;
    void onAddMarch(int64_t) override { refreshMarches(); }
    void onUpdateMarch(int64_t) override { refreshMarches(); }
    void onDeleteMarch(int64_t) override { refreshMarches(); }
    void onGeRenInfoChanged() override { refreshStores(); }
    void onLegionResChanged(LegionMapResType) override { refreshStores(); }
    void onRefreshAchieve(AchieveType) override { refreshMissions(); }

protected:
    const char* getLayoutFile() const override { return "LegionScene/NodeUI/LegionBuildMain"; }

private:
    void fitNarrowScreen();
    void initButtons();
    void initSidePanel();
    void showTab(int tab);
    void refreshMissions();
    void refreshStores();
    void refreshTime();
    void refreshMarches();
    void refreshDangers();

    LegionMapManager& m_map = LegionMapManager::instance();
    LegionMinMapNode* m_miniMap = nullptr;
    std::vector<LegionMarchDangerView*> m_dangers;  // the oldest first
    int m_added = 0;
};
