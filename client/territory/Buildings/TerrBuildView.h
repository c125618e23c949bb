#pragma once

#include "Buildings/TerrBuildManager.h"
#include "Player/GamePlayer.h"
#include "View.h"

// What floats over a building on the map: its name and level, the time of an upgrade, a bubble for what can be taken,
// and the menu of the selected one.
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
    // Over the building's picture, and its bubble over the roof or at a place of its own.
    void setPositionBy(const Node& picture, const Node* bubble = nullptr);
    // Taps on the name, in place of the building.
    void setSelectHandler(std::function<void(TerrBuildView*)> handler) { m_selectHandler = std::move(handler); }
    // Opens the menu, or does at once what there is no choice about; false: it stays unselected.
    bool setSelect(bool selected);
    // The name plate, a moment later.
    void show() { showTitle(true); }
    void hide() { showTitle(false); }

    void updateTime(int64_t leftTime) override;
    void onInfoChanged(const TerrUpgradeModel&) override { refreshBubbles(); }
    void updateBuild(const TerrBuild& build) override;
    void onBuildUpFinish(int buildId) override;
    void updateBuildQueue(const TerrBuildQueue&) override { refreshUp(); }
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override;
    // On a small map there is room for the level only.
    void setNameVisible(bool visible);

private:
    void refresh();
    void refreshTitle();
    void refreshUp();
    void showUp();
    void refreshBubbles();
    void pulse(bool on);  // what can be taken
    void showFunction(const TerrBuild::FuncItem& item);
    void showTitle(bool visible);
    bool isUnbuilt() const { return m_build.isLocked() && m_build.getLevel() <= 0; }
    bool hasLevel() const { return !isUnbuilt() && !m_build.isEntry(); }

    TerrBuild& m_build;
    std::function<void(TerrBuildView*)> m_selectHandler;
    bool m_isFree = false, m_pulses = false, m_hasName = true;
};
