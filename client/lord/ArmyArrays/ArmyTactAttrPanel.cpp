#include "ArmyArrays/ArmyTacticalItemView.h"
#include "ArmyArrays/ArmyTacticalManager.h"
#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "Util/TableAdd.h"

// The dialog 军阵总览: the attributes that all army arrays add together, now and at the highest level and stage.
class ArmyTactAttrPanel : public Dialog {
public:
    ArmyTactAttrPanel() { fileName = "MenuScene/NodeUI/kingWayArrayValue"; }

protected:
    void initNode() override;
};
REGISTER_DIALOG(ArmyTactAttrPanel, "ArmyTactical.ArmyTactAttrPanel");

void ArmyTactAttrPanel::initNode() {
    AttributeMap highest;
    for (const auto& [id, array] : ArmyTacticalManager::instance().getAllArmyTactical()) {
        const auto card = create<ArmyTacticalItemView>();
        card->setModel(array);
        need("arrays").addChild(card);
        tableAdd(highest, armyArrayAttr(id, array.getConfig().max_level, array.getConfig().max_stage));
    }
    showAttributes(need("scrollview1"), ArmyTacticalManager::instance().getAttr(), "A1");
    showAttributes(need("scrollview2"), highest, "New18");
}
