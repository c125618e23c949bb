/*
 * Fills the dialog with the picture, name and opening condition of one feature.
 */
#include "Unlocks/FunctionNotOpenPanel.h"

#include "Unlocks/FunctionNoticeManager.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

REGISTER_DIALOG(FunctionNotOpenPanel, "Function.FunctionNotOpenPanel");

void FunctionNotOpenPanel::initNode() {
    // The button works before the row is looked up, so an unknown id still leaves a dialog that
    // can be closed.
    need("ok").onTap([this] { close(); });
    const auto row = FunctionNoticeConfig::find(m_args.id);
    if (!row) return;
    showFunctionIcon(need<Sprite>("icon"), *row);
    need<Label>("name").setString(row->name);
    need<Label>("tips").setString(FunctionNoticeManager::instance().getOpenTips(row->id));
}
