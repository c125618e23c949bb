/*
 * Shows the name and description of the one skill whose id is configured as "zb_hxd_skill_id".
 */
#include "Dialog.h"
#include "Metadatas/ArgConfig.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "shared/battle/SkillConfig.h"

// Describes the skill (帝王之威) that the emperor grants a lord.
class HanXianDiSkillPanel : public Dialog {
public:
    HanXianDiSkillPanel() {
        fileName = "LegionScene/NodeUI/HanXianDiSkill";
        isQuickExit = true;
    }

protected:
    void initNode() override {
        const auto skill = SkillConfig::find(static_cast<int>(ArgConfig::getNumber("zb_hxd_skill_id")));
        // Without such a skill, the dialog still opens, but its title and description stay as the
        // layout has them.
        if (!skill) return;
        need<Label>("title").setString(skill->name);
        resetScoolSize(need<ScrollView>("desc"), skill->desp);
    }
};
REGISTER_DIALOG(HanXianDiSkillPanel, "Map.HanXianDiSkillPanel");
