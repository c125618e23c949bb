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
    kBuild = 3    // the scene shows the inside of a city instead of the map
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
// contains a node for each city, whose name is the id of the city. For ids above 1000, it is the id minus 1000.
//
//   void WorldScene::init() {
//       MapScene::init();
//       addTask([this] { buildMap("GameScene/NodeUI/WorldMap"); });
//       addTask([this] { for (const CityConfig& row : CityConfig::rows()) addCity(create<CityView>(row.id)); });
//   }
//   std::map<int, std::vector<int>> WorldScene::getRoads() const { ... }
class MapScene : public LoadingScene {
public:
    // Returns the current scene, or null if it isn't a MapScene.
    static MapScene* running() { return dynamic_cast<MapScene*>(g_scene); }
    void update(float dt) override;
    void setContentSize(Size size) override;

    // --- moving the map; it always fills the screen
    void focuseCity(int cityId);
    void focuseMarch(int64_t marchId);  // moves the map to the marching figure
    void focusePoint(Vec ratio);        // x and y are shares of the map's size, from 0 to 1
    Vec getViewportCenterRatio() const;
    Vec getPositionRatio(int cityId) const;

    // --- content of the map
    Node* getCityNode(int cityId) const;  // null if the map doesn't contain the city
    // Shows the menu of a city above the rest of the map. If `menu` is null, removes the current menu.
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
    virtual std::string getCityName(int cityId) const = 0;
    virtual bool isRealm() const { return true; }  // false for the map of the rescue war, see WarGround
    virtual void onViewportChanged() {}            // the map has moved or was zoomed
    virtual void renewOverlay() {}                 // creates the overlay again, see HomeUI::isNarrow()
    virtual void onMenuChanged(int /*cityId*/) {}  // a city's menu has opened; 0: the menu has closed
    // Called when the player taps a city in the mode kSelect, even if the city isn't a possible target.
    virtual void onTouchTarget(int /*cityId*/) {}

    void buildMap(const std::string& layout);
    void addCity(std::shared_ptr<MapCityView> view);
    MapCityView* getCityView(int cityId) const;  // null if there is no view, for example during the loading
    // Moves the map until the rectangle `box` is inside of `free`. Both are in screen coordinates. Returns how far the
    // map moves. At the edge of the map, it can't always move far enough.
    Vec bringInto(Rect free, Rect box);
    void refreshCity(int cityId);
    void refreshCitys();
    void select(int cityId);  // opens the city's menu, as a tap on the city does
    void clearSelection();
    const MapCityView* getSelected() const { return m_selected; }
    void refreshLands() { m_hasNewLands = true; }  // call this when the areas of the owners have changed

    void setShowMode(ShowMode mode) { m_mode = mode; }
    void chooseTarget(int fromCity, std::set<int> targets);  // can be called again if the targets change
    // Moves the map, and shrinks it if necessary, until all targets are visible. If they are too far apart, the map
    // shows the nearest target and as many others as possible. Targets that aren't ours are preferred.
    void showTargets(int fromCity);
    // Moves the map until the city and its nearest neighbours from `others` are inside of `free`, as many as fit there.
    // `free` is in screen coordinates.
    void showAround(int cityId, const std::set<int>& others, Rect free);
    void endChoice();

    // Adds a march or updates it. The view of the target city is refreshed when a march is added or removed.
    void showMarch(int64_t id, const MapMarch& march);
    void removeMarch(int64_t id);
    std::vector<int64_t> getShownMarchs() const;

    // Scale of the map at first; WarMapScene uses a smaller one on narrow screens.
    static constexpr float kScale = 0.8f;
    // Scale of cities and figures. At the map's scale kScale, they have their original size on the screen.
    static constexpr float kFigures = 1 / kScale;
    enum Order {
        kGround = -3,
        kSights = -2,
        kLands = -1,
        kRoutes = 1,
        kCitys = 2,  // the lowest number of a city; cities in the south have higher ones, below kTroops
        kTroops = 700,
        kMenu = 702
    };

private:
    struct Route {
        LegionMarchPathView* path;
        MarchPaoTuView* troop;
        int toCity;
    };
    // Returns the z-order at this height of the map. Cities and marches in the south are in front of the others.
    int getOrder(float y) const;
    void updateOrder(MarchPaoTuView& troop) const;
    void centre(Vec onMap);
    void onTouchCity(const MapCityView& view);

    ShowMode m_mode = ShowMode::kNormal;
    std::set<int> m_targets;
    float m_scaleBefore = 0;  // scale of the map before showTargets() made it smaller; 0 if it hasn't
    std::optional<SlideScaleContaner> m_slideScale;
    Sprite* m_lands = nullptr;
    bool m_hasNewLands = false;
    std::map<int, MapCityView*> m_citys;
    std::map<int64_t, Route> m_routes;
    MapCityView* m_selected = nullptr;
    std::shared_ptr<Node> m_menu;
    bool m_isTouchOnView = false;  // a city has handled the current tap, so the map ignores it
};
