#pragma once

#include "Report/ReportManager.h"
#include "World/WorldUI.h"

class CityUI;
class LegionMinMapNode;

// What lies over the open world: stores, own marches, who holds how much, the town that the player has touched, and how
// fights ended that he didn't watch. In a town only he and his stores stay.
class WorldMapUI : public WorldUI, public ReportObserver {
public:
    void init() override;
    void onEnter() override;

    void showCity(int cityId);  // whose menu is open; 0: none
    void enterCity(int cityId);
    void exitCity();
    CityUI* getCityUI() const { return m_cityUI; }  // null on the map
    void updateMiniMap();
    void refreshModelVisible();

    void onGetMapInfo() override { refreshAll(); }
    void onCityChanged(int cityId, bool hasOwnerChanged) override;
    void onMapRoleChanged() override;
    void onResChanged() override { refreshStores(); }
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
    void refreshStores();
    void refreshTime();
    void refreshMarches();
    void refreshLords();
    void refreshReportEffect();
    void showNews(const char* mark, const std::string& text, std::function<void()> onTap);

    LegionMinMapNode* m_miniMap = nullptr;
    CityUI* m_cityUI = nullptr;
    int m_city = 0;
};
