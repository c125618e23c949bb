/*
 * Fills two dialogs from the rune tables: a grid of skills with one tab for each quality, and a
 * sheet about one kind of rune with the combinations of qualities it can get. In the first, a
 * change of tab runs show(), which builds the grid anew. The second is filled once, in initNode(),
 * and stays empty if the rune has no row.
 */
#include "Rune/RunePreviewPanel.h"

#include <algorithm>

#include "Elements/Backgrounds.h"
#include "Elements/Rows.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Rune/RunePreviewItemView.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "shared/heroes/RuneTables.h"

REGISTER_DIALOG(RunePreviewPanel, "Rune.RunePreviewPanel");
REGISTER_DIALOG(RuneInfoPanel, "Rune.RuneInfoPanel");

void RunePreviewPanel::initNode() {
    for (int quality = 1; quality <= 3; ++quality) m_tabs.addTabNode(quality, need("tab" + std::to_string(quality)));
    // The listener is set before the first tab is selected, so that it is in place for this
    // selection too.
    m_tabs.setOnCurrentTabChangedListener([this](int quality) { show(quality); });
    m_tabs.selectTab(1);
}

void RunePreviewPanel::show(int quality) {
    constexpr int kColumns = 6;
    constexpr Size kRoom{98, 124};
    std::vector<const RuneSkillConfig*> skills;
    for (const RuneSkillConfig& row : RuneSkillConfig::rows()) {
        if (row.quality == quality) skills.push_back(&row);
    }
    // Rare skills move to the front, and both groups keep the order of the table. For example, A,
    // B (rare), C, D (rare) becomes B, D, A, C.
    std::ranges::stable_partition(skills, &RuneSkillConfig::isRare);
    auto& list = need<ScrollView>("scrollView");
    list.clear();
    for (const RuneSkillConfig* skill : skills) {
        auto cell = create<RunePreviewItemView>(skill->id);
        cell->setCellSize(72);
        cell->showName();
        list.pushNode(cell, kRoom, kColumns);
    }
    list.scrollToTop();
}

void RuneInfoPanel::initNode() {
    const auto rune = RuneSynthesisConfig::find(m_args.runeId);
    if (!rune) return;
    need<Shine>("ground").setQuality(ItemUtil::getQuality(rune->id));
    showItemHead(*m_csNode, rune->id);
    need<Label>("num").setString(Serialize::format("equip_RuneSkill_1", rune->attributeNum));
    need<Label>("attributes").setString(rune->des);
    auto& list = need<ScrollView>("scrollView");
    int number = 0;
    for (const auto& [libraryId, weight] : rune->skills) {
        const auto library = SkillLibraryConfig::find(libraryId);
        // The skip comes before the number is raised, so the visible rows count 1, 2, 3 without a
        // gap.
        if (!library) continue;
        std::string names;
        for (const int quality : library->qualities)
            names += (names.empty() ? "" : "<A0> + ") + Serialize::text("rune_skill_" + std::to_string(quality));
        auto row = std::make_shared<Fact>(Fact::Kind::Row, std::to_string(++number), names);
        row->setContentSize({list.getContentSize().width, 44});
        list.pushNode(row);
    }
}
