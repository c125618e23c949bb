/*
 * Connects the events of the legion map and of the missions to the overlay's content. Four private
 * refresh functions cover missions, stores, time and marches, and each handler calls the ones
 * whose content its event can change. The handlers defined here need nothing else, while the
 * others first pass the event on to WarMapUI.
 */
#pragma once

#include "LegionWar/LegionMapManager.h"
#include "Missions/AchieveManager.h"
#include "WarMap/WarMapUI.h"

// The overlay of the legion war's map. In addition to WarMapUI, it shows stores, the player's marches, rankings and
// missions.
class LegionUI : public WarMapUI, public AchieveObserver {
public:
    LegionUI() : WarMapUI(GameMapType::kLegionMap) {}
    void init() override;
    void onEnter() override;

    void onGetLegionMapInfo() override;
    // The start of either phase makes the time shown so far obsolete, so refreshTime picks the
    // next one.
    void onLegionMapStartFight() override { refreshTime(); }
    void onLegionMapStartJueZhan() override { refreshTime(); }
    void onCityInfoChanged(const CityChange& change) override;
    void onAddMarch(int64_t id) override;
    void onUpdateMarch(int64_t id) override;
    void onDeleteMarch(int64_t id) override;
    void onGeRenInfoChanged() override {
        refreshMissions();
        refreshResources();
    }
    // Which reward or score changed doesn't matter, because refreshMissions works out its buttons
    // and red dots afresh.
    void onGetIntegral() override { refreshMissions(); }
    void onLegionScoreChanged(int64_t) override { refreshMissions(); }
    void onUpdateMapRole() override { refreshMissions(); }
    void onPickupJifenBox() override { refreshMissions(); }
    void onPickupJifenSpecialBox() override { refreshMissions(); }
    void onLegionResChanged(LegionMapResType) override { refreshResources(); }
    void onRefreshAchieve(AchieveType) override { refreshMissions(); }
    void onAchieveChanged(AchieveType, const std::vector<int>&) override { refreshMissions(); }
    void onGetAchieveReward(AchieveType, int) override { refreshMissions(); }
    void onGetWeiWangBoxReward() override { refreshMissions(); }

protected:
    const char* getLayoutFile() const override { return "LegionScene/NodeUI/LegionBuildMain"; }
    Size getMapFrame() const override { return {35, 25}; }
    std::shared_ptr<Node> createFormationList() const override;
    std::vector<const char*> getNormalGroups() const override;
    float getWidthBesideDangers() const override;
    const char* getSideList() const override { return "target"; }

private:
    void fitNarrowScreen();
    void initButtons();
    void initSidePanel();
    void showTab(int tab);
    void refreshMissions();
    void refreshResources();
    void refreshTime();
    void refreshMarches();

    // Bound once when the overlay is created, and not owned by it.
    LegionMapManager& m_map = LegionMapManager::instance();
};
