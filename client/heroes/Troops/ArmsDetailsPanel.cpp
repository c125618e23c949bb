/*
 * Combines two sources: the picture, texts and skill belong to the arm in the arguments, while the
 * attributes and features belong to the hero's own troops.
 */
#include "Troops/TroopFeature.h"
#include "Troops/TroopPanel.h"
#include "Troops/TroopStand.h"
#include "platform/Label.h"
#include "shared/heroes/ArmTables.h"

// The details of an awakened troop: its skill, and the attributes and features of the hero's troop type.
class ArmsDetailsPanel : public TroopPanel {
public:
    explicit ArmsDetailsPanel(const Args& args) : TroopPanel(args, "GameScene/NodeUI/AwakeMain") {}

protected:
    void refresh() override;
};
REGISTER_DIALOG(ArmsDetailsPanel, "Awake.ArmsDetailsPanel");

void ArmsDetailsPanel::refresh() {
    const auto arm = ArmDetailsConfig::find(m_args.armId);
    // An arm that the table lacks leaves the dialog unfilled.
    if (!arm) return;
    need<Label>("title").setString(arm->arm_name);
    need<Label>("desc").setString(arm->arm_des);
    need<TroopStand>("men").showDrill(TroopStand::infoOf(*arm));
    showArmSkill(*m_csNode, *arm);
    // These are the attributes of the hero's current awakening level, even if the arm shown
    // belongs to another level.
    need<Label>("awakening").setRichText(AwakeSoilser::getAttrName(awakening().getConfig().num, ""));
    AttrPairs stats;
    for (const int stat : kTroopStats) stats.emplace_back(stat, troop().getAttr(stat));
    need<Label>("troop").setRichText(AwakeSoilser::getAttrName(stats, ""));
    TroopFeature::showAll(*m_csNode, troop());
}
