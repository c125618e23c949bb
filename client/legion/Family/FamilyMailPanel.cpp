/*
 * Two dialogs for running a legion: one sends a letter to its members, the other raises its level.
 * Both check on the client before they ask FamilyManager, and close when its observer call reports
 * success. The pause between letters is kept in the manager, so it outlasts the dialog.
 */
#include "Family/FamilyDialog.h"
#include "Family/FamilyUtil.h"
#include "platform/Rows.h"

// A letter to all members; one every five minutes.
class FamilyMailPanel : public FamilyDialog {
public:
    FamilyMailPanel() { fileName = "MenuScene/NodeUI/FamilyMail"; }

protected:
    void initNode() override;
    // Nothing of the legion is shown here, so a change only redraws the button.
    void refresh(const FamilyModel&) override { refreshButton(); }

private:
    void onFamilySendMail() override;
    void refreshButton();
    void send();
};

// Raises the legion's level, for which its members have earned the score.
class FamilyLevelUpPanel : public FamilyDialog {
public:
    FamilyLevelUpPanel() { fileName = "MenuScene/NodeUI/FamilyLevelUp"; }

protected:
    void initNode() override;
    void refresh(const FamilyModel& family) override;

private:
    void onFamilyUpgrade() override { close(); }
};
REGISTER_DIALOG(FamilyMailPanel, "Family.FamilyMailPanel");
REGISTER_DIALOG(FamilyLevelUpPanel, "Family.FamilyLevelUpPanel");

namespace {

void tip(const char* key) { g_scene->showTips(Serialize::text(key)); }

}  // namespace

// ---------------------------------------------------------------- a letter

void FamilyMailPanel::initNode() {
    need("ok").onTap([this] { send(); });
    need("cancel").onTap([this] { close(); });
    refreshButton();
}

void FamilyMailPanel::refreshButton() {
    showPause("ok", FamilyManager::instance().mailPause, "chat_ChatPanel_12_c", "family_MailPanel_3");
}

void FamilyMailPanel::send() {
    const std::string title = need<TextInput>("inputTitle").getString();
    const std::string content = need<TextInput>("inputText").getString();
    // The pause is checked first, so during it the player hears of the wait and not of faults in
    // the text.
    if (FamilyManager::instance().mailPause.getLeft() > 0) return tip("family_MailPanel_2");
    // Null means that the text is fine. The content is only checked after the title has passed, so
    // the first complaint is the one shown.
    const char* wrong = FamilyUtil::checkName(title, "family_MailPanel_1");
    if (!wrong) wrong = FamilyUtil::checkDescription(content, "family_MailPanel_1");
    if (wrong) return tip(wrong);
    // Starts with the request and not with its answer, so a second tap in between is refused
    // above.
    FamilyManager::instance().mailPause.begin();
    FamilyManager::instance().onFamilySendMailRequest(title, content);
    refreshButton();
}

void FamilyMailPanel::onFamilySendMail() {
    tip("family_MailPanel_4");
    close();
}

// ---------------------------------------------------------------- the next level

void FamilyLevelUpPanel::initNode() {
    need("ok").onTap([] {
        // Asks for the legion at the tap, as it may have changed since the dialog was drawn.
        // Having none gives the same tip as a locked level.
        const FamilyModel* family = FamilyManager::instance().getMyFamily();
        if (!family || family->isLevelUpLocked())
            tip("family_LevelUp_1");
        else
            FamilyManager::instance().onFamilyUpgradeRequest();
    });
}

void FamilyLevelUpPanel::refresh(const FamilyModel& family) {
    const auto needed = family.getNextLevelCond();
    // No condition means there is no next level: "full" then replaces the button and the
    // condition.
    need("full").setVisible(!needed);
    need("ok").setVisible(needed.has_value());
    need("condition").setVisible(needed.has_value());
    need<Label>("level").setString("Lv." + std::to_string(family.getLevel()));
    // Below, the value is dereferenced, which an empty optional doesn't allow.
    if (!needed) return;
    need<Fact>("condition").show(std::to_string(*needed), !family.isLevelUpLocked());
    need<Button>("ok").setEnabledLook(!family.isLevelUpLocked());
}
