/*
 * Shows the icon, name and opening tips of the feature m_args.id. The "ok" button is set up before
 * the lookup, so the dialog can be closed even without a matching row.
 */
#include "Function/FunctionNotOpenPanel.h"

#include "Function/FunctionNoticeManager.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

REGISTER_DIALOG(FunctionNotOpenPanel, "Function.FunctionNotOpenPanel");

void FunctionNotOpenPanel::initNode() {
    m_csNode->need("ok").onTap([this] { close(); });
    const FunctionNoticeConfig* row = FunctionNoticeConfig::find(m_args.id);
    if (!row) return;
    showFunctionIcon(m_csNode->need<Sprite>("icon"), *row);
    m_csNode->need<Label>("name").setString(row->name);
    m_csNode->need<Label>("tips").setString(FunctionNoticeManager::instance().getOpenTips(row->id));
}
