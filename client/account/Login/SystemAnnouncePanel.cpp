/*
 * Fills a scrolling text dialog, either with a text from its arguments or, for SystemTips, with a
 * legal text read from a file.
 */
#include "Login/SystemAnnouncePanel.h"

#include <nlohmann/json.hpp>

#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(SystemAnnouncePanel, "Login.SystemAnnouncePanel");
REGISTER_DIALOG(SystemTips, "Login.SystemTips");

// The title isn't read from JSON, so such a dialog keeps the title of its layout.
void from_json(const nlohmann::json& json, SystemAnnouncePanel::Args& args) { args.text = json.value("text", ""); }
void from_json(const nlohmann::json& json, SystemTips::Args& args) { args.type = json.value("type", 1); }

void SystemAnnouncePanel::initNode() {
    if (!m_args.title.empty()) need<Label>("title").setString(m_args.title);
    std::erase(m_args.text, '\r');
    resetScoolSize(need<ScrollView>("webview"), m_args.text);
    need("confirmButton").onTap([this] { close(); });
}

// An unreadable file gives an empty text, but the dialog still has its title.
SystemTips::SystemTips(Args args)
    : SystemAnnouncePanel({.text = Files::read(args.type == 1 ? "legal/YongHu.txt" : "legal/YingSi.txt").value_or(""),
                           .title = Serialize::text(args.type == 1 ? "Login_agreement" : "Login_privacy")}) {}
