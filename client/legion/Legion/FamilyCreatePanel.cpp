/*
 * Uses one layout for founding, renaming and describing a legion. m_mode decides which inputs are
 * visible, which are checked, what is paid and which request is sent. confirm doesn't close the
 * dialog after sending; that is left to the notices from FamilyManager.
 */
#include "Legion/FamilyCreatePanel.h"

#include "Legion/FamilyUtil.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Widgets.h"
#include "proto/Group.pb.h"

REGISTER_DIALOG(FamilyCreatePanel, "Family.FamilyCreatePanel");

void FamilyCreatePanel::initNode() {
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    // Founding needs both inputs. The other modes need one, and show the other value as plain
    // text.
    const bool typesName = m_mode != Mode::kDescribe, typesDescription = m_mode != Mode::kRename;
    const char* title = m_mode == Mode::kCreate   ? "family_ListTab_1"
                        : m_mode == Mode::kRename ? "family_InfoTab_3"
                                                  : "family_InfoTab_2";
    need<Label>("title").setString(Serialize::text(title));
    need("inputName").setVisible(typesName);
    need("inputDesc").setVisible(typesDescription);
    need("name").setVisible(!typesName);
    need("desc").setVisible(!typesDescription);
    need<Label>("name").setString(family ? family->getName() : "");
    need<Label>("desc").setString(family ? family->getDescription() : "");
    if (m_mode == Mode::kRename && family) need<TextInput>("inputName").setString(family->getName());

    auto& ok = need<Button>("ok");
    ok.setString(Serialize::text(m_mode == Mode::kCreate ? "family_create" : "family_change"));
    // A new description is free. The prices shown must be the same constants that confirm charges.
    if (m_mode != Mode::kDescribe)
        ok.setPrice(Theme::drawing("ingot"),
                    Serialize::fill("%d", m_mode == Mode::kCreate ? kFamilyCreatCost : kFamilyRenameCost));
    ok.onTap([this] { confirm(); });
    need("cancel").onTap([this] { close(); });
    observe(FamilyManager::instance());
}

void FamilyCreatePanel::confirm() {
    const std::string name = need<TextInput>("inputName").getString();
    const std::string description = need<TextInput>("inputDesc").getString();
    // Stays null as long as the texts are valid. Inputs that the mode hides aren't checked, and a
    // wrong name is reported before a wrong description.
    const char* wrong = m_mode == Mode::kDescribe ? nullptr : FamilyUtil::checkName(name, "family_CreatePanel_1");
    if (!wrong && m_mode != Mode::kRename) wrong = FamilyUtil::checkDescription(description, "family_CreatePanel_2");
    if (wrong) {
        g_scene->showTipByKey(wrong);
        return;
    }
    FamilyManager& manager = FamilyManager::instance();
    const std::string title = need<Label>("title").getString();
    if (m_mode == Mode::kCreate) {
        // The request waits in okHandler. The handler holds copies of the texts, because the local
        // strings are gone when it runs later.
        GamePlayer::instance().costDiamond(
            {.cost = kFamilyCreatCost,
             .okHandler = [=, &manager] { manager.onCreateFamilyRequest(name, description); },
             .desc = title});
    } else if (m_mode == Mode::kRename) {
        GamePlayer::instance().costDiamond({.cost = kFamilyRenameCost,
                                            .okHandler = [=, &manager] { manager.onFamilyRenameRequest(name); },
                                            .desc = title});
    } else if (const FamilyModel* family = manager.getMyFamily()) {
        // Starts from a copy of the current setting, because the whole message is sent: only the
        // description changes, and the other values go along as they are.
        msg::msgc12108 setting = family->getSetting();
        setting.set_desc(description);
        manager.onSubmitApplyFilterRequest(setting);
    }
}
