/*
 * Shows one help page at a time in a scroll view, choosing the text by the number of the selected
 * tab.
 */
#include "UI/HelpPanel.h"

#include <nlohmann/json.hpp>

#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(HelpPanel, "UI.HelpPanel");

void from_json(const nlohmann::json& json, HelpPanel::Args& args) {
    args.index = static_cast<HelpPanelTabName>(json.value("index", 1));
}

void HelpPanel::initNode() {
    // Tab nodes and text keys share the enum's numbers, so kBuildQueue uses "tab2" and
    // "UI_HelpPanel_text2".
    for (int i = 1; i <= static_cast<int>(HelpPanelTabName::kProduction); ++i)
        m_tabs.addTabNode(static_cast<HelpPanelTabName>(i), need("tab" + std::to_string(i)));
    // Set before the first selection, so that it can fill that page too.
    m_tabs.setOnCurrentTabChangedListener([this](HelpPanelTabName tab) {
        resetScoolSize(need<ScrollView>("scrollView"),
                       Serialize::text("UI_HelpPanel_text" + std::to_string(static_cast<int>(tab))));
    });
    m_tabs.selectTab(m_index);
}
