/*
 * Shows a tip, makes the layout higher when the tip needs more room than 62, and runs onConfirm
 * when "ok" is tapped.
 */
#include "UI/ConfirmBox.h"

#include <nlohmann/json.hpp>

#include "UI/ConfirmPanel.h"
#include "platform/Label.h"

REGISTER_DIALOG(ConfirmBox, "UI.ConfirmBox");

void from_json(const nlohmann::json& json, ConfirmBox::Args& args) { args.tips = json.value("tips", ""); }

void ConfirmBox::initNode() {
    constexpr float kTextRoom = 62;
    auto& text = m_csNode->need<Label>("text");
    text.setString(m_args.tips);
    growWithText(*m_csNode, text, kTextRoom);
    closeOnTap(*this, "ok", m_args.onConfirm);
}
