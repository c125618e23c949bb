#pragma once

#include "Report/ReportManager.h"
#include "World/WorldUI.h"

class CityUI;
class LegionMinMapNode;

// The overlay of the world map: stores, marches, the ranking of the lords, the selected city and news. While the player
// is inside a city, most of it is hidden.
class WorldMapUI : public WorldUI, public ReportObserver {
public:
    void init() override;
    void onEnter() override;

    void showCity(int cityId);  // shows information about the selected city; 0 hides it
    void enterCity(int cityId);
    void exitCity();
    CityUI* getCityUI() const { return m_cityUI; }  // null while the map is visible
    void updateMiniMap();
    void refreshModelVisible();

    void onGetMapInfo() override { refreshAll(); }
    void onCityChanged(int cityId, bool hasOwnerChanged) override;
    void onMapRoleChanged() override;
    void onResChanged() override { refreshResources(); }
    void onAddMarchArmy(const MarchArmy& march) override;
    void onUpdateMarchArmy(const MarchArmy&) override { refreshMarches(); }
    void onRemoveMarchArmy(int64_t) override { refreshMarches(); }
    void onFightTimeStart() override;
    void onFightEnded(const Report& report) override;
    void onCityLost(int cityId) override;
    void onRoleBeaten(const std::string& name) override;
    void onReportReaded(int64_t) override { refreshReportEffect(); }

protected:
    const char* getLayoutFile() const override { return "GameScene/NodeUI/WorldUI"; }

private:
    void fitNarrowScreen();
    void initButtons();
    void refreshAll();
    void refreshResources();
    void refreshTime();
    void refreshMarches();
    void refreshLords();
    void refreshReportEffect();
    void showNews(const char* mark, const std::string& text, std::function<void()> onTap);

    LegionMinMapNode* m_miniMap = nullptr;
    CityUI* m_cityUI = nullptr;
    int m_city = 0;
};
