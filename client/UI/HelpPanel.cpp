/*
 * Fills the scroll view with the help text and closes the dialog when "close" is tapped.
 */
#include "UI/HelpPanel.h"

#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(HelpPanel, "UI.HelpPanel");

void HelpPanel::initNode() {
    m_csNode->need("close").onTap([this] { close(); });
    resetScoolSize(m_csNode->need<ScrollView>("scrollView"), Serialize::text("UI_HelpPanel_text"));
}
