#pragma once

#include "Buildings/TerrBuildManager.h"
#include "Player/GamePlayer.h"
#include "View.h"

// The elements of a building on the map: its name and level, a progress bar during an upgrade, a bubble, for example
// for things that can be collected, and the menu of the selected building.
class TerrBuildView : public View, public TerrUpgradeObserver, public TerrBuildObserver, public PlayerObserver {
public:
    struct Args {
        int buildId = 1;
    };
    explicit TerrBuildView(Args args);
    void init() override;
    void onEnter() override;

    TerrBuild& getBuild() const { return m_build; }
    int getBuildId() const { return m_build.getConfigId(); }
    bool getSelfFuc() const { return m_build.getSelfFuc(); }
    // Places the view at the middle of the picture's lower edge. The bubble is at the position of `bubble` or, if
    // `bubble` is null, near the top of the picture.
    void setPositionBy(const Node& picture, const Node* bubble = nullptr);
    // Called with this view after a tap on the name, and with null when the selection has to end.
    void setSelectHandler(std::function<void(TerrBuildView*)> handler) { m_selectHandler = std::move(handler); }
    // Selects or deselects the building. Returns true if its menu has opened. A building without a menu opens its
    // dialog immediately and isn't selected.
    bool setSelect(bool selected);
    // Shows or hides the name and the level after a short delay.
    void show() { showTitle(true); }
    void hide() { showTitle(false); }

    void updateTime(int64_t leftTime) override;
    void onInfoChanged(const TerrUpgradeModel&) override { refreshBubbles(); }
    void updateBuild(const TerrBuild& build) override;
    void onBuildUpFinish(int buildId) override;
    void updateBuildQueue(const TerrBuildQueue&) override { refreshUp(); }
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override;
    // If the map is too small for names, only the level is shown.
    void setNameVisible(bool visible);

private:
    void refresh();
    void refreshTitle();
    void refreshUp();
    void showUp();
    void refreshBubbles();
    void pulse(bool on);  // animates the bubble while one is shown
    void showFunction(const TerrBuild::FuncItem& item);
    void showTitle(bool visible);
    bool isUnbuilt() const { return m_build.isLocked() && m_build.getLevel() <= 0; }
    bool hasLevel() const { return !isUnbuilt() && !m_build.isEntry(); }

    TerrBuild& m_build;
    std::function<void(TerrBuildView*)> m_selectHandler;
    bool m_isFree = false, m_pulses = false, m_hasName = true;
};
