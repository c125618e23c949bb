#pragma once

#include <optional>
#include <set>

#include "Action/SlideScaleContaner.h"
#include "LoadingScene.h"
#include "WarMap/WarGround.h"

class LegionMarchPathView;
class MapCityView;
class MarchPaoTuView;
class Sprite;

enum class ShowMode {
    kNormal = 1,  // a tap on a city opens its menu
    kSelect = 2,  // a tap on a city chooses the target of a march
    kBuild = 3
};

// How a march looks on a map.
struct MapMarch {
    int fromCity = 0, toCity = 0;
    Color color;                // of the line between the cities
    std::string tones, banner;  // colour of the moving figure, and the character on its banner
    double progress = 0;        // share of the way that is done, 0 to 1
    int64_t leftTime = 0;       // seconds
};

// Base class for scenes with a map of cities and roads. The player can move the map, open the menu of a city, choose
// the target of a march and see the marches. Subclasses provide the cities, the roads and the owners. The layout
// contains a node for each city, with the city's id as its name.
//
//   void WorldScene::init() {
//       MapScene::init();
//       addTask([this] { buildMap("World/WorldMap"); });
//       addTask([this] { for (const auto& city : cities()) addCity(create<WorldCityView>(city.id)); });
//   }
//   std::map<int, std::vector<int>> WorldScene::getRoads() const { ... }
class MapScene : public LoadingScene {
public:
    // Returns the current scene, or null if it has no map. It is also null in tests of single views.
    static MapScene* running() { return dynamic_cast<MapScene*>(g_scene); }
    void update(float dt) override;

    // --- moving the map; it always fills the screen
    void focuseCity(int cityId);
    void focuseMarch(int64_t marchId);  // moves the map to the marching figure
    void focusePoint(Vec ratio);        // x and y are shares of the map's size, from 0 to 1
    Vec getViewportCenterRatio() const;
    Vec getPositionRatio(int cityId) const;

    // --- the map's layer
    Node* getCityNode(int cityId) const;  // null if there is no such city
    // Shows the menu of a city above everything else; null removes the menu.
    void showMenu(std::shared_ptr<Node> menu, int cityId);
    // The marching figure, or null if the map doesn't show this march.
    Node* getMarchPaoMaEffect(int64_t marchId) const;
    virtual WarGround getGround() const;  // the painted background; the minimap uses it, too
    virtual std::vector<HeldLand> getLands() const { return {}; }

    // --- choosing the target of a march
    ShowMode getShowMode() const { return m_mode; }
    const std::set<int>& getTargets() const { return m_targets; }

protected:
    // Returns for each city the cities that a road connects with it.
    virtual std::map<int, std::vector<int>> getRoads() const = 0;
    virtual const std::vector<WarGround::River>& getRivers() const { return WarGround::largeRivers(); }
    virtual void onViewportChanged() {}            // the map has moved or changed its size
    virtual void onMenuChanged(int /*cityId*/) {}  // a city's menu has opened; 0: the menu has closed
    virtual void onTouchTarget(int /*cityId*/) {}  // the player has tapped a city, which may not be a possible target

    void buildMap(const std::string& layout);
    void addCity(std::shared_ptr<MapCityView> view);
    MapCityView* getCityView(int cityId) const;  // null if the view hasn't been created yet
    // Moves the map until the rectangle `box` is inside of `free`. Both are in screen coordinates. Returns how far the
    // map moves, which can be less at the edge of the map.
    Vec bringInto(Rect free, Rect box);
    void refreshCity(int cityId);
    void refreshCitys();
    void clearSelection();
    const MapCityView* getSelected() const { return m_selected; }
    void refreshLands() { m_hasNewLands = true; }  // call this when a city has a new owner

    void setShowMode(ShowMode mode) { m_mode = mode; }
    void chooseTarget(int fromCity, std::set<int> targets);  // can be called again if the targets change
    // Moves and shrinks the map until all targets are visible. If there are too many, it shows the nearest cities that
    // aren't ours.
    void showTargets(int fromCity);
    // Moves the map until the city and its nearest neighbours from `others` are inside of `free`, which is in screen
    // coordinates.
    void showAround(int cityId, const std::set<int>& others, Rect free);
    void endChoice();

    // Adds a march or updates it. The view of the target city is refreshed when a march is added or removed.
    void showMarch(int64_t id, const MapMarch& march);
    void removeMarch(int64_t id);
    std::vector<int64_t> getShownMarchs() const;

    static constexpr float kScale = 0.8f;  // initial scale of the map
    // Scale of cities and figures, so that they have their original size on the screen.
    static constexpr float kFigures = 1 / kScale;
    enum Order {
        kGround = -2,
        kLands = -1,
        kRoutes = 1,
        kCitys = 2,  // the northernmost city; the others use the numbers up to kTroops
        kTroops = 700,
        kMenu = 702
    };

private:
    struct Route {
        LegionMarchPathView* path;
        MarchPaoTuView* troop;
        int toCity;
    };
    void centre(Vec onMap);
    void onTouchCity(MapCityView& view);

    ShowMode m_mode = ShowMode::kNormal;
    std::set<int> m_targets;
    float m_scaleBefore = 0;  // scale of the map before the player began to choose a target; 0 if it hasn't changed
    std::optional<SlideScaleContaner> m_slideScale;
    Sprite* m_lands = nullptr;
    bool m_hasNewLands = false;
    std::map<int, MapCityView*> m_citys;
    std::map<int64_t, Route> m_routes;
    MapCityView* m_selected = nullptr;
    std::shared_ptr<Node> m_menu;
    bool m_isTouchOnView = false;  // a city has handled the current tap, so the map ignores it
};
