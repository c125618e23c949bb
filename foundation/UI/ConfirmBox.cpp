/*
 * Fills the dialog's layout when it is initialised, makes room for a long message, and lets a tap
 * on "ok" close the dialog before calling the handler.
 */
#include "UI/ConfirmBox.h"

#include <nlohmann/json.hpp>

#include "UI/ConfirmPanel.h"
#include "platform/Label.h"

REGISTER_DIALOG(ConfirmBox, "UI.ConfirmBox");

void from_json(const nlohmann::json& json, ConfirmBox::Args& args) { args.tips = json.value("tips", ""); }

void ConfirmBox::initNode() {
    auto& text = need<Label>("text");
    text.setString(m_args.tips);
    TextRoom().fit(*m_csNode, text);
    closeOnTap(*this, "ok", m_args.onConfirm);
}
