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
    kNormal = 1,  // a tap on a city shows its menu
    kSelect = 2,  // it chooses where a march goes
    kBuild = 3
};

// A troop on its way, as a map shows it.
struct MapMarch {
    int fromCity = 0, toCity = 0;
    Color color;                // of the way
    std::string tones, banner;  // of the troop: its colour and one character
    double progress = 0;        // how much of the way lies behind it, 0 to 1
    int64_t leftTime = 0;       // seconds
};

// A land with cities and roads, on which the player looks around, opens a city's menu, chooses where a march goes and
// sees the marches. It knows no war and no rules: what stands there and who owns it, its subclasses say. A layout holds
// the places of the cities by their ids.
//
//   void WorldScene::init() {
//       MapScene::init();
//       addTask([this] { buildMap("World/WorldMap"); });
//       addTask([this] { for (const auto& city : cities()) addCity(create<WorldCityView>(city.id)); });
//   }
//   std::map<int, std::vector<int>> WorldScene::getRoads() const { ... }
class MapScene : public LoadingScene {
public:
    // Null on any other scene, and in tests of single views.
    static MapScene* running() { return dynamic_cast<MapScene*>(g_scene); }
    void update(float dt) override;

    // --- the camera, within the map's edges
    void focuseCity(int cityId);
    void focuseMarch(int64_t marchId);  // on the troop
    void focusePoint(Vec ratio);        // in shares of the map's size
    Vec getViewportCenterRatio() const;
    Vec getPositionRatio(int cityId) const;

    // --- the map's layer
    Node* getCityNode(int cityId) const;                    // where the city stands; null for an unknown one
    void showMenu(std::shared_ptr<Node> menu, int cityId);  // of a city, above all else; null: none
    Node* getMarchPaoMaEffect(int64_t marchId) const;       // the moving troop; null for one that isn't shown
    virtual WarGround getGround() const;                    // also for small maps
    virtual std::vector<HeldLand> getLands() const { return {}; }

    // --- choosing where a march goes
    ShowMode getShowMode() const { return m_mode; }
    const std::set<int>& getTargets() const { return m_targets; }

protected:
    // Each city with those that it has roads to.
    virtual std::map<int, std::vector<int>> getRoads() const = 0;
    virtual const std::vector<WarGround::River>& getRivers() const { return WarGround::largeRivers(); }
    virtual void onViewportChanged() {}            // the screen shows another part of the map
    virtual void onMenuChanged(int /*cityId*/) {}  // a city's menu has opened; 0: it has closed
    virtual void onTouchTarget(int /*cityId*/) {}  // the player has chosen a city; it may be none of the targets

    void buildMap(const std::string& layout);
    void addCity(std::shared_ptr<MapCityView> view);
    MapCityView* getCityView(int cityId) const;  // null before it is there
    // The map moves until the box lies in the free area, both on the screen, and says how far it goes. At its edge it
    // can't go so far.
    Vec bringInto(Rect free, Rect box);
    void refreshCity(int cityId);
    void refreshCitys();
    void clearSelection();
    const MapCityView* getSelected() const { return m_selected; }
    void refreshLands() { m_hasNewLands = true; }  // somebody owns more than before

    void setShowMode(ShowMode mode) { m_mode = mode; }
    void chooseTarget(int fromCity, std::set<int> targets);  // or others than before
    // All of them, on a smaller map if need be. Where they don't fit, those that aren't ours, the nearest first.
    void showTargets(int fromCity);
    // The city, and as many of the others as have their places in that area of the screen, the nearest first.
    void showAround(int cityId, const std::set<int>& others, Rect free);
    void endChoice();

    // Adds the march, or brings it up to date. The city to which it goes hears when it comes and leaves.
    void showMarch(int64_t id, const MapMarch& march);
    void removeMarch(int64_t id);
    std::vector<int64_t> getShownMarchs() const;

    static constexpr float kScale = 0.8f;          // of the map at first
    static constexpr float kFigures = 1 / kScale;  // what stands on it is then as large as it was drawn
    enum Order {
        kGround = -2,
        kLands = -1,
        kRoutes = 1,
        kCitys = 2,  // and their numbers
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
    float m_scaleBefore = 0;  // that the map gets back when the choice is made; 0: it has it
    std::optional<SlideScaleContaner> m_slideScale;
    Sprite* m_lands = nullptr;
    bool m_hasNewLands = false;
    std::map<int, MapCityView*> m_citys;
    std::map<int64_t, Route> m_routes;
    MapCityView* m_selected = nullptr;
    std::shared_ptr<Node> m_menu;
    bool m_isTouchOnView = false;  // the tap that the map hears of next was on a city
};
