/*
 * Sizes the dialog by the number of reward rows, then fills the list with cells that pop up one
 * after another, each inside a plain node that keeps its size while the cell is scaled.
 */
#include "Rewards/RewardPanel.h"

#include <nlohmann/json.hpp>

#include "Item/ItemNode.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(RewardPanel, "UI.RewardPanel");

RewardPanel::RewardPanel(Args args) : m_args(std::move(args)) {
    fileName = "UI/RewardPanel";
    isMultDialog = true;
    openSound = "open_box.mp3";
}

void RewardPanel::initNode() {
    constexpr size_t kColumns = 5, kRowsSeen = 2;
    constexpr float kCell = 92, kRow = 132;  // kRow has room for names with two lines
    const size_t count = m_args.rewards.size(), rows = (count + kColumns - 1) / kColumns;
    const Size size = m_csNode->getContentSize();
    // The layout's own height counts as one row, so 1 to 5 rewards leave it unchanged. 11 rewards
    // make 3 rows, of which 2 are seen, and the height grows by 132.
    m_csNode->setContentSize({size.width, size.height + kRow * static_cast<float>(std::min(rows, kRowsSeen)) - kRow});

    auto& list = need<ScrollView>("scrollView");
    float wait = 0;
    for (const RewardItem& reward : m_args.rewards) {
        auto cell = create<ItemNode>(reward);
        cell->showName(kCell);
        auto room = std::make_shared<Node>();
        room->setContentSize({kCell, kRow});
        cell->setPosition(kCell / 2, kRow / 2 + 21);
        room->addChild(cell);
        list.pushNode(room, {kCell, kRow}, static_cast<int>(std::min(count, kColumns)));
        cell->setOpacity(0);
        cell->setScale(0.1f);
        cell->runAction(sequence(delay(wait), parallel(fadeIn(0.2f), scaleTo(0.3f, 1).eased(Ease::BackOut))));
        // The delay grows by 0.06 per cell and stays at 1 from the 18th cell on, so the end of a
        // long list doesn't appear ever later.
        wait = std::min(1.f, wait + 0.06f);
    }
    closeWith("ok");
}
