#pragma once

#include "Tools/EditedCeils.h"
#include "WarMap/MapScene.h"

class EditMiniUI;
struct WarCityRow;

// For developers: draws the land of each city of a war map, and saves it where the game's tables lie. War maps show it
// after the next start of the client.
//
//   ./play --show Map.LegionEditScene '{"mapType": 1}'
//
// A tap on a city chooses it. While A is held, the mouse gives it the free cells that it touches; while Q is held, it
// frees them. S saves, ` shows the whole map.
class LegionEditScene : public MapScene, public ApplicationListener {
public:
    struct Args {
        GameMapType mapType = GameMapType::kLegionMap;
        FIELDS(mapType);
    };
    explicit LegionEditScene(Args args);
    // Null on any other scene.
    static LegionEditScene* running() { return dynamic_cast<LegionEditScene*>(g_scene); }
    void init() override;
    void onExit() override;

    bool isRescue() const { return m_isRescue; }
    const std::vector<const WarCityRow*>& getCitys() const { return m_citys; }
    const EditedCeils& getCeils() const { return m_ceils; }
    std::vector<HeldLand> getLands() const override;

protected:
    std::map<int, std::vector<int>> getRoads() const override;
    const std::vector<WarGround::River>& getRivers() const override;
    void onViewportChanged() override;
    void loadFinish() override;

    void onKeyDown(const std::string& key) override;
    void onKeyUp(const std::string& key) override;
    void onEnterBackground() override { m_isAdding = m_isRemoving = false; }  // nobody tells when the keys come up

private:
    void addCity(const WarCityRow& city);
    void selectCity(const WarCityRow& city);
    void addBrush();
    void paint(Vec from, Vec to);  // on the screen
    void save();

    const bool m_isRescue;
    const std::vector<const WarCityRow*> m_citys;
    EditedCeils m_ceils;
    bool m_isAdding = false, m_isRemoving = false;
    std::optional<int> m_touched;  // the cell on which the mouse is
    std::shared_ptr<Node> m_mark;  // over the chosen city
    EditMiniUI* m_ui = nullptr;
};

// The borders of the cells, as wide as the map that they lie on.
class CeilLattice : public Node {
public:
    CeilLattice(Size size, float scale);

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    const Size m_step;
    std::shared_ptr<Texture> m_texture;
};
