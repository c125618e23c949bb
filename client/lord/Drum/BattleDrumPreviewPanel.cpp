/*
 * Draws one level of the drum and lets two buttons step to its neighbours, each step running
 * browse() again for the new level.
 */
#include "Dialog.h"
#include "Drum/DrumDisplay.h"
#include "Drum/DrumManager.h"
#include "Elements/Rows.h"
#include "Hero/HeroDisplay.h"

// A preview of all levels of the war drum. It shows one level at a time and starts with the current one.
class BattleDrumPreviewPanel : public Dialog {
public:
    BattleDrumPreviewPanel() { fileName = "MenuScene/NodeUI/BattleDrumPreview"; }

protected:
    void initNode() override;

private:
    void browse(int level);
    // Read once, so the mark of the current level stays put while the dialog is open.
    const int m_drumId = DrumManager::instance().getDrumLevel();
};
REGISTER_DIALOG(BattleDrumPreviewPanel, "Drum.BattleDrumPreviewPanel");

void BattleDrumPreviewPanel::initNode() { browse(m_drumId); }

void BattleDrumPreviewPanel::browse(int level) {
    const DrumConfig& row = *DrumConfig::find(level);
    showDrum(*this, row);
    need("currentlevel").setVisible(level == m_drumId);
    showAttributeLines(*this, row.attribute);
    for (size_t i = 1; i <= row.attribute.size(); ++i)
        need<Fact>("property" + std::to_string(i)).setValueColor(level > m_drumId ? "A7" : "A0");
    // The handlers are set anew because the targets depend on the level shown. At level 1 the left
    // target 0 has no row, so its button is hidden and browse() never gets a level without a row.
    for (const auto& [button, target] : {std::pair("leftbtn", level - 1), std::pair("rightbtn", level + 1)}) {
        need(button).setVisible(DrumConfig::find(target) != nullptr);
        need(button).onTap([this, target] { browse(target); });
    }
}
