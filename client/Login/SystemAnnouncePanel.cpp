/*
 * Shows a text in a scroll view until the confirm button closes the dialog. SystemTips reuses the
 * panel and only chooses which legal text it gets.
 */
#include "Login/SystemAnnouncePanel.h"

#include <nlohmann/json.hpp>

#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(SystemAnnouncePanel, "Login.SystemAnnouncePanel");
REGISTER_DIALOG(SystemTips, "Login.SystemTips");

void from_json(const nlohmann::json& json, SystemAnnouncePanel::Args& args) { args.text = json.value("text", ""); }
void from_json(const nlohmann::json& json, SystemTips::Args& args) { args.type = json.value("type", 1); }

void SystemAnnouncePanel::initNode() {
    constexpr float kMargin = 16;
    auto& view = m_csNode->need<ScrollView>("webview");
    view.pushNode(std::make_shared<Label>(
        m_args.text, Label::Style{.size = 20, .width = view.getContentSize().width - 2 * kMargin}));
    m_csNode->need("confirmButton").onTap([this] { close(); });
}

// Type 1, which is also the default in from_json(), gives the first text and any other number the
// second. An unreadable file leaves the text empty.
SystemTips::SystemTips(Args args)
    : SystemAnnouncePanel(
          {.text = Files::read(args.type == 1 ? "legal/YongHu.txt" : "legal/YingSi.txt").value_or("")}) {}
