/*
 * Holds the common start of the troop dialogs and the skill block of an awakened troop.
 */
#include "Troops/TroopPanel.h"

#include <nlohmann/json.hpp>

#include "Figures/SkillCell.h"
#include "Hero/HeroDisplay.h"
#include "platform/Label.h"
#include "shared/heroes/ArmTables.h"

void TroopPanel::initNode() {
    // Without the hero, initTroop() and refresh() must not run, since the dialogs read him there.
    // The dialog closes itself once it has opened.
    if (!HeroManager::instance().getHero(m_args.heroId)) return addOpenCallBack([this] { close(); });
    observe(HeroManager::instance());
    initTroop();
    refresh();
}

void showArmSkill(const Node& block, const ArmDetailsConfig& arm) {
    constexpr int kQuality = 5;
    auto& cell = block.need<SkillCell>("skill");
    cell.show(arm.arm_skill_name, kQuality, getSkillIcon(arm.arm_skill_icon));
    // The handler keeps a reference, so `arm` has to live as long as the cell. The reached level
    // is read at the tap.
    cell.onTap([&arm] {
        const auto [lines, active] = AwakeSoilser::getAwakeSkillDesc(arm.id);
        g_scene->openDialog(
            "FabaoSkillInfoPanel",
            {{"skillName", arm.arm_skill_name}, {"skillDescriptionList", lines}, {"highlightIndex", active}});
    });
    block.need<Label>("skillName").setString(arm.arm_skill_name);
    // The description is optional in the layout, unlike the name.
    if (auto* text = block.find<Label>("skillDesc")) text->setString(arm.skill_des);
}
