/*
 * Shows a row of reward cells that pop up one by one, then lets the player close the dialog.
 * onOpen() starts the animations and a timer, which reveals the hint and sets m_canClose. Until
 * then, taps on the mask are ignored.
 */
#include "Rewards/Reward.h"

#include <nlohmann/json.hpp>

#include "Item/ItemNode.h"
#include "UI/ViewUtil.h"

REGISTER_DIALOG(Reward, "Dialogs.Reward");

Reward::Reward(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/Reward";
    openSound = "open_box.mp3";
}

void Reward::initNode() { need("continue").setVisible(false); }

void Reward::onOpen() {
    constexpr float kStep = 77, kRest = 0.3f, kBetween = 0.1f;
    constexpr float kScale = 0.84f;  // makes room for neighbouring cells
    Dialog::onOpen();
    Node& holder = need("reward");
    const auto count = static_cast<float>(m_args.reward.size());
    for (size_t i = 0; i < m_args.reward.size(); ++i) {
        const auto position = static_cast<float>(i);
        auto cell = create<ItemNode>(m_args.reward[i]);
        if (m_args.isCompleteCount) cell->setCustomCount(std::to_string(m_args.reward[i].count));
        cell->showName();
        cell->setIsShowQualityEffect(true);
        // Centres the row around 0: three cells are at -77, 0 and 77.
        cell->setPosition((position - 0.5f * (count - 1)) * kStep, m_args.deltaY);
        cell->setOpacity(0);
        cell->setScale(0.1f);
        cell->runAction(sequence(delay((position + 1) * kBetween),
                                 parallel(fadeIn(0.2f), scaleTo(0.3f, kScale).eased(Ease::BackOut))));
        holder.add(cell);
    }
    // Fires when the last cell has finished. With three cells, it starts after 0.3 seconds and
    // grows for 0.3, and the timer runs for 0.6.
    setTimer(kRest + count * kBetween, [this] {
        ViewUtil::pulse(need("continue"));
        m_canClose = true;
    });
}
