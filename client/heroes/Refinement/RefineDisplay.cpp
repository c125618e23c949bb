/*
 * Fills refinement layouts with an item or a skill, combining table rows, the bag's count and the
 * hero's level. showRefineItem() builds on showRefineHead(), so its layout needs the children of
 * both. Nothing is observed here: a caller must call again when the count or the hero's level
 * changes.
 */
#include "Refinement/RefineDisplay.h"

#include "Bag/DepotManager.h"
#include "Elements/Backgrounds.h"
#include "Figures/SkillCell.h"
#include "Hero/Hero.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Refinement/RefineUtil.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "shared/heroes/RefineTables.h"

void showRefineHead(Node& layout, int itemId) {
    Node& head = layout.need("head");
    head.need<Shine>("ground").setQuality(ItemUtil::getQuality(itemId));
    head.need<ItemNode>("item").initItem(itemId);
    showItemName(head.need<Label>("name"), itemId);
    head.need<Label>("owned").setString(
        Serialize::format("HeroRefine_owned", DepotManager::instance().getItemCount(itemId)));
    head.need<Label>("comment").setString(ItemUtil::getComment(itemId));
}

void showRefineItem(Node& layout, const Hero& hero, int itemId) {
    showRefineHead(layout, itemId);
    const auto row = RefinementItemAttributeConfig::find(itemId);
    // An item without a row gets an empty list of attributes.
    showAttributeLines(layout.need("attributes"), row ? getAttrTexts(row->attribute, true) : std::vector<AttrText>());
    const int level = RefineUtil::getWearLv(itemId);
    auto& wearLevel = layout.need<Label>("wearLevel");
    wearLevel.setString(Serialize::format("HeroRefine_wearLevel", level));
    // With a required level of 40, a hero of level 39 gets R0 and one of level 40 gets New3.
    wearLevel.setColorId(hero.getLevel() < level ? "R0" : "New3");
}

void showRefineSkill(Node& layout, const RefinementSkillTypeConfig& skill) {
    // The skill table has no quality, so each refinement skill is shown as orange.
    layout.need<SkillCell>("icon").show(skill.name, Quality::kOrange, getSkillIcon(skill.icon_id));
}
