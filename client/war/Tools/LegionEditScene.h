#pragma once

#include "Tools/EditedCeils.h"
#include "WarMap/MapScene.h"

class EditMiniUI;
struct WarCityRow;

// The cell editor, with which developers draw the area of each city on a war map. It saves the areas in the game's
// tables. The game shows them after a restart.
//
//   ./play --show Map.LegionEditScene '{"mapType": 1}'
//
// A tap selects a city. While A is held, the mouse adds the touched free cells to this city. While Q is held, the mouse
// removes cells. S saves, and ` opens the whole map.
class LegionEditScene : public MapScene, public ApplicationListener {
public:
    struct Args {
        GameMapType mapType = GameMapType::kLegionMap;
        FIELDS(mapType);
    };
    explicit LegionEditScene(Args args);
    // Returns the current scene, or null if it isn't the cell editor.
    static LegionEditScene* running() { return dynamic_cast<LegionEditScene*>(g_scene); }
    void init() override;
    void onExit() override;

    bool isRescue() const { return m_isRescue; }
    const std::vector<const WarCityRow*>& getCitys() const { return m_citys; }
    const EditedCeils& getCeils() const { return m_ceils; }
    std::vector<HeldLand> getLands() const override;

protected:
    std::map<int, std::vector<int>> getRoads() const override;
    std::string getCityName(int cityId) const override;
    bool isRealm() const override { return !m_isRescue; }
    void onViewportChanged() override;
    void loadFinish() override;

    void onKeyDown(const std::string& key) override;
    void onKeyUp(const std::string& key) override;
    // While the window is in the background, it doesn't receive the release of the keys A and Q.
    void onEnterBackground() override { m_isAdding = m_isRemoving = false; }

private:
    void addCity(const WarCityRow& city);
    void selectCity(const WarCityRow& city);
    void addBrush();
    void paint(Vec from, Vec to);  // screen coordinates
    void save();

    const bool m_isRescue;
    const std::vector<const WarCityRow*> m_citys;
    EditedCeils m_ceils;
    bool m_isAdding = false, m_isRemoving = false;
    std::optional<int> m_touched;  // the cell below the mouse while drawing
    std::shared_ptr<Node> m_mark;  // the arrow above the selected city
    EditMiniUI* m_ui = nullptr;
};

// The lines between the cells.
class CeilLattice : public Node {
public:
    CeilLattice(Size size, float scale);

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    const Size m_step;
    std::shared_ptr<Texture> m_texture;
};
