/*
 * Declares the scene that joins the camera, the cities and the marches of the legion war. It is
 * both the scene that other views reach through WarMapScene and an observer of the war data, which
 * live outside it in the LegionMapManager. The views are children of the map's nodes, and the raw
 * pointers here only refer to them, so whoever removes a view must also drop its entry.
 */
#pragma once

#include <optional>
#include <set>

#include "Action/SlideScaleContaner.h"
#include "Map/LegionMapManager.h"
#include "Map/WarMapScene.h"

// The map can be touched.
inline constexpr Event<> legion_init_finish{"legion_init_finish"};

class LegionCityView;
class LegionMarchPathView;
class LegionUI;
class MarchPaoTuView;
class Sprite;
class YunKuangView;

// The map of the legion war. It follows the war from its first step on, so that nothing is missed while it loads.
class LegionScene : public WarMapScene, public WarMapObserver {
public:
    void init() override;
    void update(float dt) override;

    // A const method can hand out a map that may be changed because m_map is a reference.
    WarMap& getMap() const override { return m_map; }
    ShowMode getShowMode() const override { return m_mode; }
    const std::set<int>& getTargets() const { return m_targets; }  // of the march that the player sends

    void focuseCity(int cityId) override;
    void focuseMarch(int64_t marchId) override;
    void focusePoint(Vec ratio) override;
    Vec getViewportCenterRatio() const override;
    Vec getPositionRatio(int cityId) const override;

    Node* getCityNode(int cityId) const override;
    void showMenu(std::shared_ptr<Node> menu, int cityId) override;
    Node* getMarchPaoMaEffect(int64_t marchId) const override;

    void enterSelectMode(const MarchOrder& order) override;
    void exitSelectMode() override;

    void onGetLegionMapInfo() override;
    void onLegionMapStartFight() override;
    void onCityInfoChanged(const CityChange& change) override;
    void refreshMapPaoMa(bool small) override;
    void onLegionBoxInfo() override;
    void onLegionJunCeChanged(LegionStrategyType, int cityId) override;
    void onAddMarch(int64_t id) override;
    void onUpdateMarch(int64_t id) override;
    void onDeleteMarch(int64_t id) override;

protected:
    void loadFinish() override;

private:
    // The two views of one march, added and removed together. The goal is kept so that its city
    // can be refreshed after the march has ended.
    struct Route {
        LegionMarchPathView* path;
        MarchPaoTuView* troop;
        int toCity;
    };
    void buildMap();
    void addOreCarts();
    void addCity(int cityId);
    void refreshCity(int cityId);
    void refreshCitys();
    void refreshRoutes();
    void removeRoute(int64_t marchId);
    void centre(Vec onMap);
    void onTouchCity(LegionCityView& view);
    void clearSelection();
    void refreshTargets();

    LegionMapManager& m_map = LegionMapManager::instance();
    ShowMode m_mode = ShowMode::kNormal;
    MarchOrder m_order;
    // Filled only in select mode, by refreshTargets().
    std::set<int> m_targets;

    // Empty until buildMap() has the node that it moves.
    std::optional<SlideScaleContaner> m_slideScale;
    Sprite* m_lands = nullptr;
    bool m_hasNewLands = false;
    std::map<int, LegionCityView*> m_citys;
    std::map<int64_t, Route> m_routes;
    std::vector<YunKuangView*> m_carts;
    // Null, or one of the views in m_citys.
    LegionCityView* m_selected = nullptr;
    std::shared_ptr<Node> m_menu;
    // Null until the last loading step, so it is tested before use.
    LegionUI* m_ui = nullptr;
    bool m_isTouchOnView = false;  // the tap that the map hears of next was on a city
};
