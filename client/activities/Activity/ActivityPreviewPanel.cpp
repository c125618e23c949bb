/*
 * Loads the layout named in its arguments and fills in the title and the rewards.
 */
#include "Activity/ActivityPreviewPanel.h"

#include "Item/ItemRow.h"
#include "platform/Label.h"

REGISTER_DIALOG(ActivityPreviewPanel, "Activity.ActivityPreviewPanel");

ActivityPreviewPanel::ActivityPreviewPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/" + m_args.filename;
    isQuickExit = true;
}

void ActivityPreviewPanel::initNode() {
    if (!m_args.title.empty()) need<Label>("title").setString(m_args.title);
    // Entries without a positive count are removed first, so the row shows no empty rewards.
    std::erase_if(m_args.reward, [](const RewardItem& item) { return item.count <= 0; });
    need<ItemRow>("rewards").show(m_args.reward);
}
