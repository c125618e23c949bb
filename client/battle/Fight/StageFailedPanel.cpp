/*
 * Fills the defeat dialog and leaves the battle when the player taps beside the suggestions. The
 * buttons for improvement are wired by initFailedGuide() of the base class.
 */
#include "Fight/StageFailedPanel.h"

#include <algorithm>

#include "Battle/BattleDataManager.h"
#include "Figures/Moment.h"
#include "Home/MenuScene.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/Text.h"
#include "platform/Audio.h"
#include "platform/Label.h"

REGISTER_DIALOG(StageFailedPanel, "Stage.StageFailedPanel");

int64_t damageDealt() {
    const BattleSide& foe = BattleDataManager::instance().getDefenderInfo();
    // A defender who ends with more than at the start, say 500 after 400, counts as 0, not -100.
    return std::max<int64_t>(0, foe.initHp - foe.leftHp);
}

StageFailedPanel::StageFailedPanel(Args args) : m_args(std::move(args)) {
    fileName = "GameScene/NodeUI/Fail";
    isAnnouncement = true;
}

void StageFailedPanel::initNode() {
    const std::string& lord = GamePlayer::instance().getRoleName();
    need<Label>("lord").setString(Text::getChar(lord, 1));
    Node& board = need("board");
    initFailedGuide(board, m_args.embattle);
    // Must follow initFailedGuide(), which hides the gift after the first payment; the board then
    // gets a width of 400.
    if (!board.need("shouchong").isVisible()) board.setContentSize({400, board.getContentSize().height});
    if (m_args.damage) need<Moment>("moment").showNumber(Serialize::text("Stage_damage"), *m_args.damage);
    ViewUtil::pulse(need("continue"));
    board.onTap([this] { leave(); });
    Audio::playEffect("Lose.mp3");
}

void StageFailedPanel::leave() const {
    if (m_args.leave) return m_args.leave();
    switchScene<MenuScene>({.initHandler = m_args.callback});
}
