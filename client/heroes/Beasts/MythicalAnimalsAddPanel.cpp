/*
 * Shows one snapshot of the summed bonuses of the deployed beasts. initNode() asks the manager
 * once for the attribute map, then either fills the scroll list with one BonusRow for each
 * attribute or shows the tips instead. The dialog observes nothing, so an open list doesn't follow
 * later changes.
 */
#include "Beasts/GodBeastManager.h"
#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "NodeUI.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"

// The bonuses that all deployed beasts give to each hero (属性加成).
class MythicalAnimalsAddPanel : public Dialog {
public:
    MythicalAnimalsAddPanel() {
        fileName = "MenuScene/NodeUI/MythicalAnimalsAdd";
        isQuickExit = true;
    }

protected:
    void initNode() override;
};
REGISTER_DIALOG(MythicalAnimalsAddPanel, "GodBeast.MythicalAnimalsAddPanel");

namespace {
class BonusRow : public NodeUI {
public:
    BonusRow() { fileName = "MenuScene/NodeUI/MythicalAnimalsAddItem"; }
    void setModel(const std::pair<const int, double>& bonus, int place) {
        const AttrText text = getAttrStr(bonus.first, bonus.second, true);
        // Stripes the list: places 1 and 3 have the background, place 2 doesn't.
        need("bg").setVisible(place % 2 == 1);
        need<Label>("name").setString(text.name);
        need<Label>("value").setString(text.value);
    }
};
}  // namespace

void MythicalAnimalsAddPanel::initNode() {
    const AttributeMap bonus = GodBeastManager::instance().getCurentAtrr();
    need("have").setVisible(!bonus.empty());
    need("tips").setVisible(bonus.empty());
    showRows<BonusRow>(need("have.scrollView"), bonus);
}
