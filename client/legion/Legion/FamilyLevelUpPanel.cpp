/*
 * Shows the legion's level and the score for the next one, and requests the upgrade. The dialog
 * doesn't change the level itself: FamilyManager does so when the reply arrives and then calls
 * onFamilyUpgrade(), which closes the dialog.
 */
#include "Elements/Rows.h"
#include "Legion/FamilyDialog.h"

// The dialog that raises the legion's level. It shows the score that the next level requires. At present, no button
// opens this dialog.
class FamilyLevelUpPanel : public FamilyDialog {
public:
    FamilyLevelUpPanel() { fileName = "MenuScene/NodeUI/FamilyLevelUp"; }

protected:
    void initNode() override;
    void refresh(const FamilyModel& family) override;

private:
    void onFamilyUpgrade() override { close(); }
};
REGISTER_DIALOG(FamilyLevelUpPanel, "Family.FamilyLevelUpPanel");

void FamilyLevelUpPanel::initNode() {
    need("ok").onTap([] {
        const FamilyModel* family = FamilyManager::instance().getMyFamily();
        // A locked upgrade leaves the button visible, so the tap has to test the lock again and
        // tell the player.
        if (!family || family->isLevelUpLocked())
            g_scene->showTipByKey("family_LevelUp_1");
        else
            FamilyManager::instance().onFamilyUpgradeRequest();
    });
}

void FamilyLevelUpPanel::refresh(const FamilyModel& family) {
    const auto needed = family.getNextLevelCond();
    need("full").setVisible(!needed);
    need("ok").setVisible(needed.has_value());
    need("condition").setVisible(needed.has_value());
    need<Label>("level").setString("Lv." + std::to_string(family.getLevel()));
    // No value means that there is no next level. Reading *needed below would then be undefined.
    if (!needed) return;
    need<Fact>("condition").show(std::to_string(*needed), !family.isLevelUpLocked());
    need<Button>("ok").setEnabledLook(!family.isLevelUpLocked());
}
