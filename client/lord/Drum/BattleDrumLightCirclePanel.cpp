/*
 * Shows the halos as a list and colours each one by comparing its id with the halo that follows
 * from the drum's level. The level is read while the rows are filled and nothing is observed, so
 * an open dialog keeps the state it started with.
 */
#include "Dialog.h"
#include "Drum/DrumManager.h"
#include "Elements/Rows.h"
#include "Hero/HeroDisplay.h"
#include "NodeUI.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

// The list of the war drum's halos (光环), including those that its level hasn't unlocked yet.
class BattleDrumLightCirclePanel : public Dialog {
public:
    BattleDrumLightCirclePanel() { fileName = "MenuScene/NodeUI/BattleDrumLightCircle"; }

protected:
    void initNode() override;
};
REGISTER_DIALOG(BattleDrumLightCirclePanel, "Drum.BattleDrumLightCirclePanel");

namespace {
class BattleDrumLightCircleText : public NodeUI {
public:
    BattleDrumLightCircleText() { fileName = "MenuScene/NodeUI/BattleDrumLightCircleText"; }
    void setModel(const DrumHaloConfig* row) {
        const int halo = drumHaloOf(DrumManager::instance().getDrumLevel());
        // This relies on ids that rise with the drum's level. With halo 2, row 1 gets A0, row 2
        // gets A2 and row 3 is gray.
        const char* color = row->id > halo ? "Gray" : row->id == halo ? "A2" : "A0";
        need("inforce").setVisible(row->id == halo);
        need<Sprite>("drumstar").setImage(row->halo_star);
        need("drumstar").setVisible(row->id <= halo);
        need("locked").setVisible(row->id > halo);
        need<Label>("level").setString(row->halo_name);
        need<Label>("unlockdec").setString(row->id > halo ? row->halo_des : "");
        showAttributeLines(*this, row->halo);
        // The nodes count from 1: two attributes colour property1 and property2.
        for (size_t i = 1; i <= row->halo.size(); ++i) {
            auto& line = need<Fact>("property" + std::to_string(i));
            line.setValueColor(color);
            line.need<Label>("caption").setColorId(color);
        }
        for (const char* text : {"level", "unlockdec"}) need<Label>(text).setColorId(color);
    }
};
}  // namespace

void BattleDrumLightCirclePanel::initNode() {
    std::vector<const DrumHaloConfig*> halos;
    for (const auto& row : DrumHaloConfig::rows()) {
        // Row 0 means no halo. The loop takes references, since the list keeps the addresses.
        if (row.id > 0) halos.push_back(&row);
    }
    showRows<BattleDrumLightCircleText>(need("scroll"), halos);
}
