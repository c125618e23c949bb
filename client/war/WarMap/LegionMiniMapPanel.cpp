/*
 * A dialog that combines the minimap with a legend of up to four legions. The constructor picks
 * the layout by the type of the running war, and initNode() then fills the layout's nodes. The
 * legions are read from the running scene once, when the dialog is set up.
 */
#include "Dialog.h"
#include "Util/Text.h"
#include "WarMap/LegionMinMapNode.h"
#include "WarMap/WarMapScene.h"
#include "platform/Art.h"
#include "platform/Label.h"

// The whole map of the war (天下形势), with the number of cities that each remaining legion owns. A tap moves the large
// map.
class LegionMiniMapPanel : public Dialog {
public:
    LegionMiniMapPanel() {
        const WarMapScene* scene = WarMapScene::running();
        const bool isRescue = scene && scene->getMap().getMapType() == GameMapType::kRescueMap;
        fileName = isRescue ? "RescueEmperor/RescueEmperorWorldMap" : "LegionScene/NodeUI/LegionWorldMap";
    }

protected:
    void initNode() override {
        LegionMinMapNode::fill(need("map"));
        showLegions();
    }

private:
    // Fills the items in the order of the map's legions and hides the rest. With two legions,
    // `place` is 2 after the loop, and items 3 and 4 disappear. Without a scene, all four are
    // hidden.
    void showLegions() {
        constexpr int kMax = 4;
        int place = 0;
        const WarMapScene* scene = WarMapScene::running();
        if (scene) {
            for (const auto& [id, legion] : scene->getMap().getAllLegions()) {
                // A fifth legion ends the method here. All four items are in use by then, so there
                // is nothing to hide.
                if (++place > kMax) return;
                Node& item = need("legion" + std::to_string(place));
                const std::string tones = scene->getMap().getLegionColor(id);
                item.need<Art>("legion").setArt({.name = "banner", .tones = tones, .scale = 0.6f});
                // Characters are counted from 1, so the banner shows the first one of the name.
                item.need<Label>("mark").setString(Text::getChar(legion.getName(), 1));
                item.need<Label>("legionname").setString(legion.getName());
                item.need<Label>("legionnum").setString(std::to_string(legion.getCityOwned().size()));
            }
        }
        while (++place <= kMax) need("legion" + std::to_string(place)).setVisible(false);
    }
};
REGISTER_DIALOG(LegionMiniMapPanel, "Map.LegionMiniMapPanel");
