/*
 * Lists the prizes of a finished draw, fading them in at different times, and offers to draw
 * again. The caller supplies the text, the cost and the callback of that button, so the panel
 * needs no knowledge of the wheel or its activity. While it is open, it keeps the displayed number
 * of the paid item up to date.
 */
#include "Draws/ActivityPrizeDrawRewardPanel.h"

#include <algorithm>

#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Item/Owned.h"
#include "Serialize.h"
#include "platform/Art.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ActivityPrizeDrawRewardPanel, "NewActivity.ActivityPrizeDrawRewardPanel");

namespace {
constexpr Size kRoom{152, 150};  // size of a prize with its name

std::shared_ptr<Node> makePrize(const RewardItem& item) {
    constexpr float kCell = 104, kMiddle = 92;
    constexpr int kRare = 6;
    const auto place = std::make_shared<Node>();
    place->setContentSize(kRoom);
    auto cell = create<ItemNode>(item);
    if (cell->getQuality() >= kRare) {
        const Art::Picture rays{"rays", "quality" + std::to_string(cell->getQuality()), 0.3f};
        place->add(std::make_shared<Art>(rays)).setPosition(kRoom.width / 2, kMiddle);
    }
    cell->setName("item");
    cell->setCellSize(kCell);
    cell->showName();
    cell->setPosition(kRoom.width / 2, kMiddle);
    place->addChild(cell);
    return place;
}
}  // namespace

ActivityPrizeDrawRewardPanel::ActivityPrizeDrawRewardPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/ActivityFestivalLanternreward";
    maskOpacity = 215;
}

void ActivityPrizeDrawRewardPanel::initNode() {
    auto& list = need<ScrollView>("items");
    const float width = kRoom.width * static_cast<float>(m_args.itemList.size());
    // Three prizes need 3 * 152 = 456, so the list shrinks to that width. With more prizes it
    // stops at the width from the layout.
    list.setContentSize({std::min(width, list.getContentSize().width), kRoom.height});
    for (size_t i = 1; i <= m_args.itemList.size(); ++i) {
        const auto prize = makePrize(m_args.itemList[i - 1]);
        list.pushNode(prize, kRoom);
        // The delay before a prize appears grows up to the fifth prize and shrinks after it. The tenth prize appears at
        // once.
        const auto place = static_cast<float>(i);
        prize->setOpacity(0);
        // The first prize waits 0.45 and the fifth 1.25. From the eleventh on, the formula is
        // negative (5.5 - 6.05), so max() holds the delay at 0.
        prize->runAction(sequence(delay(std::max(0.f, 0.5f * place - 0.05f * place * place)), fadeIn(0.15f)));
    }
    need<Label>("left.text").setString(Serialize::format("Draw_left", ItemUtil::getName(m_args.againCost.id)));
    const auto showLeft = [this] {
        need<Label>("left.count").setString(Purse::textOf(Owned::count(m_args.againCost.id)));
    };
    showLeft();
    listen(owned_changed, showLeft);
    closeWith("confirm");
    auto& again = need<Button>("again");
    again.setString(m_args.againText);
    showPrice(again, m_args.againCost);
    again.setEnabledLook(m_args.canAgain);
    again.setVisible(!m_args.againText.empty());
    again.onTap([this] {
        // Closes if a new draw or its question has started. After a refusal, the prizes stay
        // visible.
        if (m_args.again && m_args.again()) close();
    });
}
