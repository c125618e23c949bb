#pragma once

#include "WarMap/WarMap.h"
#include "World/WorldUI.h"

class LegionMarchDangerView;
class LegionMinMapNode;

// The overlay of the war maps: the minimap, the player's formations, warnings of enemies and the button for the voice
// room. While the player chooses the target of a march, most panels are hidden, and there is a button to cancel.
class WarMapUI : public WorldUI, public WarMapObserver {
public:
    explicit WarMapUI(GameMapType map) : m_mapType(map) {}
    void init() override;
    void onEnter() override;
    void setContentSize(Size size) override;

    void refreshModelVisible();  // call this when the scene's mode or the possible targets have changed
    void updateMiniMap();        // call this when the map has moved
    // The middle of the screen, which most panels leave free. On narrow screens, the area also includes the left side.
    Rect getFreeArea() const;
    Rect getFreeAreaBesideList() const;
    // Hides the list on the left if it covers something that begins at `left`. Otherwise, shows the list again if this
    // function has hidden it.
    void makeRoom(float left);

    void onGetLegionMapInfo() override;
    void onCityInfoChanged(const CityChange& change) override;
    void onAddMarch(int64_t) override { refreshDangers(); }
    void onUpdateMarch(int64_t) override { refreshDangers(); }
    void onDeleteMarch(int64_t) override { refreshDangers(); }
    void onLegionBoxInfo() override { refreshDangers(); }

protected:
    // --- functions that differ between the wars
    virtual Size getMapFrame() const = 0;  // size of the frame on the minimap
    virtual std::shared_ptr<Node> createFormationList() const = 0;
    // Nodes that are hidden while the player chooses a target.
    virtual std::vector<const char*> getNormalGroups() const = 0;
    virtual float getWidthBesideDangers() const = 0;  // width of the panels in the same line as the warnings
    virtual const char* getSideList() const = 0;      // node of the list on the left; its handle is called "jiantoubg"

private:
    bool isSideListThere() const;
    void refreshDangers();

    const GameMapType m_mapType;
    LegionMinMapNode* m_miniMap = nullptr;
    std::vector<LegionMarchDangerView*> m_dangers;  // the oldest first
    int m_added = 0;
    bool m_hasMadeRoom = false;
};
