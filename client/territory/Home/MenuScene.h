#pragma once

#include <optional>

#include "Action/SlideScaleContaner.h"
#include "Bandits/TerritoryManager.h"
#include "Buildings/TerrBuildView.h"
#include "LoadingScene.h"
#include "PeakArena/PeakContestManager.h"
#include "platform/Application.h"

class HomeUI;
class TerrRobberView;

inline constexpr Event<> menu_scene_exit{"menu_scene_exit"};
// Sent when the map's movement to a building or to bandits ends, also if another such movement interrupts it. The value
// is the id of the building, or 0 for bandits.
inline constexpr Event<int> menu_scene_focuse{"menu_scene_focuse"};

// The home screen: the map of the player's territory (封地) with the menu buttons.
class MenuScene : public LoadingScene,
                  public PeakContestObserver,
                  public TerritoryObserver,
                  public ApplicationListener {
public:
    struct Args {
        std::function<void()> initHandler;  // called once, when the scene has been loaded
    };
    explicit MenuScene(Args args = {}) : m_initHandler(std::move(args.initHandler)) {}
    void init() override;
    void onExit() override;
    void setContentSize(Size size) override;
    void update(float dt) override;
    void pauseGame() override { onTouchView(nullptr); }  // called when a dialog opens or an error is logged
    bool removerDialog(Dialog& dialog) override;
    void updateFirstGroup() override;
    void onGetRobbersInfo(bool hasNew) override;
    void onKeyDown(const std::string& key) override;  // shortcuts for developers
    void onEscape() override { clearSelection(); }

    bool isInit() const { return m_isInit; }

    // Moves the map until the building is as near to the middle of the screen as possible, and then calls the handler.
    // On other scenes, and while the home screen is loading, the handler is called immediately.
    static void focuse(int buildId, std::function<void()> handler);
    // Moves the map to the building and then shows the hidden dialog.
    static void focuse(int buildId, Dialog* hidden, std::function<void()> handler = nullptr);
    void focuseBuild(int buildId, bool isAnimated, std::function<void()> handler = nullptr);
    void focuseBuildByType(TerrBuildType type, int index, std::function<void()> handler, bool isAnimated);
    void focuseRobber(int posId, bool isAnimated = true);
    // Shows or hides the interface above the map, for example the menu buttons. No code calls this function.
    void setUIVisible(bool visible);
    void refreshBtnHelp();  // shows the buttons of unlocked features; no code calls this
    // Returns the node that reacts to taps on a building. No code calls this function.
    Node* getBuildNode(TerrBuildType type, int index = 1) const;

protected:
    void loadFinish() override;

private:
    void openNextDialog();
    void buildMap();
    void showStart();
    void fitViews();
    void placeBuild(const TerrBuild& build);
    void showTerrRobbers();
    void onTouchView(TerrBuildView* view);
    void freeMenu(const Node& menu);
    void clearSelection();
    void focuseNode(const std::string& name, int buildId, bool isAnimated, std::function<void()> handler);
    // Until the map has arrived, the player can't move it or click on it: buildings pass under the mouse.
    void setMapTouch(bool enabled);
    void endFocuse();

    std::function<void()> m_initHandler;
    std::function<void()> m_arrive;  // called when the movement of the map ends
    std::optional<SlideScaleContaner> m_slideScale;
    // Where the map began. If the player hasn't moved it, it begins anew when the size of the screen changes.
    Vec m_startPlace;
    float m_startScale = 0;
    Node* m_shield = nullptr;  // takes the clicks on the map while it is visible
    std::vector<TerrBuildView*> m_views;
    std::vector<TerrRobberView*> m_robberViews;
    TerrBuildView* m_curBuild = nullptr;
    HomeUI* m_ui = nullptr;
    bool m_isTouchOnView = false;  // the map is about to receive a tap that was on a building
    bool m_isInit = false;
    bool m_hasNews = true;  // the court may have news, because the player was on another screen
};
