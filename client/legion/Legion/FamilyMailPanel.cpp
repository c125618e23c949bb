/*
 * Checks a title and a text, sends them to the legion and closes when the reply arrives. The pause
 * between two mails lies in FamilyManager and not in the dialog, so closing and reopening the
 * dialog doesn't end it.
 */
#include "Elements/Rows.h"
#include "Legion/FamilyDialog.h"
#include "Legion/FamilyUtil.h"

// The dialog for a mail to all members of the legion. One mail can be sent every five minutes. At present, no button
// opens this dialog.
class FamilyMailPanel : public FamilyDialog {
public:
    FamilyMailPanel() { fileName = "MenuScene/NodeUI/FamilyMail"; }

protected:
    void initNode() override;
    void refresh(const FamilyModel&) override { refreshButton(); }

private:
    void onFamilySendMail() override;
    void refreshButton();
    void send();
};

REGISTER_DIALOG(FamilyMailPanel, "Family.FamilyMailPanel");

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
    if (FamilyManager::instance().mailPause.getLeft() > 0) return g_scene->showTipByKey("family_MailPanel_2");
    // One tip is shown at a time. The text is checked only if the title is right.
    const char* wrong = FamilyUtil::checkName(title, "family_MailPanel_1");
    if (!wrong) wrong = FamilyUtil::checkDescription(content, "family_MailPanel_1");
    if (wrong) return g_scene->showTipByKey(wrong);
    // The pause begins with the request, not with the reply, so a second tap in between is stopped
    // above. It must begin before refreshButton(), which shows it on the button.
    FamilyManager::instance().mailPause.begin();
    FamilyManager::instance().onFamilySendMailRequest(title, content);
    refreshButton();
}

void FamilyMailPanel::onFamilySendMail() {
    g_scene->showTipByKey("family_MailPanel_4");
    close();
}
