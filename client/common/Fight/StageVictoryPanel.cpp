/*
 * Shows the stars and rewards of a won fight and holds leaveFight(), the way out that the dialog
 * of a lost fight shares. Taps on the board or the mask go through leave(), and the origin of a
 * campaign fight is dropped when the dialog exits.
 */
#include "Fight/StageVictoryPanel.h"

#include <algorithm>

#include "Campaign/GameStageManager.h"
#include "Campaign/StagePanel.h"
#include "Home/MenuScene.h"
#include "Item/ItemRow.h"
#include "UI/ViewUtil.h"
#include "platform/Audio.h"

REGISTER_DIALOG(StageVictoryPanel, "Stage.StageVictoryPanel");

void leaveFight(bool isRobber, std::function<void()> callback) {
    if (isRobber) return switchScene<MenuScene>({.initHandler = std::move(callback)});
    // The handler is copied into the arguments of the scene, so it outlasts the clearing of the
    // origin in onExit().
    if (const StageFrom* from = GameStageManager::instance().getFrom())
        return switchScene<MenuScene>({.initHandler = from->recoverUI});
    Scene::addDelayDialog<StagePanel>({.lastchapter = true});
    switchScene<MenuScene>();
}

StageVictoryPanel::StageVictoryPanel(Args args) : m_args(std::move(args)) { fileName = "GameScene/NodeUI/Win"; }

void StageVictoryPanel::initNode() {
    need("starList").setVisible(!m_args.isRobber);
    for (int star = 1; star <= 3; ++star) {
        need("ustar" + std::to_string(star)).setVisible(!m_args.isRobber);
        Node& earned = need("starList.star" + std::to_string(star));
        earned.setVisible(star <= m_args.starLv);
        // They land one after another.
        constexpr float kFrom = 1.34f, kTime = 0.3f;
        earned.setScale(kFrom);
        earned.setOpacity(0);
        // The stars start after 0.2, 0.45 and 0.7 seconds, so the third has landed after 1 second.
        // Each is opaque halfway through its shrinking.
        earned.runAction(sequence(delay(0.2f + 0.25f * static_cast<float>(star - 1)),
                                  spawn(fadeIn(kTime / 2), scaleTo(kTime, 1).eased(Ease::BackOut))));
    }

    constexpr float kAround = 75, kMostRow = 880;
    auto& rewards = need<ItemRow>("reward");
    rewards.show(m_args.dropInfo);
    ViewUtil::shrinkToWidth(rewards, kMostRow);
    Node& board = need("board");
    board.setVisible(!m_args.dropInfo.empty());
    // The board grows with the row but never gets narrower than in the layout. A row of 600 needs
    // 675; from 880 on it stays at 955, since wider rows are shrunk to that limit.
    board.setContentSize(
        {std::max(board.getContentSize().width, std::min(rewards.getContentSize().width, kMostRow) + kAround),
         board.getContentSize().height});
    ViewUtil::pulse(need("continue"));
    board.onTap([this] { leave(); });
    Audio::playEffect("Win.mp3");
}

void StageVictoryPanel::onExit() {
    Dialog::onExit();
    if (!m_args.isRobber) GameStageManager::instance().clearFrom();
}

void StageVictoryPanel::leave() { leaveFight(m_args.isRobber, m_args.callback); }
