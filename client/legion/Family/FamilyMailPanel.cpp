#include "Family/FamilyMailPanel.h"

#include <cmath>

#include "Family/FamilyUtil.h"
#include "Serialize.h"
#include "platform/Clock.h"
#include "platform/Rows.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(FamilyMailPanel, "Family.FamilyMailPanel");
REGISTER_DIALOG(FamilyLevelUpPanel, "Family.FamilyLevelUpPanel");

namespace {

// Seconds until the next letter.
double getPause() {
    constexpr double kPause = 300;
    const auto last = FamilyManager::instance().sentMailAt;
    return last ? std::max(*last + kPause - Clock::steady(), 0.0) : 0;
}

void tip(const char* key) { g_scene->showTips(Serialize::text(key)); }

}  // namespace

// ---------------------------------------------------------------- a letter

void FamilyMailPanel::initNode() {
    m_csNode->need("ok").onTap([this] { send(); });
    m_csNode->need("cancel").onTap([this] { close(); });
    refreshButton();
}

void FamilyMailPanel::refreshButton() {
    auto& button = m_csNode->need<Button>("ok");
    const double pause = getPause();
    button.setEnabledLook(pause <= 0);
    button.setString(pause > 0 ? Serialize::format("chat_ChatPanel_12_c", static_cast<int>(std::ceil(pause)))
                               : Serialize::text("family_MailPanel_3"));
    if (pause > 0)
        setTimer(
            1, [this] { refreshButton(); }, "pause");
}

void FamilyMailPanel::send() {
    const std::string title = m_csNode->need<TextInput>("inputTitle").getString();
    const std::string content = m_csNode->need<TextInput>("inputText").getString();
    if (getPause() > 0) return tip("family_MailPanel_2");
    const char* wrong = FamilyUtil::checkName(title, "family_MailPanel_1");
    if (!wrong) wrong = FamilyUtil::checkDescription(content, "family_MailPanel_1");
    if (wrong) return tip(wrong);
    FamilyManager::instance().sentMailAt = Clock::steady();
    FamilyManager::instance().onFamilySendMailRequest(title, content);
    refreshButton();
}

void FamilyMailPanel::onFamilySendMail() {
    tip("family_MailPanel_4");
    close();
}

// ---------------------------------------------------------------- the next level

void FamilyLevelUpPanel::initNode() {
    m_csNode->need("ok").onTap([] {
        const FamilyModel* family = FamilyManager::instance().getMyFamily();
        if (!family || family->isLevelUpLocked())
            tip("family_LevelUp_1");
        else
            FamilyManager::instance().onFamilyUpgradeRequest();
    });
}

void FamilyLevelUpPanel::refresh(const FamilyModel& family) {
    const auto needed = family.getNextLevelCond();
    m_csNode->need("full").setVisible(!needed);
    m_csNode->need("ok").setVisible(needed.has_value());
    m_csNode->need("condition").setVisible(needed.has_value());
    m_csNode->need<Label>("level").setString("Lv." + std::to_string(family.getLevel()));
    if (!needed) return;
    m_csNode->need<Fact>("condition").show(std::to_string(*needed), !family.isLevelUpLocked());
    m_csNode->need<Button>("ok").setEnabledLook(!family.isLevelUpLocked());
}
