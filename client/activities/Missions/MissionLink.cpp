/*
 * Takes the player to the place where a mission can be done; guide data comes before a panel, and
 * without either go() shows a text.
 */
#include "Missions/MissionLink.h"

#include <nlohmann/json.hpp>

#include "Recharge/SystemManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/ViewUtil.h"
#include "Unlocks/GuideManager.h"
#include "Util/Record.h"

bool MissionLink::exists() const { return m_guide.is_object() || m_panel.is_object(); }

bool MissionLink::open() const {
    if (m_guide.is_object()) {
        GuideManager::instance().triggerAncGuider(m_guide);
    } else if (m_panel.is_object()) {
        const std::string name = Record::textOr(m_panel, "name");
        if (name == "System.BuyPowerMain" && SystemManager::instance().getPowerIsFull()) {
            g_scene->showTipByKey("System_SystemManager_1");
            // Returning true makes go() keep the dialog open, as no other screen has replaced it.
            return true;
        }
        ViewUtil::jumpToPanel(name, m_panel.value("arg", nlohmann::json()));
    }
    return false;
}

void MissionLink::go(Node& view) const {
    if (!exists()) {
        dialogOwnerOf(view).openDialog<ConfirmPanel>({.richText = m_warming});
        return;
    }
    // This is null if the view's owner isn't a Dialog; then the screen opens and nothing is
    // closed.
    auto* panel = dynamic_cast<Dialog*>(&dialogOwnerOf(view));
    if (!open() && panel && !panel->isClosing()) panel->close();
}
