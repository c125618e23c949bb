#pragma once

#include "WarMap/WarMap.h"
#include "World/WorldUI.h"

class LegionMarchDangerView;
class LegionMinMapNode;

// What lies over the map of every war: a small map, the player's formations, warnings of enemies, the way into the
// voice room. While he chooses where a march goes, only warnings and the way out of it stay.
class WarMapUI : public WorldUI, public WarMapObserver {
public:
    explicit WarMapUI(GameMapType map) : m_mapType(map) {}
    void init() override;
    void onEnter() override;

    void refreshModelVisible();  // the scene's mode, or what the player can choose, has changed
    void updateMiniMap();        // the screen shows another part of the map
    Rect getFreeArea() const;    // of the screen: on a tablet once the list at the left is gone
    Rect getFreeAreaBesideList() const;
    void makeRoom(float left);  // for what begins there

    void onGetLegionMapInfo() override;
    void onCityInfoChanged(const CityChange& change) override;
    void onAddMarch(int64_t) override { refreshDangers(); }
    void onUpdateMarch(int64_t) override { refreshDangers(); }
    void onDeleteMarch(int64_t) override { refreshDangers(); }
    void onLegionBoxInfo() override { refreshDangers(); }

protected:
    // --- what each war has of its own
    virtual Size getMapFrame() const = 0;                          // on the small map, round what the screen shows
    virtual std::shared_ptr<Node> makeTeams() const = 0;           // the strip of formations
    virtual std::vector<const char*> getNormalGroups() const = 0;  // that leave while the player chooses
    virtual float getWidthBesideDangers() const = 0;               // that other panels take in their line
    virtual const char* getSideList() const = 0;                   // at the left, with its handle "jiantoubg"

private:
    bool isSideListThere() const;
    void refreshDangers();

    const GameMapType m_mapType;
    LegionMinMapNode* m_miniMap = nullptr;
    std::vector<LegionMarchDangerView*> m_dangers;  // the oldest first
    int m_added = 0;
    bool m_hasMadeRoom = false;
};
