/*
 * Fills part of a layout with a rune's head, attributes and skills. showRune() leaves the skills
 * to showRuneSkills(), which also works alone with a plain list of skill ids.
 */
#include "Rune/RuneDisplay.h"

#include "Bag/ItemModel.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNodes.h"
#include "Rune/RunePreviewItemView.h"
#include "platform/Label.h"
#include "shared/heroes/RuneTables.h"

void showRuneSkills(const Node& block, const std::vector<int>& ids) {
    constexpr size_t kSkills = 2;
    for (size_t i = 0; i < kSkills; ++i) {
        const auto skill = i < ids.size() ? RuneSkillConfig::find(ids[i]) : nullptr;
        Node& row = block.need("skill" + std::to_string(i + 1));
        // Set on each call, so that a reused block doesn't keep a skill of the rune before. With
        // one known id, `skill1` is visible and `skill2` is hidden; ids after the second are
        // ignored.
        row.setVisible(skill != nullptr);
        if (!skill) continue;
        row.need<RunePreviewItemView>("icon").refresh(skill->id);
        auto& title = row.need<Label>("title");
        title.setString(skill->title);
        title.setColorId("Q" + std::to_string(skill->shownQuality()));
        if (auto* text = row.find<Label>("text")) text->setString(skill->description);
    }
}

void showRune(Node& block, const RuneItemModel& rune) {
    showItemHead(block, rune.getId());
    showAttributeLines(block, rune.getAttr());
    showRuneSkills(block, rune.getSkillIds());
    block.need("noskill").setVisible(rune.getSkillIds().empty());
}
