/*
 * Shows received rewards in a grid whose cells pop up one after another.
 */
#include "UI/RewardPanel.h"

#include <nlohmann/json.hpp>

#include "Bag/ItemNode.h"
#include "Bag/ItemNodes.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(RewardPanel, "UI.RewardPanel");

RewardPanel::RewardPanel(Args args) : m_args(std::move(args)) {
    fileName = "UI/RewardPanel";
    isMultDialog = true;
    openSound = "open_box.mp3";
}

void RewardPanel::initNode() {
    constexpr size_t kColumns = 5;
    auto& list = need<ScrollView>("scrollView");
    float wait = 0;
    for (const RewardItem& reward : m_args.rewards) {
        // Fewer than five rewards get as many columns as there are rewards: 3 rewards make 3
        // columns.
        ItemNode& cell = pushNamedItem(list, reward, std::min(m_args.rewards.size(), kColumns));
        cell.setOpacity(0);
        cell.setScale(0.1f);
        cell.runAction(sequence(delay(wait), spawn(fadeIn(0.2f), scaleTo(0.3f, 1).eased(Ease::BackOut))));
        // Each cell starts 0.06 seconds after the one before, up to 1 second. From the eighteenth
        // cell on they start together, so a long list doesn't delay the end.
        wait = std::min(1.f, wait + 0.06f);
    }
    fitToList(*m_csNode, list);
    need("ok").onTap([this] { close(); });
}
