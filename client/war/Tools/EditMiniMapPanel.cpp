/*
 * Shows the whole map in a dialog, with the cell lattice over it and a line that counts the edited
 * cities and cells. The layout depends on the war of the running editor, and the counts come from
 * the editor's unsaved areas.
 */
#include "Dialog.h"
#include "Serialize.h"
#include "Tools/LegionEditScene.h"
#include "WarMap/LegionMinMapNode.h"
#include "platform/Label.h"

// The whole map of the cell editor with the current areas. A tap moves the large map.
class EditMiniMapPanel : public Dialog {
public:
    EditMiniMapPanel() {
        const LegionEditScene* scene = LegionEditScene::running();
        fileName =
            scene && scene->isRescue() ? "RescueEmperor/RescueEmperorWorldMap" : "LegionScene/NodeUI/LegionWorldMap";
    }

protected:
    void initNode() override {
        for (int i = 1; i <= 4; ++i) need("legion" + std::to_string(i)).setVisible(false);
        const MapScene* scene = MapScene::running();
        if (!scene) return;
        LegionMinMapNode& map = LegionMinMapNode::fill(need("map"));
        const Size size = map.getContentSize();
        // The scale turns map units into units of this node. If the ground is 10000 wide and the
        // node 500, it is 0.05, and a lattice step of 250 by 150 becomes 12.5 by 7.5.
        map.addChild(std::make_shared<CeilLattice>(size, size.width / scene->getGround().size.width));
        showCount();
    }

private:
    void showCount() {
        const LegionEditScene* scene = LegionEditScene::running();
        if (!scene) return;
        size_t citys = 0, cells = 0;
        for (const auto& [id, city] : scene->getCeils().getCitys()) {
            // A city that has lost its last cell keeps its entry, so only cities with cells are
            // counted.
            citys += !city.ceilList.empty();
            cells += city.ceilList.size();
        }
        constexpr float kWidth = 236;
        const std::string text = Serialize::format("LegionEdit_count", citys, scene->getCitys().size(), cells);
        m_csNode->add(std::make_shared<Label>(text, Label::Style{.width = kWidth}))
            .setPlacement({.left = 510, .top = 66});
    }
};
REGISTER_DIALOG(EditMiniMapPanel, "Map.EditMiniMapPanel");
