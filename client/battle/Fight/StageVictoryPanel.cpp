/*
 * Presents a won fight and then leaves the battle. initNode() shows or hides the stars and the
 * damage according to which optional arguments are set, and fills the reward row. fitRewards()
 * limits the width of that row, first in initNode() and again when the dialog gets a new size. A
 * tap ends in leave().
 */
#include "Fight/StageVictoryPanel.h"

#include <algorithm>

#include "Figures/Moment.h"
#include "Home/MenuScene.h"
#include "Item/ItemRow.h"
#include "UI/ViewUtil.h"
#include "platform/Audio.h"
#include "platform/Label.h"

REGISTER_DIALOG(StageVictoryPanel, "Stage.StageVictoryPanel");

StageVictoryPanel::StageVictoryPanel(Args args) : m_args(std::move(args)) {
    fileName = "GameScene/NodeUI/Win";
    isAnnouncement = true;
}

void StageVictoryPanel::initNode() {
    need("starList").setVisible(m_args.starLv.has_value());
    for (int star = 1; star <= 3; ++star) {
        need("ustar" + std::to_string(star)).setVisible(m_args.starLv.has_value());
        Node& earned = need("starList.star" + std::to_string(star));
        // With starLv 2, stars 1 and 2 appear and star 3 stays hidden; an empty starLv counts as
        // 0.
        earned.setVisible(star <= m_args.starLv.value_or(0));
        comeIn(earned, 0.1f + 0.15f * static_cast<float>(star), {}, 1.8f, 0.2f);
    }

    // With fewer than three stars, a text explains which share of the soldiers must survive for more stars.
    need("starRule").setVisible(m_args.starLv.value_or(3) < 3);
    need("damage").setVisible(m_args.damage.has_value());
    if (m_args.damage) need<Label>("damage.number").setString(std::to_string(*m_args.damage));

    constexpr float kWithoutStars = 363;
    auto& rewards = need<ItemRow>("reward");
    rewards.show(m_args.dropInfo);
    need<Label>("note").setString(m_args.note);
    if (!m_args.starLv && !m_args.damage) rewards.setPlacement({.top = kWithoutStars});
    fitRewards();
    bringRewards(rewards);
    ViewUtil::pulse(need("continue"));
    need("board").onTap([this] { leave(); });
    Audio::playEffect("Win.mp3");
}

void StageVictoryPanel::setContentSize(Size size) {
    Dialog::setContentSize(size);
    // The size can be set before the layout exists; initNode() then fits the row itself.
    if (m_csNode) fitRewards();
}

void StageVictoryPanel::fitRewards() {
    constexpr float kMaxRow = 880, kEdge = 40;
    // At a width of 800 the limit is 760; from 920 upwards it stays at 880.
    ViewUtil::shrinkToWidth(need("reward"), std::min(kMaxRow, getContentSize().width - kEdge));
}

void StageVictoryPanel::leave() const {
    if (m_args.leave) return m_args.leave();
    switchScene<MenuScene>({.initHandler = m_args.callback});
}
