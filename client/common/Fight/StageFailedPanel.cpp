/*
 * Fills the dialog of a lost fight and leads out of it. A tap on the board or on the mask ends in
 * leave(), which hands the choice of the next screen to leaveFight().
 */
#include "Fight/StageFailedPanel.h"

#include "Campaign/GameStageManager.h"
#include "Fight/StageVictoryPanel.h"
#include "Figures/Moment.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/Text.h"
#include "platform/Audio.h"
#include "platform/Label.h"

REGISTER_DIALOG(StageFailedPanel, "Stage.StageFailedPanel");

StageFailedPanel::StageFailedPanel(Args args) : m_args(std::move(args)) {
    fileName = "GameScene/NodeUI/Fail";
    isMoment = true;
}

void StageFailedPanel::initNode() {
    const std::string& lord = GamePlayer::instance().getRoleName();
    need<Label>("lord").setString(Text::getChar(lord, 1));
    Node& board = need("board");
    initFailedGuide(board);
    // Without this part of the guide the board needs less room, so only its width changes.
    if (!board.need("shouchong").isVisible()) board.setContentSize({400, board.getContentSize().height});
    if (m_args.damage) need<Moment>("moment").showNumber(Serialize::text("Stage_damage"), *m_args.damage);
    ViewUtil::pulse(need("continue"));
    board.onTap([this] { leave(); });
    Audio::playEffect("Lose.mp3");
}

void StageFailedPanel::onExit() {
    FightResultBasePanel::onExit();
    // leaveFight() reads this origin, so it may be cleared only on exit, not before leave() has
    // run.
    if (!m_args.isRobber) GameStageManager::instance().clearFrom();
}

void StageFailedPanel::leave() { leaveFight(m_args.isRobber, m_args.callback); }
