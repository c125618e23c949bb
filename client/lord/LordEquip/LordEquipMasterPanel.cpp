/*
 * Compares the current resonance level with the next one and shows how far each position is from
 * the level that the next one needs. refresh does all the drawing from LordEquipManager and the
 * resonance table; it runs once on opening and again whenever the manager reports new information.
 */
#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "LordEquip/LordOverviewTab.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

// The bonus for strengthening all positions (强化共鸣), and how many levels the positions need for the next one.
class LordEquipMasterPanel : public Dialog, public LordEquipObserver {
public:
    LordEquipMasterPanel() {
        fileName = "MenuScene/NodeUI/LordEquipMaster";
        isQuickExit = true;
    }
    void onGetInfor() override { refresh(); }

protected:
    void initNode() override {
        refresh();
        observe(LordEquipManager::instance());
    }

private:
    void refresh();
};
REGISTER_DIALOG(LordEquipMasterPanel, "Awake.LordEquipMasterPanel");

// A missing row hides the whole card, which is what happens to the second card at the top level.
static void showLevel(Node& card, Found<SlotStrengthenResonanceConfig> row) {
    card.setVisible(row != nullptr);
    if (!row) return;
    card.need<Label>("title").setString(Serialize::format("LordEquip_resonanceLevel", row->id));
    card.need<Label>("text").setString(row->dec);
    showAttributeLines(card.need("attributes"), row->attribute);
}

void LordEquipMasterPanel::refresh() {
    const LordEquipManager& lord = LordEquipManager::instance();
    const int level = lord.getStrengthenLv();
    const auto next = SlotStrengthenResonanceConfig::find(level + 1);
    showLevel(need("level1"), SlotStrengthenResonanceConfig::find(level));
    showLevel(need("level2"), next);
    // Must follow showLevel, which writes the row's own description into the same label.
    if (!next) need<Label>("level1.text").setString(Serialize::text("Awake_OverviewTab_5_c"));
    for (const auto& [number, pos] : lord.getPositions()) {
        const Node& node = need("item" + std::to_string(number));
        // At the top there is no next condition, so a position is measured against its own level:
        // level 30 shows as 30/30 with a full bar.
        const int64_t needed = next ? convertData(next->condition)[number] : pos.getLv();
        showWorn(node.need<ItemNode>("icon"), pos);
        node.need<Label>("name").setString(pos.getName());
        node.need<Label>("lv").setString(std::to_string(pos.getLv()) + "/" + std::to_string(needed));
        // Level 15 of 20 gives 75. The check avoids a division by zero and counts a need of 0 as
        // fulfilled.
        node.need<ProgressBar>("bar").setPercent(
            needed > 0 ? 100.f * static_cast<float>(pos.getLv()) / static_cast<float>(needed) : 100);
    }
}
