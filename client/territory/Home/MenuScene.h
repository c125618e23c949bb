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
inline constexpr Event<int> menu_scene_focuse{"menu_scene_focuse"};  // the building that the map now shows; 0: bandits

// The home of the player: the map of the territory, and over it the way to every feature.
class MenuScene : public LoadingScene,
                  public PeakContestObserver,
                  public TerritoryObserver,
                  public ApplicationListener {
public:
    struct Args {
        std::function<void()> initHandler;  // runs once when everything is there
    };
    explicit MenuScene(Args args = {}) : m_initHandler(std::move(args.initHandler)) {}
    void init() override;
    void onExit() override;
    void update(float dt) override;
    void pauseGame() override { onTouchView(nullptr); }  // a dialog has opened
    bool removerDialog(Dialog& dialog) override;
    void updateFirstGroup() override;
    void onGetRobbersInfo(bool hasNew) override;
    void onKeyDown(const std::string& key) override;  // developers only
    void onEscape() override { clearSelection(); }

    bool isInit() const { return m_isInit; }

    // Moves the map until the building is in the middle. The handler runs once in any case, also on another scene.
    static void focuse(int buildId, std::function<void()> handler);
    // The same for a hidden dialog that then appears.
    static void focuse(int buildId, Dialog* hidden, std::function<void()> handler = nullptr);
    void focuseBuild(int buildId, bool isAnimated, std::function<void()> handler = nullptr);
    void focuseBuildByType(TerrBuildType type, int index, std::function<void()> handler, bool isAnimated);
    void focuseRobber(int posId, bool isAnimated = true);
    // The tutorial hides the overlay while it talks.
    void setUIVisible(bool visible);
    void refreshBtnHelp();  // a feature may have opened
    // Where the tutorial points.
    Node* getBuildNode(TerrBuildType type, int index = 1) const;

protected:
    void loadFinish() override;

private:
    void openNextDialog();
    void buildMap();
    void placeBuild(const TerrBuild& build);
    void showTerrRobbers();
    void onTouchView(TerrBuildView* view);
    void freeMenu(const Node& menu);
    void clearSelection();
    void focuseNode(const std::string& name, int buildId, bool isAnimated, std::function<void()> handler);
    void endFocuse();

    std::function<void()> m_initHandler;
    std::function<void()> m_arrive;  // when the map has reached the building that it moves to
    std::optional<SlideScaleContaner> m_slideScale;
    std::vector<TerrBuildView*> m_views;
    std::vector<TerrRobberView*> m_robberViews;
    TerrBuildView* m_curBuild = nullptr;
    HomeUI* m_ui = nullptr;
    bool m_isTouchOnView = false;  // the tap that the map hears of next was on a building
    bool m_isInit = false;
    bool m_hasNews = true;  // perhaps: he has been elsewhere
};
