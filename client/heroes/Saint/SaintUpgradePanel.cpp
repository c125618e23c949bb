/*
 * Shows what the saint level gives, and decides in openSaint whether levels are gained first.
 * openSaint either requests all levels within reach or opens the dialog, but doesn't do both.
 * initNode reads SaintInfo once and fills three columns through showLevel, of which only those
 * that fit the current state are visible.
 */
#include "Saint/SaintUpgradePanel.h"

#include "Hero/HeroManager.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "platform/Label.h"
#include "shared/battle/AttrType.h"

REGISTER_DIALOG(SaintUpgradePanel, "Hero.SaintUpgradePanel");

namespace {
void showLevel(const Node& column, const std::string& title, int level) {
    // Pairs each label with the attribute it shows. A new row needs a label of that name in all
    // three columns that initNode fills.
    constexpr std::pair<const char*, int> kValues[] = {{"valuewu", AttrType::kPower},
                                                       {"valuezhi", AttrType::kIntelligence},
                                                       {"valuetong", AttrType::kChiefValue},
                                                       {"valueyu", AttrType::kDfs}};
    column.need<Label>("level").setString(title);
    AttributeMap attrs = HeroManager::instance().getSaintInfo().getSaintAttrAdditionList(level);
    for (const auto& [label, attrId] : kValues)
        column.need<Label>(label).setString(std::to_string(static_cast<int>(attrs[attrId])));
}
}  // namespace

SaintUpgradePanel::SaintUpgradePanel() {
    fileName = "GameScene/NodeUI/WuSheng";
    isQuickExit = true;
}

void SaintUpgradePanel::initNode() {
    const SaintInfo& saint = HeroManager::instance().getSaintInfo();
    const int level = saint.getSaintLevel();
    const bool isFull = saint.isFullSaintLevel();
    need("shengji").setVisible(!isFull);
    need("manji").setVisible(isFull);
    showLevel(need("shengji.num1"), Serialize::format("Hero_saintLevel", level), level);
    // This column is also filled at the full level, where its parent is hidden.
    // getSaintAttrAdditionList must therefore accept a level one above the last.
    showLevel(need("shengji.num2"), Serialize::format("Hero_saintLevel", level + 1), level + 1);
    showLevel(need("manji"), Serialize::format("Hero_saintFull", level), level);
    need<Label>("power.have").setString(std::to_string(saint.getSaintPower()));
    // R0 is only used while a next level exists and can't be gained yet.
    need<Label>("power.have").setColorId(isFull || saint.canUpgradeSaintLev() ? "A7" : "R0");
    need<Label>("power.need").setString(isFull ? "" : "/" + std::to_string(saint.getNextPower()));
    need<Label>("desc").setString(Serialize::format("Hero_saintDesc", saint.getSaintHeroNum()));
    need("closebg").onTap([this] { close(); });
    HelpTips::explainOnTap(need("help"), Serialize::text("hero_saint_up_help_tips"));
}

void openSaint() {
    HeroManager& heroes = HeroManager::instance();
    // With 3 levels ahead, a single request covers all 3; with 0, there is nothing to request.
    if (const int levels = heroes.getSaintInfo().getLevelsAhead(); levels > 0)
        heroes.onUpgradeSaintLevRequest(levels);
    else
        g_scene->openDialog<SaintUpgradePanel>();
}
